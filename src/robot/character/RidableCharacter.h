#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Marks a robot that others can ride; see robot/character/humanoid/Riding.h.
class RidableCharacter : public Component
{
public:
    float MaxDistanceToMount = 0;

    static void Describe(TypeOf<RidableCharacter>& type);

    /// A robot of the other team can only be mounted while it is on the floor after a kick, and only by robots that can
    /// tame it.
    bool CanBeMountedBy(const FirstPersonMover& rider) const;
    /// Replaces the current rider with a new one of that EnemyType. Returns null for `None`, and if the type is the
    /// same as last time.
    FirstPersonMover* SpawnRider(int riderEnemyType, bool isAlliedWithPlayer);

    void OnCreated() override;

private:
    EnemyType _previousRiderType = EnemyType::None;
    Ref<FirstPersonMover> _character;
};

} // namespace tarnwick
