#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class BattleCruiserController;
class BattleCruiserShieldUI;
class Collider;
class MeshRenderer;

/// A bubble round a ship that takes what would hit its hull. Its power is 1 when full. It shatters when more is taken
/// than it has, and comes back some time after the last hit. A backup shield takes over from its primary one.
class BattleCruiserShields : public Component
{
public:
    float ShieldRegenPerSec = 0;
    /// Of its power, in each ram.
    float ShieldDamageFromRamming = 0.5f;
    float ShieldDamagePerSecFromLaser = 0;
    /// Seconds without a hit before it fills up; the second on the player's ship.
    float ShieldRegenCooldown = 0, ShieldRegenCooldownPlayer = 0;
    /// Its material's "_AllPower" is how bright it is.
    Ref<MeshRenderer> ShieldRenderer;
    /// "Inactive", "Activate", "Shatter", "ShipCollision", and the bool "IsTakingDamage".
    Ref<Animator> ShieldAnimator;
    /// Shown on the player's ship.
    Ref<BattleCruiserShieldUI> ShieldUITemplate;
    bool IsBackupShield = false;
    /// Whom it backs up.
    Ref<BattleCruiserShields> PrimaryShields;

    static void Describe(TypeOf<BattleCruiserShields>& type);

    void Initialize(BattleCruiserController& owner);
    /// Also for half a second after it was broken.
    bool HasShieldPower() const;
    float GetShieldPower() const { return _shieldPower; }
    /// As it is, also above 1.
    void SetShieldPower(float shieldPower);
    BattleCruiserController* GetOwner() const { return _owner; }
    bool OwnerHasDied() const;

    void DealDamageToShield(float amount);
    /// For one frame.
    void DealShieldDamageFromLaser(float shieldDamageMultiplier);
    void DealDamageFromRamming() { DealDamageToShield(ShieldDamageFromRamming); }
    void TakeDamageFromMissile();
    void PlayShipCollision();
    /// It shines there for a moment; without a place, all over.
    void ShineAt(std::optional<Vector3> worldPosition);

    void OnCreated() override;
    void OnPhysicsStep() override;
    void OnDestroyed() override;

private:
    bool isOnPlayersShip() const;
    void tryCreateShieldUI();
    void destroyShieldUI();
    void refreshShieldVisuals();
    void setBrightness(float power);
    void fadeShine();
    void setCollidersActive(bool value);

    float _shieldPower = 1;
    double _timeOfShieldLoss = -1000, _timeOfShieldDamage = 0;
    Ref<BattleCruiserController> _owner;
    Ref<BattleCruiserShieldUI> _shieldUI;
    bool _hasAddedEventListeners = false;
    std::vector<Ref<Collider>> _colliders;
    bool _isCollidersActive = true;
    Vector3 _struckDirection;
    float _shine = 0;
};

/// In a level, beside the spawner of a ship: it comes with so much power in its shields.
class OverrideBattlecruiserShieldPower : public Component
{
public:
    /// Below 0 for the usual.
    float OverrideShieldPower = -1;

    static void Describe(TypeOf<OverrideBattlecruiserShieldPower>& type);
    void OnFrame() override;
};

} // namespace tarnwick
