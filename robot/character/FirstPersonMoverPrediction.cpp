#include "robot/character/FirstPersonMover.h"
#include "robot/character/MovingGrounds.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/EnergySource.h"

namespace tarnwick
{

namespace
{
/// No command finds the ground as it was longer ago, whatever frame it claims.
constexpr int mostFramesBack = 60;
/// Units a second at which a robot's lead comes and goes when it steps on or off a platform.
constexpr float leadChange = 20;

int believedFrame(int serverFrame) { return std::max(serverFrame, Time().ServerFrame - mostFramesBack); }
} // namespace

// --- Corrections ---

void FirstPersonMover::correct(const FPMoveCommand& command)
{
    const FPMoveCommandResult& result = command.Result;
    const bool smooths = shouldSmoothMouseRotation();
    if (smooths)
        resetToLastPostCommandRotationState();
    if (!IsRidingOtherCharacter() || _isGrabbedForUpgrade)
        Self().SetPosition(result.Position);
    Vector3 angles = Self().LocalEuler();
    Self().SetLocalEuler({angles.X, result.RotationY, angles.Z});
    if (const Aftermath& then = aftermathOf(command.ServerFrame()); then.ServerFrame == command.ServerFrame())
    {
        _lastServerFrameTouchedGround = then.LastServerFrameTouchedGround;
        _wasOnGroundLastMove = then.WasOnGround;
        _isWedged = then.IsWedged;
        _collidedWithWallLastMove = then.CollidedWithWall;
        _collidedAtKneeHeightLastMove = then.CollidedAtKneeHeight;
        _movedLastFrame = then.Moved;
        if (_characterModel)
            _characterModel->Self().SetLocalEuler({0, then.LegsYaw, 0});
    }
    setVerticalTiltOfCameraAndTorso(result.RotationX);
    if (smooths)
        recordLastPostCommandRotationState();
    _velocity = result.Velocity;
    if (_energySource)
        _energySource->SetCurrentEnergy(result.EnergyLevel);
    _temporaryKnockBackVelocity = result.TemporaryKnockBackVelocity;
    _distanceLeftToKnockBack = result.DistanceLeftToKnockBack;
    _isJumping = result.IsJumping;
}

FirstPersonMover::Aftermath& FirstPersonMover::aftermathOf(int serverFrame)
{
    return _aftermaths[static_cast<size_t>(serverFrame) % _aftermaths.size()];
}

void FirstPersonMover::rememberAftermath(int serverFrame)
{
    Aftermath& now = aftermathOf(serverFrame);
    now.ServerFrame = serverFrame;
    now.LastServerFrameTouchedGround = _lastServerFrameTouchedGround;
    now.WasOnGround = _wasOnGroundLastMove;
    now.IsWedged = _isWedged;
    now.CollidedWithWall = _collidedWithWallLastMove;
    now.CollidedAtKneeHeight = _collidedAtKneeHeightLastMove;
    now.Moved = _movedLastFrame;
    now.LegsYaw = _characterModel ? _characterModel->Self().LocalEuler().Y : 0;
}

// --- Platforms, which have gone on since ---

void FirstPersonMover::applyMovementInItsOwnFrame(const Vector3& moveDirection, const Step& step)
{
    const int now = Time().ServerFrame;
    if (step.ServerFrame == now)
        return applyMovement(moveDirection, step);
    MovingGrounds& grounds = App::Current().Get<MovingGrounds>();
    grounds.StandAsInFrame(believedFrame(step.ServerFrame));
    applyMovement(moveDirection, step);
    grounds.StandAsInFrame(now);
}

/// Between commands the robot stands on its platform as that is now, where blades and observers look for it.
void FirstPersonMover::goAheadWithPlatform(int serverFrame)
{
    Vector3 lead;
    if (_movingPlatform && _movingPlatform->IsCurrentlyMoving())
    {
        const double tick = Time().Step;
        lead = _movingPlatform->GetPositionDiff(static_cast<float>((believedFrame(serverFrame) + 1) * tick),
                                                static_cast<float>((Time().ServerFrame + 1) * tick));
    }
    _platformLead = MoveTowards(_platformLead, lead, leadChange * Time().Step);
    if (_platformLead == Vector3())
        return;
    _simulatedPosition = Position();
    Self().SetPosition(_simulatedPosition + _platformLead);
    _ledPosition = Position();
}

void FirstPersonMover::goBackToSimulatedPosition()
{
    if (_platformLead == Vector3())
        return;
    if (Position() == _ledPosition && !_hasLocalControl)
        Self().SetPosition(_simulatedPosition);
    else
        _platformLead = {}; // it was put elsewhere, or the server has taken it over
}

} // namespace tarnwick
