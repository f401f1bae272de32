#pragma once
#include "engine/animation/Tween.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// How something glides, set in data by whoever starts it; see TweenMover.
struct TweenHash
{
    Ease EaseType = Ease::InQuad;
    float TimeToTravel = 1;
    /// Without effect; data may hold it.
    float Speed = -1;
    float Delay = 0;
    bool IsLocal = false;
    /// Runs on real time, and then always for one second.
    bool IgnoreTimeScale = false;

    static void Describe(TypeOf<TweenHash>& type);

    float GetTotalTime() const { return TimeToTravel + Delay; }
    /// For those who start a tween of their own.
    TweenSettings GetHash() const;
};

} // namespace tarnwick
