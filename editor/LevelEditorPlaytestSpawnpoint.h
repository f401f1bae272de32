#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lets the author of a level without the arena begin a playtest in the middle of it.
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
