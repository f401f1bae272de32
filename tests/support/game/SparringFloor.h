#pragma once
#include "ai/EnemyType.h"
#include "engine/app/TestApp.h"

namespace tarnwick
{

class FirstPersonMover;

/// A flat floor with the player's robot in its middle, looking along +z, in an endless game without rounds: for
/// watching robots fight.
class SparringFloor : public TestApp
{
public:
    explicit SparringFloor(EngineOptions options = {});

    /// Also when it is dead, for as long as it is there.
    Ref<FirstPersonMover> Player;

    /// Awake, and facing the middle.
    FirstPersonMover& Spawn(EnemyType type, const Vector3& position);
    /// A box of level geometry.
    Object& Block(const Vector3& centre, const Vector3& size);
};

} // namespace tarnwick
