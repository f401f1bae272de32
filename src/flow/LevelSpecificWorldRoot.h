#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// The object of this component is the parent of everything that belongs to the current level, including severed limbs.
/// It is all removed together with the level.
class LevelSpecificWorldRoot : public Singleton<LevelSpecificWorldRoot>
{
public:
    /// Null in a scene without levels.
    static Object* Root()
    {
        LevelSpecificWorldRoot* root = Instance();
        return root ? &root->Self() : nullptr;
    }
};

} // namespace tarnwick
