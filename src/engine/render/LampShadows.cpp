#include "engine/render/LampShadows.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include <algorithm>

namespace tarnwick
{

namespace
{
Bounds litBy(const Light& lamp)
{
    Bounds box = Bounds::Around(lamp.Position(), {});
    float aside = 1;
    if (lamp.Kind == Light::Form::Spot)
    {
        box.Add(lamp.Position() + lamp.Forward() * lamp.Range);
        aside = std::min(aside, std::tan(lamp.HalfCone()));
    }
    box.Grow(lamp.Range * aside);
    return box;
}
} // namespace

void LampShadows::Choose(std::span<Light* const> lamps, const Camera& camera, float seconds)
{
    constexpr float secondsToFade = 0.3f;
    /// Another lamp must be this many times stronger to replace a chosen one.
    constexpr float lead = 1.25f;
    const auto casterOf = [&](const Light* lamp) { return std::ranges::find(_casters, lamp, &Caster::Lamp); };
    const std::vector<const Light*> before = std::exchange(_wanted, {});
    _areWanted = false;
    for (const Light* lamp : lamps)
    {
        if (lamp->Kind == Light::Form::Sun || lamp->ShadowStrength <= 0)
            continue;
        _areWanted = true;
        if (lamp->Intensity > 0 && lamp->Range > 0 && camera.Sees(litBy(*lamp)))
            _wanted.push_back(lamp);
    }
    const auto rank = [&](const Light* lamp)
    {
        const float worth = lamp->WorthFrom(camera.Position()) * (casterOf(lamp) != _casters.end() ? lead : 1);
        return std::pair(lamp->Kind == Light::Form::Spot, worth);
    };
    std::ranges::stable_sort(_wanted, std::greater(), rank);

    const auto first = std::span(_wanted).first(std::min(_wanted.size(), _casters.size()));
    for (Caster& caster : _casters)
    {
        const float step = seconds / secondsToFade;
        if (std::ranges::count(first, caster.Lamp) > 0)
            caster.Share = std::min(1.0f, caster.Share + step);
        else if (caster.Share -= step; caster.Share <= 0 || std::ranges::count(_wanted, caster.Lamp) == 0)
            caster = {};
    }
    for (const Light* lamp : first)
        if (const auto free = casterOf(nullptr); free != _casters.end() && casterOf(lamp) == _casters.end())
            // A lamp that has just come into view starts with its full shadow, because nobody has seen it without.
            *free = {lamp, std::ranges::count(before, lamp) > 0 ? 0.0f : 1.0f};
}

} // namespace tarnwick
