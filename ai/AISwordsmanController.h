#pragma once
#include "ai/AIController.h"
#include "ai/humanoid/AIAttacks.h"
#include "ai/humanoid/AIDriveBy.h"
#include "ai/humanoid/AIFootwork.h"
#include "ai/humanoid/AIRoute.h"
#include "ai/humanoid/AISpecialMoves.h"
#include "ai/humanoid/AISwordsmanTuning.h"

namespace tarnwick
{

/// The mind of every fighter on two legs, whatever its weapon. Once a tick it works out where to go, and presses the
/// keys that lead there and that attack. How it fights is all in its tuning, which templates set and others may change
/// at any time.
///
/// The class keeps the order of a decision, and the robot's looking; the rest is done by its habits (see
/// humanoid/AIHabit.h).
class AISwordsmanController : public AIController, public AISwordsmanTuning
{
public:
    /// The rate of ticks for which the gain of turning is meant.
    static constexpr float NORMALIZE_ROTATION_TO_FPS = 50;

    static void Describe(TypeOf<AISwordsmanController>& type);

    /// Its next burst comes at once.
    void TriggerJetpackBurst() { _footwork.TriggerJetpackBurst(); }
    /// Told by its robot.
    void OnWeaponSwitchedTo(WeaponType weaponType);
    void OnWeaponBouncedOffEnvironment() { _footwork.OnWeaponBounced(); }
    void OnStrokeParried() { _footwork.OnStrokeParried(); }

    /// Also while it heads for a place that it was sent to, or for the end of a link.
    bool IsFollowingAlly() const;
    /// Also while it seeks a jump pad. It does not attack meanwhile.
    bool IsMovingTowardsNonEnemy() const { return IsFollowingAlly() || _route.IsSeekingJumpPad(); }
    bool IsUsingBow() const;
    bool IsBattlingSomeoneHighUp() const;
    /// The largest number where there is nobody.
    float DistanceToAlly() const { return distanceTo(_followAllyTransform); }
    float DistanceToEnemy() const { return distanceTo(_targetOpponentTransform); }
    float DistanceToOverrideMoveTarget() const { return distanceTo(_overrideMoveTarget); }
    bool HasOverrideMoveTarget() const { return _overrideMoveTarget; }
    const AIRoute& GetRoute() const { return _route; }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnPhysicsStep() override;
    void OnJumpedOnJumpPad() override { _route.OnJumpedOnJumpPad(); }

private:
    friend class AIHabit;

    float distanceTo(const Object* object) const;
    void getUp();
    /// From the robot to where it wants to be.
    Vector3 findWayToTarget(bool following);
    AIBearing takeBearing(Vector3 positionDiff);
    bool ShouldTurnTowardsTarget(float relativeRotation) const;
    void UpdateRotationTowardsTarget(float relativeRotation);
    void UpdateVerticalRotationTowardsTarget();

    Ref<FirstPersonMover> _firstPersonMover;
    AIRoute _route{*this};
    AIFootwork _footwork{*this};
    AIDriveBy _driveBy{*this};
    AIAttacks _attacks{*this};
    AISpecialMoves _specialMoves{*this};
};

} // namespace tarnwick
