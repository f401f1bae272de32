/*
 * Gives ships optional manoeuvres and remarks on top of the ordinary ship AI. The AI copies them
 * from its templates, calls Initialize once on each copy and then UpdateBehaviour in its ticks, in
 * list order. A common base fetches the AI and the ship, and the three dashing classes share their
 * timing through a second base. The Disable methods report which inputs a behaviour claims, based
 * on state that UpdateBehaviour has just changed.
 */
#pragma once
#include "ai/behaviours/AIBehaviour.h"

namespace tarnwick
{

class BattleCruiserAIController;
class BattleCruiserController;
class EscortSlotTracker;

/// Base of behaviours that only some ships have.
class BattleCruiserAIBehaviour : public AIBehaviour
{
public:
    void Initialize(AIController& controller) override;

protected:
    // False for a null ship as well, so code behind this check can use _battleCruiser freely. The
    // ship also needs its character model, not just to be alive.
    bool hasAliveBattleCruiser() const;
    /// Does nothing if somebody is already speaking, or if the name is empty.
    void trySay(const std::string& speechSequence);

    Ref<BattleCruiserAIController> _battleCruiserAI;
    // Null when the AI has no character.
    Ref<BattleCruiserController> _battleCruiser;
};

/// Dashes, and then rests.
class DashingBattleCruiserBehaviour : public BattleCruiserAIBehaviour
{
public:
    /// Seconds.
    float WaitBetweenDashes = 0, MaxDashDuration = 0;
    // The meaning depends on the subclass: a boost towards the opponent ends below this distance,
    // while a dash away, or a ram that has passed its target, ends above it.
    float DistanceToStopDashing = 0;
    std::string SpeechToTrigger;

    static void Describe(TypeOf<DashingBattleCruiserBehaviour>& type);

protected:
    bool mayStartDash() const;
    // Call it only while hasAliveBattleCruiser() is true, since it may speak through the ship.
    void startDash();

    bool _isDashing = false;
    // Points in game time, not durations. -1 lies in the past, so the first dash needs no wait
    // unless a subclass sets one.
    double _timeToStopDash = -1, _timeToEnableDash = -1;
};

/// Dashes towards an opponent that is far away.
class BoostTowardsPlayerBehaviour : public DashingBattleCruiserBehaviour
{
public:
    float DistanceToTrigger = 0;

    static void Describe(TypeOf<BoostTowardsPlayerBehaviour>& type);
    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;
};

/// Rams its opponent and flies past it.
class RamBattleCruiserBehaviour : public DashingBattleCruiserBehaviour
{
public:
    static void Describe(TypeOf<RamBattleCruiserBehaviour>& type);
    void Initialize(AIController& controller) override;
    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;
    bool DisableOtherTurningThisFrame() const override { return _isDashing; }
    bool DisableOtherMovementInputThisFrame() const override { return _isDashing; }

private:
    bool _hasPassedTarget = false;
};

/// Keeps away from its opponent, especially without shields.
class DashAwayFromPlayerBattleCruiserBehaviour : public DashingBattleCruiserBehaviour
{
public:
    float DistanceToTrigger = 0;

    static void Describe(TypeOf<DashAwayFromPlayerBattleCruiserBehaviour>& type);
    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;
    // Stops the controller from turning the nose back to the opponent during the dash.
    bool DisableOtherTurningThisFrame() const override { return _isDashing; }
};

/// Evades all fire by rolling while its shields are down.
class EvasiveManeuversBattleCruiserBehaviour : public BattleCruiserAIBehaviour
{
public:
    /// Seconds.
    float TimeToEvade = 0, EvadeCooldown = 0;
    std::string SpeechSequenceID;

    static void Describe(TypeOf<EvasiveManeuversBattleCruiserBehaviour>& type);
    void Initialize(AIController& controller) override;
    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;
    // The controller sets its own inputs after the behaviours have run, so without these claims it
    // would overwrite the turn and thrust of the manoeuvre.
    bool DisableOtherTurningThisFrame() const override { return _isEvading; }
    bool DisableOtherMovementInputThisFrame() const override { return _isEvading; }
    bool DisableOtherWeaponsFireThisFrame() const override { return _isEvading; }

private:
    void startEvading();

    bool _isEvading = false, _isRollingRight = false;
    double _timeToStopEvading = -1, _timeToEnableEvading = -1;
};

/// Rolls and slides sideways from time to time.
class RollAndStrafeRandomlyBattleCruiserBehaviour : public BattleCruiserAIBehaviour
{
public:
    /// Seconds.
    float TimeToStrafe = 0, WaitBetweenStrafes = 0;

    static void Describe(TypeOf<RollAndStrafeRandomlyBattleCruiserBehaviour>& type);
    void Initialize(AIController& controller) override;
    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;

private:
    // Both directions are drawn once per strafe and kept until its end.
    bool _isStrafing = false, _isStrafingLeft = false, _isRollingLeft = false;
    double _timeToStopStrafing = -1, _timeToEnableStrafing = -1;
};

/// Stays beside the nearest ship of its side that is worth escorting, and faces the opponent from there.
class EscortAllyBattleCruiserBehaviour : public BattleCruiserAIBehaviour
{
public:
    // Seconds from one search for an ally to the next, while it has none.
    float WaitBetweenAllyRefreshes = 0;
    float EscortDistance = 0;
    bool FireSecondaryWeaponConstantly = false;

    static void Describe(TypeOf<EscortAllyBattleCruiserBehaviour>& type);
    void UpdateBehaviour(Character& targetOpponentCharacter, const Vector3& positionDiff, float relativeRotationX,
                         float relativeRotationY) override;
    // With an ally, the controller's own steering, thrust and firing are off, so this class fires
    // only if FireSecondaryWeaponConstantly is set.
    bool DisableOtherTurningThisFrame() const override { return _ally; }
    bool DisableOtherMovementInputThisFrame() const override { return _ally; }
    bool DisableOtherWeaponsFireThisFrame() const override { return _ally; }

private:
    void lookForAlly();
    void keepStation();

    Ref<BattleCruiserController> _ally;
    // Comes from _ally, and is set and cleared together with it.
    Ref<EscortSlotTracker> _escortSlotTracker;
    double _timeToRefreshAlly = 0;
};

/// Gloats when a missile breaks the player's shields.
class CommentOnPlayerShieldLossBehaviour : public BattleCruiserAIBehaviour
{
public:
    std::string SpeechSequenceID;

    static void Describe(TypeOf<CommentOnPlayerShieldLossBehaviour>& type);
    // Adds the listener that does all the work; this class has no UpdateBehaviour of its own.
    void Initialize(AIController& controller) override;

private:
    void onPlayerLostShields();
};

} // namespace tarnwick
