#pragma once
#include "engine/world/Component.h"

namespace tarnwick
{

enum class ColorGradingLutTextureID;

/// Sits next to a camera's ColourGrading, and gives it the level's look or, temporarily, a fixed one.
class ColorGradingSwapper : public Component
{
public:
    void OnStarted() override;

    void SwapColorToDefault();
    void SwapColorToGhostBlue();
    void SwapColorToTimeSlowed();

private:
    void refresh();
    void fixLook(ColorGradingLutTextureID look);

    bool _hasLutOverride = false;
};

} // namespace tarnwick
