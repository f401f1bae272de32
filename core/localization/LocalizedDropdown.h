#pragma once
#include "engine/ui/Dropdown.h"

namespace tarnwick
{

/// Keeps the options of the dropdown on its object as they were before any translation.
class LocalizedDropdown : public Component
{
public:
    std::vector<DropdownOption> OriginalOptionData;

    static void Describe(TypeOf<LocalizedDropdown>& type)
    {
        type.Field("OriginalOptionData", &LocalizedDropdown::OriginalOptionData);
    }
};

} // namespace tarnwick
