#pragma once
#include "engine/world/App.h"
#include <cmath>

// The pilot's hands, eyes and reactions are equally fast at every frame rate.
namespace tarnwick
{

/// The length of the last frame in sixtieths of a second.
inline float SixtiethsOfFrame() { return Time().UnscaledDelta * 60; }

/// True in one frame of each such span of time, or as much later.
inline bool IsTimeFor(double every, double later = 0)
{
    const double now = Time().UnscaledNow - later;
    return std::floor(now / every) > std::floor((now - Time().UnscaledDelta) / every);
}

/// How long the next press lasts. Some people only tap a button, others push it.
inline double SecondsOfPress(Random& chance) { return chance.Float(0.05f, 0.4f); }

} // namespace tarnwick
