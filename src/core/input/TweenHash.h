#pragma once
#include "engine/animation/Tween.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// The settings of a tween, as stored in data. See TweenMover.
struct TweenHash
{
    Ease EaseType = Ease::InQuad;
    float TimeToTravel = 1;
    /// Has no effect. Data files may still contain it.
    float Speed = -1;
    float Delay = 0;
    bool IsLocal = false;
    /// Runs in real time. The tween then always takes one second.
    bool IgnoreTimeScale = false;

    static void Describe(TypeOf<TweenHash>& type);

    float GetTotalTime() const { return TimeToTravel + Delay; }
    /// For code that starts a tween of its own.
    TweenSettings GetHash() const;
};

} // namespace tarnwick
