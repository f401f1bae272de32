#pragma once
#include "ai/EnemyType.h"
#include "engine/app/TestApp.h"

namespace tarnwick
{

class FirstPersonMover;

/// A flat floor with the player's robot in its middle, facing +z, in an endless game without rounds. For watching
/// robots fight.
class SparringFloor : public TestApp
{
public:
    explicit SparringFloor(EngineOptions options = {});

    /// Also set when the robot is dead, for as long as it exists.
    Ref<FirstPersonMover> Player;

    /// Spawns an enemy that is awake and faces the middle.
    FirstPersonMover& Spawn(EnemyType type, const Vector3& position);
    /// Adds a box of level geometry.
    Object& Block(const Vector3& centre, const Vector3& size);
};

} // namespace tarnwick
