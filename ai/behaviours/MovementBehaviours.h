#pragma once
#include "ai/EnemyType.h"
#include "ai/behaviours/AIBehaviour.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

/// Jumps at once, and then now and again, but not while it uses an ability.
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

/// Whatever has thrown its weapon back would do so again: it goes round its opponent for a while.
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
    /// -1 to the left. It turns round where something is in the way.
    float _side = 1;
    Vector3 _placeOfBounce;
};

/// Finds an ally to escort while the robot has none: the nearest of one kind, else of any but another.
class AssignClosestAllyToFollowBehaviour : public AIBehaviour
{
public:
    EnemyType FollowType = EnemyType::None, DontFollowType = EnemyType::None;

    static void Describe(TypeOf<AssignClosestAllyToFollowBehaviour>& type);
    void UpdateBehaviour(Character&, const Vector3&, float, float) override;

private:
    double _lastQueryTime = 0;
};

/// Walks round the ally that the robot escorts, evenly spaced with his other escorts, and goes on facing its opponent.
class CircleAroundAllyBehaviour : public AIBehaviour
{
public:
    float FollowRadius = 0;
    /// Radians a second.
    float RotationSpeedRad = 0;
    /// Nearer than that to its place it slows down.
    float DistanceToScaleVelocity = 0;

    static void Describe(TypeOf<CircleAroundAllyBehaviour>& type);
    void UpdateBehaviour(Character&, const Vector3&, float, float) override;
    bool DisableOtherMovementInputThisFrame() const override { return _hasAlly; }

private:
    float _currentRotationAroundCharacter = 0;
    /// And a place among his escorts.
    bool _hasAlly = false;
};

} // namespace tarnwick
