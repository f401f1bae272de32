#pragma once
#include "ai/EnemyType.h"
#include "ai/behaviours/AIBehaviour.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

/// Jumps immediately, and then at random intervals, but not while the robot uses an ability.
class JumpOccasionallyBehaviour : public ComposableFirstPersonMoverBehaviour
{
public:
    MinMaxRange CooldownRange;

    static void Describe(TypeOf<JumpOccasionallyBehaviour>& type);
    void UpdateBehaviour(Character&, const Vector3&, float, float) override;

private:
    double _nextJump = 0;
    bool _isKeyDown = false;
};

/// Steps around the opponent for a while after the weapon has bounced off, because the same obstacle would stop the
/// next stroke as well.
class StepAsideAfterBounceBehaviour : public ComposableFirstPersonMoverBehaviour
{
public:
    float Duration = 1;

    static void Describe(TypeOf<StepAsideAfterBounceBehaviour>& type);
    void UpdateBehaviour(Character&, const Vector3&, float, float) override;
    bool DisableOtherMovementInputThisFrame() const override { return _isSteppingAside; }

private:
    bool _isSteppingAside = false;
    double _timeToStop = 0;
    /// 1 for right, -1 for left. Reversed if the weapon bounces off again at about the same place.
    float _side = 1;
    Vector3 _placeOfBounce;
};

/// Finds an ally to escort if the robot has none: the nearest one of FollowType, otherwise the nearest one of any type
/// except DontFollowType. Never one that follows this robot.
class AssignClosestAllyToFollowBehaviour : public AIBehaviour
{
public:
    EnemyType FollowType = EnemyType::None, DontFollowType = EnemyType::None;

    static void Describe(TypeOf<AssignClosestAllyToFollowBehaviour>& type);
    void UpdateBehaviour(Character&, const Vector3&, float, float) override;

private:
    double _lastQueryTime = 0;
};

/// Circles around the ally that the robot escorts, evenly spaced with the other escorts, while still facing its
/// opponent.
class CircleAroundAllyBehaviour : public AIBehaviour
{
public:
    float FollowRadius = 0;
    /// Radians per second.
    float RotationSpeedRad = 0;
    /// The robot slows down within this distance of its place.
    float DistanceToScaleVelocity = 0;

    static void Describe(TypeOf<CircleAroundAllyBehaviour>& type);
    void UpdateBehaviour(Character&, const Vector3&, float, float) override;
    bool DisableOtherMovementInputThisFrame() const override { return _hasAlly; }

private:
    float _currentRotationAroundCharacter = 0;
    /// True if it has an ally, and a place among the escorts.
    bool _hasAlly = false;
};

} // namespace tarnwick
