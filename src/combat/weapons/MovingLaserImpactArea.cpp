#include "combat/weapons/MovingLaserImpactArea.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"

namespace tarnwick
{

void MovingLaserImpactArea::Describe(TypeOf<MovingLaserImpactArea>& type)
{
    type.Base<NonMovingHammerMeleeArea>();
    type.Field("LaserRadius", &MovingLaserImpactArea::LaserRadius).AtLeast(0.01);
    type.Field("OriginPoint", &MovingLaserImpactArea::OriginPoint);
    type.Field("LaserTip", &MovingLaserImpactArea::LaserTip);
    type.Field("IsBeingFired", &MovingLaserImpactArea::IsBeingFired);
}

void MovingLaserImpactArea::SetDamageActive(bool value)
{
    NonMovingHammerMeleeArea::SetDamageActive(value);
    if (value)
        _hasStartedRayCasting = false;
}

void MovingLaserImpactArea::OnBodyPartDamageEvaluationStarted()
{
    if (_hasStartedRayCasting && IsBeingFired)
        sweep();
    _hasStartedRayCasting = true;
    _lastLaserTipPoint = LaserTip->Position();
}

void MovingLaserImpactArea::sweep()
{
    const Vector3 origin = OriginPoint->Position();
    const Vector3 beam = LaserTip->Position() - origin, lastBeam = _lastLaserTipPoint - origin;
    const float arc = Cross(beam, lastBeam.Unit()).Length();
    constexpr float rounding = 0.0001f;
    const int casts = CutToInt(std::ceil(arc / (2 * LaserRadius) - rounding));
    for (int i = 1; i <= casts; ++i)
        touchAllAlong(Lerp(lastBeam, beam, static_cast<float>(i) / static_cast<float>(casts)));
}

void MovingLaserImpactArea::touchAllAlong(const Vector3& direction)
{
    const auto layers =
        static_cast<uint32_t>(PhysicsManager::GetBodyPartsLayerMask() | PhysicsManager::GetEnvironmentLayerMask());
    std::array<Hit, 128> buffer;
    const Cast beam = Cast::Along(OriginPoint->Position(), direction).Ball(LaserRadius).In(layers).WithTriggers();
    float wall = Cast::Unlimited;
    for (const Hit& hit : App::Current().Get<Physics>().All(beam, buffer))
    {
        if (hit.Distance > wall)
            return;
        if (Tags::IsEnvironment(hit.What().Tag))
            wall = hit.Distance;
        OnTriggerEnter(*hit.Who);
    }
}

} // namespace tarnwick
