#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;

/// Clears a way for the player's robot through what lies about.
class GarbagePusher : public Component
{
public:
    Ref<FirstPersonMover> Owner;

    void OnTriggerEnter(Collider&) override { NotYet(); }
};

} // namespace tarnwick
