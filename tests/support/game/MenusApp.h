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

/// The player's input device.
enum class Hand
{
    Finger,
    Mouse,
    Pad
};

/// The gameplay scene at its title screen, with a player who uses its panels through input only.
class MenusApp : public TestApp
{
public:
    explicit MenusApp(Hand hand = Hand::Mouse, EngineOptions options = {});

    /// For tests that take pictures: opens a window if TARNWICK_PICTURES names a folder for them.
    static EngineOptions ForPictures();
    /// Waits until the panels stop moving, and saves a numbered picture in that folder.
    void TakePicture(const std::string& name);

    /// The root of the current scene.
    static GameUIRoot& Root();
    /// Finds an element below the root. The path lists names, each of which is searched for below the previous one.
    /// Throws if there is no such element.
    static Object& Element(std::string_view path);
    /// True if the element is visible.
    static bool Shows(std::string_view path) { return Element(path).IsActive(); }

    /// Moves to a control and presses it. Returns false if the input device cannot reach it.
    [[nodiscard]] bool Choose(std::string_view path);
    /// Moves a controller's focus to a control, without pressing it. Returns false if there is no way to it.
    [[nodiscard]] bool SteerTo(const Selectable& goal);
    void Push(PadElement element);
    void Strike(Key key);
    void Tap(Vector2 point);
    /// Presses the on-screen pause button, Escape or Start.
    void Pause();
    /// Starts an endless run, and returns in the start area.
    void BeginRun();
    /// Kills the robot, which has no clones left. Returns once the result is visible.
    void LoseRun();

    /// Position of an element's centre on the screen.
    static Vector2 MiddleOf(const Object& element);
    /// The controls that could be pressed now.
    std::vector<Selectable*> Reachable();

    Hand InHand;
};

} // namespace tarnwick
