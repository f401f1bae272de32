#pragma once

#include "core/input/InputManager.h"
#include "engine/ui/Selectable.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Shows its object only while the player uses the given kind of device. The object must be active when the scene
/// starts.
class ShowIfKeyboardOrController : public Component
{
public:
    InterfaceInputMode ShowOnMode = InterfaceInputMode::KeyboardMouse;

    static void Describe(TypeOf<ShowIfKeyboardOrController>& type);

    void OnStarted() override;

private:
    void refresh();
};

/// Gives the button on its object different colours while a controller is in use.
class ButtonColorsForControllerMode : public Component
{
public:
    ControlColours ControllerColors, NonControllerColors;

    static void Describe(TypeOf<ButtonColorsForControllerMode>& type);

    void UpdateColors();

    void OnStarted() override;
};

} // namespace tarnwick
