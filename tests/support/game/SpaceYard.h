#pragma once
#include "ai/EnemyType.h"
#include "engine/app/TestApp.h"

namespace tarnwick
{

class BattleCruiserController;

/// Empty space with the player's ship in its middle, facing +z, in a game without rounds.
class SpaceYard : public TestApp
{
public:
    explicit SpaceYard(EngineOptions options = {});

    /// Also set when the ship is dead, for as long as it exists.
    Ref<BattleCruiserController> Player;

    /// Spawns a ship that faces the middle. Its AI is disabled unless it is `awake`.
    BattleCruiserController& Spawn(EnemyType type, const Vector3& position, bool awake = false);
};

} // namespace tarnwick
