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

/// Gives a control the colours of its theme, a frame and sounds. A control looks selected exactly while it has the
/// focus. The mouse selects whatever it moves over.
class SelectableUI : public Component, public FocusReceiver, public PointerReceiver
{
public:
    /// Turns the selection frame off for this control.
    bool SkipSelectionArrows = false;
    std::shared_ptr<GameUIThemeData> GameThemeData;
    // The parts to colour. Each can be null.
    Ref<Label> OutlineToColor, TextToColor;
    Ref<Image> ImageToColor, SliderHandle, SliderFill, SliderSlideArea, CheckboxBackground;
    Ref<Label> CheckboxLabel, AlternativeCheckboxLabel;
    Ref<Image> DropdownItemBackground;
    Ref<Label> DropdownItemText;

    static void Describe(TypeOf<SelectableUI>& type);

    /// Matches the current focus.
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

/// Marks a dropdown that has a SelectableUI.
class ControllerDropdown : public Component
{
};

/// Marks an item of an open dropdown list, so that "back" only closes the list.
class ControllerDropdownItem : public Component
{
public:
    void SetParentDropdown(Dropdown* dropdown);
    void CloseParentDropdown();

private:
    Ref<Dropdown> _parentDropdown;
};

} // namespace tarnwick
