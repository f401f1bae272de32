#pragma once

#include "core/foundation/Unfinished.h"
#include "engine/base/Colour.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// The name over somebody who fights on the player's side.
class StoryAllyNameTag : public Component
{
public:
    void Initialize(Character& /*character*/, const std::string& /*name*/, const Colour& /*nameColor*/) { NotYet(); }
};

} // namespace tarnwick
