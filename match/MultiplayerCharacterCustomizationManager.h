#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/ui/Dropdown.h"

namespace tarnwick
{

class CharacterModel;
class Sprite;

/// A look for robots of online games.
struct MultiplayerCharacterModelDefinition
{
    /// An id of the texts.
    std::string Name;
    std::shared_ptr<Sprite> ImageSprite;
};

/// Knows the looks among which players choose.
class MultiplayerCharacterCustomizationManager : public Singleton<MultiplayerCharacterCustomizationManager>
{
public:
    /// None for the robot's own.
    CharacterModel* GetCharacterModel(const std::string& /*playFabID*/) const
    {
        NotYet();
        return nullptr;
    }
    /// None when that achievement unlocks none.
    const MultiplayerCharacterModelDefinition* GetCharacterModelUnlockedByAchievement(const std::string&) const
    {
        NotYet();
        return nullptr;
    }
    std::vector<DropdownOption> GetCharacterModelDropdownOptions() const
    {
        NotYet();
        return {};
    }
    std::vector<DropdownOption> GetColorDropdownOptions() const
    {
        NotYet();
        return {};
    }
    int GetDropdownIndex() const
    {
        NotYet();
        return 0;
    }
    void SetCharacterModelIndexFromDropdownIndex(int /*dropdownIndex*/) { NotYet(); }
};

} // namespace tarnwick
