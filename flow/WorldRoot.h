#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// Its object is the parent of what outlives a level, such as the player's clones.
class WorldRoot : public Singleton<WorldRoot>
{
public:
    /// None in a scene without levels.
    static Object* Root()
    {
        WorldRoot* root = Instance();
        return root ? &root->Self() : nullptr;
    }
};

} // namespace tarnwick
