#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// The volume on a limb or weapon that kicks what it touches.
class KickTriggerProbe : public Component
{
public:
    void Initialize(FirstPersonMover& /*owner*/) { NotYet(); }
};

} // namespace tarnwick
