#pragma once
#include "ai/AIController.h"
#include "core/foundation/GlobalEvents.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class AIBehaviour;

/// The AI of ships. Turns towards its opponent, approaches it, and fires each type of weapon when it is ready. Ships
/// take turns: when one fires, all others have to wait. Behaviours add everything else.
class BattleCruiserAIController : public AIController
{
public:
    // For each type of weapon, the wait in seconds after its own shots, and after those of other ships.
    bool UseLaser = false;
    MinMaxRange FireLaserCooldown, GlobalFireLaserCooldown;
    bool UseGatlingGun = false;
    bool GatlingUsesSecondaryAttackKey = false;
    MinMaxRange FireGatlingDuration, FireGatlingCooldown, GlobalFireGatlingCooldown;
    bool UseMissile = false;
    MinMaxRange MissileWaitTime, GlobalMissileCooldown;
    /// After this many missiles it waits longer.
    int NumMissilesBeforeLongerWait = 0;
    MinMaxRange LongerMissileWaitTime;
    /// Cursor movement per tick: a constant while the opponent is far off its nose, and the amount per degree when
    /// nearly aligned.
    float ConstantTurnSpeed = 0, NearTurnSpeed = 0;
    float DistanceToMoveTowardsPlayer = 0;
    /// It steers towards a point this far above the opponent, relative to its own orientation.
    float AimingYOffset = 0;
    /// Copied when the controller is first enabled. They run in this order.
    std::vector<Ref<AIBehaviour>> AIBehaviourTemplates;

    static void Describe(TypeOf<BattleCruiserAIController>& type);

    /// The angles are in degrees, downwards and to the right.
    void RotateTowardsTarget(float relativeRotationX, float relativeRotationY);
    // Controls that behaviours have taken over so far in this tick.
    bool IsMovementInputDisabledByAIBehaviourThisFrame() const { return _disableMovementFromAIBehaviour; }
    bool IsTurningInputDisabledByAIBehaviourThisFrame() const { return _disableTurningFromAIBehaviour; }
    bool IsWeaponInputDisabledByAIBehaviourThisFrame() const { return _disableWeaponsFromAIBehaviour; }

    void OnEnabled() override;
    void OnPhysicsStep() override;

private:
    void onFiredLaser(BattleCruiserAIController* who);
    void onFiredGatlingGun(BattleCruiserAIController* who);
    void onFiredMissile(BattleCruiserAIController* who);
    void tell(Event<BattleCruiserAIController*> event);
    void updateWeaponsFire();
    void holdGatlingKey(bool isHeld);
    void fireMissile();

    double _nextTimeToFireLaser = 0, _nextTimeToFireGatlingGun = 0, _nextTimeForMissile = 0;
    /// -1 while it is not firing.
    double _timeToStopFiringGatlingGun = -1;
    int _missilesFiredBeforeLongWait = 0;
    bool _hasAddedEventListeners = false;
    std::vector<Ref<AIBehaviour>> _aiBehaviours;
    bool _disableTurningFromAIBehaviour = false, _disableMovementFromAIBehaviour = false,
         _disableWeaponsFromAIBehaviour = false;
};

} // namespace tarnwick
