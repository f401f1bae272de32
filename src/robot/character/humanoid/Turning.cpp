#include "robot/character/humanoid/Turning.h"
#include "core/util/NumberUtils.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

namespace
{
/// Fraction of the way to their target direction that the legs turn per second.
constexpr float legsTurnSpeed = 3, legsTurnSpeedWhileKicking = 10;
/// For players who aim a bow with a stick.
constexpr float bowLookMultiplier = 0.4f;
/// After the robot has got another parent here, ticks for which the server may still be about to do the same.
constexpr int ticksToAgreeOnParent = 120;

void setYaw(Object& object, float yaw)
{
    const Vector3 angles = object.LocalEuler();
    object.SetLocalEuler({angles.X, yaw, angles.Z});
}
} // namespace

// --- Turning in a command ---

void Turning::Begin()
{
    if (shouldSmoothMouseRotation())
        resetToLastPostCommandRotationState();
    else
        _rotationSmoothingState.reset(); // otherwise the robot would turn back there when its player returns
    noticeParent();
    _commandTiltX = 0;
}

void Turning::noticeParent()
{
    const Object* parent = _robot.Self().Parent();
    if (std::exchange(_parent, parent) == parent)
        return;
    ++_parentNumber;
    _yawAtNewParent = _robot.Self().LocalEuler().Y;
    _yawAtOldParent = _lastYaw;
    _agreesOnParentBy = Time().ServerFrame + ticksToAgreeOnParent;
}

/// Hands and mounts can take or release the robot earlier or later on the server than here. Returns the yaw after that
/// command, against the parent that the robot has here now.
float Turning::getConfirmedYaw(int serverFrame, float serversYaw)
{
    Facing foreseen{_parentNumber, serversYaw};
    _facings.Restore(serverFrame, foreseen);
    if (_parent && !_robot.IsMovementSimulationAllowed())
        return _robot.Self().LocalEuler().Y; // only the hand that holds it turns it
    if (foreseen.ParentNumber != _parentNumber)
        return _yawAtNewParent;
    const auto differenceFrom = [&](float yaw) { return std::abs(DeltaAngle(yaw, serversYaw)); };
    if (serverFrame < _agreesOnParentBy && differenceFrom(_yawAtOldParent) < differenceFrom(foreseen.Yaw))
        return foreseen.Yaw; // the server still means the old parent
    _agreesOnParentBy = 0;
    return serversYaw;
}

void Turning::Execute(const CommandStep& step)
{
    _lastServerFrameRotated = step.ServerFrame;
    bool isAirCleaving = _its.Melee.IsAirCleaving();
    if (step.IsFirstExecution)
        _wasAirCleaving.Save(step.ServerFrame, isAirCleaving);
    else
        _wasAirCleaving.Restore(step.ServerFrame, isAirCleaving);
    const bool smooths = shouldSmoothMouseRotation();
    if (smooths)
        resetToLastPostCommandRotationState();
    _commandTiltX = rotateForMovement({step.Input.HorizontalCursorMovement, step.Input.VerticalCursorMovement,
                                       step.Input.IsResetLookKeyDown, step.Input.IsEmoteKeyHeld, Time().Step,
                                       step.IsFirstExecution, isAirCleaving});
    if (smooths)
        recordLastPostCommandRotationState();
}

void Turning::Save(int serverFrame, FPMoveCommandResult& result)
{
    _legsYaws.Save(serverFrame, model() ? model()->Self().LocalEuler().Y : 0);
    result.RotationY = _robot.Self().LocalEuler().Y;
    result.RotationX = _commandTiltX;
    Facing facing{_parentNumber, 0};
    _facings.Restore(serverFrame, facing); // a replay must not change the parent
    facing.Yaw = _lastYaw = result.RotationY;
    _facings.Save(serverFrame, facing);
}

void Turning::Restore(int serverFrame, const FPMoveCommandResult& result)
{
    const bool smooths = shouldSmoothMouseRotation();
    if (smooths)
        resetToLastPostCommandRotationState();
    noticeParent();
    setYaw(_robot.Self(), getConfirmedYaw(serverFrame, result.RotationY));
    if (float legsYaw = 0; model() && _legsYaws.Restore(serverFrame, legsYaw))
        model()->Self().SetLocalEuler({0, legsYaw, 0});
    setVerticalTiltOfCameraAndTorso(result.RotationX);
    if (smooths)
        recordLastPostCommandRotationState();
}

float Turning::rotateForMovement(Glance look)
{
    if (look.SteersEmotes)
        look.Horizontal = look.Vertical = 0;
    const float targetTilt = look.Resets ? 0 : getNextTorsoTiltXTarget(look.Vertical, look.IsFirstExecution);
    if (model() && model()->TorsoTransform)
    {
        _its.SpinLimit.Update(targetTilt, look.IsFirstExecution);
        if (_its.SpinLimit.IsHolding())
            _its.SpinLimit.HoldModel();
        else
            turnLegs(look.Seconds);
    }
    setVerticalTiltOfCameraAndTorso(targetTilt);
    if (look.Horizontal == 0 || look.IsAirCleaving || (_its.Knockdown.IsOnFloor() && !_its.Knockdown.IsGettingUp()) ||
        _its.Riding.IsRiding() || _its.Knockdown.IsImmobilized())
        return targetTilt;

    const float turn = getTurn(look);
    if (look.IsFirstExecution)
        _its.SpinLimit.NoteTurn(turn, look.Seconds);
    setYaw(_robot.Self(), Angle360(_robot.Self().LocalEuler().Y + turn));
    if (_its.Arsenal.Kind().IsHeavy && look.IsFirstExecution)
        _its.Melee.IncreaseIdleHammerRight(turn * _robot.HammerIdleRightFractionPerRotation);
    return targetTilt;
}

float Turning::getTurn(const Glance& look) const
{
    float turn = look.Horizontal * _robot.CursorRotationSpeedHorizontal;
    if (_its.Arsenal.Kind().IsHeavy && _its.Melee.IsSwinging(_lastServerFrameRotated))
        turn *= 0.5f;
    const auto* laser = _its.Abilities.IsUsing(UpgradeType::EnergyLaser)
                            ? _robot.GetUpgrade<EnergyLaserUpgrade>(UpgradeType::EnergyLaser)
                            : nullptr;
    if (!laser)
        return turn;
    turn *= laser->LaserXRotationSpeedMultiplier;
    const float most = laser->MaxRotationSpeed * look.Seconds;
    return laser->MaxRotationSpeed > 0 ? std::clamp(turn, -most, most) : turn;
}

float Turning::getNextTorsoTiltXTarget(float verticalLook, bool isFirstExecution)
{
    if (_its.SpinLimit.IsHolding())
        return _its.SpinLimit.GetHeldTilt();
    const float turn = _robot.CursorRotationSpeedVertical * verticalLook;
    float tilt = GetVerticalCameraTilt() + turn;
    if (_cameraVerticalAngleTarget != 0)
        tilt = _cameraVerticalAngleTarget;
    else if (FirstPersonMover* rider = _its.Riding.GetRider(); rider && !rider->IsAIControlled())
        // A mount cannot look as far up and down as its rider. If it only made the same turns, it would look higher
        // than he does after each glance at the ground.
        tilt = facultiesOf(*rider).Turning._torsoTiltX;
    tilt = NumberUtils::ClampMinus180To180(Angle360(tilt));
    const float lowest = _its.Arsenal.Kind().IsHeavy ? _robot.MinCameraTiltHammer : _robot.MinCameraTilt;
    tilt = std::min(std::max(tilt, lowest), _robot.MaxCameraTilt);
    if (isFirstExecution)
        _its.SpinLimit.NoteTilt(verticalLook, turn);
    return tilt;
}

float Turning::getLegsTarget(bool& resets) const
{
    const Heading& heading = _its.Locomotion.GetHeading();
    const float offset = _robot.GetRotationDiffFromMove(heading.Moves, heading.IsBack, heading.IsForward,
                                                        heading.IsLeft, heading.IsRight, heading.Direction);
    resets = _its.Locomotion.StartsToMove() || _its.Knockdown.IsDown() || _its.Melee.IsAirCleaving() ||
             _its.Flight.IsEngaged() || _its.Riding.IsRiding();
    if (resets || _its.Abilities.IsUsing(UpgradeType::FlameBreath))
        return 0;
    if (!_its.Kick.IsKicking())
        return offset;
    switch (_its.Kick.GetDirection())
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

void Turning::turnLegs(float seconds)
{
    bool resets = false;
    const float target = getLegsTarget(resets);
    Object& legs = model()->Self();
    Vector3 angles = resets ? Vector3() : legs.LocalEuler();
    const float speed = _its.Kick.IsKicking() ? legsTurnSpeedWhileKicking : legsTurnSpeed;
    angles.Y += DeltaAngle(angles.Y, target) * Clamp01(speed * seconds);
    legs.SetLocalEuler(angles);
}

void Turning::setVerticalTiltOfCameraAndTorso(float targetTorsoTiltX)
{
    if (_its.Emotes.IsPlayingVictoryAnimation())
        return;
    _torsoTiltX = targetTorsoTiltX;
    if (Object* camera = cameraHolder())
    {
        camera->SetLocalEuler(
            {_its.Abilities.IsUsing(UpgradeType::EnergyLaser) ? 0 : targetTorsoTiltX, camera->LocalEuler().Y, 0});
        levelCamera();
    }
    if (!model() || !model()->TorsoTransform || _robot.IsGrabbedByGarbageBot())
        return;
    Object& torso = *model()->TorsoTransform;
    const float stroke = _its.Melee.GetRidingTorsoOffset();
    torso.SetLocalEuler({targetTorsoTiltX, -model()->Self().LocalEuler().Y + stroke, -stroke * 0.66f});
    _its.SpinLimit.HoldTorso(torso);
}

void Turning::levelCamera()
{
    // The horizon only tilts if the robot itself is tilted.
    Object& camera = *cameraHolder();
    const Vector3 angles = camera.Euler();
    if (std::abs(DeltaAngle(angles.Z, 0)) > 0.01f)
        camera.SetEuler({angles.X, angles.Y, 0});
}

// --- The player's view between ticks ---

bool Turning::shouldSmoothMouseRotation() const
{
    return _robot.IsMovementSimulationAllowed() && _robot.IsPlayerInputEnabled() && _robot.IsPlayerCameraActive() &&
           !_rotationSmoothingDisabled;
}

void Turning::recordLastPostCommandRotationState()
{
    if (!_rotationSmoothingState)
        _rotationSmoothingState = RotationSmoothingState();
    RotationSmoothingState& state = *_rotationSmoothingState;
    if (cameraHolder())
        state.CameraHolderLocalEulerAngles = cameraHolder()->LocalEuler();
    if (model())
    {
        state.CharacterModelLocalEulerAngles = model()->Self().LocalEuler();
        if (model()->TorsoTransform)
            state.TorsoTransformLocalEulerAngles = model()->TorsoTransform->LocalEuler();
    }
    state.LocalEulerAngles = _robot.Self().LocalEuler();
    state.StateCaptureTime = Time().Now;
}

void Turning::resetToLastPostCommandRotationState()
{
    if (!_rotationSmoothingState)
        return;
    const RotationSmoothingState& state = *_rotationSmoothingState;
    if (Object* camera = cameraHolder())
    {
        const Vector3 angles = camera->LocalEuler();
        camera->SetLocalEuler({state.CameraHolderLocalEulerAngles.X, angles.Y, angles.Z});
        levelCamera();
    }
    if (model())
    {
        model()->Self().SetLocalEuler(state.CharacterModelLocalEulerAngles);
        if (model()->TorsoTransform && !_robot.IsGrabbedByGarbageBot())
            model()->TorsoTransform->SetLocalEuler(state.TorsoTransformLocalEulerAngles);
    }
    _robot.Self().SetLocalEuler(state.LocalEulerAngles);
}

void Turning::TurnAhead(float horizontal, float vertical, bool steersEmotes)
{
    if (!_rotationSmoothingState || !shouldSmoothMouseRotation())
        return;
    resetToLastPostCommandRotationState();
    rotateForMovement({horizontal, vertical, false, steersEmotes,
                       static_cast<float>(Time().Now - _rotationSmoothingState->StateCaptureTime), false,
                       _its.Melee.IsAirCleaving()});
}

void Turning::PauseRotationSmoothing()
{
    resetToLastPostCommandRotationState();
    _rotationSmoothingDisabled = true;
    _rotationSmoothingState.reset();
}

void Turning::Face(float yaw)
{
    resetToLastPostCommandRotationState();
    _rotationSmoothingState.reset();
    _robot.Self().SetEuler({0, yaw, 0});
}

void Turning::InstantlyOrientTowards(const Vector3& targetPosition)
{
    const Vector3 direction = targetPosition - _robot.GetPositionForAIToAimAt(false);
    PauseRotationSmoothing();
    _robot.Self().SetLocalEuler({0, YawOf(direction), 0});
    setVerticalTiltOfCameraAndTorso(PitchOf(direction));
    ResumeRotationSmoothing();
}

void Turning::InstantlySetTorsoTiltX(float value)
{
    if (!_robot.IsAttachedAndAlive())
        return;
    PauseRotationSmoothing();
    setVerticalTiltOfCameraAndTorso(value);
    if (FirstPersonMoverState* shared = ownState())
        shared->TorsoTiltX = value;
    ResumeRotationSmoothing();
}

// --- Queries ---

float Turning::GetVerticalCameraTilt() const
{
    if (cameraHolder())
        return cameraHolder()->LocalEuler().X;
    return model() && model()->TorsoTransform ? model()->TorsoTransform->LocalEuler().X : 0;
}

float Turning::GetTorsoRotationY() const
{
    return model() && model()->TorsoTransform ? model()->TorsoTransform->LocalEuler().Y : 0;
}

float Turning::GetTotalTilt() const
{
    const float mounts = _its.Riding.GetMount() ? _its.Riding.GetMount()->GetTotalTilt() : 0;
    return GetVerticalCameraTilt() + _robot.Self().LocalEuler().X + mounts;
}

float Turning::GetLookMultiplier() const
{
    const bool aimsWithStick = _its.Arsenal.Equipped() == WeaponType::Bow && _its.Ranged.IsAimingBow() &&
                               App::Current().Get<Input>().IsControllerActive() && _robot.IsMainPlayer();
    return aimsWithStick ? bowLookMultiplier : 1;
}

// --- Replicated state ---

void Turning::Show(const CommandStep& step)
{
    FirstPersonMoverState* shared = ownState();
    if (!shared)
        return;
    const float yaw = _robot.Self().LocalEuler().Y;
    shared->TorsoTiltX = _commandTiltX;
    if (step.Input.IsResetLookKeyDown && _robot.HasLocalControl())
        TheLog().Message(Format("IsResetLookKeyDown2:[{0};{1}]", shared->TorsoTiltX.Get(), yaw));
    shared->RotationY = NumberUtils::ClampMinus180To180(yaw);
    if (model())
        shared->CharacterModelRotationY = NumberUtils::ClampMinus180To180(model()->Self().LocalEuler().Y);
}

void Turning::Listen(FirstPersonMoverState& state)
{
    listen(state.RotationY, &Turning::onRotationYChanged);
    listen(state.TorsoTiltX, &Turning::onTorsoTiltXChanged);
    listen(state.CharacterModelRotationY, &Turning::onCharacterModelRotationYChanged);
}

void Turning::ShowState()
{
    onCharacterModelRotationYChanged();
    ForceTorsoTiltXRefresh();
}

void Turning::onRotationYChanged()
{
    const FirstPersonMoverState* shared = observedState();
    if (!shared)
        return;
    setYaw(_robot.Self(), shared->RotationY);
    if (_its.SpinLimit.IsHolding() && model())
        _its.SpinLimit.HoldModel();
}

void Turning::onTorsoTiltXChanged()
{
    const FirstPersonMoverState* shared = observedState();
    if (!shared)
        return;
    const float tilt = shared->TorsoTiltX;
    const Ability* ability = _its.Abilities.Current();
    const Object* torso = model() ? model()->TorsoTransform.Get() : nullptr;
    if (torso && !_robot.IsGrabbedByGarbageBot() && ability && ability->IsBeingFiredAfterWarmup())
        if (const float shown = torso->LocalEuler().X, delta = DeltaAngle(tilt, shown); delta < 0)
            return TheLog().Message(Format("While synchronizing torso tilt during EnergyLaserAbility, received "
                                           "rotation was compatible with local state. Discarding"
                                           "(targetTorsoTiltX: {0}, character.Torso.angle.x: {1}, delta: {2}).",
                                           tilt, shown, delta));
    setVerticalTiltOfCameraAndTorso(tilt);
}

void Turning::TurnObservedTorso()
{
    if (_robot.IsAlive() && observedState())
        setVerticalTiltOfCameraAndTorso(_torsoTiltX);
}

void Turning::ForceTorsoTiltXRefresh()
{
    if (const FirstPersonMoverState* shared = observedState())
        setVerticalTiltOfCameraAndTorso(shared->TorsoTiltX);
}

void Turning::onCharacterModelRotationYChanged()
{
    const FirstPersonMoverState* shared = observedState();
    if (!shared || !model())
        return;
    if (_its.SpinLimit.IsHolding())
        _its.SpinLimit.HoldModel();
    else
        model()->Self().SetLocalEuler({0, shared->CharacterModelRotationY, 0});
}

} // namespace tarnwick
