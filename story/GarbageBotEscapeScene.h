#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The end of the second chapter: garbage robots carry the player off.
class GarbageBotEscapeScene : public Component
{
public:
    void Initialize() { NotYet(); }
};

} // namespace tarnwick
