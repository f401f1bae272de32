#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Replaces one colour of its volume's voxels with another.
class ReplaceVoxelColor : public Component
{
public:
    Colour Old, New;
    bool ReplaceColorOnStart = true;

    static void Describe(TypeOf<ReplaceVoxelColor>& type);
    /// Colours match if they differ by less than a hundredth; alpha is ignored. Meshes are updated immediately or in
    /// the next batched update.
    static void ReplaceColors(Volume& volume, const Colour& oldColor, const Colour& newColor, bool replaceImmediately);
    void CopyValuesFrom(const ReplaceVoxelColor& existingDeathReplacer);

    void OnStarted() override;
};

} // namespace tarnwick
