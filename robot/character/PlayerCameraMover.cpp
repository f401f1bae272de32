#include "robot/character/PlayerCameraMover.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "flow/ArenaLiftManager.h"
#include "flow/lift/ArenaLift.h"
#include "level/hazards/MovingPlatform.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
/// The room that a camera needs on all sides. With less, it would see into the wall next to it.
constexpr float eyeRadius = 0.5f;
/// Radius of its view of the robot. If it were wider, a wall that both move along would be in the way.
constexpr float sightRadius = 0.25f;
/// Distance to a wall at its side, if there is room. A closer wall would fill half of the picture.
constexpr float roomBeside = 1.5f;
/// No camera is carried further away than this.
constexpr float longestArm = 250, lowestAboveHead = 5.2f, highestAboveHead = 5.5f;
/// The camera's height above its robot's head when the player looks straight ahead.
constexpr float usualAboveHead = 4.5f;
constexpr float fromHeadToChest = 1.2f, fromHeadToHips = 2, fromHeadWhenLying = 3;
/// Closer to its robot's head than this, the camera sees little else. Scenery never pulls it in this far.
constexpr float neck = 4.5f, longestOnNeck = 0.07f;
/// Closer to the vertical line through its robot than this, the camera sees little but the top of the head, and a wall
/// if there is one less than `wallAhead` in front of the robot. It only puts up with this for a moment, and not for a
/// whole ride in the lift either.
constexpr float overhead = 2.5f, longestOverhead = 0.15f, wallAhead = 4;
/// It never leaps further than this to a place where it would not stay.
constexpr float longestLeapIn = 3;
/// Closer than this, it sees its robot from inside. That must not happen even for a moment.
constexpr float insideHead = 2.5f;
/// At this distance from its robot's head, it waits until its robot has turned, and does not leap behind a solid wall.
constexpr float leastBearable = 3.5f;
/// Minimum time behind a wall that it looks through, in seconds.
constexpr float shortestStay = 1.2f;
/// Anything that hides its robot for less than this does not move the camera. In seconds.
constexpr float patience = 0.05f;
constexpr float timeBetweenSurveys = 0.175f, timeToFall = 1; // in seconds
constexpr int framesWithoutLowArm = 10, framesBetweenWays = 4;
/// Fraction of the way back that it glides per second.
constexpr float returnSpeed = 5;
/// The same for its way down to look through a door, and back up.
constexpr float dropSpeed = 12;
/// The same for its way to a place behind a wall, and back.
constexpr float swingSpeed = 8, swingSpeedInLift = 4;
/// The lift's shaft ends so far below the arena that the camera can already look over its edge.
constexpr float endOfShaft = 4;
/// With a wreck, it also swings to any place that is further away than this.
constexpr float longestLeap = 0.5f;
/// A wreck may move this far away from the middle of the picture before the camera follows it.
constexpr float wreckSlack = 1.5f, deepestFall = 40, lookAfterFall = 50; // the last in degrees
/// If it is closer to its robot's head than `nearHead`, it looks for a better position. That position must be at least
/// `leastLowArm` away, and `worthChanging` further than now. To stay there, `worthStaying` is enough.
constexpr float nearHead = 7, leastLowArm = 5, worthChanging = 2, worthStaying = 0.5f;
/// Height above its place under a lintel at which it is low enough to move back there.
constexpr float almostDown = 1;

/// Increases the amount immediately, but reduces it only slowly.
void giveWay(float& amount, float needed)
{
    amount = std::max(needed, amount * (1 - Clamp01(returnSpeed * Time().UnscaledDelta)));
    if (amount < 0.001f)
        amount = 0;
}

/// Returns how far a camera gets on its way to a point and `beyond` that point. Returns nothing if no wall stops it.
std::optional<float> roomAlong(const Vector3& from, const Vector3& to, float beyond, float radius = eyeRadius)
{
    if (Distance(from, to) < 0.001f)
        return {};
    std::array<Hit, 16> hits;
    const int count =
        App::Current().Get<Physics>().All(Cast::Along(from, to - from, Distance(from, to) + beyond)
                                              .Ball(radius)
                                              .In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask())),
                                          hits);
    for (const Hit& hit : std::span(hits).first(static_cast<size_t>(count)))
        if (hit.Distance > 0 && Tags::IsEnvironment(hit.What().Tag))
            return hit.Distance;
    return {};
}

bool hasRoomAt(const Vector3& place)
{
    const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    return !App::Current()
                .Get<Physics>()
                .First(Cast::Along(place, Vector3::Up(), 0.001f).Ball(eyeRadius).In(walls))
                .Who;
}

/// True if there is room for a camera at that place in the shaft of the arena's lift, at any height.
bool isInShaft(const Vector3& place)
{
    constexpr float beyondRobots = 0.4f;
    return ArenaLiftManager::Instance()->IsPositionInsideElevatorXZ(place, beyondRobots);
}

bool standsInLift(const Vector3& feet)
{
    const Hit floor =
        App::Current().Get<Physics>().First(Cast::Along(feet + Vector3::Up(), -Vector3::Up(), 3)
                                                .In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask())));
    const Object* platform = floor.Who ? floor.What().Parent() : nullptr;
    return platform && platform->Find<MovingPlatform>();
}

/// True if everything between one point and the others can fade out.
bool canSeeThrough(const DrawnThings& scenery, const Vector3& from, std::span<const Vector3> points)
{
    std::vector<MeshRenderer*> between;
    for (const Vector3& point : points)
        scenery.AddAll(from, point, between);
    return std::ranges::all_of(between, [](const MeshRenderer* thing) { return ClearSight::MayFade(*thing); });
}

/// Returns approximately the smallest amount that is enough, between one that is not and one that is.
template <typename Will>
float leastThat(const Will& willDo, float tooLittle, float enough)
{
    for (int i = 0; i < 5; ++i)
    {
        const float middle = (tooLittle + enough) / 2;
        (willDo(middle) ? enough : tooLittle) = middle;
    }
    return enough;
}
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

void PlayerCameraMover::OnDestroyed()
{
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!events)
        return;
    events->RemoveEventListener(GlobalEvents::PlayerGrabbedForUpgrade, this,
                                &PlayerCameraMover::onPlayerGrabbedForUpgrade);
    events->RemoveEventListener(GlobalEvents::PlayerReleasedFromUpgradeGrip, this,
                                &PlayerCameraMover::onPlayerReleasedFromUpgradeGrip);
}

void PlayerCameraMover::OnLateFrame()
{
    if (!CenteredCameraRoot)
        CenteredCameraRoot = CameraRoot; // a dead robot is removed before the camera stops circling the place
    if (_isConsciousnessTransferInProgress || _isPlayerHeldForUpgrade || PhotoManager::Instance()->IsInPhotoMode() ||
        !CenteredCameraRoot || !Self().Parent())
        return _lastView.reset(), _sight.Restore();
    _fallen = isRobotDead() ? std::min(_fallen + Time().Delta / timeToFall, 1.0f) : 0;
    followWreck();
    // Uses the poses that are drawn, between two ticks, so that the picture does not tremble.
    const Matrix& boom = Self().Parent()->Drawn();
    const Vector3 right = (boom.Point(Vector3::Right()) - boom.Origin).Unit();
    const float shoulder = Dot(boom.Origin - CenteredCameraRoot->Drawn().Origin, right);
    const Vector3 behind = boom.Origin - right * shoulder;
    const auto isMoved = [this] { return _pull > 0 || _squeeze > 0 || _drop != 0 || looksThroughWalls(); };
    const bool wasMoved = isMoved();
    const Camera* camera = Find<Camera>();
    if (camera)
        lookAround(*camera, behind);
    const bool rodeBefore = std::exchange(_ridesLift, isInMovingLift());
    Arm usual = reach(findAnchor(behind), behind);
    if (_wreck)
        usual.Pull = std::max(usual.Pull, avoidWhatComes(usual));
    const std::optional<Arm> low = findLowArm(usual);
    const bool changesArm = std::exchange(_looksLow, low.has_value()) != low.has_value();
    Arm arm = low.value_or(usual);
    arm.Pull = findWayOutOfScenery(arm, right * shoulder);
    const std::optional<Way> wayBefore = _wayThrough;
    if (_ridesLift)
        arm = findArmInLift(usual);
    else
        arm = findWayThroughWalls(usual, arm, right * shoulder).value_or(arm);
    const bool isElsewhere = _wayThrough != wayBefore || (_ridesLift && !rodeBefore);
    const float drop = behind.Y - arm.Eye.Y;
    if (isElsewhere)
        _pull = arm.Pull, _drop = drop, _squeeze = 0; // it swings there instead
    else if (low && drop - _drop > almostDown)
        // It goes down in front of a roof's edge, and only then back under it.
        arm.Pull = std::max(arm.Pull, std::min(usual.Pull, Distance(arm.Eye, arm.Anchor) - neck));
    const float pullBefore = _pull;
    giveWay(_pull, arm.Pull);
    if (CameraRoot)
        _pull = skipNeck(arm, right * shoulder);

    const float part = InverseLerp(0, Distance(arm.Eye, arm.Anchor), _pull);
    Vector3 drawnIn = Lerp(arm.Eye, arm.Anchor, part);
    const Vector3 before = _lastView ? _lastView->Eye : Self().LocalPosition();
    constexpr float slowTilt = 4; // in degrees per frame
    const bool keepsTilt =
        CameraRoot && _lastView && std::abs(DeltaAngle(_lastView->Angles.X, CameraRoot->Euler().X)) < slowTilt;
    if (changesArm && keepsTilt && !isElsewhere)
        _drop = drop + drawnIn.Y - boom.Point(before).Y; // a fully pulled-in camera is higher than its usual place
    const Vector3 gliding = drawnIn + Vector3(0, glideDown(drawnIn, drop), 0);
    const Vector3 head = (CameraRoot ? CameraRoot : CenteredCameraRoot)->Drawn().Origin;
    if (Distance(gliding, head) < std::min(insideHead, Distance(drawnIn, head)))
        _drop = drop; // a glide must not lead through its robot's head
    else
        drawnIn = gliding;
    const Vector3 aside = right * (shoulder * arm.Side * (1 - part));
    giveWay(_squeeze, _wayThrough ? 0 : findSqueeze(drawnIn, aside));
    const Vector3 place = boom.Inverse().Point(drawnIn + aside * (1 - _squeeze));
    // It may have to leap in, but never leaps back out, unless its robot suddenly looks up or down.
    constexpr float longestLeapOut = 1;
    const bool leapsOut = keepsTilt && _pull < pullBefore && Distance(before, place + _swing) > longestLeapOut;
    if (isElsewhere || leapsOut || (_wreck && Distance(before, place + _swing) > longestLeap))
        _swing = before - place;
    swing(boom, place);
    if (isMoved())
        Self().SetLocalPosition(place + _swing);
    else if (wasMoved)
        Self().SetLocalPosition({});
    if (isMoved() || wasMoved)
        keepRobotInPicture(part, boom);
    if (camera && CameraRoot)
        _sight.Keep(_drawn, *camera, visibleParts(right), looksThroughWalls());
    if (CameraRoot)
        _lastView = {CameraRoot->Position(), CameraRoot->Euler(), isMoved() ? place + _swing : Vector3()};
}

/// Players who turn in a narrow gap would be confused if the camera jumped to each place behind a wall. It only jumps
/// if something that cannot fade out would hide its robot on the way.
void PlayerCameraMover::swing(const Matrix& boom, const Vector3& place)
{
    _swing = _swing * (1 - Clamp01((_ridesLift ? swingSpeedInLift : swingSpeed) * Time().UnscaledDelta));
    if (_swing.Length() < 0.01f || !CameraRoot)
        return void(_swing = {});
    // It swings round its robot's head, not through it.
    const Vector3 head = CameraRoot->Drawn().Origin, inBoom = boom.Inverse().Point(head),
                  offset = place + _swing - inBoom;
    constexpr float farthestPush = 0.5f; // per frame
    const float last = _lastView ? Distance(_lastView->Eye, inBoom) : 0,
                closest = std::min({neck, Distance(place, inBoom), last + farthestPush});
    if (offset.Length() < closest)
        _swing = inBoom + offset.Unit() * closest - place;
    // Surfaces are only seen from their front: those of a floor from the camera, those of a wall around it from
    // outside.
    const Vector3 eye = boom.Point(place + _swing);
    if (!canSeeThrough(_scenery, eye, std::array{head}) || !canSeeThrough(_scenery, head, std::array{eye}))
        _swing = {};
}

/// A fully pulled-in camera is above its robot's head. It therefore sees wider, and looks down as far as necessary. If
/// the camera has moved down itself, it looks down less.
void PlayerCameraMover::keepRobotInPicture(float partDrawnIn, const Matrix& boom)
{
    const Camera* camera = Find<Camera>();
    if (!camera || !CameraRoot)
        return;
    const float widening = WideningAtWall * partDrawnIn * partDrawnIn * partDrawnIn;
    _widening = isSwinging() ? Lerp(_widening, widening, Clamp01(swingSpeed * Time().UnscaledDelta)) : widening;
    widen(_widening);
    // Fractions of half the picture.
    constexpr float lowestInPicture = 0.85f, lowestChest = 0.95f, lowestLyingChest = 0.4f, highestInPicture = 0.5f;
    const Matrix toBoom = boom.Inverse();
    const auto below = [&](const Vector3& point)
    {
        const Vector3 there = toBoom.Point(point) - Self().LocalPosition();
        return std::atan2(-there.Y, there.Z) * RadiansToDegrees;
    };
    // Players who look up do so on purpose.
    const float lookingUp = std::max(0.0f, -DeltaAngle(0, CameraRoot->LocalEuler().X));
    const Vector3 head = CameraRoot->Drawn().Origin;
    // From 0 for a standing robot to 1 for one on the ground, which needs more room below its chest.
    const float lying = InverseLerp(fromHeadToHips, fromHeadWhenLying, head.Y - body().Y);
    const float half = camera->FieldOfView / 2,
                dip = std::max(below(head - Vector3(0, fromHeadToHips, 0)) - lookingUp - half * lowestInPicture,
                               below(body()) - half * Lerp(lowestChest, lowestLyingChest, lying)),
                rise = -below(head) - half * highestInPicture;
    Self().SetLocalEuler({(_pull > 0 || _drop < 0 || isSwinging()) && dip > 0 ? dip
                          : _drop > 0 && rise > 0                             ? -rise * std::min(1.0f, _drop)
                                                                              : 0,
                          0, 0});
}

/// Under the lintel of a door, or a low ceiling, the best view of the robot is from the height of its own head.
std::optional<PlayerCameraMover::Arm> PlayerCameraMover::findLowArm(const Arm& usual)
{
    if (!CameraRoot || _wreck || usual.Pull == 0 || --_framesWithoutLowArm > 0)
        return {};
    const Vector3 head = CameraRoot->Drawn().Origin;
    const float reached = Distance(head, MoveTowards(usual.Eye, usual.Anchor, usual.Pull));
    const bool isLow = _looksLow || _drop > 0;
    if (reached > nearHead + (isLow ? worthChanging : 0) || usual.Eye.Y < head.Y)
        return {};
    Arm low{head, {usual.Eye.X, head.Y, usual.Eye.Z}};
    const float length = Distance(low.Anchor, low.Eye);
    if (const std::optional<float> room = roomAlong(low.Anchor, low.Eye, ShortenedDistanceAddition))
        low.Pull = std::max(0.0f, length - *room + ShortenedDistanceAddition);
    const float room = length - low.Pull, worth = std::max(leastLowArm, reached + worthChanging);
    // If it would have to leap onto the neck, it would leap back out as soon as the robot has passed the lintel.
    const bool wouldLeap = usual.Pull - _pull > worthChanging && reached < leastLowArm;
    if (room >= worth || (isLow && room >= worth - worthChanging + worthStaying) ||
        ((isLow || wouldLeap) && room >= std::max(neck, reached - worthStaying)))
        return low;
    if (isLow)
        _framesWithoutLowArm = framesWithoutLowArm; // for robots that lean on the edge: no switching to and fro
    return {};
}

/// Returns how far it is still above that position, or below it on its way back up. The camera never ends up inside
/// anything in between.
float PlayerCameraMover::glideDown(const Vector3& place, float drop)
{
    _drop = Lerp(_drop, drop, Clamp01(dropSpeed * Time().UnscaledDelta));
    if (std::abs(_drop - drop) < 0.01f)
        _drop = drop;
    if (_drop == drop)
        return 0;
    const float way = drop - _drop;
    if (const std::optional<float> room = roomAlong(place, place + Vector3(0, way, 0), 0))
        _drop = drop - std::copysign(*room, way);
    return drop - _drop;
}

Vector3 PlayerCameraMover::chest() const
{
    // A dead robot has no chest left, but the camera still watches the place where it fell.
    if (isRobotDead() && CameraRoot)
        return CameraRoot->Drawn().Origin - Vector3(0, fromHeadToChest, 0);
    const FirstPersonMover* robot = CenteredCameraRoot->Find<FirstPersonMover>();
    return robot ? robot->GetCenterOfChestPosition() : CenteredCameraRoot->Drawn().Origin;
}

Vector3 PlayerCameraMover::body() const
{
    return _wreck ? _wreck->Drawn().Origin : chest() - Vector3(0, (fromHeadWhenLying - fromHeadToChest) * _fallen, 0);
}

std::array<Vector3, 4> PlayerCameraMover::visibleParts(const Vector3& right) const
{
    const Vector3 middle = _wreck ? body() : chest(), side = right * 0.8f,
                  top = _wreck ? middle + Vector3(0, 0.5f, 0) : CameraRoot->Drawn().Origin;
    return {top, middle - Vector3(0, 1.2f, 0), middle + side, middle - side};
}

bool PlayerCameraMover::isRobotDead() const
{
    const Character* robot = CenteredCameraRoot->Find<Character>();
    return !robot || !robot->IsAlive();
}

void PlayerCameraMover::FollowWreck(Object& part)
{
    _wreck = &part;
    // In a match, the robot has just been put back to where the server saw it die.
    if (_lastView && CameraRoot)
    {
        CameraRoot->SetPosition(_lastView->Position);
        CameraRoot->SetEuler({_lastView->Angles.X, _lastView->Angles.Y, 0});
    }
    CenteredCameraRoot = CameraRoot; // the robot's own object stays where it died
}

void PlayerCameraMover::followWreck()
{
    if (!_wreck || !CameraRoot)
        return;
    const float part = Clamp01(returnSpeed * Time().Delta);
    const Vector3 middle =
        CameraRoot->Drawn().Origin - Vector3(0, Lerp(fromHeadToChest, fromHeadWhenLying, _fallen), 0);
    const Vector3 way = body() - middle;
    const float surplus = way.Length() - wreckSlack;
    const auto floors = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    // It does not follow a wreck that falls out of the level, but looks down after it.
    const bool fallsOut =
        surplus > 0 &&
        !App::Current().Get<Physics>().First(Cast::Along(body(), -Vector3::Up(), deepestFall).In(floors)).Who;
    if (surplus > 0 && !fallsOut)
        CameraRoot->SetPosition(CameraRoot->Position() + way.Unit() * (surplus * part));
    const Vector3 angles = CameraRoot->LocalEuler(); // a player who looked up or down slowly looks ahead again
    CameraRoot->SetLocalEuler({LerpAngle(angles.X, fallsOut ? lookAfterFall : 0, part), angles.Y, 0});
}

/// While the camera circles a wreck, it starts to give way before something comes in between. Otherwise it would jump.
float PlayerCameraMover::avoidWhatComes(const Arm& usual) const
{
    float needed = 0;
    for (const float degrees : {-18.0f, -12.0f, -6.0f, 6.0f, 12.0f, 18.0f})
    {
        const Vector3 turned = Quaternion::FromEuler({0, degrees, 0}) * (usual.Eye - usual.Anchor);
        needed = std::max(needed, reach(usual.Anchor, usual.Anchor + turned).Pull);
    }
    return needed > _pull ? Lerp(_pull, needed, Clamp01(returnSpeed * Time().Delta)) : needed;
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

/// Returns where a fully pulled-in camera ends up: above the centre of its robot, in the line of sight, and raised.
Vector3 PlayerCameraMover::findAnchor(const Vector3& eye) const
{
    float pitch = 0;
    for (const Object* part = Self().Parent(); part; part = part->Parent())
    {
        pitch += part->LocalEuler().X;
        if (part == CameraRoot.Get())
            break;
    }
    Vector3 anchor = CenteredCameraRoot->Drawn().Origin;
    const Vector3 inside(anchor.X, CameraRoot ? CameraRoot->Drawn().Origin.Y : anchor.Y, anchor.Z);
    anchor.Y = eye.Y - (eye - anchor).Flat().Length() * std::tan(pitch * DegreesToRadians);
    if (!(Distance(eye, anchor) < longestArm)) // there is no anchor if the camera looks straight down
        return eye;
    anchor.Y += Distance(eye, anchor) * PositionYChangePerDistance;
    anchor.Y = std::clamp(anchor.Y, inside.Y + lowestAboveHead, inside.Y + highestAboveHead);
    if (_ridesLift) // nothing is above the shaft, but its wall is beside a robot that leans on it or is about to leave
        return anchor;
    // Never inside a low ceiling: from there, nothing would seem to be in the way.
    if (const std::optional<float> room = roomAlong(inside, anchor, 0))
        return inside + (anchor - inside).Unit() * (*room - 0.025f);
    return anchor;
}

/// Above a wall, a camera that looks down at a wreck would see little but the top of that wall. Returns how far it must
/// be pulled in to stay in front.
float PlayerCameraMover::findWallBelow(const Vector3& anchor, const Vector3& eye) const
{
    constexpr float highWall = 4;
    const float height = body().Y + highWall, away = (eye - anchor).Flat().Length();
    const std::optional<float> room =
        roomAlong({anchor.X, height, anchor.Z}, {eye.X, height, eye.Z}, ShortenedDistanceAddition);
    return room ? Distance(anchor, eye) * Clamp01(1 - (*room - ShortenedDistanceAddition) / away) : 0;
}

/// The pull is 0 if nothing is in the way. If the robot sinks through a floor, the camera does not stay behind the
/// edge, but moves above the hole.
PlayerCameraMover::Arm PlayerCameraMover::reach(const Vector3& anchor, const Vector3& eye) const
{
    const std::optional<float> room = roomAlong(anchor, eye, ShortenedDistanceAddition);
    const float most = Distance(anchor, eye) - MinDistanceFromCenter;
    float pull = room ? std::max(0.0f, std::min(Distance(anchor, eye) - *room + ShortenedDistanceAddition, most)) : 0;
    if (_wreck)
        pull = std::max(pull, std::min(findWallBelow(anchor, eye), most));
    if (!CameraRoot)
        return {anchor, eye, pull};
    // On a lift, the rig is not at the same height as the head; see Character.
    const Vector3 throat = Lerp(body(), CameraRoot->Drawn().Origin, 0.5f * (1 - _fallen));
    const auto seesRobot = [&](float given)
    { return !roomAlong(throat, MoveTowards(eye, anchor, given), 0, sightRadius); };
    // A beam that its robot has passed under only hides it for a moment, since everything behind the robot is open.
    const bool isInPit = !seesRobot(pull) && roomAlong(throat, {eye.X, throat.Y, eye.Z}, 0, sightRadius);
    return {anchor, eye, isInPit && pull < most && seesRobot(most) ? leastThat(seesRobot, pull, most) : pull};
}

void PlayerCameraMover::lookAround(const Camera& camera, const Vector3& eye)
{
    _timeToNextLook -= Time().UnscaledDelta;
    if (_timeToNextLook > 0)
        return;
    _timeToNextLook = timeBetweenSurveys;
    Bounds around;
    for (const Vector3& point : {CenteredCameraRoot->Drawn().Origin, eye, Self().Drawn().Origin})
        around.Add(point);
    around.Grow(6);
    _drawn.CountsFaded = true;
    const auto robots = static_cast<uint32_t>(PhysicsManager::GetBodyPartsLayerMask());
    // Its wreck is not part of it any more, and must not fade out.
    _drawn.Gather(around, isRobotDead() ? camera.Layers & ~robots : camera.Layers, CenteredCameraRoot.Get());
    _scenery = _drawn.Those(around, ~robots);
    _scenery.CountsFaded = false;
}

/// Scenery can hide a robot even if no collider does, such as the sign between two posts. It does not pull in the
/// camera if the robot only runs past.
float PlayerCameraMover::findWayOutOfScenery(const Arm& arm, const Vector3& aside)
{
    if (!CameraRoot)
        return arm.Pull;
    const Vector3 head = CameraRoot->Drawn().Origin;
    const std::array parts = visibleParts(aside.Unit());
    const auto at = [&](float given) { return placeOn({arm.Anchor, arm.Eye, given}, aside * (1 - _squeeze)); };
    const auto seesRobot = [&](const Vector3& from)
    { return !std::ranges::all_of(parts, [&](const Vector3& part) { return _scenery.IsHidden(part, from); }); };
    const bool isInside = _scenery.IsInside(at(arm.Pull));
    if (!isInside && seesRobot(at(arm.Pull)))
    {
        _hiddenFor = 0;
        return arm.Pull;
    }
    _hiddenFor += Time().UnscaledDelta;
    if (!isInside && _hiddenFor < patience)
        return arm.Pull;
    constexpr int steps = 8;
    for (int i = 1; i <= steps; ++i)
        if (const float given = Lerp(arm.Pull, Distance(arm.Eye, arm.Anchor), static_cast<float>(i) / steps);
            Distance(at(given), head) > neck && seesRobot(at(given)) && !_scenery.IsInside(at(given)))
            return given;
    return arm.Pull;
}

bool PlayerCameraMover::isInMovingLift() const
{
    constexpr float highestJump = 8;
    const ArenaLiftManager* manager = ArenaLiftManager::Instance();
    const ArenaLift* lift = manager ? manager->Lift.Get() : nullptr;
    if (!lift || !CameraRoot || _wreck || !lift->IsMoving())
        return false;
    const Vector3 feet = CenteredCameraRoot->Drawn().Origin;
    const float height = feet.Y - lift->Self().Drawn().Origin.Y;
    const bool isAlmostThere = lift->GetTargetPosition() == ArenaLiftPosition::Arena &&
                               lift->UpPosition->Position().Y - lift->Position().Y < endOfShaft;
    return lift->IsPositionInsideElevatorXZ(feet, 0) && height > -1 && height < highestJump && !isAlmostThere;
}

/// The lift passes rooms and ceilings. The camera stays in its shaft all the way, as if that had no openings.
PlayerCameraMover::Arm PlayerCameraMover::findArmInLift(const Arm& usual)
{
    _wayThrough.reset();
    const auto isInside = [&](float given) { return isInShaft(MoveTowards(usual.Eye, usual.Anchor, given)); };
    Arm arm = usual;
    if (!isInside(usual.Pull))
        arm.Pull = leastThat(isInside, usual.Pull, Distance(usual.Eye, usual.Anchor));
    return arm;
}

/// In a doorway, the only free position may be right at its robot's neck. In that case the camera stays behind the
/// wall, which fades out.
std::optional<PlayerCameraMover::Arm> PlayerCameraMover::findWayThroughWalls(const Arm& usual, const Arm& arm,
                                                                             const Vector3& aside)
{
    if (!CameraRoot || _wreck) // a wreck on the ground is seen well from above
        return _wayThrough.reset(), std::nullopt;
    const Vector3 head = CameraRoot->Drawn().Origin;
    Vector3 offset = placeOn(arm, aside) - head;
    if (!_wayThrough && arm.Eye.Y == usual.Eye.Y) // if it still looks from below a lintel, it keeps that height for now
        offset.Y -= std::max(0.0f, _drop);
    const float distance = arm.Pull > 0 ? offset.Length() : longestArm, slack = _wayThrough ? worthChanging : 0;
    const bool isOnNeck = distance < neck + slack;
    // Players who look down do so on purpose.
    const bool isOverhead = arm.Pull > 0 && offset.Flat().Length() < overhead + slack &&
                            (usual.Eye - head).Flat().Length() > neck + slack &&
                            (standsInLift(CenteredCameraRoot->Drawn().Origin) ||
                             roomAlong(head, head + (head - usual.Eye).Flat().Unit() * (wallAhead + slack), 0));
    const bool isCramped = isOnNeck || isOverhead;
    const float seconds = Time().UnscaledDelta;
    constexpr float slowTurn = 1, fastTurn = 2; // in degrees per frame
    const float turn = _lastView ? std::abs(DeltaAngle(_lastView->Angles.Y, CameraRoot->Euler().Y)) : 360;
    // While its robot turns, a place behind a wall would soon be beside it.
    const bool waits = turn > slowTurn && distance > leastBearable;
    _crampedFor = isCramped ? _crampedFor + (waits ? 0 : seconds) : 0, _freeFor = isCramped ? 0 : _freeFor + seconds;
    // If a door closes behind its robot, the camera stays where it is, instead of leaping in and out again.
    const bool wouldLeap = isCramped && turn <= fastTurn && arm.Pull - _pull > longestLeapIn;
    if (_wayThrough ? _freeFor > shortestStay
                    : _crampedFor < (isOnNeck ? longestOnNeck : longestOverhead) && distance > insideHead && !wouldLeap)
    {
        _wayThrough.reset();
        _framesToNextWay = 0;
        return {};
    }

    const std::array parts = visibleParts(aside.Unit());
    const auto armOn = [&](const Way& way)
    {
        Arm through = way.At == Height::OfHead ? Arm{head, {usual.Eye.X, head.Y, usual.Eye.Z}} : usual;
        if (way.At == Height::Raised)
            through.Eye.Y = std::max(usual.Eye.Y, head.Y + usualAboveHead);
        through.Pull = Distance(through.Eye, through.Anchor) * way.Part, through.Side = way.Side;
        return through;
    };
    const auto isClear = [&](const Way& way)
    {
        const Vector3 place = placeOn(armOn(way), aside);
        const Vector3 offset = (place - head).Flat();
        const float beside = std::abs(Dot(offset, aside.Unit())), farthestBeside = 0.6f; // to see the robot
        if (Distance(head, place) < neck || beside > offset.Length() * farthestBeside || !hasRoomAt(place))
            return false;
        return canSeeThrough(_scenery, place, parts) && !_scenery.IsInside(place);
    };
    if (_wayThrough)
    {
        _blockedFor = isClear(*_wayThrough) ? 0 : _blockedFor + seconds;
        if (_blockedFor < longestOnNeck)
            return armOn(*_wayThrough);
        _wayThrough.reset();
    }
    if (--_framesToNextWay > 0)
        return {};
    // It would leap behind something that cannot fade out, such as an arena's wall, and back when its robot turns.
    const bool isUnbearable = isOverhead || distance < leastBearable;
    const auto canSwingTo = [&](const Way& way)
    { return canSeeThrough(_scenery, head, std::array{placeOn(armOn(way), aside)}); };
    // If the player looks up in front of a solid house, there is only room above its roof.
    auto places = std::to_array<std::pair<float, Height>>({{1, Height::Usual},
                                                           {1, Height::OfHead},
                                                           {2, Height::Usual},
                                                           {2, Height::OfHead},
                                                           {-2, Height::Usual},
                                                           {-2, Height::OfHead},
                                                           {1, Height::Raised}});
    // If a door closes behind a robot that it sees from below the lintel, it stays down there.
    if (_drop > almostDown)
        std::ranges::stable_partition(places, [](const auto& place) { return place.second == Height::OfHead; });
    for (const auto& [side, height] : places)
        for (const float part : {0.0f, 0.15f, 0.3f, 0.45f})
            if (const Way way{side, height, part}; isClear(way) && (isUnbearable || canSwingTo(way)))
            {
                _wayThrough = way, _blockedFor = 0;
                return armOn(way);
            }
    _framesToNextWay = framesBetweenWays;
    return {};
}

/// Returns how far the camera is pulled in on its way back. There it glides, but nothing is gained by doing so right
/// behind its robot's head.
float PlayerCameraMover::skipNeck(const Arm& arm, const Vector3& aside) const
{
    const Vector3 head = CameraRoot->Drawn().Origin;
    constexpr int steps = 8;
    for (int i = 0; i < steps; ++i)
        if (const float pull = Lerp(_pull, arm.Pull, static_cast<float>(i) / steps);
            Distance(head, placeOn({arm.Anchor, arm.Eye, pull, arm.Side}, aside)) > neck)
            return pull;
    return arm.Pull;
}

/// Returns the position of the camera on the arm, including its step to the side.
Vector3 PlayerCameraMover::placeOn(const Arm& arm, const Vector3& aside)
{
    const float part = InverseLerp(0, Distance(arm.Eye, arm.Anchor), arm.Pull);
    return Lerp(arm.Eye, arm.Anchor, part) + aside * (arm.Side * (1 - part));
}

/// The camera steps from directly behind its robot out over the shoulder, as far as there is room. A wall at the side
/// therefore does not pull it in. Nor does it step behind a corner, such as that of a door that its robot has gone
/// through.
float PlayerCameraMover::findSqueeze(const Vector3& from, const Vector3& aside) const
{
    const std::optional<float> room = roomAlong(from, from + aside, roomBeside);
    const float squeeze = room ? 1 - InverseLerp(0, aside.Length(), *room - roomBeside) : 0;
    if (!CameraRoot)
        return squeeze;
    // The nearer shoulder must be visible, too.
    const Vector3 head = CameraRoot->Drawn().Origin, shoulder = head + aside.Unit() * 0.9f;
    const auto seesRobot = [&](float given)
    {
        const Vector3 eye = from + aside * (1 - given);
        return (!_ridesLift || isInShaft(eye)) && !roomAlong(head, eye, 0, sightRadius) &&
               !roomAlong(shoulder, eye, 0, sightRadius);
    };
    return seesRobot(squeeze) ? squeeze : leastThat(seesRobot, squeeze, 1);
}

void PlayerCameraMover::Reparent(Object& newCameraParent, float moveTime, bool updateRotation,
                                 Callback<> completeCallback)
{
    SetEnabled(false);
    _pull = _squeeze = _drop = 0;
    _swing = {};
    widen(0);
    MoveLocalToZero::Into(Self(), newCameraParent, moveTime, updateRotation, std::move(completeCallback));
}

void PlayerCameraMover::FlyFrom(const PlayerCameraMover& flyFromCamera, Callback<> onComplete)
{
    CameraShaker* shaker = Find<CameraShaker>();
    _isConsciousnessTransferInProgress = true;
    if (shaker)
        shaker->SetEnabled(false);
    const Vector3 localPosition = Self().LocalPosition(), start = flyFromCamera.Position();
    const Quaternion localRotation = Self().LocalRotation(), startRotation = flyFromCamera.Rotation();
    Self().SetPose(start, startRotation);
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
                                             _isConsciousnessTransferInProgress = false;
                                             if (shaker)
                                                 shaker->SetEnabled(true);
                                         }),
                              Callback<float>(*this,
                                              [=, this](float value)
                                              {
                                                  const Object& parent = *Self().Parent();
                                                  Self().SetPose(
                                                      Lerp(start, parent.Position() + localPosition, value),
                                                      Lerp(startRotation, parent.Rotation() * localRotation, value));
                                              }));
}

} // namespace tarnwick
