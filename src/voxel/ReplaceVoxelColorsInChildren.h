#pragma once
#include "core/util/ColorPair.h"
#include "voxel/Volume.h"

namespace tarnwick
{

/// Recolours all volumes below it, to give a robot its own colours on a shared model.
class ReplaceVoxelColorsInChildren : public Component
{
public:
    std::vector<ColorPair> ColorsToReplace;

    static void Describe(TypeOf<ReplaceVoxelColorsInChildren>& type);
    /// Red, green and blue must match exactly. All pairs are compared with the original colour, and the last match
    /// wins.
    static void ReplaceColorsStatic(Object& root, std::span<const ColorPair> colorsToReplace);
    void ReplaceColors() { ReplaceColorsStatic(Self(), ColorsToReplace); }
    /// Changes the hue of the new colours and keeps their saturation and brightness.
    void HueShiftTargetColorsTo(const Colour& newColor);

    void OnStarted() override { ReplaceColors(); }
};

} // namespace tarnwick
