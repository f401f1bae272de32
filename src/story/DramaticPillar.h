#pragma once
#include "core/input/TweenHash.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;
class ParticleSystem;
class TwoPositionMover;

/// Called by animations. Lifts the nearest enemy into view, lets it fly off the top, and sinks back.
class DramaticPillar : public Component
{
public:
    Ref<TwoPositionMover> PillarMover;
    Ref<ParticleSystem> ReleaseParticleSystem;
    /// Used for the fast way up.
    TweenHash AlreadySeenOverrideHash;

    static void Describe(TypeOf<DramaticPillar>& type);

    void GrabNearestEnemyAndStartMoving() { lift(nullptr); }
    /// For players who have seen it before.
    void GrabNearestEnemyAndStartMovingQuickly() { lift(&AlreadySeenOverrideHash); }

private:
    void lift(const TweenHash* hash);
    void release();
    void sink();

    Ref<Character> _characterOnPillar;
};

} // namespace tarnwick
