#pragma once
#include "ai/behaviours/AIBehaviour.h"
#include "core/util/MinMaxRange.h"
#include "net/schema/UpgradeType.h"
#include "robot/character/AttackDirection.h"
#include "robot/character/FacingDirection.h"

namespace tarnwick
{

/// A single attack: when it may begin, the initial movement, and how the robot aims and moves until the attack is over.
/// Other behaviours do not attack in the meantime. Times are in seconds. Negative ranges and pauses are ignored.
class AttackAIBehaviour : public ComposableFirstPersonMoverBehaviour
{
public:
    // When it begins.
    /// Seconds since the controller was enabled, and since the last attack of this kind began.
    float WaitBeforeFirstUse = 0, Cooldown = 0;
    float MinRange = -1, MaxRange = -1;
    /// If true, attacks only if the opponent is more than MinRotationX degrees above the current aim.
    bool HasMinRotationX = false;
    float MinRotationX = 0;

    // How it aims.
    bool ResetTiltToZero = false, DisableTurning = false;
    /// If true, aims this far above the opponent. The second offset applies if both legs are damaged.
    bool OverrideTilt = false;
    float OverrideTiltYOffset = 0, OverrideTiltYOffset_LegsCutOff = 0;
    bool IsRangedAttack = false;

    // How it moves.
    /// Also determines from which side the robot strikes.
    FacingDirection InitialMoveDirection = FacingDirection::Forward;
    float InitialMoveDuration = 0;
    float DelayBeforeAttack = 0;
    bool KeepRangeToTarget = true;
    float MoveBackIfRangeLessThan = -1, MoveForwardIfRangeMoreThan = -1;
    float PauseInPlaceAfterDamageStopped = -1;

    static void Describe(TypeOf<AttackAIBehaviour>& type);
    /// The direction in which a robot strikes when it moves that way.
    static AttackDirection GetAttackDirection(FacingDirection facingDirection);

    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;
    bool DisableOtherTurningThisFrame() const override
    {
        return _isBehaviourActive && (ResetTiltToZero || OverrideTilt || DisableTurning);
    }
    bool DisableOtherMovementInputThisFrame() const override { return _isBehaviourActive; }
    bool DisableOtherWeaponsFireThisFrame() const override { return _isBehaviourActive; }

protected:
    /// Called in every tick until it returns true.
    virtual bool tryPerformAction();
    virtual bool isNoLongerPerformingAction() const;

private:
    bool canActivate(float distance, float relativeRotationX) const;
    void aim(const Character& opponent, float relativeRotationY);
    void move(float distance);

    bool _isBehaviourActive = false, _hasPerformedAction = false, _hasDamageStarted = false;
    double _lastActivationTime = 0, _timeDamageStopped = -1;
};

/// An attack with one of the robot's abilities.
class UseAbilityAIBehaviour : public AttackAIBehaviour
{
public:
    UpgradeType AbilityToUse = UpgradeType::None;
    /// With 0, the key is only tapped.
    MinMaxRange HeldDuration;

    static void Describe(TypeOf<UseAbilityAIBehaviour>& type);

protected:
    bool tryPerformAction() override;
    bool isNoLongerPerformingAction() const override;

private:
    double _timeToStopHoldingAbiliyButton = -1;
};

} // namespace tarnwick
