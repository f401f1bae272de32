#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

class EnergyLaser;

/// A thick beam from the chest, which sweeps from one height to another. The robot stands and turns slowly meanwhile.
/// It warms up for a while, and blinks before it fires.
class EnergyLaserAbility : public Ability
{
public:
    /// Seconds from its start.
    float LaserWarmupTime = 1;
    float TimeBeforeWarmupBlink = 0;
    float TotalLaserTime = 2;
    Ref<EnergyLaser> LaserTemplate;
    /// Of the robot, in degrees for each unit of looking.
    float CursorHorizontalSpeedDuring = 0;
    /// Degrees; below the horizon above zero.
    float VerticalStartAngle = 0, VerticalEndAngle = 0;
    /// The end of the sweep, in seconds. Shorter than all of it.
    float TimeToStayFlat = 0;
    /// Of the beam's thickness.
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
