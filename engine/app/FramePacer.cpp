#include "engine/app/FramePacer.h"
#include <algorithm>
#include <cmath>
#include <utility>

namespace tarnwick
{

double FramePacer::Begin(double now)
{
    // Screens name their rates roughly. The limit lies just above, so that it counts only where the screen holds
    // nobody back after all, as behind a hidden window.
    const double period = 1 / (_screenRate > 0 ? _screenRate : 60);
    const double least = _screenRate > 0 ? period * 0.98 : period;
    // Counted from when it was due, so that waking late does not add up; but what was missed is not hurried after.
    _due = std::max(_due + least, now + least * 0.75);

    // A phone that slept for an hour did not play for an hour.
    const double passed = std::min(1.0, now - std::exchange(_last, now));
    if (std::abs(passed - period) > period / 4)
        return passed;
    // Pictures appear evenly although frames begin a little early or late; so must what moves in them.
    _owed += passed - period;
    const double repaid = _owed / 16;
    _owed -= repaid;
    return period + repaid;
}

} // namespace tarnwick
