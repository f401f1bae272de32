#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a hazard. Enemies try to kick fallen opponents into the nearest one.
class LevelHazard : public Component
{
public:
    void OnStarted() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
