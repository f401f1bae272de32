#pragma once
#include "ai/AIController.h"
#include "core/foundation/GlobalEvents.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class AIBehaviour;

/// The mind of ships: turns towards its opponent, comes closer and fires each kind of weapon when its time has come.
/// Ships take turns: whoever fires makes all others wait. What one ship does beyond that, its behaviours do.
class BattleCruiserAIController : public AIController
{
public:
    // For each kind of weapon: the wait between its own shots, and after those of others, in seconds.
    bool UseLaser = false;
    MinMaxRange FireLaserCooldown, GlobalFireLaserCooldown;
    bool UseGatlingGun = false;
    bool GatlingUsesSecondaryAttackKey = false;
    MinMaxRange FireGatlingDuration, FireGatlingCooldown, GlobalFireGatlingCooldown;
    bool UseMissile = false;
    MinMaxRange MissileWaitTime, GlobalMissileCooldown;
    /// After so many missiles it waits longer.
    int NumMissilesBeforeLongerWait = 0;
    MinMaxRange LongerMissileWaitTime;
    /// Units of looking in a tick: while its opponent is far off its nose, and for each degree when he is near.
    float ConstantTurnSpeed = 0, NearTurnSpeed = 0;
    float DistanceToMoveTowardsPlayer = 0;
    /// It flies at a point so far above him, as it sees it.
    float AimingYOffset = 0;
    /// Copied when it is first enabled. Earlier ones go first.
    std::vector<Ref<AIBehaviour>> AIBehaviourTemplates;

    static void Describe(TypeOf<BattleCruiserAIController>& type);

    /// So many degrees down, and to the right.
    void RotateTowardsTarget(float relativeRotationX, float relativeRotationY);
    // What behaviours keep to themselves, in this tick so far.
    bool IsMovementInputDisabledByAIBehaviourThisFrame() const { return _disableMovementFromAIBehaviour; }
    bool IsTurningInputDisabledByAIBehaviourThisFrame() const { return _disableTurningFromAIBehaviour; }
    bool IsWeaponInputDisabledByAIBehaviourThisFrame() const { return _disableWeaponsFromAIBehaviour; }

    void OnEnabled() override;
    void OnDestroyed() override;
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
    /// -1 while it does not fire.
    double _timeToStopFiringGatlingGun = -1;
    int _missilesFiredBeforeLongWait = 0;
    bool _hasAddedEventListeners = false;
    std::vector<Ref<AIBehaviour>> _aiBehaviours;
    bool _disableTurningFromAIBehaviour = false, _disableMovementFromAIBehaviour = false,
         _disableWeaponsFromAIBehaviour = false;
};

} // namespace tarnwick
