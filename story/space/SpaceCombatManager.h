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

/// Puts the player into a ship and back into a robot, and keeps what all ships of a fight share: missiles, what these
/// may home on, planets, and how hard it is.
class SpaceCombatManager : public Singleton<SpaceCombatManager>
{
public:
    Ref<BattleCruiserController> PlayerTemplate;
    /// What ships send out to mend their hulls.
    Ref<SpaceRepairRobot> RepairRobotTemplate;
    PooledTemplate BattleCruiserMissilePool;
    /// Each follows a missile that is after the player.
    PooledTemplate BattleCruiserMissileLockIndicatorPool;
    /// Larger than what robots do to one another.
    PooledTemplate MissileExplosionVFXPool;
    /// How far from where the player's ship came one can fight. Farther out everything is drawn back.
    float BattleRadius = 800;
    /// Of what the player's shields lose: when the fight is easy, and else.
    float ShieldDamageMultiplierNormalStoryMode = 1, ShieldDamageMultiplierOutsideNormalDifficulty = 1;
    /// Of how fast all other ships turn: when the fight is easy, and when it is insane.
    float EnemyRotationMultiplierForNormalStoryMode = 1, EnemyRotationMultiplierForInsaneStoryMode = 1;

    static void Describe(TypeOf<SpaceCombatManager>& type);

    // Switching bodies.
    /// Nothing falls from now on. Unless the player's robot is destroyed, the ship waits for ActivateSpawnedPlayerShip.
    /// On a client none comes.
    void SpawnPlayerBattleCruiser(const Object& spawnPosition, bool shouldDestroyExistingPlayer);
    /// Nothing happens when no ship waits, or it is dead. The camera takes so many seconds.
    void ActivateSpawnedPlayerShip(float reparentCameraTime);
    void SpawnPlayerRobotAndStopSpaceCombat(const Object& spawnPosition, bool shouldDestroyExistingPlayer);
    BattleCruiserController* GetLastPlayerShipSpawned() const { return _lastPlayerShipSpawned; }

    // Missiles.
    /// It waits on its launcher.
    BattleCruiserMissile& SpawnMissile(BattleCruiserController& owner, Object& spawnAtTransform);
    Object& SpawnMissileLockIndicator();
    /// Of those that one side has launched, no farther than `maxRange`. May be none.
    BattleCruiserMissile* GetActiveMissileClosestTo(const Vector3& worldPosition, bool missileFiredByPlayerTeam,
                                                    float maxRange) const;
    /// Adding what is there, and removing what is not, does nothing; so it is with planets.
    void AddAsteroidThatCanBeTargeted(Asteroid& asteroid);
    void RemoveAsteroidThatCanBeTargeted(const Asteroid& asteroid);
    /// The one that something faces best, by less than so many degrees to the side and in height. May be none.
    Asteroid* GetTargetableAsteroidAtClosestAngleInDirection(const Object& targetTransform, float maxAngle) const;

    // Ships.
    /// What draws a ship back there: a change of its speed in a second.
    Vector3 GetPullTowardsBattle(const Vector3& position, const Vector3& velocity) const;
    /// The nearest ship of one's own side that has room for an escort. May be none.
    BattleCruiserController* GetClosestAllyWorthEscortingTo(const Character& askingCharacter) const;
    void TrackPlanet(PlanetCollider& planet);
    void UntrackPlanet(const PlanetCollider& planet);
    const std::vector<Ref<PlanetCollider>>& GetPlanetColliders() const { return _planets; }

    /// While the player is to learn something else.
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
