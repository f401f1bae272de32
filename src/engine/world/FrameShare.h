#pragma once
#include "engine/world/App.h"
#include "engine/world/FramePace.h"

namespace tarnwick
{

/// Limits the work that a routine does in one frame, such as the building of a level, so that the frame does not become
/// too long: to a third of a frame, because the rest of the game continues meanwhile, and to a number of steps. Both
/// limits are for a frame of 1/60 s, and grow with FramePace::LoadingRoom. While FixedFrame is set, the clock stands
/// still and only the steps count, so the same seed gives the same game.
class FrameShare
{
public:
    explicit FrameShare(int steps) : _steps(steps) {}

    /// Call it before each step, and wait for the end of the frame if it returns true. The first step of a frame is
    /// always allowed. `steps` is how many ordinary steps this one is worth.
    bool IsUsedUp(int steps = 1)
    {
        const int room = FramePace::LoadingRoom();
        const Clocks& time = Time();
        if (time.FrameCount != std::exchange(_frame, time.FrameCount))
        {
            _began = time.RealNow();
            _done = 0;
        }
        else if (_done + steps > _steps * room || time.RealNow() > _began + room / 180.0)
            return true;
        _done += steps;
        return false;
    }

private:
    const int _steps;
    int _done = 0;
    int64_t _frame = -1;
    double _began = 0;
};

} // namespace tarnwick
