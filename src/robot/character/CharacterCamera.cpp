#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/Camera.h"
#include "flow/GameModeManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "presentation/effects/CameraRotateToTarget.h"
#include "presentation/effects/MoveLocalToZero.h"
#include "presentation/effects/Rotator.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/Character.h"
#include "robot/character/PlayerCameraMover.h"
#include "robot/character/TemporaryPlayerCamera.h"

namespace tarnwick
{

namespace
{
/// Rotation of the camera that a dead player leaves behind, in degrees per second.
constexpr Vector3 deathSpin(0, 20, 0);
/// Fraction of the way to the height of the feet that the view covers per second, and how far it can lag behind.
constexpr float heightFollowSpeed = 24, mostLagBelow = 1.25f, mostLagAbove = 0.75f;
/// Seconds in which the view swings round after a blow. A robot that is down can hardly roll sooner, and stands later.
constexpr float swingDuration = 0.45f;
/// A robot that has moved further than any fall must have been placed there.
constexpr float longestDrop = 12;
} // namespace

void Character::createPlayerCamera(bool startEnabled)
{
    Object* holder = GetCameraHolderTemplate();
    if (!holder)
        return;
    _cameraHolderTransform = App::Current().World.Instantiate(*holder, Placement(Self()));
    _cameraHolderDefaultPosition = _cameraHolderTransform->LocalPosition();
    _cameraHolderAnimator = _cameraHolderTransform->FindBelow<Animator>(Look::Everywhere);
    _playerCamera = _cameraHolderTransform->FindBelow<Camera>(Look::Everywhere);
    if (!_playerCamera)
        return;
    _playerCameraParent = _playerCamera->Self().Parent();
    _cameraMover = _playerCamera->Find<PlayerCameraMover>();
    _cameraShaker = _playerCamera->Find<CameraShaker>();
    if (_cameraMover)
        _cameraMover->CenteredCameraRoot = Self();
    _playerCamera->Self().SetActive(startEnabled && !_disablePlayerCameraWhenCreated);
    if (startEnabled)
        DispatchEvent(GlobalEvents::PlayerCameraEnabled, _playerCamera);
}

void Character::SetPlayerCameraEnabled(bool isEnabled)
{
    if (!_playerCamera)
    {
        _disablePlayerCameraWhenCreated |= !isEnabled;
        return;
    }
    _playerCamera->Self().SetActive(isEnabled);
    if (isEnabled)
        DispatchEvent(GlobalEvents::PlayerCameraEnabled, _playerCamera);
}

void Character::SetCameraAnimatorEnabled(bool value)
{
    if (_cameraHolderAnimator)
        _cameraHolderAnimator->SetEnabled(value);
}

// --- Lending the camera ---

void Character::ReparentCamera(Object& newCameraParent, float moveTime, bool updateRotation,
                               Callback<> completeCallback)
{
    if (_cameraMover)
        _cameraMover->Reparent(newCameraParent, moveTime, updateRotation, std::move(completeCallback));
    else if (_playerCamera) // a ship's camera, which walls do not pull in
        MoveLocalToZero::Into(_playerCamera->Self(), newCameraParent, moveTime, updateRotation,
                              std::move(completeCallback));
}

bool Character::IsCameraChildOf(const Object& parentTransform) const
{
    return _playerCamera && _playerCamera->Self().Parent() == &parentTransform;
}

void Character::MovePlayerCameraBack(float moveTime)
{
    if (!_playerCamera || !_playerCameraParent)
        return;
    Callback<> follow(*this,
                      [this]
                      {
                          if (_cameraMover)
                              _cameraMover->SetEnabled(true);
                      });
    MoveLocalToZero::Into(_playerCamera->Self(), *_playerCameraParent, moveTime, true, follow);
    if (moveTime <= 0)
        follow();
}

void Character::MovePlayerCameraBackNextFrame(float moveTime)
{
    if (!Self().IsActive())
        return;
    auto wait = [](Character& self, float moveTime, Ref<Object> holder) -> Routine
    {
        co_await EndOfFrame();
        if (!holder || self.IsCameraChildOf(*holder)) // otherwise something else has borrowed it since
            self.MovePlayerCameraBack(moveTime);
    };
    Start(wait(*this, moveTime, _playerCamera ? _playerCamera->Self().Parent() : nullptr));
}

void Character::DisableAnyMainCameraAndMovePlayerCameraBack(float moveTime)
{
    Camera* old = Camera::Main();
    if (!old)
        return;
    if (!_playerCamera)
        createPlayerCamera(true);
    if (!_playerCamera)
        return;
    if (old != _playerCamera.Get())
    {
        _playerCamera->Self().SetPose(old->Position(), old->Rotation());
        if (_cameraMover)
            _cameraMover->SetEnabled(false);
        old->SetEnabled(false);
        DispatchEvent(GlobalEvents::DisabledOldMainCamera, old);
        SetPlayerCameraEnabled(true);
    }
    MovePlayerCameraBack(moveTime);
}

// --- Where it looks ---

void Character::softenCameraHeight()
{
    const float height = Position().Y;
    if (!_cameraHolderTransform || _cameraHolderTransform->Parent() != &Self())
    {
        _softHeight = _softerHeight = height; // of a rider who may get off
        return;
    }
    const float distance = std::abs(height - _softerHeight);
    if (distance > longestDrop || (distance < 0.001f && std::abs(height - _softHeight) < 0.001f))
        _softHeight = _softerHeight = height;
    _softHeight = Lerp(_softHeight, height, heightFollowSpeed * Time().Step);
    _softerHeight = Lerp(_softerHeight, _softHeight, heightFollowSpeed * Time().Step);
    const float lag = std::clamp(_softerHeight - height, -mostLagBelow, mostLagAbove);
    _cameraHolderTransform->SetLocalPosition(_cameraHolderDefaultPosition + Vector3(0, lag, 0));
}

void Character::SetCameraLookAtTarget(Object* target)
{
    _cameraLookAtTarget = target;
    _hasCameraRotationBeenOverridden = true;
}

void Character::updateCameraLookAt()
{
    if (!_cameraHolderTransform || !HasLocalControl())
        return;
    Object& holder = *_cameraHolderTransform;
    const Vector3 angles = holder.LocalEuler();
    const Object* target = _cameraLookAtTarget;
    const bool swingsBack = _hasCameraRotationBeenOverridden && IsAlive() && angles.X + angles.Y != 0;
    if (!target && !swingsBack && _cameraCinematicRotationSpeed == 0)
        return;

    const float part = (Time().Scale == 0 ? 1 / 15.0f : 4 * Time().Delta) * _cameraLookAtSpeedMultiplier;
    Vector3 direction;
    if (target)
        direction = Self().PointToLocal(target->Position());
    else
        _cameraRotationOffsetY += _cameraCinematicRotationSpeed * Time().Delta;
    auto turn = [part](float from, float to)
    {
        const float turned = from + part * DeltaAngle(from, to);
        return std::abs(DeltaAngle(turned, 0)) <= 0.1f ? 0 : turned;
    };
    const float x = turn(angles.X, target ? PitchOf(direction) : 0);
    const float y = turn(angles.Y, (target ? YawOf(direction) : 0) + _cameraRotationOffsetY);
    holder.SetLocalEuler({x, y, 0});
    if (!target && std::abs(_cameraRotationOffsetY) < 0.01f && std::abs(x) < 0.01f && std::abs(y) < 0.01f)
        _hasCameraRotationBeenOverridden = false;
}

void Character::SwingCamera()
{
    // Without a player, arrows fly where the holder points, so it must turn at once.
    if (!_cameraHolderTransform || !_playerCamera || !_playerCamera->Self().IsActive())
        return;
    if (_secondsToSwing == 0) // otherwise the view may not have followed an earlier blow yet
        _carrierYaw = YawOf(_cameraHolderTransform->Parent()->Forward());
    _secondsToSwing = swingDuration;
}

void Character::updateCameraSwing()
{
    if (_secondsToSwing == 0 || !_cameraHolderTransform)
        return;
    const float left = std::max(0.0f, _secondsToSwing - Time().Delta);
    const auto ease = [](float seconds)
    {
        const float part = seconds / swingDuration;
        return part * part * (3 - 2 * part);
    };
    Object& holder = *_cameraHolderTransform;
    const Vector3 angles = holder.LocalEuler();
    const float yaw = YawOf(holder.Parent()->Drawn().Z);
    float ahead = DeltaAngle(0, angles.Y - DeltaAngle(std::exchange(_carrierYaw, yaw), yaw));
    if (!_cameraLookAtTarget && _cameraCinematicRotationSpeed == 0) // otherwise updateCameraLookAt turns it
        ahead *= ease(left) / ease(_secondsToSwing);
    holder.SetLocalEuler({angles.X, ahead, angles.Z});
    _secondsToSwing = left;
}

bool Character::ReparentCameraAndAnimateForDeath(Character* killerToLookAt)
{
    if (!GameModeManager::ShouldReparentCameraOnDeath() || !_cameraHolderTransform)
        return false;
    Object& holder = *_cameraHolderTransform;
    holder.SetParent(LevelSpecificWorldRoot::Root());
    holder.SetEuler({0, holder.Euler().Y, 0});
    holder.Add<TemporaryPlayerCamera>();
    if (killerToLookAt && !GameModeManager::ShouldCameraLookAtPlayerKiller())
        holder.Add<CameraRotateToTarget>().Target = &killerToLookAt->Self();
    else
        holder.Add<Rotator>().SetRotationSpeed(deathSpin);
    return true;
}

} // namespace tarnwick
