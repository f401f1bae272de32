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

/// The AI of all two-legged fighters, whatever their weapon. In every tick, it decides where to go and presses the keys
/// for moving and attacking. Its fighting style is defined entirely by its tuning, which templates set and other code
/// may change at any time.
///
/// This class defines the order of the steps of a decision, and controls where the robot looks. Everything else is done
/// by its habits (see humanoid/AIHabit.h).
class AISwordsmanController : public AIController, public AISwordsmanTuning
{
public:
    /// The tick rate that the turning speeds are tuned for.
    static constexpr float NORMALIZE_ROTATION_TO_FPS = 50;

    static void Describe(TypeOf<AISwordsmanController>& type);

    /// Starts the next jetpack burst immediately.
    void TriggerJetpackBurst() { _footwork.TriggerJetpackBurst(); }
    /// Called by its robot.
    void OnWeaponSwitchedTo(WeaponType weaponType);
    void OnWeaponBouncedOffEnvironment() { _footwork.OnWeaponBounced(); }
    void OnStrokeParried() { _footwork.OnStrokeParried(); }

    /// Also true while it heads for a place that it was sent to, or for the end of a link.
    bool IsFollowingAlly() const;
    /// Also true while it is looking for a jump pad. It does not attack while this is true.
    bool IsMovingTowardsNonEnemy() const { return IsFollowingAlly() || _route.IsSeekingJumpPad(); }
    bool IsUsingBow() const;
    bool IsBattlingSomeoneHighUp() const;
    /// These return the largest float if there is no such target.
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
    /// The vector from the robot to where it wants to be.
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
