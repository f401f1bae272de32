#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Lava does not set the player's team on fire inside the bounding box of this area's collider.
class PlayerNoCatchOnFireArea : public Component
{
public:
    /// Returns all existing areas, oldest first.
    static const std::vector<Ref<PlayerNoCatchOnFireArea>>& Areas();

    void OnCreated() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
