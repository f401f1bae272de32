#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The object of this component is the parent of everything that outlives a level, such as the player's clones.
class WorldRoot : public Singleton<WorldRoot>
{
public:
    /// Null in a scene without levels.
    static Object* Root()
    {
        WorldRoot* root = Instance();
        return root ? &root->Self() : nullptr;
    }
};

} // namespace tarnwick
