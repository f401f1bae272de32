/*
 * Registers the fields of a theme and of its colour entries by name. The entry type has its own
 * description because the theme's tables are lists of such entries.
 */
#include "core/input/navigation/GameUIThemeData.h"

namespace tarnwick
{

void ColorForState::Describe(TypeOf<ColorForState>& type)
{
    type.Field("Color", &ColorForState::Color);
    type.Field("State", &ColorForState::State);
}

void GameUIThemeData::Describe(TypeOf<GameUIThemeData>& type)
{
    using T = GameUIThemeData;
    // The quoted names are separate from the C++ members, so renaming a member leaves the
    // registered name as it was. A new table has to be added here as well as in the class.
    type.Field("SelectionCornerTemplate", &T::SelectionCornerTemplate);
    type.Field("ButtonBackground", &T::ButtonBackground);
    type.Field("ButtonTextOutline", &T::ButtonTextOutline);
    type.Field("ButtonTextColor", &T::ButtonTextColor);
    type.Field("SliderHandle", &T::SliderHandle);
    type.Field("SliderFill", &T::SliderFill);
    type.Field("SliderSlideArea", &T::SliderSlideArea);
    type.Field("CheckboxBackground", &T::CheckboxBackground);
    type.Field("CheckboxLabel", &T::CheckboxLabel);
    type.Field("DropdownItemBackground", &T::DropdownItemBackground);
    type.Field("DropdownItemText", &T::DropdownItemText);
}

} // namespace tarnwick
