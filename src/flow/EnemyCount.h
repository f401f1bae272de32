#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// How many enemies of one kind a level has. Levels store this.
struct EnemyCount
{
    tarnwick::EnemyType EnemyType = tarnwick::EnemyType::None;
    /// The number of enemies without armour, and with armour.
    int Count = 0, CountWithArmor = 0;

    bool operator==(const EnemyCount&) const = default;
    /// Returns 1, 0 or -1. Despite its name, it sorts larger counts first.
    static int CompareByCountAsc(const EnemyCount& c1, const EnemyCount& c2)
    {
        return c1.Count < c2.Count ? 1 : c1.Count > c2.Count ? -1 : 0;
    }
    static void Describe(TypeOf<EnemyCount>& type)
    {
        type.Field("EnemyType", &EnemyCount::EnemyType);
        type.Field("Count", &EnemyCount::Count);
        type.Field("CountWithArmor", &EnemyCount::CountWithArmor);
    }
};

} // namespace tarnwick
