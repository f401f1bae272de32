#pragma once
#include "engine/base/Vector.h"
#include "engine/world/Ref.h"
#include <map>

namespace tarnwick
{

class Character;

/// Finds enemies that can no longer take part in a fight, for example because they are stuck behind props.
class StuckFighters
{
public:
    /// Call it about once a second for each enemy. Returns true if the enemy has been awake for three minutes without
    /// moving, and something was always between it and both the player and the middle of the battlefield. It may still
    /// be shooting from there.
    bool IsStuck(Character& enemy, const Vector3& middle);

private:
    struct Wait
    {
        Vector3 Place;
        double Since;
    };
    std::map<Ref<Character>, Wait> _waits;
};

} // namespace tarnwick
