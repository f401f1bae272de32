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
    Custom    ///< one that the game itself feeds; it has the elements of a game controller
};

/// Movement of this frame, a tenth of a unit a pixel, up and right above zero; the wheel, up above zero; buttons 0
/// to 2.
enum class MouseElement
{
    MoveX,
    MoveY,
    Wheel,
    Left,
    Right,
    Middle
};

/// Sticks lie in -1..1, up and right above zero; triggers in 0..1. The rest are buttons, named by where they lie.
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

/// Anything with keys, buttons or sticks. Each of its elements has a value that holds for one frame; the elements of a
/// keyboard are its keys.
class Controller
{
public:
    Controller(int id, ControllerKind kind, std::string name, std::string hardware = {});

    /// Unique among those of its kind.
    const int Id;
    const ControllerKind Kind;
    const std::string Name;
    /// The make and model, as "0f8fad5b-d9cb-469f-a165-70867728950e"; empty for keyboard and mouse.
    const std::string Hardware;

    float Value(int element) const { return isKnown(element) ? _now[static_cast<size_t>(element)] : 0; }
    bool IsHeld(int element) const { return Value(element) > Pressed; }
    bool WentDown(int element) const { return IsHeld(element) && before(element) <= Pressed; }
    bool WentUp(int element) const { return !IsHeld(element) && before(element) > Pressed; }
    /// The first button that went down in this frame, or -1.
    int ButtonThatWentDown() const;
    /// The end, 1 or -1, to which a button, trigger or stick was pushed in this frame; 0 for none.
    int Pushed(int element) const;
    /// Somebody is using it in this frame.
    bool IsInUse() const;

    int ElementCount() const { return static_cast<int>(_now.size()); }
    bool IsButton(int element) const;
    /// Sticks, the wheel and the movements of a mouse; not triggers.
    bool HasTwoEnds(int element) const;
    /// As a player reads it: "W", "Left X", "Right Button".
    std::string ElementName(int element) const;
    /// Takes the short name too, as files write it ("LeftX"); -1 for none.
    int ElementNamed(std::string_view name) const;

    /// Takes effect in the next frame. Of several changes of one button each gets a frame of its own, so that no press
    /// is lost; movements of a mouse add up.
    void Set(int element, float value);
    /// Lets go of everything in the next frame, and forgets what was to come.
    void ReleaseAll();
    /// Begins a frame; called by Input.
    void Advance();

private:
    static constexpr float Pressed = 0.5f;
    struct Change
    {
        int Element;
        float Value;
    };
    bool isKnown(int element) const { return element >= 0 && element < ElementCount(); }
    bool isMovement(int element) const;
    float before(int element) const { return isKnown(element) ? _before[static_cast<size_t>(element)] : 0; }

    std::vector<float> _now, _before;
    std::vector<Change> _coming;
};

} // namespace tarnwick
