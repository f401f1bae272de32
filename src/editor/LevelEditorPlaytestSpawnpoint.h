#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets the author of a level without the arena start playtests at this position.
class LevelEditorPlaytestSpawnpoint : public Component
{
public:
    bool IsActivated = true;

    static void Describe(TypeOf<LevelEditorPlaytestSpawnpoint>& type)
    {
        type.Field("IsActivated", &LevelEditorPlaytestSpawnpoint::IsActivated).IncludeInLevelEditor();
    }
};

} // namespace tarnwick
