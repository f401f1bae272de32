/*
 * Turns focus and pointer events into colours, a frame animation and sounds. Gaining or losing
 * focus, enabling and disabling all end in goToState(), which records the state, recolours the
 * parts and animates the frame if the state changed. The sounds for moving, submitting and going
 * back play only while a controller is active, whereas a pointer press has its own check. At the
 * start, the component also attaches the dropdown markers that the object needs.
 */
#include "core/input/navigation/SelectableUI.h"

#include "core/audio/AudioClipDefinition.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/input/InputManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Toggle.h"

namespace tarnwick
{

namespace
{
// Takes a pointer to a member, so callers can name a list of clips without having the library at
// hand. If the library or the audio manager is missing, nothing plays.
void playControlSound(std::vector<AudioClipDefinition> AudioLibrary::*takes)
{
    const AudioLibrary* library = AudioLibrary::Instance();
    if (AudioManager* audio = AudioManager::Instance(); audio && library)
        audio->PlayClipGlobal(library->*takes);
}

bool isControllerInHand()
{
    const InputManager* input = InputManager::Instance();
    return input && input->IsControllerActive();
}
} // namespace

void SelectableUI::Describe(TypeOf<SelectableUI>& type)
{
    using T = SelectableUI;
    type.Field("SkipSelectionArrows", &T::SkipSelectionArrows);
    type.Field("GameThemeData", &T::GameThemeData);
    type.Field("OutlineToColor", &T::OutlineToColor);
    type.Field("TextToColor", &T::TextToColor);
    type.Field("ImageToColor", &T::ImageToColor);
    type.Field("SliderHandle", &T::SliderHandle);
    type.Field("SliderFill", &T::SliderFill);
    type.Field("SliderSlideArea", &T::SliderSlideArea);
    type.Field("CheckboxBackground", &T::CheckboxBackground);
    type.Field("CheckboxLabel", &T::CheckboxLabel);
    type.Field("AlternativeCheckboxLabel", &T::AlternativeCheckboxLabel);
    type.Field("DropdownItemBackground", &T::DropdownItemBackground);
    type.Field("DropdownItemText", &T::DropdownItemText);
}

void SelectableUI::OnStarted()
{
    if (Find<Dropdown>())
        Self().Add<ControllerDropdown>();
    // A Toggle with a Dropdown above it counts as an item of that list. It is told its dropdown
    // here so that it can close it later.
    if (Dropdown* dropdown = Find<Toggle>() ? FindAbove<Dropdown>() : Found<Dropdown>())
        Self().Add<ControllerDropdownItem>().SetParentDropdown(dropdown);
}

void SelectableUI::RefreshToInitialState()
{
    const Interface* toolkit = App::Current().Find<Interface>();
    // Compares the toolkit's selected object with this one. Without a toolkit the control counts
    // as not selected.
    goToState(toolkit && toolkit->Selected() == &Self() ? UISelectionState::Selected : UISelectionState::None);
}

void SelectableUI::OnDisabled()
{
    goToState(UISelectionState::None);
    if (!_selectionCornersAnimator)
        return;
    // Switches the frame off directly instead of relying on the deselect animation. playCorners()
    // turns both the animator and its object on again.
    _selectionCornersAnimator->SetEnabled(false);
    _selectionCornersAnimator->Self().SetActive(false);
}

void SelectableUI::OnSelected()
{
    goToState(UISelectionState::Selected);
    if (isControllerInHand())
        playControlSound(&AudioLibrary::UISelectionMove);
}

void SelectableUI::OnSubmit()
{
    if (isControllerInHand())
        playControlSound(&AudioLibrary::UISelectionPress);
}

bool SelectableUI::OnCancel()
{
    if (isControllerInHand())
        playControlSound(&AudioLibrary::UISelectionBack);
    return false;
}

void SelectableUI::OnPointerDown(const PointerEvent& event)
{
    // Only button 0 on an interactable control makes a sound, whether or not a controller is
    // active.
    if (const Selectable* control = Find<Selectable>(); event.Button == 0 && control && control->IsInteractable())
        playControlSound(&AudioLibrary::UISelectionPress);
}

void SelectableUI::goToState(UISelectionState newState)
{
    // Colours are applied even when the state stays the same, but the animation is not replayed.
    // For example, enabling a control without focus goes from None to None: it gets its theme
    // colours, yet no frame is created.
    const UISelectionState before = std::exchange(_currentState, newState);
    updateColorsToState(newState);
    if (newState != before)
        playCorners(newState == UISelectionState::Selected ? "ButtonSelected" : "ButtonDeselected");
}

void SelectableUI::playCorners(const char* animation)
{
    if (SkipSelectionArrows || !GameThemeData || !GameThemeData->SelectionCornerTemplate || !IsActiveAndEnabled())
        return;
    // The frame is created on first use and kept for later changes, so a control that never
    // changes state has none. The template needs an Animator, because the result is used straight
    // away.
    if (!_selectionCornersAnimator)
    {
        Object& corners = App::Current().World.Instantiate(*GameThemeData->SelectionCornerTemplate, Placement(Self()));
        _selectionCornersAnimator = corners.Find<Animator>();
    }
    // OnDisabled() may have switched these off, so they come back on before the animation is
    // played.
    _selectionCornersAnimator->SetEnabled(true);
    _selectionCornersAnimator->Self().SetActive(true);
    _selectionCornersAnimator->Play(animation);
}

void SelectableUI::updateColorsToState(UISelectionState state)
{
    if (!GameThemeData)
        return;
    // The first entry for the state wins, and without one the colour stays as it is. A table with
    // only a Selected entry would therefore leave the part in its selected colour after the focus
    // has gone, so a theme needs a None entry to change it back.
    auto colour = [state](Colour& target, const std::vector<ColorForState>& table)
    {
        if (auto entry = std::ranges::find(table, state, &ColorForState::State); entry != table.end())
            target = entry->Color;
    };
    // Parts that a control does not have are null and are skipped, which lets one list of calls
    // serve buttons, sliders, checkboxes and dropdown items.
    auto tint = [&](Graphic* target, const std::vector<ColorForState>& table)
    {
        if (target)
            colour(target->Tint, table);
    };
    const GameUIThemeData& theme = *GameThemeData;
    if (OutlineToColor)
        colour(OutlineToColor->OutlineColour, theme.ButtonTextOutline);
    tint(TextToColor, theme.ButtonTextColor);
    tint(ImageToColor, theme.ButtonBackground);
    tint(SliderHandle, theme.SliderHandle);
    tint(SliderFill, theme.SliderFill);
    tint(SliderSlideArea, theme.SliderSlideArea);
    tint(CheckboxBackground, theme.CheckboxBackground);
    tint(CheckboxLabel, theme.CheckboxLabel);
    // Both checkbox labels share one table, so they change colour together.
    tint(AlternativeCheckboxLabel, theme.CheckboxLabel);
    tint(DropdownItemBackground, theme.DropdownItemBackground);
    tint(DropdownItemText, theme.DropdownItemText);
}

void ControllerDropdownItem::SetParentDropdown(Dropdown* dropdown) { _parentDropdown = dropdown; }

void ControllerDropdownItem::CloseParentDropdown()
{
    // Does nothing if no dropdown has been set or the reference is empty.
    if (_parentDropdown)
        _parentDropdown->Hide();
}

} // namespace tarnwick
