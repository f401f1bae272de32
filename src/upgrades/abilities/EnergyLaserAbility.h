#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

class EnergyLaser;

/// A thick beam from the chest that sweeps from one angle to another. Meanwhile, the robot stands still and turns
/// slowly. The laser warms up for a while, and blinks before it fires.
class EnergyLaserAbility : public Ability
{
public:
    /// Seconds after the start of the ability.
    float LaserWarmupTime = 1;
    float TimeBeforeWarmupBlink = 0;
    float TotalLaserTime = 2;
    Ref<EnergyLaser> LaserTemplate;
    /// The robot's turning speed meanwhile, in degrees per unit of cursor movement.
    float CursorHorizontalSpeedDuring = 0;
    /// Degrees; positive values are below the horizon.
    float VerticalStartAngle = 0, VerticalEndAngle = 0;
    /// Seconds during which the beam stays at VerticalEndAngle at the end. Must be less than TotalLaserTime.
    float TimeToStayFlat = 0;
    /// A factor for the thickness of the beam.
    float RadiusMultiplier = 1;
    bool RequiresRightArm = false;

    static void Describe(TypeOf<EnergyLaserAbility>& type);

    void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner) override;
    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    bool IsBeingFiredAfterWarmup() const override;
    void OnFrame() override;

private:
    void checkRead();
    bool isOwnerReady() const;
    void createBeam();
    void warmUp(float now);
    void UpdateWarmupAngle(float now);
    void fire(float now);

    float _startLaserWarmupTime = 0, _startLaserTime = 0, _endLaserTime = 0;
    Ref<EnergyLaser> _currentLaserEffect;
    float _originalCursorSpeed = 0, _originalStartAngle = 0;
    bool _hasStartedPostWarmup = false, _hasStartedBlinking = false;
    Ref<const EnergyLaserUpgrade> _laserUpgrade;
};

} // namespace tarnwick
