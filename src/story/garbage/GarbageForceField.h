#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "flow/SimpleAchievementEvent.h"

namespace tarnwick
{

class ArrowProjectile;
class FirstPersonMover;
class ParticleSystem;

/// Throws back players, and arrows at the robots that shot them. One is in front of the garbage chute and repels while
/// the chute is open; levels contain others. The server decides when it repels, and a ForcefieldRepulsionEvent shows it
/// on all peers.
class GarbageForceField : public Component
{
public:
    Vector3 RepulsionDirection;
    /// If set, the forward direction of this object is used instead.
    Ref<Object> RepulsionDirectionOverride;
    float RepulseMultiplier = 0;
    bool ReflectArrowsBack = false;
    bool DisableCommentary = false;
    /// Raised each time it repels somebody, unless it is None.
    SimpleAchievementEvent AchievementEvent{};
    Ref<ParticleSystem> ForcefieldRepulseVFX, ForcefieldDisableVFX;
    /// The visible parts of the field.
    std::vector<Ref<Object>> ForcefieldRenderers;
    bool RepulseOnlyClones = false;
    /// What the commentators say about it; may be empty.
    std::string RepulsedSpeech, ArrowRepulsedSpeech;

    static void Describe(TypeOf<GarbageForceField>& type);

    /// Makes the field visible, but without repelling anything.
    void ResetForcefield();
    void SetRepulsionEnabled(bool value) { _isRepulsionDisabled = !value; }
    /// Stops repelling immediately. The field flickers and disappears within a few seconds.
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
