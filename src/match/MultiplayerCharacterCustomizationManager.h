#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/ui/Dropdown.h"
#include <map>
#include <optional>

namespace tarnwick
{

class CharacterModel;
class Sprite;
class TemplateLoad;

/// A robot model that players can choose for online games.
struct CharacterModelCustomizationEntry
{
    /// A text id.
    std::string Name;
    std::shared_ptr<Sprite> ImageSprite;
    /// The path of a template. It is loaded when somebody first uses it, because loading takes long and most models are
    /// never used.
    std::string CharacterModelTemplate;
    /// Empty if everyone can choose it.
    std::string UnlockedByAchievementID;

    static void Describe(TypeOf<CharacterModelCustomizationEntry>& type);
    bool IsLockedByAchievement() const;
    /// False for a model that would reveal a later part of the story.
    bool IsValidOption() const;
};

/// Manages the models and colours that players can choose, and their choices. Peers identify a model by its index in
/// the list, so new ones must be added at the end. Dropdowns omit locked models, so their indices are different.
class MultiplayerCharacterCustomizationManager : public Singleton<MultiplayerCharacterCustomizationManager>
{
public:
    std::shared_ptr<Sprite> FavColorRandomSprite;
    /// The first entry replaces any model that cannot be shown.
    std::vector<CharacterModelCustomizationEntry> CharacterModels;

    static void Describe(TypeOf<MultiplayerCharacterCustomizationManager>& type);

    CharacterModel* GetCharacterModel(int characterModelIndex) const;
    /// Returns the model of a player in the match.
    CharacterModel* GetCharacterModel(const std::string& playFabID) const;
    /// True if the player's model has been loaded. The first call starts loading in the background, so call it until it
    /// returns true.
    bool IsCharacterModelReady(const std::string& playFabID);
    /// Returns null if the achievement unlocks no model.
    const CharacterModelCustomizationEntry* GetCharacterModelUnlockedByAchievement(const std::string& achievementID);

    std::vector<DropdownOption> GetCharacterModelDropdownOptions() const;
    int GetDropdownIndex() const;
    void SetCharacterModelIndexFromDropdownIndex(int dropdownIndex);

    /// The first option is a random colour.
    std::vector<DropdownOption> GetColorDropdownOptions() const;
    int GetMultiplayerFavColorIndex() const;
    void SetMultiplayerFavColorIndex(int index);
    bool GetMultiplayerCrossNetworkPlayEnabled() const;
    void SetMultiplayerCrossNetworkPlayEnabled(bool enabled);

private:
    const CharacterModelCustomizationEntry& entryFor(int characterModelIndex) const;
    const CharacterModelCustomizationEntry& entryOf(const std::string& playFabID) const;
    int getListIndexFromDropDownIndex(int dropdownIndex) const;

    /// Indices in the list.
    std::optional<std::map<std::string, size_t>> _achievementIDToCharacterModel;
    /// By template path.
    std::map<std::string, std::shared_ptr<const TemplateLoad>> _characterModelLoads;
};

} // namespace tarnwick
