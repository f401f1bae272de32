#pragma once
#include "ai/behaviours/AIBehaviour.h"
#include "core/util/MinMaxRange.h"
#include "net/schema/UpgradeType.h"
#include "robot/character/AttackDirection.h"
#include "robot/character/FacingDirection.h"

namespace tarnwick
{

/// One attack: when it may begin, the step that leads into it, and how the robot aims and moves until it is over.
/// Meanwhile no other behaviour attacks. Times are seconds; a range or pause below zero does not count.
class AttackAIBehaviour : public ComposableFirstPersonMoverBehaviour
{
public:
    // When it begins.
    /// Since the controller was enabled, and since it last began.
    float WaitBeforeFirstUse = 0, Cooldown = 0;
    float MinRange = -1, MaxRange = -1;
    /// Only at an opponent who is so many degrees above its aim.
    bool HasMinRotationX = false;
    float MinRotationX = 0;

    // How it aims.
    bool ResetTiltToZero = false, DisableTurning = false;
    /// At the opponent, so much higher; the second is for a robot without legs.
    bool OverrideTilt = false;
    float OverrideTiltYOffset = 0, OverrideTiltYOffset_LegsCutOff = 0;
    bool IsRangedAttack = false;

    // How it moves.
    /// This also decides from which side the stroke comes.
    FacingDirection InitialMoveDirection = FacingDirection::Forward;
    float InitialMoveDuration = 0;
    float DelayBeforeAttack = 0;
    bool KeepRangeToTarget = true;
    float MoveBackIfRangeLessThan = -1, MoveForwardIfRangeMoreThan = -1;
    float PauseInPlaceAfterDamageStopped = -1;

    static void Describe(TypeOf<AttackAIBehaviour>& type);
    /// The stroke of a robot that walks that way.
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
    /// Asked in each tick until it says that it has.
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
    /// 0 only taps the key.
    MinMaxRange HeldDuration;

    static void Describe(TypeOf<UseAbilityAIBehaviour>& type);

protected:
    bool tryPerformAction() override;
    bool isNoLongerPerformingAction() const override;

private:
    double _timeToStopHoldingAbiliyButton = -1;
};

} // namespace tarnwick
