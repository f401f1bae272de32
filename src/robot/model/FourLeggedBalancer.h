#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class BaseBodyPart;
class MechBodyPart;

/// Lets a four-legged robot stand on what is left of its legs. It tilts the robot until its feet are level, and keeps
/// the lowest foot on the ground. It sits on the object of the legs, and destroys itself when the robot dies.
class FourLeggedBalancer : public Component
{
public:
    /// The robot's model. Its parent must be the robot.
    Ref<Object> CharacterModelTransform;
    std::vector<Ref<MechBodyPart>> FrontRightLegParts, FrontLeftLegParts, BackRightLegParts, BackLeftLegParts;
    /// Used instead of a foot if nothing is left of the leg.
    Ref<Object> FrontRightSeveredFallback, FrontLeftSeveredFallback, BackRightSeveredFallback, BackLeftSeveredFallback;
    float MaxAngleToRotate = 30;
    /// Fraction of the tilt that is corrected per second. The first one applies for WaitBeforeReturningToidle seconds
    /// after a leg was hit, the last one at all other times.
    float RotationMultiplierAfterDamage = 0, WaitBeforeReturningToidle = 0, RotationMultiplierIdle = 0;

    static void Describe(TypeOf<FourLeggedBalancer>& type);

    void SetEnabledFromManualAnimation(bool isEnabled);
    /// Returns the ground straight below `origin`, or zero if there is none.
    static Vector3 GetGroundPlantLocation(const Vector3& origin);

    void OnStarted() override;
    void OnFrame() override;

private:
    Vector3 findFoot(const std::vector<Ref<MechBodyPart>>& leg, const Object* fallback) const;

    Ref<BaseBodyPart> _rootParent;
    double _timeToReturnToIdle = 0;
    bool _isActive = false;
};

} // namespace tarnwick
