#include "robot/character/PlayerCameraMover.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/render/Camera.h"
#include "flow/ArenaLiftManager.h"
#include "flow/lift/ArenaLift.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "robot/character/camera/BodyHeights.h"

namespace tarnwick
{

namespace
{
constexpr float secondsBetweenSurveys = 0.175f;
/// Whoever leaves a small room sooner has only passed a lock or a doorway.
constexpr float secondsInPassing = 0.8f, secondsToLookDown = 0.4f;
/// At a wall, the view takes this long to turn when its player takes up a bow or puts it away.
constexpr float secondsToAim = 0.4f;
/// The lift's shaft ends so far below the arena that the camera can already look over its edge.
constexpr float endOfShaft = 4;
/// A camera that sees this point has enough room to see the wreck below it, and no floor is in the way.
constexpr float aboveWreck = 0.5f;
/// From the middle of a wreck to its hands and feet.
constexpr float reachOfWreck = 1.6f;
} // namespace

void PlayerCameraMover::Describe(TypeOf<PlayerCameraMover>& type)
{
    type.Field("CenteredCameraRoot", &PlayerCameraMover::CenteredCameraRoot);
    type.Field("CameraRoot", &PlayerCameraMover::CameraRoot);
    type.Field("ShortenedDistanceAddition", &PlayerCameraMover::ShortenedDistanceAddition);
    type.Field("PositionYChangePerDistance", &PlayerCameraMover::PositionYChangePerDistance);
    type.Field("MinDistanceFromCenter", &PlayerCameraMover::MinDistanceFromCenter);
    type.Field("WideningAtWall", &PlayerCameraMover::WideningAtWall).AtLeast(0);
    type.Field("TweenMover", &PlayerCameraMover::TweenMover);
}

void PlayerCameraMover::OnStarted()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!events)
        return;
    events->AddEventListener(GlobalEvents::PlayerGrabbedForUpgrade, this,
                             &PlayerCameraMover::onPlayerGrabbedForUpgrade);
    events->AddEventListener(GlobalEvents::PlayerReleasedFromUpgradeGrip, this,
                             &PlayerCameraMover::onPlayerReleasedFromUpgradeGrip);
}

/// Forgets where it was, because the camera is elsewhere for a while.
void PlayerCameraMover::rest()
{
    _lastView.reset();
    _nearest.Reset();
    _sight.Restore();
}

void PlayerCameraMover::OnLateFrame()
{
    if (!CenteredCameraRoot)
        CenteredCameraRoot = CameraRoot; // a dead robot is removed before the camera stops circling the place
    if ((_isPlayerHeldForUpgrade && !_flight) || PhotoManager::Instance()->IsInPhotoMode() || !CenteredCameraRoot ||
        !CameraRoot || !Self().Parent())
        return rest();
    // Uses the poses that are drawn, between two ticks, so that the picture does not tremble.
    const Matrix& boom = Self().Parent()->Drawn();
    _size = boom.X.Length();
    _wreck.Update(*CameraRoot, isRobotDead());
    const Camera* camera = Find<Camera>();
    if (camera)
        lookAround(*camera, boom.Origin);
    // Unlike the hips themselves, this point does not sway while the robot runs.
    const Vector3 hips = CameraRoot->Drawn().Origin - Vector3(0, FromHeadToHips * _size, 0),
                  target = _wreck.CanReachWreck() ? middle() + Vector3(0, aboveWreck * _size, 0) : hips;
    const bool isInShaft = isInMovingLift(),
               mayLookThroughWalls = !isInShaft && !isInLiftBelow() && !_wreck.HasWreck(); // it sees a wreck from above
    const Vector3 offset = _nearest.Follow({.Target = target,
                                            .Boom = boom,
                                            .Carrier = CameraRoot->Parent(),
                                            .Scenery = &_scenery,
                                            .IsInShaft = isInShaft,
                                            .MayLookThroughWalls = mayLookThroughWalls,
                                            .IsAiming = isAiming(),
                                            .Reach = _wreck.CanReachWreck() ? reachOfWreck * _size : 0,
                                            .Gap = ShortenedDistanceAddition,
                                            .Nearest = MinDistanceFromCenter * _size},
                                           Time().UnscaledDelta);
    _aiming = MoveTowards(_aiming, isAiming(), Time().UnscaledDelta / secondsToAim);
    _inSmallRoomFor =
        MoveTowards(_inSmallRoomFor, _isInSmallRoom ? secondsInPassing + secondsToLookDown : 0, Time().UnscaledDelta);
    const bool isMoved = offset != Vector3() || _inSmallRoomFor > secondsInPassing;
    if (_flight || isMoved || !_lastView || _lastView->IsMoved) // otherwise it may be shaking
    {
        Self().SetLocalPosition(offset);
        keepRobotInPicture(boom);
    }
    if (_flight)
        return flyOn(boom);
    if (camera)
        _sight.Keep(_drawn, *camera, visibleParts(boom.X.Unit()), _nearest.LooksThrough(), _nearest.Next());
    _lastView = {CameraRoot->Position(), CameraRoot->Euler(), isMoved};
}

/// True in a room as small as a lift's cabin.
bool PlayerCameraMover::isInSmallRoom() const
{
    constexpr float farthest = 20, smallRoom = 54;
    constexpr int directions = 8;
    float room = 0;
    for (int i = 0; i < directions; ++i)
    {
        const Vector3 way =
            Quaternion::FromEuler({0, 360.0f / directions * static_cast<float>(i), 0}) * Vector3::Forward();
        const Hit wall =
            PhysicsManager::FindWallOrFloor(Cast::Along(CameraRoot->Drawn().Origin, way, farthest * _size));
        room += wall.Who ? wall.Distance / _size : farthest;
    }
    return room < smallRoom;
}

/// Close to its robot, the camera sees wider. It looks down or up as far as necessary.
void PlayerCameraMover::keepRobotInPicture(const Matrix& boom)
{
    const Camera* camera = Find<Camera>();
    if (!camera)
        return;
    const Vector3 head = CameraRoot->Drawn().Origin, offset = Self().LocalPosition();
    const float usualWay = (boom.Origin - head).Flat().Length(), way = (boom.Point(offset) - head).Flat().Length(),
                nearness = 1 - Clamp01(way / std::max(usualWay, 0.1f));
    widen(WideningAtWall * nearness * nearness * nearness);
    // Fractions of half the picture.
    constexpr float lowestInPicture = 0.85f, lowestChest = 0.95f, lowestLyingChest = 0.4f, highestInPicture = 0.5f;
    const Matrix toBoom = boom.Inverse();
    const auto below = [&](const Vector3& point)
    {
        const Vector3 there = toBoom.Point(point) - offset;
        return std::atan2(-there.Y, there.Z) * RadiansToDegrees;
    };
    // Players who look up or down do so on purpose.
    const float tilt = DeltaAngle(0, CameraRoot->LocalEuler().X), lookingUp = std::max(0.0f, -tilt);
    // From 0 for a standing robot to 1 for one on the ground, which needs more room below its chest.
    const float lying =
        std::max(_wreck.Fallen(), InverseLerp(FromHeadToHips, FromHeadWhenLying, (head.Y - middle().Y) / _size));
    const float half = camera->FieldOfView / 2,
                dip = std::max(below(head - Vector3(0, FromHeadToHips * _size, 0)) - lookingUp - half * lowestInPicture,
                               below(middle()) - half * Lerp(lowestChest, lowestLyingChest, lying)),
                rise = -below(head) - half * highestInPicture;
    // While players aim, it does not turn to the robot.
    const float turning = std::min(1.0f, offset.Length()) * (1 - _aiming);
    const float toRobot = (dip > 0 ? dip : rise > 0 ? -rise : 0) * turning;
    // Whoever stays in a small room must see what lies at their feet, so it looks down further. With a bow, it does not
    // look down at all, because players aim with it.
    constexpr float further = 0.85f;
    const float usualDip = DeltaAngle(0, Self().Parent()->LocalEuler().X),
                toFloor = std::max(toRobot, further * usualDip - std::abs(tilt)),
                part = Clamp01((_inSmallRoomFor - secondsInPassing) / secondsToLookDown);
    Self().SetLocalEuler({Lerp(toRobot, toFloor, part * part * (3 - 2 * part)), 0, 0});
}

Vector3 PlayerCameraMover::chest() const
{
    // A dead robot has no chest left, but the camera still watches the place where it fell.
    if (isRobotDead())
        return CameraRoot->Drawn().Origin - Vector3(0, FromHeadToChest * _size, 0);
    const FirstPersonMover* robot = CenteredCameraRoot->Find<FirstPersonMover>();
    return robot ? robot->GetCenterOfChestPosition() : CenteredCameraRoot->Drawn().Origin;
}

const Object& PlayerCameraMover::wholeBody() const
{
    const RidableCharacter* mount = CenteredCameraRoot->FindAbove<RidableCharacter>();
    return mount ? mount->Self() : *CenteredCameraRoot;
}

std::array<Vector3, 4> PlayerCameraMover::visibleParts(const Vector3& right) const
{
    const Vector3 feet = wholeBody().Drawn().Origin, side = right * 0.8f;
    Vector3 centre = _wreck.HasWreck() ? middle() : chest();
    const Vector3 top = _wreck.HasWreck() ? centre + Vector3(0, 0.5f * _size, 0) : CameraRoot->Drawn().Origin;
    if (&wholeBody() != CenteredCameraRoot.Get())
        centre.Y = (top.Y + feet.Y) / 2;
    // The floor hides nothing, so no part may be below it: a wreck lies on it, and large robots have their chest low.
    const float depth =
        _wreck.HasWreck() ? 0.3f * _size : std::clamp(centre.Y - feet.Y - 0.4f * _size, 0.0f, 1.2f * _size);
    return {top, centre - Vector3(0, depth, 0), centre + side, centre - side};
}

bool PlayerCameraMover::isRobotDead() const
{
    const Character* robot = CenteredCameraRoot->Find<Character>();
    return !robot || !robot->IsAlive();
}

/// True with a bow, because arrows fly towards the middle of the picture.
bool PlayerCameraMover::isAiming() const
{
    const FirstPersonMover* robot = isRobotDead() ? nullptr : CenteredCameraRoot->Find<FirstPersonMover>();
    return robot && robot->HaveBowEquiped() && !robot->HasFallenDown() && !isInMovingLift() && !isInLiftBelow();
}

void PlayerCameraMover::FollowWreck(Object& part)
{
    _wreck.Follow(part);
    // In a match, the robot has just been put back to where the server saw it die.
    if (_lastView && CameraRoot)
    {
        CameraRoot->SetPosition(_lastView->Position);
        CameraRoot->SetEuler({_lastView->Angles.X, _lastView->Angles.Y, 0});
    }
    CenteredCameraRoot = CameraRoot; // the robot's own object stays where it died
}

void PlayerCameraMover::widen(float degrees)
{
    Camera* camera = Find<Camera>();
    if (!camera)
        return;
    if (camera->FieldOfView != _widenedView) // something else has set it
        _usualView = camera->FieldOfView;
    camera->FieldOfView = _widenedView = _usualView + degrees;
}

void PlayerCameraMover::lookAround(const Camera& camera, const Vector3& eye)
{
    constexpr float near = 6; // a robot that has been placed elsewhere sees other things
    _timeToNextLook -= Time().UnscaledDelta;
    if (_timeToNextLook > 0 && Distance(eye, _lookedFrom) < near)
        return;
    _timeToNextLook = secondsBetweenSurveys, _lookedFrom = eye;
    _isInSmallRoom = isInSmallRoom();
    Bounds around;
    for (const Vector3& point : {CenteredCameraRoot->Drawn().Origin, eye, _flight ? eye : Self().Drawn().Origin})
        around.Add(point);
    around.Grow(near * _size);
    _drawn.CountsFaded = true;
    const auto robots = static_cast<uint32_t>(PhysicsManager::GetBodyPartsLayerMask());
    // Its wreck is not part of it any more, and must not fade out.
    _drawn.Gather(around, isRobotDead() ? camera.Layers & ~robots : camera.Layers, &wholeBody());
    _scenery = _drawn.Those(around, ~robots);
}

/// The lift passes rooms and ceilings. The camera stays in its shaft all the way, as if that had no openings, even if
/// its robot only jumps down after the lift.
bool PlayerCameraMover::isInMovingLift() const
{
    const ArenaLiftManager* manager = ArenaLiftManager::Instance();
    const ArenaLift* lift = manager ? manager->Lift.Get() : nullptr;
    if (!lift || _wreck.HasWreck() || !lift->IsMoving())
        return false;
    const Vector3 feet = CenteredCameraRoot->Drawn().Origin;
    const bool isAlmostThere = lift->GetTargetPosition() == ArenaLiftPosition::Arena &&
                               lift->UpPosition->Position().Y - lift->Position().Y < endOfShaft;
    return lift->IsPositionInsideElevatorXZ(feet, 0) && feet.Y > lift->Self().Drawn().Origin.Y - 1 && !isAlmostThere;
}

/// True in a lift that waits below the arena. There is nothing to see behind the walls of its shaft.
bool PlayerCameraMover::isInLiftBelow() const
{
    const ArenaLiftManager* manager = ArenaLiftManager::Instance();
    const Character* robot = CenteredCameraRoot->Find<Character>();
    return manager && robot && CharacterTracker::IsInRoomsBelowArena(*robot) &&
           manager->IsPositionInsideElevatorXZ(robot->Position(), 0);
}

void PlayerCameraMover::Reparent(Object& newCameraParent, float moveTime, bool updateRotation,
                                 Callback<> completeCallback)
{
    SetEnabled(false);
    _nearest.Reset();
    widen(0);
    MoveLocalToZero::Into(Self(), newCameraParent, moveTime, updateRotation, std::move(completeCallback));
}

void PlayerCameraMover::FlyFrom(const PlayerCameraMover& flyFromCamera, Callback<> onComplete)
{
    CameraShaker* shaker = Find<CameraShaker>();
    if (shaker)
        shaker->SetEnabled(false);
    _flight = {flyFromCamera.Self().Drawn().Origin, flyFromCamera.Rotation()};
    Self().SetPose(_flight->Start, _flight->StartRotation);
    if (!TweenMover)
        TweenMover = App::Current().World.Create("TweenMover", &Self()).Add<tarnwick::TweenMover>();
    TweenHash hash;
    hash.EaseType = Ease::InOutQuad;
    hash.IgnoreTimeScale = true;
    TweenMover->TweenNumberTo(0, 1, hash,
                              Callback<>(*this,
                                         [this, onComplete, shaker = Ref<CameraShaker>(shaker)]
                                         {
                                             onComplete();
                                             if (shaker)
                                                 shaker->SetEnabled(true);
                                         }),
                              Callback<float>(*this,
                                              [this](float value)
                                              {
                                                  if (_flight) // rounding can end it a frame earlier
                                                      _flight->Share = value;
                                              }));
}

/// The camera has just been placed where its flight will end.
void PlayerCameraMover::flyOn(const Matrix& boom)
{
    _sight.Restore();
    const Vector3 end = boom.Point(Self().LocalPosition());
    // Its parent is far away, so what counts is the parent's pose that is drawn.
    Self().SetLocalPosition(boom.Inverse().Point(Lerp(_flight->Start, end, _flight->Share)));
    Self().SetRotation(Lerp(_flight->StartRotation, Self().Rotation(), _flight->Share));
    if (_flight->Share >= 1)
        _flight.reset();
}

} // namespace tarnwick
