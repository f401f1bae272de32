#pragma once
#include "engine/physics/CharacterCapsule.h"
#include "engine/world/Routine.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class Character;
class JumpPad;
class MovingPlatform;

/// Where the keys of a command move the robot.
struct Heading
{
    Vector3 Direction;
    bool Moves = false;
    /// At most one is set: forwards and backwards take precedence over the sides.
    bool IsForward = false, IsBack = false, IsLeft = false, IsRight = false;
};

/// Walking, jumping and falling, and the effects of the ground.
class Locomotion : public Faculty
{
public:
    using Faculty::Faculty;

    void Initialize(CharacterCapsule* capsule);

    // Called in each command.
    void ReadHeading(const FPMoveCommandInput& input);
    void Execute(const CommandStep& step);
    /// Shows on the legs, and tells other peers, whether it walks.
    void Show(const CommandStep& step, bool simulatesMovement);

    const Heading& GetHeading() const { return _heading; }
    bool StartsToMove() const { return _heading.Moves && !_now.Moved; }
    const Vector3& GetVelocity() const { return _velocity; }
    void SetVelocity(const Vector3& value);
    bool WasOnGroundLastMove() const { return _now.WasOnGround; }
    /// True if there was no ground close below it in the last move.
    bool IsHighAboveGround() const { return _distanceAboveGroundY < -0.5f; }
    /// The platform below it in the last move; can be null.
    MovingPlatform* GetPlatform() const { return _now.Platform; }
    void LeavePlatform() { _now.Platform = nullptr; }

    void OnCapsuleTouch(const CapsuleTouch& touch);
    void SetMovingPlatformCollidedWithThisFrame(MovingPlatform& movingPlatform);
    void PushUpIfUnderGround();
    /// Call these in each tick, before any robot moves.
    void FollowPlatforms();
    void NotePlace();
    Routine WaitThenPushDown();

    // Jumping.
    bool IsJumping() const { return _isJumping; }
    void SetIsJumpingBools(bool isJumping);
    void TriggerJump(const Vector3& jumpVelocity);
    /// The same in a command that is executed again, without sounds or animations.
    void RepeatJump(const Vector3& jumpVelocity) { _velocity = jumpVelocity, _isJumping = true; }
    void TriggerJumpTargetPoint(const Vector3& worldTargetPoint, float jumpAngleOverride);
    void SetIsUsingMagBoots(bool value) { _isUsingMagBoots = value; }
    bool IsUsingMagBoots() const { return _isUsingMagBoots; }
    bool HasActivatedJumpPadRecently(int jumpPadSceneID) const;
    void SetJumpPadTriggeredData(int serverFrame, int jumpPadSceneID);

    void Listen(FirstPersonMoverState& state) override;
    void ShowState() override;
    void Save(int serverFrame, FPMoveCommandResult& result) override;
    void Restore(int serverFrame, const FPMoveCommandResult& result) override;

private:
    /// What a command leaves for the next one and the result does not contain.
    struct Predicted
    {
        int ServerFrame = 0;
        int LastServerFrameTouchedGround = 0;
        bool Moved = false;
        bool WasOnGround = false;
        /// True while it rests between surfaces that are each too steep to stand on.
        bool IsWedged = false;
        bool CollidedWithWall = false, CollidedAtKneeHeight = false;
        Ref<MovingPlatform> Platform;
        int LastJumpPadIDTriggered = 0, LastJumpPadServerFrame = 0;
    };
    struct Ground;

    void rideUntil(int serverFrame);
    void applyMovement(const CommandStep& step);
    void probeGround(Ground& ground);
    float groundedThreshold() const;
    void move(const Ground& ground, const CommandStep& step);
    void keepApart(const CommandStep& step);
    void stayInLift();
    Vector3 placeOf(const Character& other, const CommandStep& step) const;
    void rideOnPlatform(Ground& ground, const CommandStep& step);
    void dieIfCrushed(const CommandStep& step);
    float bodyRadius() const;
    float bodyHeight() const;
    bool isJumpPadReady(int jumpPadSceneID, const CommandStep& step) const;
    JumpPad* findJumpPadInReach() const;
    void useJumpPadOrConveyor(Ground& ground, const CommandStep& step);
    void stayOnGround(const Ground& ground, const CommandStep& step);
    bool tryEnableJump(const CommandStep& step, const Vector3& platformVelocity);
    void refreshShownHeading();
    void setIsMovingBools(bool isMoving, bool isMovingBack);
    void onWalkingChanged();
    void onIsJumpingChanged();

    Ref<CharacterCapsule> _characterController;
    Predicted _now;
    CommandHistory<Predicted> _history;
    Heading _heading;
    /// What the legs and other peers show.
    Heading _shownHeading;
    double _timeOfLastStep = 0;
    Vector3 _velocity;
    Vector3 _distanceToMove;
    /// -1 if there is nothing below.
    float _distanceAboveGroundY = -1;
    Ref<MovingPlatform> _movingPlatformCollidedThisFrame;
    double _timeToUnsetMovingPlatform = 0;
    /// Its positions in the last ticks.
    CommandHistory<Vector3> _places;
    bool _isJumping = false;
    bool _isUsingMagBoots = false;
};

} // namespace tarnwick
