#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

/// A leap onto the nearest opponent. Its feet break what they land on, and everybody around falls, the jumper too if he
/// can. It costs no energy.
class SmashJumpAbility : public Ability
{
public:
    /// Seconds on the ground before it is over.
    float WaitAfterLanding = 1;
    /// Around the place where it lands.
    float GarbagePushRange = 0, FallDownRange = 0;
    /// Degrees at which it leaves the ground, for an opponent at these distances; between them, between these.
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
    /// -1 in the air.
    float _landedTime = -1;
    bool _hasSentCharactersFlying = false, _hasActivatedFootDamage = false;
};

} // namespace tarnwick
