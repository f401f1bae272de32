#pragma once
#include "combat/weapons/NonMovingHammerMeleeArea.h"

namespace tarnwick
{

/// A laser beam that is swung. Its far end moves too fast for a trigger, so it searches the whole angle that it has
/// passed.
class MovingLaserImpactArea : public NonMovingHammerMeleeArea
{
public:
    float LaserRadius = 0.5f;
    /// Start and end of the beam.
    Ref<Object> OriginPoint, LaserTip;
    bool IsBeingFired = false;

    static void Describe(TypeOf<MovingLaserImpactArea>& type);
    void SetDamageActive(bool value) override;

protected:
    void OnBodyPartDamageEvaluationStarted() override;

private:
    void sweep();
    void touchAllAlong(const Vector3& direction);

    Vector3 _lastLaserTipPoint;
    bool _hasStartedRayCasting = false;
};

} // namespace tarnwick
