#pragma once
#include "ai/AIController.h"
#include "core/util/MinMaxRange.h"

namespace tarnwick
{

class MortarWalker;

/// The AI of a mortar walker. It takes aim for a while before each volley. Its head then tilts down and turns, which
/// warns its target. Bursts of its gun are timed independently.
class AIMortarWalkerController : public AIController
{
public:
    /// Seconds between two volleys, and how long it aims before each.
    MinMaxRange WaitBetweenAttacks, AimTimeBeforeAttack;
    /// Seconds between the end of a burst and the next burst.
    MinMaxRange WaitBetweenSecondaryAttacks;
    /// The largest error in predicting the target's movement. Each volley has a new random error.
    Vector3 RandomAimError;
    bool ThrowBombsAtTarget = false;
    /// If false, bombs fly as defined by the walker's own settings.
    bool AimGrenadesAtPlayer = true;
    bool UseMachineGunAtTarget = false;
    /// Aims bombs at where the target will be.
    bool UsePredictiveAiming = false;
    float WaitBetweenAimMeasurements = 0;
    float AimOffsetY = 0;
    /// Seconds.
    MinMaxRange MachineGunFireDuration;
    /// It approaches a target that is farther away than this, and backs away from one that is nearer. If the range is
    /// zero, it stays where it is.
    MinMaxRange DistanceToKeep;

    static void Describe(TypeOf<AIMortarWalkerController>& type);

    void OnEnabled() override;
    void OnFrame() override;

private:
    /// The vector from the muzzle to the target, and how far the body would have to turn to face it.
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
    /// The speed at which a bomb fired now would land there.
    float getFireVelocity(const Vector3& way) const;
    float getFireVelocityHorizontal(const Vector3& way) const;

    Ref<MortarWalker> _mortarWalker;
    double _nextAttack = 0, _nextStartAim = 0, _nextSecondaryAttack = 0, _machineGunStopFireTime = 0;
    double _lastAimTime = 0;
    std::optional<Vector3> _lastPlayerPosition;
    Vector3 _estimatedPlayerVelocity, _randomAimErrorAppliedToThisAim;
};

} // namespace tarnwick
