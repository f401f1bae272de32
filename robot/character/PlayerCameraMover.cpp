#include "robot/character/PlayerCameraMover.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "core/util/Tags.h"
#include "engine/physics/Physics.h"
#include "presentation/PhotoMode.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "robot/character/CameraShaker.h"

namespace tarnwick
{

namespace
{
/// So much room a camera needs on all sides, or it sees into the wall beside it.
constexpr float eyeRadius = 0.2f;
/// Farther away no camera is carried.
constexpr float longestArm = 100;
/// The share of the way back that it glides in a second.
constexpr float returnSpeed = 5;
} // namespace

void PlayerCameraMover::Describe(TypeOf<PlayerCameraMover>& type)
{
    type.Field("CenteredCameraRoot", &PlayerCameraMover::CenteredCameraRoot);
    type.Field("CameraRoot", &PlayerCameraMover::CameraRoot);
    type.Field("ShortenedDistanceAddition", &PlayerCameraMover::ShortenedDistanceAddition);
    type.Field("PositionYChangePerDistance", &PlayerCameraMover::PositionYChangePerDistance);
    type.Field("MinDistanceFromCenter", &PlayerCameraMover::MinDistanceFromCenter);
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
    if (_isConsciousnessTransferInProgress || _isPlayerHeldForUpgrade || Neighbour<PhotoMode>().IsInPhotoMode() ||
        !CenteredCameraRoot || !Self().Parent())
        return;
    const float wanted = findPull(), before = _pull;
    _pull = std::max(wanted, _pull - _pull * Clamp01(returnSpeed * Time().UnscaledDelta));
    if (_pull < 0.001f)
        _pull = 0;
    if (_pull > 0 || before > 0)
        Self().SetLocalPosition({0, _pull * PositionYChangePerDistance, _pull});
}

/// 0 where nothing is in its way. Poses are those that are drawn, between two ticks, so that the picture does not
/// tremble.
float PlayerCameraMover::findPull() const
{
    float pitch = 0;
    for (const Object* part = &Self(); part; part = part->Parent())
    {
        pitch += part->LocalEuler().X;
        if (part == CameraRoot.Get())
            break;
    }
    // Where the line of sight passes through the middle of the robot.
    const Vector3 eye = Self().Parent()->Drawn().Origin;
    Vector3 centre = CenteredCameraRoot->Drawn().Origin;
    centre.Y = eye.Y;
    centre.Y -= Distance(eye, centre) * std::tan(pitch * DegreesToRadians);
    const float arm = Distance(eye, centre);
    if (!(arm < longestArm)) // there is none for an eye that looks straight down
        return 0;
    std::array<Hit, 16> hits;
    Physics& physics = App::Current().Get<Physics>();
    const int count = physics.All(Cast::Along(centre, eye - centre, arm + ShortenedDistanceAddition)
                                      .Ball(eyeRadius)
                                      .In(static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask())),
                                  hits);
    for (const Hit& hit : std::span(hits).first(static_cast<size_t>(count)))
        if (hit.Distance > 0 && Tags::IsEnvironment(hit.What().Tag))
            return std::min(arm - hit.Distance + ShortenedDistanceAddition, arm - MinDistanceFromCenter);
    return 0;
}

void PlayerCameraMover::Reparent(Object& newCameraParent, float moveTime, bool updateRotation,
                                 Callback<> completeCallback)
{
    SetEnabled(false);
    _pull = 0;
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
