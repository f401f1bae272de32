#pragma once

namespace tarnwick
{

/// The progress of a value from 0 to 1. Files store the number. "In" starts slowly; "Out" ends slowly.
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
    Spring, ///< swings around the target before it comes to rest
    InBounce,
    OutBounce,
    InOutBounce,
    InBack,
    OutBack,
    InOutBack, ///< moves back a little first, and overshoots the target
    InElastic,
    OutElastic,
    InOutElastic,
    Punch, ///< jumps out, swings, and ends where it began
};

/// Returns the curve's value at `t` in 0..1. It starts at 0 and ends at 1 (Punch ends at 0), and may go beyond both in
/// between.
float EaseAt(Ease ease, float t);

} // namespace tarnwick
