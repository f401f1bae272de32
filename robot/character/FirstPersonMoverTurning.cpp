#include "core/util/NumberUtils.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

namespace
{
/// The share of the way to where they point that legs turn in a second.
constexpr float legsTurnSpeed = 3, legsTurnSpeedWhileKicking = 10;
/// A player who aims a bow with a stick.
constexpr float bowLookMultiplier = 0.4f;
/// Seconds in which the torso swings back to where its robot looks.
constexpr double timeToRecoverFromRotationLock = 0.3;
/// Degrees that a weapon may turn in one swing.
constexpr float mostTurnOfSpear = 140, mostTurnOfOthers = 220;

void setYaw(Object& object, float yaw)
{
    const Vector3 angles = object.LocalEuler();
    object.SetLocalEuler({angles.X, yaw, angles.Z});
}

void setWorldYaw(Object& object, float yaw)
{
    const Vector3 angles = object.Euler();
    object.SetEuler({angles.X, yaw, angles.Z});
}
} // namespace

// --- The turning of a command ---

float FirstPersonMover::executeRotationCommands(const Step& step, bool moved, const Vector3& moveDirection)
{
    _lastServerFrameMoved = moved;
    _lastServerFrameRotated = step.ServerFrame;
    _lastServerFrameMoveDirection = moveDirection;
    bool& isAirCleaving = aftermathOf(step.ServerFrame).WasAirCleaving;
    if (step.IsFirstExecution)
        isAirCleaving = _isAirCleaving;
    const bool smooths = shouldSmoothMouseRotation();
    if (smooths)
        resetToLastPostCommandRotationState();
    const float tilt = rotateForMovement({step.Input.HorizontalCursorMovement, step.Input.VerticalCursorMovement,
                                          step.Input.IsResetLookKeyDown, step.Input.IsEmoteKeyHeld, Time().Step,
                                          step.IsFirstExecution, step.IsOwner, isAirCleaving});
    if (smooths)
        recordLastPostCommandRotationState();
    return tilt;
}

float FirstPersonMover::rotateForMovement(Turning look)
{
    if (look.SteersEmotes)
        look.Horizontal = look.Vertical = 0;
    const float targetTilt = look.Resets ? 0 : getNextTorsoTiltXTarget(look.Vertical, look.IsFirstExecution);
    if (_characterModel && _characterModel->TorsoTransform)
    {
        updateMeleeRotationLock(targetTilt, look.IsFirstExecution);
        if (_hasRestrictedRotationForMeleeAttack)
            turnModelToLockedYaw();
        else
            turnLegs(look.Seconds);
    }
    setVerticalTiltOfCameraAndTorso(targetTilt);
    if (look.Horizontal == 0 || look.IsAirCleaving || (_isOnFloorFromKick && !_isGettingUpFromKick) ||
        IsRidingOtherCharacter() || isImmobilized())
        return targetTilt;

    const float turn = getTurn(look);
    if (look.IsFirstExecution)
        noteTurnOfSwing(turn, look.Seconds);
    setYaw(Self(), Angle360(Self().LocalEuler().Y + turn));
    if (_currentWeapon == WeaponType::Hammer && look.IsFirstExecution)
        increaseIdleHammerRight(turn * HammerIdleRightFractionPerRotation, look.IsOwner);
    return targetTilt;
}

float FirstPersonMover::getTurn(const Turning& look) const
{
    float turn = look.Horizontal * CursorRotationSpeedHorizontal;
    if (_currentWeapon == WeaponType::Hammer && IsSwingingMeleeWeapon(_lastServerFrameRotated))
        turn *= 0.5f;
    const auto* laser =
        IsUsingAbility(UpgradeType::EnergyLaser) ? GetUpgrade<EnergyLaserUpgrade>(UpgradeType::EnergyLaser) : nullptr;
    if (!laser)
        return turn;
    turn *= laser->LaserXRotationSpeedMultiplier;
    const float most = laser->MaxRotationSpeed * look.Seconds;
    return laser->MaxRotationSpeed > 0 ? std::clamp(turn, -most, most) : turn;
}

float FirstPersonMover::getNextTorsoTiltXTarget(float verticalLook, bool isFirstExecution)
{
    if (_hasRestrictedRotationForMeleeAttack)
        return _lockedTorsoAngleXForMeleeAttack;
    const float turn = CursorRotationSpeedVertical * verticalLook;
    float tilt = _cameraVerticalAngleTarget != 0 ? _cameraVerticalAngleTarget : GetVerticalCameraTilt() + turn;
    tilt = NumberUtils::ClampMinus180To180(Angle360(tilt));
    const float lowest = _currentWeapon == WeaponType::Hammer ? MinCameraTiltHammer : MinCameraTilt;
    tilt = std::min(std::max(tilt, lowest), MaxCameraTilt);
    if (!isFirstExecution)
        return tilt;
    if (!IsSwingingMeleeWeapon())
        _rotationXPerformedWhileSwingingMeleeWeapon = 0;
    else if (verticalLook != 0)
    {
        const bool isPositive = verticalLook > 0;
        if (_rotationXPerformedWhileSwingingMeleeWeapon > 40 &&
            isPositive != _rotationXWasPositiveWhileSwingingMeleeWeapon)
            _hasChagnedRotationDirectionWhileSwingingMeleeWeapon = true;
        _rotationXWasPositiveWhileSwingingMeleeWeapon = isPositive;
        _rotationXPerformedWhileSwingingMeleeWeapon += std::abs(turn);
    }
    return tilt;
}

float FirstPersonMover::getLegsTarget(bool& resets) const
{
    const float offset = getRotationDiffFromMove(_lastServerFrameMoved, _isMovingBack, _isMovingForward, _isMovingLeft,
                                                 _isMovingRight, _lastServerFrameMoveDirection);
    const bool startsToMove = _lastServerFrameMoved && !_movedLastFrame;
    resets = startsToMove || _isFalling || _isOnFloorFromKick || _isAirCleaving || _isJetpackEngaged ||
             IsRidingOtherCharacter();
    if (resets || IsUsingAbility(UpgradeType::FlameBreath))
        return 0;
    if (!_isKicking)
        return offset;
    switch (_kickDirection)
    {
    case FacingDirection::ForwardRight:
    case FacingDirection::BackLeft:
        return -45;
    case FacingDirection::ForwardLeft:
    case FacingDirection::BackRight:
        return 45;
    default:
        return 0;
    }
}

void FirstPersonMover::turnLegs(float seconds)
{
    bool resets = false;
    const float target = getLegsTarget(resets);
    Object& model = _characterModel->Self();
    Vector3 angles = resets ? Vector3() : model.LocalEuler();
    const float speed = _isKicking ? legsTurnSpeedWhileKicking : legsTurnSpeed;
    angles.Y += DeltaAngle(angles.Y, target) * Clamp01(speed * seconds);
    model.SetLocalEuler(angles);
}

void FirstPersonMover::setVerticalTiltOfCameraAndTorso(float targetTorsoTiltX)
{
    if (_isPlayingVictoryAnimation)
        return;
    _torsoTiltX = targetTorsoTiltX;
    if (Object* camera = _cameraHolderTransform)
    {
        camera->SetLocalEuler(
            {IsUsingAbility(UpgradeType::EnergyLaser) ? 0 : targetTorsoTiltX, camera->LocalEuler().Y, 0});
        levelCamera();
    }
    if (!_characterModel || !_characterModel->TorsoTransform || IsGrabbedByGarbageBot())
        return;
    Object& torso = *_characterModel->TorsoTransform;
    torso.SetLocalEuler({targetTorsoTiltX, -_characterModel->Self().LocalEuler().Y + _ridingTorsoRotationOffset,
                         -_ridingTorsoRotationOffset * 0.66f});
    const double sinceRecovery = Time().Now - _timeRecoveredFromRotationLock;
    if (_hasRestrictedRotationForMeleeAttack)
        setWorldYaw(torso, _lockedTorsoAngleYForMeleeAttack);
    else if (_timeRecoveredFromRotationLock > 0 && sinceRecovery < timeToRecoverFromRotationLock)
    {
        const auto part = static_cast<float>(sinceRecovery / timeToRecoverFromRotationLock);
        setWorldYaw(torso, LerpAngle(_lockedTorsoAngleYForMeleeAttack, torso.Euler().Y, part));
    }
}

void FirstPersonMover::levelCamera()
{
    // Only a robot that is itself tilted tilts the horizon.
    Object& camera = *_cameraHolderTransform;
    const Vector3 angles = camera.Euler();
    if (std::abs(DeltaAngle(angles.Z, 0)) > 0.01f)
        camera.SetEuler({angles.X, angles.Y, 0});
}

// --- Who spins on with a weapon is held ---

void FirstPersonMover::updateMeleeRotationLock(float targetTilt, bool isFirstExecution)
{
    const bool isServer = IsOwner() && !IsDetached();
    if (!GameModeManager::ShouldRestrictWeaponSpinningToWin() || !IsSwingingMeleeWeapon())
    {
        if (_hasRestrictedRotationForMeleeAttack)
            _timeRecoveredFromRotationLock = Time().Now;
        _rotationYPerformedWhileSwingingMeleeWeapon = 0;
        _hasChagnedRotationDirectionWhileSwingingMeleeWeapon = false;
        _hasRestrictedRotationForMeleeAttack = false;
        if (isServer)
            _state->HasRestrictedYRotationForMeleeAttack = false;
        return;
    }
    if (_hasRestrictedRotationForMeleeAttack || !isFirstExecution)
        return;
    const float turned = _rotationYPerformedWhileSwingingMeleeWeapon;
    const bool isDue = _currentWeapon == WeaponType::Spear
                           ? turned > mostTurnOfSpear || _hasChagnedRotationDirectionWhileSwingingMeleeWeapon
                           : turned > mostTurnOfOthers &&
                                 (_currentWeapon == WeaponType::Sword || _currentWeapon == WeaponType::Hammer);
    if (!isDue)
        return;
    _hasRestrictedRotationForMeleeAttack = true;
    _timeRecoveredFromRotationLock = -1;
    _lockedCharacterAngleForMeleeAttack = _characterModel->Self().Euler().Y;
    _lockedTorsoAngleXForMeleeAttack = targetTilt;
    _lockedTorsoAngleYForMeleeAttack = _characterModel->TorsoTransform->Euler().Y;
    if (isServer)
    {
        _state->HasRestrictedYRotationForMeleeAttack = true;
        _state->LockedTorsoAngleYForMeleeAttack = _lockedTorsoAngleYForMeleeAttack;
    }
    if (_isJetpackEngaged)
    {
        disengageJetpack();
        _timeRecoveredFromRotationLock = Time().Now;
    }
}

void FirstPersonMover::noteTurnOfSwing(float turn, float seconds)
{
    if (!IsSwingingMeleeWeapon())
        return;
    float& turned = _rotationYPerformedWhileSwingingMeleeWeapon;
    const bool isPositive = turn >= 0;
    turned += std::abs(turn);
    _hasChagnedRotationDirectionWhileSwingingMeleeWeapon =
        isPositive && turned > 25 && !_rotationYWasPositiveWhileSwingingMeleeWeapon;
    if (turned > 0 && _isJetpackEngaged)
        turned -= 90 * seconds;
    _rotationYWasPositiveWhileSwingingMeleeWeapon = isPositive;
}

void FirstPersonMover::turnModelToLockedYaw()
{
    setWorldYaw(_characterModel->Self(), _lockedCharacterAngleForMeleeAttack);
}

// --- The view of its player, between ticks ---

bool FirstPersonMover::shouldSmoothMouseRotation() const
{
    return isMovementSimulationAllowed() && IsPlayerInputEnabled() && IsPlayerCameraActive() &&
           !_rotationSmoothingDisabled;
}

void FirstPersonMover::recordLastPostCommandRotationState()
{
    RotationSmoothingState& state =
        _rotationSmoothingState ? *_rotationSmoothingState : _rotationSmoothingState.emplace();
    if (_cameraHolderTransform)
        state.CameraHolderLocalEulerAngles = _cameraHolderTransform->LocalEuler();
    if (_characterModel)
    {
        state.CharacterModelLocalEulerAngles = _characterModel->Self().LocalEuler();
        if (_characterModel->TorsoTransform)
            state.TorsoTransformLocalEulerAngles = _characterModel->TorsoTransform->LocalEuler();
    }
    state.LocalEulerAngles = Self().LocalEuler();
    state.StateCaptureTime = Time().Now;
}

void FirstPersonMover::resetToLastPostCommandRotationState()
{
    if (!_rotationSmoothingState)
        return;
    const RotationSmoothingState& state = *_rotationSmoothingState;
    if (Object* camera = _cameraHolderTransform)
    {
        const Vector3 angles = camera->LocalEuler();
        camera->SetLocalEuler({state.CameraHolderLocalEulerAngles.X, angles.Y, angles.Z});
        levelCamera();
    }
    if (_characterModel)
    {
        _characterModel->Self().SetLocalEuler(state.CharacterModelLocalEulerAngles);
        if (_characterModel->TorsoTransform && !IsGrabbedByGarbageBot())
            _characterModel->TorsoTransform->SetLocalEuler(state.TorsoTransformLocalEulerAngles);
    }
    Self().SetLocalEuler(state.LocalEulerAngles);
}

void FirstPersonMover::updateRotationSmoothingFromCursor()
{
    if (!_rotationSmoothingState)
        return;
    resetToLastPostCommandRotationState();
    rotateForMovement({_horizontalCursorMovement, _verticalCursorMovement, false, _IsEmoteKeyHeld,
                       static_cast<float>(Time().Now - _rotationSmoothingState->StateCaptureTime), false, false,
                       _isAirCleaving});
}

void FirstPersonMover::PauseRotationSmoothing()
{
    resetToLastPostCommandRotationState();
    _rotationSmoothingDisabled = true;
    _rotationSmoothingState.reset();
}

void FirstPersonMover::InstantlyOrientTowards(const Vector3& targetPosition)
{
    const Vector3 direction = targetPosition - GetPositionForAIToAimAt(false);
    PauseRotationSmoothing();
    Self().SetLocalEuler({0, YawOf(direction), 0});
    setVerticalTiltOfCameraAndTorso(PitchOf(direction));
    ResumeRotationSmoothing();
}

void FirstPersonMover::InstantlySetTorsoTiltX(float value)
{
    if (!IsAttachedAndAlive())
        return;
    PauseRotationSmoothing();
    setVerticalTiltOfCameraAndTorso(value);
    if (IsOwner())
        _state->TorsoTiltX = value;
    ResumeRotationSmoothing();
}

// --- Questions ---

float FirstPersonMover::GetVerticalCameraTilt() const
{
    if (_cameraHolderTransform)
        return _cameraHolderTransform->LocalEuler().X;
    return _characterModel && _characterModel->TorsoTransform ? _characterModel->TorsoTransform->LocalEuler().X : 0;
}

float FirstPersonMover::GetTorsoRotationY() const
{
    return _characterModel && _characterModel->TorsoTransform ? _characterModel->TorsoTransform->LocalEuler().Y : 0;
}

float FirstPersonMover::GetTotalTilt() const
{
    const float mounts = _characterWeAreRiding ? _characterWeAreRiding->GetTotalTilt() : 0;
    return GetVerticalCameraTilt() + Self().LocalEuler().X + mounts;
}

bool FirstPersonMover::shouldUseBowRotation() const
{
    return HaveBowEquiped() && IsAimingBow() && App::Current().Get<Input>().IsControllerActive() && IsMainPlayer();
}

float FirstPersonMover::GetLookMultiplierVertical() const { return shouldUseBowRotation() ? bowLookMultiplier : 1; }

float FirstPersonMover::GetLookMultiplierHorizontal() const { return shouldUseBowRotation() ? bowLookMultiplier : 1; }

// --- What others see ---

void FirstPersonMover::onRotationYChanged()
{
    if (!isObserver())
        return;
    setYaw(Self(), _state->RotationY);
    if (_hasRestrictedRotationForMeleeAttack && _characterModel)
        turnModelToLockedYaw();
}

void FirstPersonMover::onTorsoTiltXChanged()
{
    if (!isObserver())
        return;
    const float tilt = _state->TorsoTiltX;
    const Object* torso = _characterModel ? _characterModel->TorsoTransform.Get() : nullptr;
    if (torso && !IsGrabbedByGarbageBot() && _currentAbility && _currentAbility->IsBeingFiredAfterWarmup())
        if (const float shown = torso->LocalEuler().X, delta = DeltaAngle(tilt, shown); delta < 0)
            return TheLog().Message(Format("While synchronizing torso tilt during EnergyLaserAbility, received "
                                           "rotation was compatible with local state. Discarding"
                                           "(targetTorsoTiltX: {0}, character.Torso.angle.x: {1}, delta: {2}).",
                                           tilt, shown, delta));
    setVerticalTiltOfCameraAndTorso(tilt);
}

/// The chest stays ahead while the legs turn, and is held or swings back, also when no new tilt arrives.
void FirstPersonMover::turnObservedTorso()
{
    if (IsAlive() && isObserver())
        setVerticalTiltOfCameraAndTorso(_torsoTiltX);
}

void FirstPersonMover::ForceTorsoTiltXRefresh()
{
    if (isObserver())
        setVerticalTiltOfCameraAndTorso(_state->TorsoTiltX);
}

void FirstPersonMover::onCharacterModelRotationYChanged()
{
    if (!isObserver() || !_characterModel)
        return;
    if (_hasRestrictedRotationForMeleeAttack)
        turnModelToLockedYaw();
    else
        _characterModel->Self().SetLocalEuler({0, _state->CharacterModelRotationY, 0});
}

void FirstPersonMover::onHasRestrictedYRotationForMeleeAttackChanged()
{
    if (!isObserver())
        return;
    const bool isLocked = _state->HasRestrictedYRotationForMeleeAttack;
    if (_hasRestrictedRotationForMeleeAttack && !isLocked)
        _timeRecoveredFromRotationLock = Time().Now;
    // The yaw at which the server holds the model is never sent: it is the one that it has now.
    if (!_hasRestrictedRotationForMeleeAttack && isLocked && _characterModel)
        _lockedCharacterAngleForMeleeAttack = _characterModel->Self().Euler().Y;
    _hasRestrictedRotationForMeleeAttack = isLocked;
}

void FirstPersonMover::onLockedTorsoAngleYForMeleeAttackChanged()
{
    if (isObserver())
        _lockedTorsoAngleYForMeleeAttack = _state->LockedTorsoAngleYForMeleeAttack;
}

void FirstPersonMover::renderDanglingRotation(float danglingRotationX, float danglingRotationZ)
{
    if (!_characterModel || !_characterModel->SpineTransform || !_characterModel->TorsoTransform)
        return;
    const Vector3 swing(danglingRotationX, 0, danglingRotationZ);
    if (_characterModel->HipsTransform)
        _characterModel->HipsTransform->SetLocalEuler(swing * 2);
    _characterModel->TorsoTransform->SetLocalEuler(-swing);
    _characterModel->SpineTransform->SetLocalEuler(swing * -0.5f);
}

void FirstPersonMover::onDanglingChanged()
{
    if (_hasLocalControl || IsDetached())
        return;
    _danglingRotationX = _state->DanglingX;
    _danglingRotationZ = _state->DanglingZ;
    renderDanglingRotation(_danglingRotationX, _danglingRotationZ);
}

} // namespace tarnwick
