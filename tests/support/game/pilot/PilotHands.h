#pragma once
#include "engine/app/TestApp.h"

namespace tarnwick
{

class FirstPersonMover;

/// Keyboard and mouse, with the bindings of a new player. What it does shows in the next frame.
class PilotHands
{
public:
    explicit PilotHands(TestApp& app) : _app(app) {}

    /// Holds the keys, of the eight ways that they allow, which take the robot most nearly that way in the world. Zero
    /// lets go.
    void Walk(const FirstPersonMover& robot, const Vector3& direction);
    /// The same by the keys themselves: -1, 0 or 1.
    void Step(int right, int forward);
    /// Moves the mouse towards that view, no faster than a hand does. A tilt above zero looks down.
    void Look(const FirstPersonMover& robot, float yaw, float tilt = 0);

    /// Holds the bow drawn, or lets go.
    void Draw(bool draws);
    void TakeNextWeapon() { _app.Press(Key::R); }
    void Strike() { _app.HoldMouse(0), _app.ReleaseMouse(0); }
    void Kick() { _app.HoldMouse(1), _app.ReleaseMouse(1); }
    void Jump() { _app.Press(Key::Space); }
    void Use() { _app.Press(Key::E); }
    void Cancel() { _app.Press(Key::Escape); }

    /// Whether a click on its middle would reach that element of a panel.
    bool CanReach(const Object& element) const;
    void Click(const Object& element, int button = 0);
    /// A step of the wheel over it; below 0 down.
    void Scroll(const Object& element, float step);

private:
    TestApp& _app;
};

} // namespace tarnwick
