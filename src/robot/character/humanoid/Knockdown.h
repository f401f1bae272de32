#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Object.h"
#include "engine/world/Routine.h"
#include "robot/character/FacingDirection.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Being pushed back, knocked over and stunned, and getting up again. The server decides when a robot falls and gets
/// up. A push carries the robot over a distance at constant speed, on top of its other movements. Dashes and rolls are
/// pushes too.
class Knockdown : public Faculty
{
public:
    using Faculty::Faculty;

    /// True from when it is thrown until it stands again.
    bool IsOnFloor() const { return _isOnFloorFromKick; }
    bool IsGettingUp() const { return _isGettingUpFromKick; }
    bool IsFalling() const { return _isFalling; }
    bool IsDown() const { return IsOnFloor() || IsFalling(); }
    /// True if it has been thrown and is not getting up yet. Only then may clips show it lying: a long fall can outlast
    /// the roll that would lift it.
    bool IsLying() const { return IsOnFloor() && !IsGettingUp(); }
    /// True while it is down or stunned.
    bool IsImmobilized() const;
    bool IsFreeFallingWithNoGroundInSight() const;

    // Falling.
    void SendFalling(const Vector3& direction, float powerMultiplier, float stayDownMultiplier,
                     float verticalForceAddition, Character* characterWhoKickedUs);
    /// Called when the server has sent it falling.
    void OnThrown(const Vector3& velocity);
    void SetFallingBools(bool value);
    /// Called when it lands, and when it jumps or is launched.
    void StopFalling();
    void SendFlyingTowards(const Vector3& targetLocation);

    // Pushes. A new one replaces the current one.
    void StartKnockBack(const Vector3& velocity, float distance);
    /// Only pushes horizontally, and only if the last push of this kind was some time ago.
    void KnockBack(const Vector3& velocity, float distance);
    float GetDistanceLeftToKnockBack() const { return _distanceLeftToKnockBack; }
    void RollBack();
    void Reset();

    // Stuns.
    void Stun(float stunDuration);
    void SetIsStunnedBools(bool value);
    void DestroyStunnedIdleParticles();

    // Called in each command.
    void TryGetUp(const CommandStep& step);
    /// Returns how far a push carries the robot in this command.
    Vector3 Travel();
    /// Returns true if it has knocked over the other robot as well.
    bool TryCascade(Character& other);
    void OnGroundInSight() { _isFreeFallingWithNoGroundInSight = false; }

    // Called in each frame.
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
    /// Network time at which its roll ends; -1 if there is none.
    float _timeToStopBeingKnockedOver = -1;
    Vector3 _temporaryKnockBackVelocity;
    float _distanceLeftToKnockBack = 0;
    /// In server time.
    float _timeToEngageTemporaryVelocity = -1, _lastKnockBackTime = -100;
    Ref<Object> _stunnedIdleParticles;
    bool _isFreeFallingWithNoGroundInSight = false;
    double _lastFreeFallingEvaluationTime = 0;
};

} // namespace tarnwick
