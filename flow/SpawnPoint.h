#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

/// Where a level that is a template may have an enemy. It is switched off once it has been used.
class SpawnPoint : public Component
{
public:
    tarnwick::EnemyType EnemyType = EnemyType::None;
    /// The object of an EnableAITrigger for which the enemy waits; may be none.
    Ref<Object> ActivationTrigger;

    static void Describe(TypeOf<SpawnPoint>& type)
    {
        type.Field("EnemyType", &SpawnPoint::EnemyType);
        type.Field("ActivationTrigger", &SpawnPoint::ActivationTrigger);
    }
};

} // namespace tarnwick
