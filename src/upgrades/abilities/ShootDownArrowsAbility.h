#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

/// A thin beam from the mouth to an arrow. Its animation deactivates it.
class ShootDownArrowsLaserBeam : public Component
{
public:
    /// Its end, in world coordinates.
    Vector3 TargetPositonToAimAt;
    /// A factor for its length, for robots that are not of normal size.
    float ScaleMultiplier = 1;

    static void Describe(TypeOf<ShootDownArrowsLaserBeam>& type);
    void Aim();
    void OnAnimationFinished() { Self().SetActive(false); }
    void OnLateFrame() override { Aim(); }
};

/// Burns the nearest arrow in the air if an opponent has shot it. Costs no energy.
class ShootDownArrowsAbility : public Ability
{
public:
    float Range = 0;
    /// Seconds until the ability can be used again.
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
