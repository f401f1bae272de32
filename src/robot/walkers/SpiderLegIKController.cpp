/*
 * Keeps one foot of a walker on the ground, either sliding it along or moving it in steps. Each
 * frame it rebuilds the bone chain if a hit asked for that, casts a ray down the column that
 * getProbeColumn picks, stores what the ray found, and lets walk place IKTarget. IsGrounded and
 * GetDistanceToGround report the stored result, and the leg asks OwnerBody whether it may step.
 * Once letGo has run, the leg stays out of use.
 */
#include "robot/walkers/SpiderLegIKController.h"
#include "core/util/PhysicsManager.h"
#include "engine/animation/LegSolver.h"
#include "level/hazards/ConveyorBelt.h"
#include "robot/body/MechBodyPart.h"
#include "robot/walkers/SpiderBodyBalancer.h"

namespace tarnwick
{

namespace
{
// The ray normally starts 5 above the foot and is 30 long, so it finds ground up to 25 below the
// foot.
constexpr float footProbeHeight = 5, footProbeLength = 30;
/// Extra height for feet on conveyor belts, which have a rim.
constexpr float aboveBelt = 0.2f;
} // namespace

void SpiderLegIKController::Describe(TypeOf<SpiderLegIKController>& type)
{
    type.Field("LegParts", &SpiderLegIKController::LegParts);
    type.Field("OwnerBody", &SpiderLegIKController::OwnerBody);
    type.Field("IKSolver", &SpiderLegIKController::IKSolver);
    type.Field("ObjectRootTransform", &SpiderLegIKController::ObjectRootTransform);
    type.Field("IKTarget", &SpiderLegIKController::IKTarget);
    type.Field("FootTransform", &SpiderLegIKController::FootTransform);
    type.Field("IdealLegDistanceFromCenter", &SpiderLegIKController::IdealLegDistanceFromCenter);
    type.Field("StepLength", &SpiderLegIKController::StepLength);
    type.Field("StepHeight", &SpiderLegIKController::StepHeight);
    type.Field("StepDuration", &SpiderLegIKController::StepDuration);
}

void SpiderLegIKController::OnStarted()
{
    _rootParent = LegParts.at(0)->GetRootParent();
    auto onHit = [this](int, const Vector3&, Character*, DamageSourceType)
    {
        if (OwnerBody)
            OwnerBody->OnLegDamaged();
        // The chain is rebuilt in the next OnFrame, so several hits before it cost one rebuild.
        _hasEverTakenDamage = _shouldRefreshIKChainNextFrame = true;
    };
    for (MechBodyPart* part : LegParts)
        if (part)
            part->BodyPartDamaged.Add({*this, onHit});
    _hasLowerLegsAttached = true;
    if (!ObjectRootTransform || !IKTarget)
        return;
    // Stored relative to the walker, so that home() turns with it. If the walker faces 90 degrees
    // and the target lies at 135, this is 45; once the walker faces 180, home() looks along 225.
    _homeYaw =
        DeltaAngle(ObjectRootTransform->Euler().Y, YawOf(IKTarget->Position() - ObjectRootTransform->Position()));
    _stand = _stepFrom = home();
    _stand.Y = _stepFrom.Y = IKTarget->Position().Y;
}

bool SpiderLegIKController::IsGrounded(float groundBuffer) const
{
    // After a ray that found nothing, _distanceToGround still holds an older value, so it only
    // counts together with _lastRaycastFoundGround.
    return _hasLowerLegsAttached && _lastRaycastFoundGround && GetDistanceToGround() <= groundBuffer &&
           Self().IsActive();
}

// --- Where the foot stands ---

void SpiderLegIKController::OnFrame()
{
    if (std::exchange(_shouldRefreshIKChainNextFrame, false))
        refreshIKChain();
    if (!_hasLowerLegsAttached || !FootTransform || !ObjectRootTransform || !IKTarget)
        return;
    const Vector3 foot = FootTransform->Position(), column = getProbeColumn(foot);
    const bool isUnderRoof = OwnerBody && OwnerBody->HasHeadHitCeilingRecently();
    // Under a ceiling, a ray from 5 above the foot could start above the roof and take that for
    // the floor, so it starts at the height of the head probe.
    const float height = isUnderRoof ? OwnerBody->HeadRaycastPosition->Position().Y : foot.Y + footProbeHeight;
    const Hit ground =
        PhysicsManager::FindWallOrFloor(Cast::Along({column.X, height, column.Z}, -Vector3::Up(), footProbeLength));
    _lastRaycastFoundGround = static_cast<bool>(ground);
    _conveyorBeltFoundLastRaycast = ground ? ground.What().Find<ConveyorBelt>() : Found<ConveyorBelt>();
    if (!ground)
        return;
    _stand = ground.Point + Vector3::Up() * (_conveyorBeltFoundLastRaycast ? aboveBelt : 0);
    // A step keeps the distance from before it, so lifting the foot does not make IsGrounded
    // false. The subtraction undoes the raised start: a hit 7 below it means that the foot is 2
    // above the ground.
    if (!IsStepping())
        _distanceToGround = isUnderRoof ? std::abs(foot.Y - ground.Point.Y) : ground.Distance - footProbeHeight;
    walk();
}

Vector3 SpiderLegIKController::home() const
{
    const Object& middle = *ObjectRootTransform;
    return middle.Position() + Quaternion::AroundAxis(middle.Euler().Y + _homeYaw, Vector3::Up()) * Vector3::Forward() *
                                   IdealLegDistanceFromCenter;
}

Vector3 SpiderLegIKController::getProbeColumn(const Vector3& foot) const
{
    // A stepping foot aims ahead of its rest position by the way the body covers in half a step:
    // at speed 4 and a duration of 0.5, that is 1. It is worked out anew each frame, so the
    // landing point follows the body.
    if (StepLength > 0)
        return IsStepping() ? home() + (OwnerBody ? OwnerBody->GetVelocity().Flat() * (StepDuration / 2) : Vector3())
                            : _stand;
    const Vector3 middle = ObjectRootTransform->Position(), offset = (foot - middle).Flat();
    // Sliding feet are only pushed outwards. With an ideal distance of 3, a foot at 1 is probed at
    // 3, and a foot at 4 stays where it is.
    return offset.Length() < IdealLegDistanceFromCenter ? middle + offset.Unit() * IdealLegDistanceFromCenter : foot;
}

void SpiderLegIKController::walk()
{
    if (!IsStepping() && StepLength > 0 && Distance(_stand.Flat(), home().Flat()) > StepLength &&
        (!OwnerBody || OwnerBody->MayStep(*this)))
    {
        _stepFrom = _stand;
        _step = 0;
    }
    if (!IsStepping())
        return IKTarget->SetPosition(_stand);
    _step = std::min(1.0f, _step + Time().Delta / StepDuration);
    // A parabola that is 0 at both ends and reaches StepHeight halfway. At a quarter of the step
    // it is 4 * 0.25 * 0.75, or 0.75 of StepHeight.
    const float lift = 4 * _step * (1 - _step) * StepHeight;
    IKTarget->SetPosition(Lerp(_stepFrom, _stand, _step) + Vector3::Up() * lift);
}

// --- Damaged legs ---

void SpiderLegIKController::letGo()
{
    // Only OnStarted sets this to true, so the leg cannot be attached again.
    _hasLowerLegsAttached = false;
    if (IKSolver)
        IKSolver->SetEnabled(false);
}

void SpiderLegIKController::SwitchOff()
{
    SetEnabled(false);
    if (IKSolver)
        IKSolver->SetEnabled(false);
}

// One part that still hangs on the body is enough to keep the leg; refreshIKChain then finds the
// stump.
void SpiderLegIKController::RefreshConnectionToBody()
{
    if (_hasLowerLegsAttached && std::ranges::none_of(LegParts, [this](const MechBodyPart* part)
                                                      { return part && part->IsConnectedToRootParent(_rootParent); }))
        letGo();
}

void SpiderLegIKController::refreshIKChain()
{
    if (!_hasLowerLegsAttached || !IKSolver)
        return;
    bool stands = false;
    for (const MechBodyPart* part : LegParts)
    {
        // Only a part with nothing attached below it can be the stump. If several qualify, the
        // last one in LegParts gets the foot.
        if (!part || !FootTransform || !part->Self().IsActive() || !part->IsConnectedToRootParent(_rootParent) ||
            part->HasAnyConnectionToChildBodyParts())
            continue;
        if (const std::optional<Vector3> stump = part->GetWorldPositionOfMinLocalY())
        {
            FootTransform->SetPosition(*stump);
            FootTransform->SetParent(part->Self().Parent());
            stands = true;
        }
    }
    if (!stands)
        return letGo();
    std::vector<Ref<Object>> chain;
    // The chain ends at the bone that now holds the foot. If the bones are A, B, C and the foot,
    // and the foot was moved under B, the chain becomes A, B, foot.
    for (const Ref<Object>& bone : IKSolver->Bones)
    {
        if (bone == FootTransform)
            break;
        chain.push_back(bone);
        if (bone == FootTransform->Parent())
            break;
    }
    chain.push_back(FootTransform);
    IKSolver->SetChain(std::move(chain));
    IKSolver->SetEnabled(true);
}

} // namespace tarnwick
