#include "robot/character/humanoid/SpinLimit.h"
#include "flow/GameModeManager.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

namespace
{
/// Seconds in which the torso swings back to the direction of the robot's look.
constexpr double timeToRecoverFromRotationLock = 0.3;
constexpr double jetpackRestAfterLock = 0.2;

void setWorldYaw(Object& object, float yaw)
{
    const Vector3 angles = object.Euler();
    object.SetEuler({angles.X, yaw, angles.Z});
}
} // namespace

void SpinLimit::NoteTurn(float turn, float seconds)
{
    if (!_its.Melee.IsSwinging())
        return;
    const bool isPositive = turn >= 0;
    _turned += std::abs(turn);
    _hasChangedDirection = isPositive && _turned > 25 && !_turnedPositively;
    if (_turned > 0 && _its.Flight.IsEngaged())
        _turned -= 90 * seconds;
    _turnedPositively = isPositive;
}

void SpinLimit::NoteTilt(float verticalLook, float turn)
{
    if (!_its.Melee.IsSwinging())
        _tilted = 0;
    else if (verticalLook != 0)
    {
        const bool isPositive = verticalLook > 0;
        if (_tilted > 40 && isPositive != _tiltedPositively)
            _hasChangedDirection = true;
        _tiltedPositively = isPositive;
        _tilted += std::abs(turn);
    }
}

void SpinLimit::Update(float targetTilt, bool isFirstExecution)
{
    FirstPersonMoverState* shared = ownState();
    if (!GameModeManager::ShouldRestrictWeaponSpinningToWin() || !_its.Melee.IsSwinging())
    {
        if (_isHolding)
            _timeLetGo = Time().Now;
        _turned = 0;
        _hasChangedDirection = false;
        _isHolding = false;
        if (shared)
            shared->HasRestrictedYRotationForMeleeAttack = false;
        return;
    }
    if (_isHolding || !isFirstExecution)
        return;
    const WeaponKind& kind = _its.Arsenal.Kind();
    const bool hasTurnedTooFar = kind.MostTurnInStroke > 0 && _turned > kind.MostTurnInStroke;
    if (!hasTurnedTooFar && !(kind.MustNotTurnBack && _hasChangedDirection))
        return;
    _isHolding = true;
    _timeLetGo = -1;
    _heldModelYaw = model()->Self().Euler().Y;
    _heldTilt = targetTilt;
    _heldTorsoYaw = model()->TorsoTransform->Euler().Y;
    if (shared)
    {
        shared->HasRestrictedYRotationForMeleeAttack = true;
        shared->LockedTorsoAngleYForMeleeAttack = _heldTorsoYaw;
    }
    if (_its.Flight.IsEngaged())
    {
        _its.Flight.Disengage();
        _timeLetGo = Time().Now;
    }
}

bool SpinLimit::HasJustLetGo() const { return _timeLetGo > 0 && Time().Now - _timeLetGo < jetpackRestAfterLock; }

void SpinLimit::HoldModel() { setWorldYaw(model()->Self(), _heldModelYaw); }

void SpinLimit::HoldTorso(Object& torso)
{
    const double since = Time().Now - _timeLetGo;
    if (_isHolding)
        setWorldYaw(torso, _heldTorsoYaw);
    else if (_timeLetGo > 0 && since < timeToRecoverFromRotationLock)
        setWorldYaw(torso, LerpAngle(_heldTorsoYaw, torso.Euler().Y,
                                     static_cast<float>(since / timeToRecoverFromRotationLock)));
}

// --- Replicated state ---

void SpinLimit::Listen(FirstPersonMoverState& state)
{
    listen(state.HasRestrictedYRotationForMeleeAttack, &SpinLimit::onIsHoldingChanged);
    listen(state.LockedTorsoAngleYForMeleeAttack, &SpinLimit::onHeldTorsoYawChanged);
}

void SpinLimit::onIsHoldingChanged()
{
    const FirstPersonMoverState* shared = observedState();
    if (!shared)
        return;
    const bool isLocked = shared->HasRestrictedYRotationForMeleeAttack;
    if (_isHolding && !isLocked)
        _timeLetGo = Time().Now;
    // The yaw at which the server holds the model is not sent. It is the model's current yaw.
    if (!_isHolding && isLocked && model())
        _heldModelYaw = model()->Self().Euler().Y;
    _isHolding = isLocked;
}

void SpinLimit::onHeldTorsoYawChanged()
{
    if (const FirstPersonMoverState* shared = observedState())
        _heldTorsoYaw = shared->LockedTorsoAngleYForMeleeAttack;
}

} // namespace tarnwick
