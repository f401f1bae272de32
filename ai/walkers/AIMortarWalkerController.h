#pragma once
#include "ai/AIController.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class MortarWalker;

/// The mind of a mortar walker. Before each volley it takes aim for a time: its head bows and turns, which warns
/// whoever it is after. Bursts of its gun come at times of their own.
class AIMortarWalkerController : public AIController
{
public:
    /// Seconds from one volley to the next, and for how long it aims before.
    MinMaxRange WaitBetweenAttacks, AimTimeBeforeAttack;
    /// Seconds from the end of a burst to the next.
    MinMaxRange WaitBetweenSecondaryAttacks;
    /// By how far it may misjudge where its target goes; drawn for each volley.
    Vector3 RandomAimError;
    bool ThrowBombsAtTarget = false;
    /// Else bombs fly as the walker's own settings say.
    bool AimGrenadesAtPlayer = true;
    bool UseMachineGunAtTarget = false;
    /// Bombs fall to where its target will be.
    bool UsePredictiveAiming = false;
    float WaitBetweenAimMeasurements = 0;
    float AimOffsetY = 0;
    /// Seconds.
    MinMaxRange MachineGunFireDuration;
    /// It walks up to its target when that is farther away, and back when it is nearer. None: it stays where it is.
    MinMaxRange DistanceToKeep;

    static void Describe(TypeOf<AIMortarWalkerController>& type);

    void OnEnabled() override;
    void OnFrame() override;

private:
    /// From the muzzle to the target, and how far the body would have to turn for it.
    struct Aim
    {
        Vector3 Way;
        float Yaw;
    };
    void walk(const Vector3& way);
    void throwBombs(Aim aim);
    void fireMachineGun(const Aim& aim);
    void measureTarget(const Vector3& target);
    void drawAimError();
    float relativeYaw(const Vector3& way) const;
    float elevation() const;
    /// At which a bomb that leaves the muzzle now lands there.
    float getFireVelocity(const Vector3& way) const;
    float getFireVelocityHorizontal(const Vector3& way) const;

    Ref<MortarWalker> _mortarWalker;
    double _nextAttack = 0, _nextStartAim = 0, _nextSecondaryAttack = 0, _machineGunStopFireTime = 0;
    double _lastAimTime = 0;
    std::optional<Vector3> _lastPlayerPosition;
    Vector3 _estimatedPlayerVelocity, _randomAimErrorAppliedToThisAim;
};

} // namespace tarnwick
