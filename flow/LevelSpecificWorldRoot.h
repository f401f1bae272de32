#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Its object is the parent of all that belongs to the current level, and goes with it: severed limbs too.
class LevelSpecificWorldRoot : public Singleton<LevelSpecificWorldRoot>
{
public:
    /// None in a scene without levels.
    static Object* Root()
    {
        LevelSpecificWorldRoot* root = Instance();
        return root ? &root->Self() : nullptr;
    }
};

} // namespace tarnwick
