#include "engine/app/FramePacer.h"
#include <algorithm>
#include <cmath>
#include <utility>

namespace tarnwick
{

double FramePacer::Begin(double now)
{
    // Screens report their rates only roughly. So this limit is slightly above the screen's rate. It takes effect only
    // if the screen does not hold frames back after all, for example behind a hidden window.
    const double period = 1 / (_screenRate > 0 ? _screenRate : 60);
    const double least = _screenRate > 0 ? period * 0.98 : period;
    // Count from the time when this frame was due, so that late wake-ups do not add up. But do not hurry to catch up on
    // missed frames.
    _due = std::max(_due + least, now + least * 0.75);

    // A phone that slept for an hour must not advance the game by an hour.
    const double passed = std::min(1.0, now - std::exchange(_last, now));
    if (std::abs(passed - period) > period / 4)
        return passed;
    // Frames appear at even intervals, although they begin a little early or late. So movement must be even too, and
    // the difference is spread over the next frames.
    _owed += passed - period;
    const double repaid = _owed / 16;
    _owed -= repaid;
    return period + repaid;
}

double FramePacer::Freshen(double frame, double tick, double blend)
{
    constexpr double freshest = 0.8; // any later, a frame that begins early would get no tick
    const double most = std::abs(frame / tick - 1) < 0.01 ? 0.01 * frame : 0;
    return frame + std::clamp((freshest - blend) * tick, -most, most);
}

} // namespace tarnwick
