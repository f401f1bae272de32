#pragma once

#include "engine/app/Engine.h"
#include "engine/app/TestApp.h"
#include "engine/base/Bounds.h"
#include "engine/input/Controller.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class GameUIRoot;
class Selectable;

/// What the player has in his hands.
enum class Hand
{
    Finger,
    Mouse,
    Pad
};

/// The gameplay scene at its title screen, and a player who works its panels through input alone.
class MenusApp : public TestApp
{
public:
    explicit MenusApp(Hand hand = Hand::Mouse, EngineOptions options = {});

    /// For tests that take pictures: a window, if TARNWICK_PICTURES names a folder for them.
    static EngineOptions ForPictures();
    /// Leaves one there, with its number before its name, once the panels stand still.
    void TakePicture(const std::string& name);

    /// That of the present scene.
    static GameUIRoot& Root();
    /// Below the root: a path of names, each of which is looked for below the one before it. Throws for none.
    static Object& Element(std::string_view path);
    /// Whether it is to be seen.
    static bool Shows(std::string_view path) { return Element(path).IsActive(); }

    /// Reaches a control and presses it; false when the hand cannot get there.
    [[nodiscard]] bool Choose(std::string_view path);
    /// Moves a controller's focus there, and only that; false when no way leads there.
    [[nodiscard]] bool SteerTo(const Selectable& goal);
    void Push(PadElement element);
    void Strike(Key key);
    void Tap(Vector2 point);
    /// The on-screen pause button, Escape or Start.
    void Pause();
    /// An endless run, as far as the start area.
    void BeginRun();
    /// Its robot falls, with no clone left; returns once the result can be seen.
    void LoseRun();

    /// Of an element on the screen.
    static Vector2 MiddleOf(const Object& element);
    /// Those that a press could reach now.
    std::vector<Selectable*> Reachable();

    Hand InHand;
};

} // namespace tarnwick
