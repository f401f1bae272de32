#pragma once

#include "core/input/navigation/GameUIThemeData.h"
#include "engine/ui/FocusReceiver.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/App.h"

namespace tarnwick
{

class Animator;
class Dropdown;
class Image;
class Label;

/// Gives a control its theme's colours, its corners and its sounds. It looks selected exactly while it is: a mouse
/// selects what it moves over.
class SelectableUI : public Component, public FocusReceiver, public PointerReceiver
{
public:
    /// No corners for this one.
    bool SkipSelectionArrows = false;
    std::shared_ptr<GameUIThemeData> GameThemeData;
    // What is coloured; any may be none.
    Ref<Label> OutlineToColor, TextToColor;
    Ref<Image> ImageToColor, SliderHandle, SliderFill, SliderSlideArea, CheckboxBackground;
    Ref<Label> CheckboxLabel, AlternativeCheckboxLabel;
    Ref<Image> DropdownItemBackground;
    Ref<Label> DropdownItemText;

    static void Describe(TypeOf<SelectableUI>& type);

    /// As the focus stands.
    void RefreshToInitialState();

    void OnStarted() override;
    void OnEnabled() override { RefreshToInitialState(); }
    void OnDisabled() override;
    void OnSelected() override;
    void OnDeselected() override { goToState(UISelectionState::None); }
    void OnSubmit() override;
    bool OnCancel() override;
    void OnPointerDown(const PointerEvent& event) override;

private:
    void goToState(UISelectionState newState);
    void updateColorsToState(UISelectionState state);
    void playCorners(const char* animation);

    UISelectionState _currentState = UISelectionState::None;
    Ref<Animator> _selectionCornersAnimator;
};

/// Marks a drop-down that has a SelectableUI.
class ControllerDropdown : public Component
{
};

/// Marks a line of an open drop-down list, so that going back closes the list and nothing else.
class ControllerDropdownItem : public Component
{
public:
    void SetParentDropdown(Dropdown* dropdown);
    void CloseParentDropdown();

private:
    Ref<Dropdown> _parentDropdown;
};

} // namespace tarnwick
