#pragma once
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// The inspector's line for a colour.
class CustomInspectorColorField
{
public:
    static bool ColorPickerPopupExists()
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
