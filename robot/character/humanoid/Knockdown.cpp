#include "robot/character/humanoid/Knockdown.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

bool Knockdown::IsImmobilized() const
{
    const FirstPersonMoverState* shared = state();
    return IsDown() || (shared && Time().ServerTime() < shared->TimeToRecoverFromStunned);
}

Vector3 Knockdown::Travel()
{
    if (_distanceLeftToKnockBack <= 0 || Time().ServerTime() <= _timeToEngageTemporaryVelocity)
        return {};
    _distanceLeftToKnockBack -= Time().Step * _temporaryKnockBackVelocity.Length();
    return _temporaryKnockBackVelocity * Time().Step;
}

void Knockdown::Listen()
{
    listen("IsFalling", &Knockdown::onIsFallingChanged);
    listen("IsStunned", &Knockdown::onIsStunnedChanged);
    listen("GetUpCount", &Knockdown::onGetUpCountChanged);
    listen("IsOnFloorFromKick", &Knockdown::onIsOnFloorChanged);
}

void Knockdown::Save(int /*serverFrame*/, FPMoveCommandResult& result)
{
    result.TemporaryKnockBackVelocity = _temporaryKnockBackVelocity;
    result.DistanceLeftToKnockBack = _distanceLeftToKnockBack;
}

void Knockdown::Restore(int /*serverFrame*/, const FPMoveCommandResult& result)
{
    _temporaryKnockBackVelocity = result.TemporaryKnockBackVelocity;
    _distanceLeftToKnockBack = result.DistanceLeftToKnockBack;
}

} // namespace tarnwick
