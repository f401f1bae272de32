#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

/// A leap onto the nearest opponent. The robot's feet break whatever they land on. Everybody around falls over,
/// including the robot itself if it can. Costs no energy.
class SmashJumpAbility : public Ability
{
public:
    /// Seconds on the ground before the ability ends.
    float WaitAfterLanding = 1;
    /// Distances from the place where it lands.
    float GarbagePushRange = 0, FallDownRange = 0;
    /// The launch angles in degrees for an opponent at NearDistance and at FarDistance. Interpolated in between.
    float NearJumpAngle = 70, FarJumpAngle = 45;
    float NearDistance = 0, FarDistance = 1;

    static void Describe(TypeOf<SmashJumpAbility>& type);

    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnStoppedUsingAbility() override;
    void OnJumpedOnJumpPad() override { stop(); }
    void OnFrame() override;

private:
    void checkRead();
    float getLaunchAngle(const Vector3& way) const;
    bool hasReachedGround() const;
    void land(float now);
    void breakUnderFoot();
    void knockDownAllAround();

    float _startedAbilityTime = 0;
    /// -1 while in the air.
    float _landedTime = -1;
    bool _hasSentCharactersFlying = false, _hasActivatedFootDamage = false;
};

} // namespace tarnwick
