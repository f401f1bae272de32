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

/// A leg of a walker: it finds the ground for its foot. What is left of a leg that was cut stands on its stump, if that
/// reaches so far.
class SpiderLegIKController : public Component
{
public:
    /// From the hip down; never empty.
    std::vector<Ref<MechBodyPart>> LegParts;
    Ref<SpiderBodyBalancer> OwnerBody;
    Ref<LegSolver> IKSolver;
    /// The middle of the walker.
    Ref<Object> ObjectRootTransform;
    /// Where the foot is to be. At first it says in which direction from the middle that is.
    Ref<Object> IKTarget;
    Ref<Object> FootTransform;
    /// Feet come no nearer.
    float IdealLegDistanceFromCenter = 0;
    /// So far the body gets ahead of a foot before that takes a step. 0: feet slide along.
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
    /// For good.
    void SwitchOff();

    void OnStarted() override;
    void OnFrame() override;

private:
    void letGo();
    void refreshIKChain();
    Vector3 getProbeColumn(const Vector3& foot) const;
    /// Where the foot rests when the walker stands.
    Vector3 home() const;
    void walk();

    Ref<BaseBodyPart> _rootParent;
    bool _shouldRefreshIKChainNextFrame = true;
    float _distanceToGround = 0;
    bool _hasLowerLegsAttached = false;
    bool _lastRaycastFoundGround = false;
    Ref<ConveyorBelt> _conveyorBeltFoundLastRaycast;
    bool _hasEverTakenDamage = false;

    /// From the middle to where the foot rests, as the walker sees it.
    float _homeYaw = 0;
    /// The step: where the foot comes from, where it stands or goes, and how far it is.
    Vector3 _stepFrom, _stand;
    float _step = 1;
};

} // namespace tarnwick
