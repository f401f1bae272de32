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

/// A bubble around a ship that absorbs hits on its hull. Its power is 1 when it is full. It shatters if it takes more
/// damage than it has power, and returns some time after the last hit. A backup shield takes over when its primary
/// shield has failed.
class BattleCruiserShields : public Component
{
public:
    float ShieldRegenPerSec = 0;
    /// The power that it loses each time the ship rams or is rammed.
    float ShieldDamageFromRamming = 0.5f;
    float ShieldDamagePerSecFromLaser = 0;
    /// Seconds without a hit before it recharges. The second value is for the player's ship.
    float ShieldRegenCooldown = 0, ShieldRegenCooldownPlayer = 0;
    /// The "_AllPower" value of its material is its brightness.
    Ref<MeshRenderer> ShieldRenderer;
    /// "Inactive", "Activate", "Shatter", "ShipCollision", and the bool "IsTakingDamage".
    Ref<Animator> ShieldAnimator;
    /// Used on the player's ship.
    Ref<BattleCruiserShieldUI> ShieldUITemplate;
    bool IsBackupShield = false;
    /// The shields that it is the backup for.
    Ref<BattleCruiserShields> PrimaryShields;

    static void Describe(TypeOf<BattleCruiserShields>& type);

    void Initialize(BattleCruiserController& owner);
    /// Remains true for half a second after the shield has broken.
    bool HasShieldPower() const;
    float GetShieldPower() const { return _shieldPower; }
    /// Sets the power without limiting it to 1.
    void SetShieldPower(float shieldPower);
    BattleCruiserController* GetOwner() const { return _owner; }
    bool OwnerHasDied() const;

    void DealDamageToShield(float amount);
    /// The damage of one frame.
    void DealShieldDamageFromLaser(float shieldDamageMultiplier);
    void DealDamageFromRamming() { DealDamageToShield(ShieldDamageFromRamming); }
    void TakeDamageFromMissile();
    void PlayShipCollision();
    /// Makes the shield light up at that position for a moment or, without a position, all over.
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

/// Sits next to the spawner of a ship in a level. Sets the shield power that the ship starts with.
class OverrideBattlecruiserShieldPower : public Component
{
public:
    /// A negative value keeps the default.
    float OverrideShieldPower = -1;

    static void Describe(TypeOf<OverrideBattlecruiserShieldPower>& type);
    void OnFrame() override;
};

} // namespace tarnwick
