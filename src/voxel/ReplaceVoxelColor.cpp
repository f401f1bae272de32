/*
 * Recolours the active voxels of a volume's current frame that are close to a given colour.
 * ReplaceColors does the work and can be called for any volume; OnStarted applies it to the
 * component's own volume with the stored colours, and leaves the meshes to the batched update.
 */
#include "voxel/ReplaceVoxelColor.h"
#include "core/foundation/BehaviourManager.h"
#include "engine/world/App.h"

namespace tarnwick
{

void ReplaceVoxelColor::Describe(TypeOf<ReplaceVoxelColor>& type)
{
    type.Field("Old", &ReplaceVoxelColor::Old);
    type.Field("New", &ReplaceVoxelColor::New);
    type.Field("ReplaceColorOnStart", &ReplaceVoxelColor::ReplaceColorOnStart);
}

void ReplaceVoxelColor::ReplaceColors(Volume& volume, const Colour& oldColor, const Colour& newColor,
                                      bool replaceImmediately)
{
    // A hundredth is 2.55 steps of a byte, so a part of 0.5 (127.5) matches the bytes 125 to 130.
    auto alike = [](uint8_t byte, float part) { return std::abs(byte / 255.0f - part) < 0.01f; };
    Frame& frame = volume.GetCurrentFrame();
    // A replaced voxel also loses its value, which becomes 0, and takes its alpha from the new
    // colour.
    const Voxel replacement{VoxelState::Active, 0, newColor.Bytes()};
    bool isChanged = false;
    for (Voxel& voxel : frame.Voxels.Own())
        if (voxel.Active() && alike(voxel.Color.R, oldColor.R) && alike(voxel.Color.G, oldColor.G) &&
            alike(voxel.Color.B, oldColor.B))
            voxel = replacement, isChanged = true;
    if (!isChanged)
        return;
    if (replaceImmediately)
        frame.UpdateAllChunks();
    else
        frame.UpdateAllChunksNextFrame();
}

void ReplaceVoxelColor::CopyValuesFrom(const ReplaceVoxelColor& existingDeathReplacer)
{
    Old = existingDeathReplacer.Old;
    New = existingDeathReplacer.New;
    ReplaceColorOnStart = existingDeathReplacer.ReplaceColorOnStart;
}

void ReplaceVoxelColor::OnStarted()
{
    if (!ReplaceColorOnStart)
        return;
    // The object must have a Volume, as the result is dereferenced unchecked.
    ReplaceColors(*Find<Volume>(), Old, New, false);
    BehaviourManager::Instance().UpdateNextFrame();
}

} // namespace tarnwick
