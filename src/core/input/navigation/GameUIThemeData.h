#pragma once

#include "engine/describe/Asset.h"
#include "engine/world/App.h"

namespace tarnwick
{

enum class UISelectionState
{
    None = 0,
    Selected = 1,
    MouseOver = 2 ///< themes can contain it, but no element ever enters this state
};

struct ColorForState
{
    Colour Color;
    UISelectionState State = UISelectionState::None;

    static void Describe(TypeOf<ColorForState>& type);
};

/// The colours of a control's parts when it is selected and when it is not. Stored in ".asset" files. See SelectableUI.
class GameUIThemeData : public Asset
{
public:
    /// The frame around the selected control. Its root has an animator with the states "ButtonSelected" and
    /// "ButtonDeselected".
    Ref<Object> SelectionCornerTemplate;
    std::vector<ColorForState> ButtonBackground, ButtonTextOutline, ButtonTextColor;
    std::vector<ColorForState> SliderHandle, SliderFill, SliderSlideArea;
    std::vector<ColorForState> CheckboxBackground, CheckboxLabel;
    std::vector<ColorForState> DropdownItemBackground, DropdownItemText;

    static void Describe(TypeOf<GameUIThemeData>& type);
};

} // namespace tarnwick
