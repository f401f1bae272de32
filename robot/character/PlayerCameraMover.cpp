#include "robot/character/PlayerCameraMover.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/photo/PhotoManager.h"
#include "robot/character/CameraShaker.h"

namespace tarnwick
{

namespace
{
/// So much room a camera needs on all sides, or it sees into the wall beside it.
constexpr float eyeRadius = 0.5f;
/// Its view of the robot is narrower, or a wall along which both go would be in the way.
constexpr float sightRadius = 0.25f;
/// Farther away no camera is carried.
constexpr float longestArm = 250;
/// The share of the way back that it glides in a second.
constexpr float returnSpeed = 5;

/// More at once, less only slowly.
void giveWay(float& amount, float needed)
{
    amount = std::max(needed, amount * (1 - Clamp01(returnSpeed * Time().UnscaledDelta)));
    if (amount < 0.001f)
        amount = 0;
}

/// How far a camera gets on its way to a point and so far beyond; none when no wall stops it.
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

/// About the least amount that will do, between one that does not and one that does.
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
    if (_isConsciousnessTransferInProgress || _isPlayerHeldForUpgrade || PhotoManager::Instance()->IsInPhotoMode() ||
        !CenteredCameraRoot || !Self().Parent())
        return;
    // Poses are those that are drawn, between two ticks, so that the picture does not tremble.
    const Matrix& boom = Self().Parent()->Drawn();
    const Vector3 right = (boom.Point(Vector3::Right()) - boom.Origin).Unit();
    const float shoulder = Dot(boom.Origin - CenteredCameraRoot->Drawn().Origin, right);
    const Vector3 behind = boom.Origin - right * shoulder, anchor = findAnchor(behind);
    const bool wasMoved = _pull > 0 || _squeeze > 0;
    giveWay(_pull, findPull(anchor, behind));

    const float part = InverseLerp(0, Distance(behind, anchor), _pull);
    const Vector3 drawnIn = Lerp(behind, anchor, part), aside = right * (shoulder * (1 - part));
    giveWay(_squeeze, findSqueeze(drawnIn, aside));
    if (_pull > 0 || _squeeze > 0)
        Self().SetLocalPosition(boom.Inverse().Point(drawnIn + aside * (1 - _squeeze)));
    else if (wasMoved)
        Self().SetLocalPosition({});
    if (_pull > 0 || wasMoved)
        keepRobotInPicture(part, boom);
}

/// Drawn in all the way it stands above its robot's head. So it sees wider, and looks down as far as it must.
void PlayerCameraMover::keepRobotInPicture(float partDrawnIn, const Matrix& boom)
{
    const Camera* camera = Find<Camera>();
    if (!camera || !CameraRoot)
        return;
    widen(WideningAtWall * partDrawnIn * partDrawnIn * partDrawnIn);
    constexpr float lowestInPicture = 0.7f; // of the way from its middle to its lower edge
    const Vector3 toHead = boom.Inverse().Point(CameraRoot->Drawn().Origin) - Self().LocalPosition();
    const float below = std::atan2(-toHead.Y, toHead.Z) * RadiansToDegrees;
    // Who looks up means to.
    const float lookingUp = std::max(0.0f, -DeltaAngle(0, CameraRoot->LocalEuler().X));
    const float dip = below - lookingUp - camera->FieldOfView / 2 * lowestInPicture;
    Self().SetLocalEuler({_pull > 0 ? std::max(0.0f, dip) : 0, 0, 0});
}

void PlayerCameraMover::widen(float degrees)
{
    Camera* camera = Find<Camera>();
    if (!camera)
        return;
    if (camera->FieldOfView != _widenedView) // somebody else has set it
        _usualView = camera->FieldOfView;
    camera->FieldOfView = _widenedView = _usualView + degrees;
}

/// Where a camera ends up that is drawn in all the way: above the middle of its robot, in the line of sight and raised.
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
    if (!(Distance(eye, anchor) < longestArm)) // there is none for an eye that looks straight down
        return eye;
    anchor.Y += Distance(eye, anchor) * PositionYChangePerDistance;
    // Never in a low ceiling: from in there nothing would seem to be in the way.
    if (const std::optional<float> room = roomAlong(inside, anchor, 0))
        return inside + (anchor - inside).Unit() * (*room - 0.025f);
    return anchor;
}

/// 0 where nothing is in its way. When its robot sinks through a floor, it does not stay behind the edge, but comes
/// above the hole.
float PlayerCameraMover::findPull(const Vector3& anchor, const Vector3& eye) const
{
    const std::optional<float> room = roomAlong(anchor, eye, ShortenedDistanceAddition);
    const float most = Distance(anchor, eye) - MinDistanceFromCenter,
                pull = room ? std::max(0.0f, std::min(Distance(anchor, eye) - *room + ShortenedDistanceAddition, most))
                            : 0;
    if (!CameraRoot)
        return pull;
    const Vector3 head = CameraRoot->Drawn().Origin;
    const auto seesRobot = [&](float given)
    { return !roomAlong(head, MoveTowards(eye, anchor, given), 0, sightRadius); };
    // A beam under which its robot has gone hides it only for a moment: behind the robot all is open.
    const bool isInPit = !seesRobot(pull) && roomAlong(head, {eye.X, head.Y, eye.Z}, 0, sightRadius);
    return isInPit && pull < most && seesRobot(most) ? leastThat(seesRobot, pull, most) : pull;
}

/// From straight behind its robot it steps out over the shoulder, as far as there is room: a wall at the side does not
/// draw it in. Nor does it step behind a corner, such as that of a door through which its robot has gone.
float PlayerCameraMover::findSqueeze(const Vector3& from, const Vector3& aside) const
{
    const std::optional<float> room = roomAlong(from, from + aside, 0);
    float squeeze = room ? 1 - InverseLerp(0, aside.Length(), *room) : 0;
    if (!CameraRoot)
        return squeeze;
    // Its nearer shoulder has to be seen, too.
    const Vector3 head = CameraRoot->Drawn().Origin, shoulder = head + aside.Unit() * 0.9f;
    const auto seesRobot = [&](float given)
    {
        const Vector3 eye = from + aside * (1 - given);
        return !roomAlong(head, eye, 0, sightRadius) && !roomAlong(shoulder, eye, 0, sightRadius);
    };
    return seesRobot(squeeze) ? squeeze : leastThat(seesRobot, squeeze, 1);
}

void PlayerCameraMover::Reparent(Object& newCameraParent, float moveTime, bool updateRotation,
                                 Callback<> completeCallback)
{
    SetEnabled(false);
    _pull = _squeeze = 0;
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
