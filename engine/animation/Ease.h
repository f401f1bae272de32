#pragma once

namespace tarnwick
{

/// How something gets from 0 to 1. Files store the number. In: slowly at first. Out: slowly at last.
enum class Ease
{
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InSine,
    OutSine,
    InOutSine,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    Linear,
    Spring, ///< swings around the target before it rests there
    InBounce,
    OutBounce,
    InOutBounce,
    InBack,
    OutBack,
    InOutBack, ///< takes a run-up, passes the target
    InElastic,
    OutElastic,
    InOutElastic,
    Punch, ///< jumps out, swings and ends where it began
};

/// The curve at `t` in 0..1. It begins at 0 and ends at 1 (Punch at 0) and may pass both on the way.
float EaseAt(Ease ease, float t);

} // namespace tarnwick
