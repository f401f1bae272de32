#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Gives its volume's voxels of one colour another one.
class ReplaceVoxelColor : public Component
{
public:
    Colour Old, New;
    bool ReplaceColorOnStart = true;

    static void Describe(TypeOf<ReplaceVoxelColor>& type);
    /// Colours count as alike within a hundredth; alpha does not count. Meshes follow at once or in the next batched
    /// update.
    static void ReplaceColors(Volume& volume, const Colour& oldColor, const Colour& newColor, bool replaceImmediately);
    void CopyValuesFrom(const ReplaceVoxelColor& existingDeathReplacer);

    void OnStarted() override;
};

} // namespace tarnwick
