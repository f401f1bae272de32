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

/// A look for robots of online games.
struct CharacterModelCustomizationEntry
{
    /// An id of the texts.
    std::string Name;
    std::shared_ptr<Sprite> ImageSprite;
    /// The path of a template. It is read when somebody first wears it: that is long, and most are never worn.
    std::string CharacterModelTemplate;
    /// Empty: everybody may choose it.
    std::string UnlockedByAchievementID;

    static void Describe(TypeOf<CharacterModelCustomizationEntry>& type);
    bool IsLockedByAchievement() const;
    /// One of them would give away how the story goes on.
    bool IsValidOption() const;
};

/// Knows the looks and colours among which players choose, and what they have chosen. Peers name a look by its place in
/// the list, so new ones go to the end. Drop-down lists leave out what is locked: places there are others.
class MultiplayerCharacterCustomizationManager : public Singleton<MultiplayerCharacterCustomizationManager>
{
public:
    std::shared_ptr<Sprite> FavColorRandomSprite;
    /// The first stands for whatever cannot be shown.
    std::vector<CharacterModelCustomizationEntry> CharacterModels;

    static void Describe(TypeOf<MultiplayerCharacterCustomizationManager>& type);

    CharacterModel* GetCharacterModel(int characterModelIndex) const;
    /// Of a player of the match.
    CharacterModel* GetCharacterModel(const std::string& playFabID) const;
    /// Whether it has been read. The first question begins that, in the background: ask until it is true.
    bool IsCharacterModelReady(const std::string& playFabID);
    /// None when that achievement unlocks none.
    const CharacterModelCustomizationEntry* GetCharacterModelUnlockedByAchievement(const std::string& achievementID);

    std::vector<DropdownOption> GetCharacterModelDropdownOptions() const;
    int GetDropdownIndex() const;
    void SetCharacterModelIndexFromDropdownIndex(int dropdownIndex);

    /// Any colour comes first.
    std::vector<DropdownOption> GetColorDropdownOptions() const;
    int GetMultiplayerFavColorIndex() const;
    void SetMultiplayerFavColorIndex(int index);
    bool GetMultiplayerCrossNetworkPlayEnabled() const;
    void SetMultiplayerCrossNetworkPlayEnabled(bool enabled);

private:
    const CharacterModelCustomizationEntry& entryFor(int characterModelIndex) const;
    const CharacterModelCustomizationEntry& entryOf(const std::string& playFabID) const;
    int getListIndexFromDropDownIndex(int dropdownIndex) const;

    /// Places in the list.
    std::optional<std::map<std::string, size_t>> _achievementIDToCharacterModel;
    /// By path.
    std::map<std::string, std::shared_ptr<const TemplateLoad>> _characterModelLoads;
};

} // namespace tarnwick
