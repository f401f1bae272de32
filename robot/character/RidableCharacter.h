#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Marks a robot that others can ride. How that goes: robot/character/humanoid/Riding.h.
class RidableCharacter : public Component
{
public:
    float MaxDistanceToMount = 0;

    static void Describe(TypeOf<RidableCharacter>& type);

    /// One of the other team only while it lies where a kick has sent it, and only by whoever can tame it.
    bool CanBeMountedBy(const FirstPersonMover& rider) const;
    /// Of that EnemyType, in place of the one that it has. None for no type, and for the same as last time.
    FirstPersonMover* SpawnRider(int riderEnemyType, bool isAlliedWithPlayer);

    void OnCreated() override;

private:
    EnemyType _previousRiderType = EnemyType::None;
    Ref<FirstPersonMover> _character;
};

} // namespace tarnwick
