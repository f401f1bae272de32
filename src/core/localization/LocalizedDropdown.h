#pragma once
#include "engine/ui/Dropdown.h"

namespace tarnwick
{

/// Stores the original, untranslated options of the dropdown on its object.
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
