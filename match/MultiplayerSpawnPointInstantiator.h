#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;
class MultiplayerSpawnPoint;

/// Marks where a level of a match gets a spawn station: the server makes it when the level begins. One who tries the
/// level out alone begins there.
class MultiplayerSpawnPointInstantiator : public Component
{
public:
    /// The team that it serves; -1 for all.
    int TeamIndex = -1;
    /// Stands there while the level is edited.
    Ref<Object> PlaceHolderModel;
    Ref<Object> SpawnLocation;

    static void Describe(TypeOf<MultiplayerSpawnPointInstantiator>& type);

    // For animations of a level: the nearest enemy is built in the station, or where it stands.
    void SpawnAndMoveClosestEnemyCharacter();
    void SpawnClosestEnemyCharacter();

    void OnStarted() override;

private:
    void createStation();
    /// None while there is no station either.
    FirstPersonMover* closestEnemy() const;
    void build(FirstPersonMover& robot);

    Ref<MultiplayerSpawnPoint> _spawnPoint;
};

} // namespace tarnwick
