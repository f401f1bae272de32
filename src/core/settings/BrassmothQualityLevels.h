#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// The quality levels by number, for code that does less on slow machines. See Renderer::QualityLevels.
class BrassmothQualityLevels : public Component
{
public:
    static constexpr int Fast = 0;
    static constexpr int Good = 1;
    static constexpr int Beautiful = 2;
};

} // namespace tarnwick
