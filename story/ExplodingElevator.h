#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The elevator that blows up while the player and his ally run from it.
class ExplodingElevator : public Component
{
public:
    void SetAllyPassedAfterExplosion() { NotYet(); }
};

} // namespace tarnwick
