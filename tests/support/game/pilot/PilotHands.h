#pragma once
#include "engine/app/TestApp.h"
#include <memory>

namespace tarnwick
{

class FirstPersonMover;
class PilotThumbs;

/// Keyboard and mouse, with the default bindings, or two thumbs on a touch screen. Input takes effect in the next
/// frame.
class PilotHands
{
public:
    /// The seed decides how long each press lasts.
    explicit PilotHands(TestApp& app, bool usesThumbs = false, uint64_t seed = 0);
    ~PilotHands();

    /// Call it before each frame.
    void Move();

    /// Holds the movement keys that come closest to a direction in the world. They allow eight directions. A zero
    /// vector releases them.
    void Walk(const FirstPersonMover& robot, const Vector3& direction);
    /// Sets the movement keys directly. Each value is -1, 0 or 1.
    void Step(int right, int forward);
    /// Moves the mouse towards that view, no faster than a hand does. A positive tilt looks down.
    void Look(const FirstPersonMover& robot, float yaw, float tilt = 0);
    /// Moves the mouse by so many degrees to the right and down, for a robot or ship that turns by `speeds` for each
    /// unit of movement.
    void Turn(Vector2 angles, Vector2 speeds);

    /// Draws the bow and holds it, or releases it.
    void Draw(bool draws);
    /// Holds the key for dashes, or releases it.
    void Dash(bool dashes);
    void TakeNextWeapon() { tap("NextWeapon"); }
    void Strike() { tap("Attack"); }
    void Kick() { tap("SecondAttack"); }
    void Jump() { tap("Jump"); }
    void Use() { tap("Use"); }
    void UseAbility() { tap("Ability"); }
    void ChangeBody() { tap("Transfer"); }
    /// Holds the key for the list of players, or releases it. A thumb only taps the button.
    void ListPlayers(bool lists);
    /// Steps back, or pauses the game.
    void Cancel();

    /// True if a click on the middle of the element would reach it.
    bool CanReach(const Object& element) const;
    /// Presses there for a moment.
    void Click(const Object& element, int button = 0);
    void Click(Vector2 place, int button = 0);
    bool IsClicking() const;
    /// Turns the mouse wheel over the element, or drags it. Negative values scroll down.
    void Scroll(const Object& element, float step);

    /// Null unless it plays with them.
    PilotThumbs* Thumbs() const { return _thumbs.get(); }

private:
    /// By the name of the touch button that does the same.
    void tap(const std::string& button);

    TestApp& _app;
    Random _chance;
    const std::unique_ptr<PilotThumbs> _thumbs;
    /// The mouse button with which it is clicking, and until when.
    std::optional<int> _clicks;
    double _clicksUntil = 0;
    bool _listsPlayers = false;
};

} // namespace tarnwick
