#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;
class MultiplayerSpawnPoint;

/// Marks where the server creates a spawn station when the level starts. A player who tests the level alone also starts
/// there.
class MultiplayerSpawnPointInstantiator : public Component
{
public:
    /// The team that the station serves; -1 for all teams.
    int TeamIndex = -1;
    /// Only shown while the level is being edited.
    Ref<Object> PlaceHolderModel;
    Ref<Object> SpawnLocation;

    static void Describe(TypeOf<MultiplayerSpawnPointInstantiator>& type);

    // For animations in levels. The first assembles the nearest enemy in the station, and the second where the enemy
    // stands.
    void SpawnAndMoveClosestEnemyCharacter();
    void SpawnClosestEnemyCharacter();

    void OnStarted() override;

private:
    void createStation();
    /// Also returns null if there is no station.
    FirstPersonMover* closestEnemy() const;
    void build(FirstPersonMover& robot);

    Ref<MultiplayerSpawnPoint> _spawnPoint;
};

} // namespace tarnwick
