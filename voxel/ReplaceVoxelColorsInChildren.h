#pragma once
#include "core/util/ColorPair.h"
#include "voxel/Volume.h"

namespace tarnwick
{

/// Recolours all volumes below it: a robot's own colours on a shared model.
class ReplaceVoxelColorsInChildren : public Component
{
public:
    std::vector<ColorPair> ColorsToReplace;

    static void Describe(TypeOf<ReplaceVoxelColorsInChildren>& type);
    /// Red, green and blue must be equal. All pairs look at the colour from before; the last fitting one counts.
    static void ReplaceColorsStatic(Object& root, std::span<const ColorPair> colorsToReplace);
    void ReplaceColors() { ReplaceColorsStatic(Self(), ColorsToReplace); }
    /// Gives the new colours another hue, and leaves how strong and bright they are.
    void HueShiftTargetColorsTo(const Colour& newColor);

    void OnStarted() override { ReplaceColors(); }
};

} // namespace tarnwick
