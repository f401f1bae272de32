#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class Character;

/// Wakes the enemies of a level, and knows whom each is after.
class AIManager : public Singleton<AIManager>
{
public:
    int GetNumEnemiesTargetingCharacter(const Character&) const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
