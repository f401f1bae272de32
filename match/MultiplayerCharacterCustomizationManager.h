#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/ui/Dropdown.h"

namespace tarnwick
{

class CharacterModel;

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
