#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class ParticleSystem;
class TwoPositionMover;

/// Lifts the nearest enemy into view, lets it fly off its top and sinks back, when an animation tells it to.
class DramaticPillar : public Component
{
public:
    Ref<TwoPositionMover> PillarMover;
    Ref<ParticleSystem> ReleaseParticleSystem;
    /// Of the quick way up.
    TweenHash AlreadySeenOverrideHash;

    static void Describe(TypeOf<DramaticPillar>& type);

    void GrabNearestEnemyAndStartMoving() { lift(nullptr); }
    /// For those who have seen it before.
    void GrabNearestEnemyAndStartMovingQuickly() { lift(&AlreadySeenOverrideHash); }

private:
    void lift(const TweenHash* hash);
    void release();
    void sink();

    Ref<Character> _characterOnPillar;
};

} // namespace tarnwick
