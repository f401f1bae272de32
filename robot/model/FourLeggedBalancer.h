#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class BaseBodyPart;
class MechBodyPart;

/// Lets a robot with four legs stand on what is left of them: it tilts the robot until its feet are level, and keeps
/// the lowest on the ground. It stands on the object of the legs, and ends with the robot's life.
class FourLeggedBalancer : public Component
{
public:
    /// Its parent is the robot.
    Ref<Object> CharacterModelTransform;
    std::vector<Ref<MechBodyPart>> FrontRightLegParts, FrontLeftLegParts, BackRightLegParts, BackLeftLegParts;
    /// What it rests on where nothing of a leg is left.
    Ref<Object> FrontRightSeveredFallback, FrontLeftSeveredFallback, BackRightSeveredFallback, BackLeftSeveredFallback;
    float MaxAngleToRotate = 30;
    /// The share of its tilt that it makes up for in a second: for so many seconds after a leg was hit, and otherwise.
    float RotationMultiplierAfterDamage = 0, WaitBeforeReturningToidle = 0, RotationMultiplierIdle = 0;

    static void Describe(TypeOf<FourLeggedBalancer>& type);

    void SetEnabledFromManualAnimation(bool isEnabled);
    /// Straight below that place; zero when nothing is there.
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
