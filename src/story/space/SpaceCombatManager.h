#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

class Asteroid;
class BattleCruiserController;
class BattleCruiserMissile;
class Character;
class PlanetCollider;
class SpaceRepairRobot;

/// Moves the player into a ship and back into a robot. Also manages everything that the ships of a battle share:
/// missiles and their possible targets, planets, and the difficulty.
class SpaceCombatManager : public Singleton<SpaceCombatManager>
{
public:
    Ref<BattleCruiserController> PlayerTemplate;
    /// Sent out by ships to repair their hulls.
    Ref<SpaceRepairRobot> RepairRobotTemplate;
    PooledTemplate BattleCruiserMissilePool;
    /// Each marks a missile that is following the player.
    PooledTemplate BattleCruiserMissileLockIndicatorPool;
    /// Larger than the explosions between robots.
    PooledTemplate MissileExplosionVFXPool;
    /// The radius of the battle, measured from where the player's ship appeared. Ships farther away are pulled back.
    float BattleRadius = 800;
    /// Factors for the damage to the player's shields, at normal difficulty and otherwise.
    float ShieldDamageMultiplierNormalStoryMode = 1, ShieldDamageMultiplierOutsideNormalDifficulty = 1;
    /// Factors for the turning speed of all other ships, at normal difficulty and at insane.
    float EnemyRotationMultiplierForNormalStoryMode = 1, EnemyRotationMultiplierForInsaneStoryMode = 1;

    static void Describe(TypeOf<SpaceCombatManager>& type);

    // Switching bodies.
    /// Switches gravity off. Unless the player's robot is destroyed, the ship waits for ActivateSpawnedPlayerShip. On a
    /// client, no ship is created.
    void SpawnPlayerBattleCruiser(const Object& spawnPosition, bool shouldDestroyExistingPlayer);
    /// Does nothing if no ship is waiting or it is dead. `reparentCameraTime` is how many seconds the camera takes.
    void ActivateSpawnedPlayerShip(float reparentCameraTime);
    void SpawnPlayerRobotAndStopSpaceCombat(const Object& spawnPosition, bool shouldDestroyExistingPlayer);
    BattleCruiserController* GetLastPlayerShipSpawned() const { return _lastPlayerShipSpawned; }

    // Missiles.
    /// The missile stays on its launcher until it is launched.
    BattleCruiserMissile& SpawnMissile(BattleCruiserController& owner, Object& spawnAtTransform);
    Object& SpawnMissileLockIndicator();
    /// The nearest missile that has been launched by the given side, at most `maxRange` away. May be null.
    BattleCruiserMissile* GetActiveMissileClosestTo(const Vector3& worldPosition, bool missileFiredByPlayerTeam,
                                                    float maxRange) const;
    /// Adding an asteroid twice or removing an unknown one does nothing. The same applies to planets.
    void AddAsteroidThatCanBeTargeted(Asteroid& asteroid);
    void RemoveAsteroidThatCanBeTargeted(const Asteroid& asteroid);
    /// The asteroid that `targetTransform` faces most directly, less than `maxAngle` degrees off both horizontally and
    /// vertically. May be null.
    Asteroid* GetTargetableAsteroidAtClosestAngleInDirection(const Object& targetTransform, float maxAngle) const;

    // Ships.
    /// The acceleration that pulls a ship back to the battle.
    Vector3 GetPullTowardsBattle(const Vector3& position, const Vector3& velocity) const;
    /// The nearest ship of the same side that has room for another escort. May be null.
    BattleCruiserController* GetClosestAllyWorthEscortingTo(const Character& askingCharacter) const;
    void TrackPlanet(PlanetCollider& planet);
    void UntrackPlanet(const PlanetCollider& planet);
    const std::vector<Ref<PlanetCollider>>& GetPlanetColliders() const { return _planets; }

    /// Set while the player is supposed to learn something else.
    void SetLaserDisabledForTutorial(bool isDisabled) { _isLaserDisabledForTutorial = isDisabled; }
    bool IsLaserDisabledForTutorial() const { return _isLaserDisabledForTutorial; }

private:
    Ref<BattleCruiserController> _lastPlayerShipSpawned;
    std::vector<Ref<Asteroid>> _asteroidsThatCanBeTargeted;
    std::vector<Ref<PlanetCollider>> _planets;
    bool _isLaserDisabledForTutorial = false;
    Vector3 _battleCentre;
};

} // namespace tarnwick
