#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class BaseBodyPart;
class ConveyorBelt;
class LegSolver;
class MechBodyPart;
class SpiderBodyBalancer;

/// A leg of a walker. It finds the ground for its foot. A leg that was cut stands on its stump, if that reaches the
/// ground.
class SpiderLegIKController : public Component
{
public:
    /// From the hip down. Never empty.
    std::vector<Ref<MechBodyPart>> LegParts;
    Ref<SpiderBodyBalancer> OwnerBody;
    Ref<LegSolver> IKSolver;
    /// The centre of the walker.
    Ref<Object> ObjectRootTransform;
    /// Where the foot should be. Its initial position defines the direction from the centre to the foot.
    Ref<Object> IKTarget;
    Ref<Object> FootTransform;
    /// Minimum distance between the foot and the centre.
    float IdealLegDistanceFromCenter = 0;
    /// How far the body can get ahead of a foot before the foot takes a step. With 0, the feet slide along.
    float StepLength = 0;
    float StepHeight = 0, StepDuration = 0;

    static void Describe(TypeOf<SpiderLegIKController>& type);

    bool IsGrounded(float groundBuffer) const;
    float GetDistanceToGround() const { return std::max(0.0f, _distanceToGround); }
    Vector3 GetFootTransformPosition() const { return FootTransform ? FootTransform->Position() : Position(); }
    ConveyorBelt* GetConveyorBeltFoundLastRaycast() const { return _conveyorBeltFoundLastRaycast; }
    bool HasLowerLegsAttached() const { return _hasLowerLegsAttached; }
    bool HasTakenDamage() const { return _hasEverTakenDamage; }
    bool IsStepping() const { return _step < 1; }
    void RefreshConnectionToBody();
    /// Cannot be undone.
    void SwitchOff();

    void OnStarted() override;
    void OnFrame() override;

private:
    void letGo();
    void refreshIKChain();
    Vector3 getProbeColumn(const Vector3& foot) const;
    /// Where the foot rests when the walker stands still.
    Vector3 home() const;
    void walk();

    Ref<BaseBodyPart> _rootParent;
    bool _shouldRefreshIKChainNextFrame = true;
    float _distanceToGround = 0;
    bool _hasLowerLegsAttached = false;
    bool _lastRaycastFoundGround = false;
    Ref<ConveyorBelt> _conveyorBeltFoundLastRaycast;
    bool _hasEverTakenDamage = false;

    /// Direction from the centre to where the foot rests, relative to the walker.
    float _homeYaw = 0;
    /// The step: where the foot started, where it stands or is moving to, and how much of the step is done (0..1).
    Vector3 _stepFrom, _stand;
    float _step = 1;
};

} // namespace tarnwick
