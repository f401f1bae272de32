/*
 * Computes easing curves from one "In" formula for each family. EaseAt splits the number of an
 * ease into family and form, and shaped derives the "Out" and "InOut" forms by mirroring. The
 * arithmetic depends on the order of the enum.
 */
#include "engine/animation/Ease.h"
#include "engine/base/Maths.h"

namespace tarnwick
{

namespace
{
constexpr float runUp = 1.70158f; // makes Back overshoot by a tenth

float power(float t, int exponent)
{
    float result = t;
    while (--exponent > 0)
        result *= t;
    return result;
}

/// The "In" form of each family. The other two forms are derived from it.
float in(int family, float t)
{
    switch (family)
    {
    case 0:
    case 1:
    case 2:
    case 3:
        return power(t, family + 2);
    case 4:
        return 1 - std::cos(t * Pi / 2);
    case 5:
        // Since 2^10 - 1 is 1023, this runs from 0 to 1.
        return (std::exp2(10 * t) - 1) / 1023;
    default:
        return 1 - std::sqrt(1 - t * t);
    }
}

float outBounce(float t)
{
    // Four parabolas, each lower than the one before.
    constexpr float steepness = 7.5625f, unit = 1 / 2.75f;
    constexpr float middles[] = {0, 1.5f * unit, 2.25f * unit, 2.625f * unit},
                    floors[] = {0, 0.75f, 0.9375f, 0.984375f};
    int bounce = t < unit ? 0 : t < 2 * unit ? 1 : t < 2.5f * unit ? 2 : 3;
    float from = t - middles[bounce];
    return steepness * from * from + floors[bounce];
}

float swinging(int family, float t)
{
    switch (family)
    {
    case 0:
        // Mirrored, because shaped expects the "In" form and mirrors it back for "Out".
        return 1 - outBounce(1 - t);
    case 1:
        return t * t * ((runUp + 1) * t - runUp);
    default:
        return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * Pi / 0.3f);
    }
}

template <class In>
float shaped(In in, int form, float t)
{
    switch (form)
    {
    case 0:
        return in(t);
    case 1:
        return 1 - in(1 - t);
    default:
        // Two halves at half size. For a square at 0.75, this is 1 - 0.25 / 2 = 0.875.
        return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
}
} // namespace

float EaseAt(Ease ease, float t)
{
    if (t <= 0)
        return 0;
    if (t >= 1)
        return ease == Ease::Punch ? 0.0f : 1.0f;
    // Each family has three forms in a row: InOutCubic is 5, so its family is 5 / 3 = 1 and its
    // form 5 % 3 = 2.
    int number = static_cast<int>(ease);
    if (ease < Ease::Linear)
        return shaped([&](float x) { return in(number / 3, x); }, number % 3, t);
    if (ease >= Ease::InBounce && ease < Ease::Punch)
    {
        int rest = number - static_cast<int>(Ease::InBounce);
        return shaped([&](float x) { return swinging(rest / 3, x); }, rest % 3, t);
    }
    if (ease == Ease::Spring)
        return 1 - std::cos(4.5f * Pi * t) * std::pow(1 - t, 2.2f);
    // The factor 1 - t lets the swing fade to 0.
    if (ease == Ease::Punch)
        return std::exp2(-10 * t) * std::sin(t * 2 * Pi / 0.3f) * (1 - t);
    return t;
}

} // namespace tarnwick
