/*
 * Moves whatever a platform meets on its way, as its trigger volumes report it. Both volumes run
 * through ActionOnEachFixedUpdate, which turns the colliders inside into components and hands them
 * to ActionOnEachObject. For robots, that step only tells the mover which platform ran into it.
 * For loose pieces, it only gathers them, and OnPhysicsStep then carries them along or passes
 * those below the platform to clearAway.
 */
#include "level/hazards/PlatformCarriers.h"
#include "core/util/CacheManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "engine/world/RefValue.h"
#include "level/hazards/MovingPlatform.h"
#include "level/hazards/PlatformUnderside.h"
#include "robot/body/SeveredBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

namespace
{
/// True if the robot is in the way of the moving side. A side that slides past the robot or moves away from it must not
/// hold it back.
bool runsInto(const Vector3& robot, const Object& pusher, const Vector3& way)
{
    Bounds sides;
    for (const Collider* side : pusher.All<Collider>())
        sides.Add(side->Box());
    const Vector3 outwards = (robot - sides.ClosestPoint(robot)).Flat();
    // A zero distance means that the robot is inside the box or straight above or below it, which
    // counts as in the way. Otherwise, the limit of 0.1 accepts about 84 degrees to either side of
    // the direction of travel. If the platform moves along X, a robot beside it in Z gives 0 and
    // is left alone.
    return outwards == Vector3() || Dot(outwards.Unit(), way.Flat().Unit()) > 0.1f;
}
} // namespace

void MovingPlatformCharacterPusher::Describe(TypeOf<MovingPlatformCharacterPusher>& type)
{
    type.Field("MovingPlatform", &MovingPlatformCharacterPusher::MovingPlatform);
}

FirstPersonMover* MovingPlatformCharacterPusher::GetObjectFromCollider(Collider& otherCollider)
{
    return CacheManager::GetFirstPersonMover(otherCollider.Self());
}

void MovingPlatformCharacterPusher::ActionOnEachObject(FirstPersonMover& mover)
{
    if (MovingPlatform &&
        runsInto(mover.Position(), Self(), MovingPlatform->GetMoveVelocityPerFrameDelta(Time().ServerTime())))
        mover.SetMovingPlatformCollidedWithThisFrame(*MovingPlatform);
}

void MovingPlatformCharacterPusher::OnPhysicsStep()
{
    if (!MovingPlatform || MovingPlatform->IsCurrentlyMoving())
        ActionOnEachFixedUpdate();
}

void PlatformMoveArea::Describe(TypeOf<PlatformMoveArea>& type)
{
    type.Field("MovingPlatform", &PlatformMoveArea::MovingPlatform);
}

GarbageTarget* PlatformMoveArea::GetObjectFromCollider(Collider& otherCollider)
{
    return GarbageTarget::Of(otherCollider);
}

void PlatformMoveArea::ActionOnEachObject(GarbageTarget& garbageTarget)
{
    // A piece with several colliders is reported once for each of them. Without this check, it
    // would be moved several times in one step.
    if (std::ranges::find(_garbageMoved, &garbageTarget) == _garbageMoved.end())
        _garbageMoved.push_back(&garbageTarget);
}

void PlatformMoveArea::OnPhysicsStep()
{
    if (!TheSession().IsConnected() || !MovingPlatform || !MovingPlatform->MovesInFrame(Time().ServerFrame))
        return;
    // These are plain pointers, so none may be kept from an earlier step, in which its piece may
    // have been destroyed.
    _garbageMoved.clear();
    ActionOnEachFixedUpdate();
    const Vector3 way = MovingPlatform->GetMoveVelocityPerFrameDelta(Time().ServerTime());
    for (GarbageTarget* piece : _garbageMoved)
    {
        const FirstPersonMover* robot = CacheManager::GetFirstPersonMover(piece->Self());
        if (piece->State == GarbageState::BeingSorted || (robot && robot->IsAlive()))
            continue; // living robots move themselves
        const RigidBody* body = piece->Find<RigidBody>();
        const Vector3 middle = body ? body->CentreOfMass() : piece->Position();
        // The centre of mass decides: a piece counts as below only if the whole underside is above
        // its middle. Any other piece moves by the platform's own step.
        if (PlatformUnderside(*MovingPlatform).IsAbove(middle))
            clearAway(piece->Self(), middle);
        else
            piece->Self().SetPosition(piece->Position() + way);
    }
}

void PlatformMoveArea::clearAway(Object& piece, const Vector3& middle) const
{
    constexpr float radius = 1, headroom = 0.5f;
    // The box starts as a single point, so a piece without solid colliders still has a valid foot
    // and a height of 0.5, which is the headroom alone.
    Bounds box{middle, middle};
    for (const Collider* collider : piece.AllBelow<Collider>())
        if (collider->IsActiveAndEnabled() && !collider->IsTrigger())
            box.Add(collider->Box());
    const Vector3 foot(middle.X, box.Min.Y, middle.Z);
    const float height = box.Size().Y + headroom;
    const int frame = Time().ServerFrame;
    const PlatformUnderside underside(*MovingPlatform);
    // A zero way out can mean that there is no danger yet or that there is no room. ComesDownOn
    // tells the two apart, so a piece is only removed when the platform really reaches it.
    if (const Vector3 aside = underside.GetWayOutFromBelow(foot, radius, height, frame); aside != Vector3())
        piece.SetPosition(piece.Position() + aside);
    else if (!underside.ComesDownOn(foot, radius, height, frame))
        return;
    else if (SeveredBodyPart* severed = piece.Find<SeveredBodyPart>())
        severed->Remove();
    else
        piece.Destroy();
}

} // namespace tarnwick
