#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks something that enemies keep away from.
class LevelHazard : public Component
{
public:
    void OnStarted() override;
    void OnDestroyed() override;
};

} // namespace tarnwick
