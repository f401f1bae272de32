#pragma once
#include "engine/app/TestApp.h"

namespace tarnwick
{

class FirstPersonMover;

/// The whole game at its title screen, for a player who has seen all hints. Its steps take shortcuts through a run:
/// they move the robot to where it has to be, and enemies die by themselves. A step throws if it does not succeed.
class Gameplay : public TestApp
{
public:
    /// If a save folder is given, starts with a copy of its files.
    explicit Gameplay(const std::string& savesToCopy = {}, EngineOptions options = {});

    FirstPersonMover& Player() const;
    /// Called in every frame of a step.
    std::function<void()> EachFrame;
    void WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds = 20);

    /// Returns once the robot is there.
    void StartEndless();
    void WaitForControl();
    /// Moves the robot into the lift, and out of it first if necessary. Returns once the lift moves.
    void EnterLift();
    /// Returns once the fight has begun.
    void RideUp();
    void Win();
    /// Returns once the next level has been loaded.
    void RideDown();
    void PlayLevel() { RideUp(), Win(), RideDown(); }
    void KillPlayer();
    void LeaveForTitleScreen();

private:
    void waitForTitleScreen();
};

} // namespace tarnwick
