#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Object.h"
#include "engine/world/Routine.h"
#include "robot/character/FacingDirection.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Being pushed back, knocked over and stunned, and getting up again. The server decides when a robot falls and rises.
/// A push carries it some distance at an even speed, on top of whatever else moves it: dashes and rolls are pushes too.
class Knockdown : public Faculty
{
public:
    using Faculty::Faculty;

    /// From the throw until it stands again.
    bool IsOnFloor() const { return _isOnFloorFromKick; }
    bool IsGettingUp() const { return _isGettingUpFromKick; }
    bool IsFalling() const { return _isFalling; }
    bool IsDown() const { return IsOnFloor() || IsFalling(); }
    /// Thrown, and not getting up yet. Only then may clips lay it down: a long fall can outlast the roll that would
    /// lift it.
    bool IsLying() const { return IsOnFloor() && !IsGettingUp(); }
    /// Down, or stunned.
    bool IsImmobilized() const;
    bool IsFreeFallingWithNoGroundInSight() const;

    // Falling.
    void SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                     float verticalForceAddition, Character* characterWhoKickedUs);
    /// The server has sent it falling.
    void OnThrown(const Vector3& velocity);
    void SetFallingBools(bool value);
    /// It has landed, or is thrown.
    void StopFalling();
    void SendFlyingTowards(const Vector3& targetLocation);

    // Pushes. A new one replaces the last.
    void StartKnockBack(const Vector3& velocity, float distance);
    /// Along the ground, and only when the last such push is long over.
    void KnockBack(const Vector3& velocity, float distance);
    float GetDistanceLeftToKnockBack() const { return _distanceLeftToKnockBack; }
    void RollBack();
    void Reset();

    // Stuns.
    void Stun(float stunDuration);
    void SetIsStunnedBools(bool value);
    void DestroyStunnedIdleParticles();

    // In each command.
    void TryGetUp(const CommandStep& step);
    /// How far a push carries the robot.
    Vector3 Travel();
    /// Whether it has taken the other robot down with it.
    bool TryCascade(Character& other);
    void OnGroundInSight() { _isFreeFallingWithNoGroundInSight = false; }

    // In each frame.
    void EndStun();
    void CheckFreeFall();

    void Listen(FirstPersonMoverState& state) override;
    void ShowState() override;
    void Save(int serverFrame, FPMoveCommandResult& result) override;
    void Restore(int serverFrame, const FPMoveCommandResult& result) override;

private:
    void standUp();
    void tellCamera(bool isDown);
    Routine glideTo(Vector3 targetLocation);
    void onIsFallingChanged();
    void onIsStunnedChanged();
    void onGetUpCountChanged();
    void onIsOnFloorChanged();

    bool _isFalling = false, _isOnFloorFromKick = false, _isGettingUpFromKick = false;
    /// Network time at which its roll ends; -1 without one.
    float _timeToStopBeingKnockedOver = -1;
    Vector3 _temporaryKnockBackVelocity;
    float _distanceLeftToKnockBack = 0;
    /// Server times.
    float _timeToEngageTemporaryVelocity = -1, _lastKnockBackTime = -100;
    Ref<Object> _stunnedIdleParticles;
    bool _isFreeFallingWithNoGroundInSight = false;
    double _lastFreeFallingEvaluationTime = 0;
};

} // namespace tarnwick
