#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/base/Vector.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class Character;

/// Being thrown back, knocked over and stunned, and getting up again.
class Knockdown : public Faculty
{
public:
    using Faculty::Faculty;

    bool IsOnFloor() const
    {
        NotYet();
        return false;
    }
    bool IsGettingUp() const
    {
        NotYet();
        return false;
    }
    bool IsFalling() const
    {
        NotYet();
        return false;
    }
    bool IsDown() const { return IsOnFloor() || IsFalling(); }
    /// Down, or stunned.
    bool IsImmobilized() const;

    void SendFalling(const Vector3& /*direction*/, float /*powerMultiplier*/, float /*stayDownMultiplier*/,
                     float /*verticalForceAddition*/, Character* /*characterWhoKickedUs*/)
    {
        NotYet();
    }
    void Stun(float /*stunDuration*/) { NotYet(); }

    // In each command.
    void TryGetUp(const CommandStep&) { NotYet(); }
    /// How far a knock-back carries the robot.
    Vector3 Travel();
    /// Whether it has taken the other robot down with it.
    bool TryCascade(Character& /*other*/, const CommandStep&)
    {
        NotYet();
        return false;
    }
    void OnGroundInSight() { NotYet(); }
    /// It has landed, or is thrown.
    void StopFalling() { NotYet(); }

    // In each frame.
    void EndStun() { NotYet(); }
    void CheckFreeFall() { NotYet(); }

    void Listen() override;
    void Save(int serverFrame, FPMoveCommandResult& result) override;
    void Restore(int serverFrame, const FPMoveCommandResult& result) override;

private:
    void onIsFallingChanged() { NotYet(); }
    void onIsStunnedChanged() { NotYet(); }
    void onGetUpCountChanged() { NotYet(); }
    void onIsOnFloorChanged() { NotYet(); }

    Vector3 _temporaryKnockBackVelocity;
    float _distanceLeftToKnockBack = 0;
    float _timeToEngageTemporaryVelocity = -1;
};

} // namespace tarnwick
