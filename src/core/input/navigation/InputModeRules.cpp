/*
 * Keeps an object's visibility and a button's colours in step with the input device in use. Both
 * components subscribe to the same event when they start, then apply the current state once
 * themselves.
 */
#include "core/input/navigation/InputModeRules.h"

#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Button.h"

namespace tarnwick
{

void ShowIfKeyboardOrController::Describe(TypeOf<ShowIfKeyboardOrController>& type)
{
    type.Field("ShowOnMode", &ShowIfKeyboardOrController::ShowOnMode);
}

void ShowIfKeyboardOrController::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InterfaceInputModeChanged, this,
                                                     &ShowIfKeyboardOrController::refresh);
    // The event only reports changes, so without this call the object would keep its initial
    // visibility until the first one.
    refresh();
}

void ShowIfKeyboardOrController::refresh()
{
    // This can deactivate the component's own object, so showing it again relies on the event and
    // not on a per-frame callback.
    if (const InputManager* input = InputManager::Instance())
        Self().SetActive(input->GetInterfaceMode() == ShowOnMode);
}

void ButtonColorsForControllerMode::Describe(TypeOf<ButtonColorsForControllerMode>& type)
{
    type.Field("ControllerColors", &ButtonColorsForControllerMode::ControllerColors);
    type.Field("NonControllerColors", &ButtonColorsForControllerMode::NonControllerColors);
}

void ButtonColorsForControllerMode::OnStarted()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InterfaceInputModeChanged, this,
                                                     &ButtonColorsForControllerMode::UpdateColors);
    UpdateColors();
}

void ButtonColorsForControllerMode::UpdateColors()
{
    // The object must carry a Button. Without an input manager the colours stay as they are.
    if (const InputManager* input = InputManager::Instance())
        Find<Button>()->Colours = input->IsControllerActive() ? ControllerColors : NonControllerColors;
}

} // namespace tarnwick
