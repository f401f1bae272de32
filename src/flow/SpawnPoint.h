#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// A place where a template level can spawn an enemy. It is deactivated once it has been used.
class SpawnPoint : public Component
{
public:
    tarnwick::EnemyType EnemyType = EnemyType::None;
    /// The object of the EnableAITrigger that activates the enemy; can be null.
    Ref<Object> ActivationTrigger;

    static void Describe(TypeOf<SpawnPoint>& type)
    {
        type.Field("EnemyType", &SpawnPoint::EnemyType);
        type.Field("ActivationTrigger", &SpawnPoint::ActivationTrigger);
    }
};

} // namespace tarnwick
