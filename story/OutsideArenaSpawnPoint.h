#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class CharacterModel;
class ConstructionProps;
class FirstPersonMover;

/// Where the robot of a human who got away is built, in a level without the arena.
class OutsideArenaSpawnPoint : public Component
{
public:
    bool IsFirstEscapedHuman = false, IsSecondEscapedHuman = false, DisableForInitialSpawning = false;
    Ref<Object> SpawnPoint;
    Ref<CharacterModel> CharacterModelOverride;
    /// What stands there while nobody is being built.
    Ref<Object> ConstructionProps;

    Routine PlayBusinessConstructionSequence(FirstPersonMover& /*player*/, tarnwick::ConstructionProps& /*props*/)
    {
        NotYet();
        return {};
    }
};

} // namespace tarnwick
