#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

/// The levels of quality by number, for code that does less on weak machines. See Renderer::QualityLevels.
class BrassmothQualityLevels : public Component
{
public:
    static constexpr int Fast = 0;
    static constexpr int Good = 1;
    static constexpr int Beautiful = 2;
};

} // namespace tarnwick
