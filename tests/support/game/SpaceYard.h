#pragma once
#include "ai/EnemyType.h"
#include "engine/app/TestApp.h"

namespace tarnwick
{

class BattleCruiserController;

/// Empty space with the player's ship in its middle, looking along +z, in a game without rounds.
class SpaceYard : public TestApp
{
public:
    explicit SpaceYard(EngineOptions options = {});

    /// Also when it is dead, for as long as it is there.
    Ref<BattleCruiserController> Player;

    /// It faces the middle. Its mind sleeps unless it is `awake`.
    BattleCruiserController& Spawn(EnemyType type, const Vector3& position, bool awake = false);
};

} // namespace tarnwick
