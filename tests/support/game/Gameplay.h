#pragma once
#include "engine/app/TestApp.h"

namespace tarnwick
{

class FirstPersonMover;

/// The whole game at its title screen, for a player who has seen all hints. Its steps take the short way through a run:
/// they put the robot where it has to be, and enemies fall by themselves. One that does not come about throws.
class Gameplay : public TestApp
{
public:
    /// With a copy of the files of that save folder, if one is named.
    explicit Gameplay(const std::string& savesToCopy = {}, EngineOptions options = {});

    FirstPersonMover& Player() const;
    /// Called in every frame of the steps.
    std::function<void()> EachFrame;
    void WaitFor(const std::string& what, const std::function<bool()>& condition, double seconds = 20);

    /// Until the robot is there.
    void StartEndless();
    void WaitForControl();
    /// Out of the lift, should it stand there, and into it; until it moves.
    void EnterLift();
    /// Until the fight has begun.
    void RideUp();
    void Win();
    /// Until the next level is there.
    void RideDown();
    void PlayLevel() { RideUp(), Win(), RideDown(); }
    void KillPlayer();
    void LeaveForTitleScreen();

private:
    void waitForTitleScreen();
};

} // namespace tarnwick
