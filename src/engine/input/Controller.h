#pragma once
#include "engine/input/Keys.h"
#include <vector>

namespace tarnwick
{

enum class ControllerKind
{
    Keyboard,
    Mouse,
    Joystick, ///< a game controller
    Custom    ///< a controller that the game itself feeds; it has the elements of a game controller
};

/// Movement is that of this frame: 0.1 per pixel, positive to the right and up. The wheel is positive upwards. The rest
/// are the buttons 0 to 2.
enum class MouseElement
{
    MoveX,
    MoveY,
    Wheel,
    Left,
    Right,
    Middle
};

/// Sticks range from -1 to 1, positive to the right and up; triggers from 0 to 1. The rest are buttons, named after
/// their position.
enum class PadElement
{
    LeftX,
    LeftY,
    RightX,
    RightY,
    LeftTrigger,
    RightTrigger,
    South,
    East,
    West,
    North,
    Select,
    Guide,
    Start,
    LeftStick,
    RightStick,
    LeftShoulder,
    RightShoulder,
    Up,
    Down,
    Left,
    Right
};

class Input;

/// Any device with keys, buttons or sticks. Each of its elements has a value that stays constant during a frame. The
/// elements of a keyboard are its keys.
class Controller
{
public:
    Controller(int id, ControllerKind kind, std::string name, std::string hardware = {});

    /// Unique among the controllers of its kind.
    const int Id;
    const ControllerKind Kind;
    const std::string Name;
    /// Identifies make and model, for example "0f8fad5b-d9cb-469f-a165-70867728950e". Empty for keyboard and mouse.
    const std::string Hardware;

    float Value(int element) const { return isKnown(element) ? _now[static_cast<size_t>(element)] : 0; }
    bool IsHeld(int element) const { return Value(element) > Pressed; }
    bool WentDown(int element) const { return IsHeld(element) && before(element) <= Pressed; }
    bool WentUp(int element) const { return !IsHeld(element) && before(element) > Pressed; }
    /// The first button that went down in this frame, or -1.
    int ButtonThatWentDown() const;
    /// The direction, 1 or -1, in which a button, trigger or stick was pushed in this frame, or 0.
    int Pushed(int element) const;
    /// True if the player is using it in this frame.
    bool IsInUse() const;

    int ElementCount() const { return static_cast<int>(_now.size()); }
    bool IsButton(int element) const;
    /// True for sticks, the wheel and mouse movement, but not for triggers.
    bool HasTwoEnds(int element) const;
    /// The name shown to the player: "W", "Left X", "Right Button".
    std::string ElementName(int element) const;
    /// Also accepts the short name that files use ("LeftX"). Returns -1 if there is no such element.
    int ElementNamed(std::string_view name) const;

    /// Takes effect in the next frame that has room for it; see InputChange.
    void Set(int element, float value);

private:
    friend class Input;
    static constexpr float Pressed = 0.5f;
    /// The end of its way that an element with this value has reached: 1, -1 or none. Pressed buttons are at 1.
    static int end(float value) { return value > Pressed ? 1 : value < -Pressed ? -1 : 0; }
    void beginFrame();
    bool isKnown(int element) const { return element >= 0 && element < ElementCount(); }
    bool isMovement(int element) const;
    float before(int element) const { return isKnown(element) ? _before[static_cast<size_t>(element)] : 0; }

    Input* _input = nullptr; // that it is connected to
    std::vector<float> _now, _before;
};

} // namespace tarnwick
