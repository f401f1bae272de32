#pragma once
#include "engine/app/TestApp.h"

namespace tarnwick
{

class FirstPersonMover;

/// Keyboard and mouse, with the default bindings. Input takes effect in the next frame.
class PilotHands
{
public:
    explicit PilotHands(TestApp& app) : _app(app) {}

    /// Holds the movement keys that come closest to a direction in the world. They allow eight directions. A zero
    /// vector releases them.
    void Walk(const FirstPersonMover& robot, const Vector3& direction);
    /// Sets the movement keys directly. Each value is -1, 0 or 1.
    void Step(int right, int forward);
    /// Moves the mouse towards that view, no faster than a hand does. A positive tilt looks down.
    void Look(const FirstPersonMover& robot, float yaw, float tilt = 0);

    /// Draws the bow and holds it, or releases it.
    void Draw(bool draws);
    void TakeNextWeapon() { _app.Press(Key::R); }
    void Strike() { _app.HoldMouse(0), _app.ReleaseMouse(0); }
    void Kick() { _app.HoldMouse(1), _app.ReleaseMouse(1); }
    void Jump() { _app.Press(Key::Space); }
    void Use() { _app.Press(Key::E); }
    void ChangeBody() { _app.Press(Key::F); }
    void Cancel() { _app.Press(Key::Escape); }

    /// True if a click on the middle of the element would reach it.
    bool CanReach(const Object& element) const;
    void Click(const Object& element, int button = 0);
    /// Turns the mouse wheel over the element. Negative values scroll down.
    void Scroll(const Object& element, float step);

private:
    TestApp& _app;
};

} // namespace tarnwick
