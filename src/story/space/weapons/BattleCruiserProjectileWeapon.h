#pragma once
#include "core/util/MinMaxRange.h"
#include "story/space/weapons/BattleCruiserMountedWeapon.h"

namespace tarnwick
{

class Animator;
struct AudioClipDefinition;
class WorldAudioSource;

/// A gun that fires for as long as its key is held and there is energy. Its mount can turn towards the nearest enemy by
/// itself.
class BattleCruiserProjectileWeapon : public BattleCruiserMountedWeapon
{
public:
    float ProjectilesPerSecond = 0;
    /// If null, it does not aim by itself.
    Ref<Object> AutoAimRoot;
    /// The fraction of the aiming error that it corrects per second at normal difficulty. Otherwise, it aims instantly.
    float AutoAimTrackingSpeed = 0;
    /// The range of the mount's pitch, in degrees.
    MinMaxRange AutoAimXBounds;

    static void Describe(TypeOf<BattleCruiserProjectileWeapon>& type);

    void StopFiringWeapon();
    void SetDamaged() override;

    void OnCreated() override;
    void OnDisabled() override;
    void OnFrame() override;

protected:
    void onFireWeaponStarted(const Kinds& weaponsAlreadyFired) override;
    virtual void createProjectile() {}
    virtual void updateTargeting() {}
    /// Null means no sound.
    virtual const AudioClipDefinition* GetLoopingFireClip() const { return nullptr; }

private:
    void updateAutoAim();
    void endFire();

    float _fireTimeToTurnIntoProjectiles = 0;
    Ref<Animator> _animator;
    Ref<WorldAudioSource> _fireAudioSource;
    Ref<Character> _autoAimTargetCharacter;
};

/// Fires bullets where the player aims.
class BattleCruiserGatlingGun : public BattleCruiserProjectileWeapon
{
public:
    static void Describe(TypeOf<BattleCruiserGatlingGun>& type);

protected:
    void createProjectile() override;
    void updateTargeting() override { updateForwardDirectionFromReticuleTarget(); }
    const AudioClipDefinition* GetLoopingFireClip() const override;
};

} // namespace tarnwick
