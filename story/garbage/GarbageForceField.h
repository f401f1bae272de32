#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "flow/SimpleAchievementEvent.h"

namespace tarnwick
{

class ArrowProjectile;
class FirstPersonMover;
class ParticleSystem;

/// Throws players back, and arrows at those who shot them. One stands before the garbage chute, and repels while that
/// is open; levels place others. The server decides, and all peers see and hear it by a ForcefieldRepulsionEvent.
class GarbageForceField : public Component
{
public:
    Vector3 RepulsionDirection;
    /// When set, its forward direction counts.
    Ref<Object> RepulsionDirectionOverride;
    float RepulseMultiplier = 0;
    bool ReflectArrowsBack = false;
    bool DisableCommentary = false;
    /// Dispatched with each throw, unless it is None.
    SimpleAchievementEvent AchievementEvent{};
    Ref<ParticleSystem> ForcefieldRepulseVFX, ForcefieldDisableVFX;
    /// What is seen of the field.
    std::vector<Ref<Object>> ForcefieldRenderers;
    bool RepulseOnlyClones = false;
    /// What commentators say about it; may be empty.
    std::string RepulsedSpeech, ArrowRepulsedSpeech;

    static void Describe(TypeOf<GarbageForceField>& type);

    /// Seen, and harmless.
    void ResetForcefield();
    void SetRepulsionEnabled(bool value) { _isRepulsionDisabled = !value; }
    /// Harmless at once; it flickers and goes out in some seconds.
    void DisableForcefieldWithAnimation();

    void OnTriggerEnter(Collider& other) override;

private:
    void repulse(FirstPersonMover& robot);
    void tryDeflectProjectile(ArrowProjectile& arrow);
    Routine hideForceField();

    bool _isRepulsionDisabled = false;
    Ref<FirstPersonMover> _lastCharacterRepulsed;
    double _timeOfLastRepulsion = -1000, _timeOfLastArrowRepulsionSpeech = -1000;
};

} // namespace tarnwick
