#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Within the box around its collider lava does not set the player's team on fire.
class PlayerNoCatchOnFireArea : public Component
{
public:
    /// All there are, the oldest first.
    static const std::vector<Ref<PlayerNoCatchOnFireArea>>& Areas();

    void OnCreated() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
