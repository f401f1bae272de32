#pragma once

#include "engine/describe/Asset.h"
#include "engine/world/App.h"

namespace tarnwick
{

enum class UISelectionState
{
    None = 0,
    Selected = 1,
    MouseOver = 2 ///< themes may name it; no element enters it
};

struct ColorForState
{
    Colour Color;
    UISelectionState State = UISelectionState::None;

    static void Describe(TypeOf<ColorForState>& type);
};

/// The colours that the parts of a control take when it is chosen and when it is not; see SelectableUI. A file
/// ".asset".
class GameUIThemeData : public Asset
{
public:
    /// Laid round what is chosen. Its root has an animator with the states "ButtonSelected" and "ButtonDeselected".
    Ref<Object> SelectionCornerTemplate;
    std::vector<ColorForState> ButtonBackground, ButtonTextOutline, ButtonTextColor;
    std::vector<ColorForState> SliderHandle, SliderFill, SliderSlideArea;
    std::vector<ColorForState> CheckboxBackground, CheckboxLabel;
    std::vector<ColorForState> DropdownItemBackground, DropdownItemText;

    static void Describe(TypeOf<GameUIThemeData>& type);
};

} // namespace tarnwick
