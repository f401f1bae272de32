#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

/// A thin beam from the mouth to an arrow. Its clip switches it off.
class ShootDownArrowsLaserBeam : public Component
{
public:
    /// Where it ends, in the world.
    Vector3 TargetPositonToAimAt;
    /// Of its length, for a robot that is not of the usual size.
    float ScaleMultiplier = 1;

    static void Describe(TypeOf<ShootDownArrowsLaserBeam>& type);
    void Aim();
    void OnAnimationFinished() { Self().SetActive(false); }
    void OnLateFrame() override { Aim(); }
};

/// Burns the nearest arrow out of the air, if an opponent has shot it. It costs no energy.
class ShootDownArrowsAbility : public Ability
{
public:
    float Range = 0;
    /// Seconds until it can do so again.
    float LaserBeamLifetime = 0;
    Ref<ShootDownArrowsLaserBeam> ShootDownArrowsLaserBeamTemplate;

    static void Describe(TypeOf<ShootDownArrowsAbility>& type);

    void TryActivateAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    void OnFrame() override;

private:
    void showBeam(Object& mouth, const Vector3& target);

    float _startedAbilityTime = 0;
    Ref<ShootDownArrowsLaserBeam> _laserBeam;
};

} // namespace tarnwick
