/*
 * Applies a list of colour pairs to the current frame of each volume below an object.
 * HueShiftTargetColorsTo edits only the list, so its effect shows once ReplaceColors runs
 * afterwards.
 */
#include "voxel/ReplaceVoxelColorsInChildren.h"

namespace tarnwick
{

void ReplaceVoxelColorsInChildren::Describe(TypeOf<ReplaceVoxelColorsInChildren>& type)
{
    type.Field("ColorsToReplace", &ReplaceVoxelColorsInChildren::ColorsToReplace);
    type.Method("ReplaceColors", &ReplaceVoxelColorsInChildren::ReplaceColors);
}

void ReplaceVoxelColorsInChildren::ReplaceColorsStatic(Object& root, std::span<const ColorPair> colorsToReplace)
{
    for (Volume* volume : root.AllBelow<Volume>())
    {
        Frame& frame = volume->GetCurrentFrame();
        bool isChanged = false;
        for (Voxel& voxel : frame.Voxels.Own())
        {
            if (!voxel.Active())
                continue;
            // Kept apart because `voxel` is overwritten in the loop. Otherwise the pairs red to
            // blue and blue to green would turn a red voxel green.
            const Colour32 before = voxel.Color;
            for (const ColorPair& pair : colorsToReplace)
                if (before.R == pair.Old.R && before.G == pair.Old.G && before.B == pair.Old.B)
                    voxel = {VoxelState::Active, 0, pair.New}, isChanged = true;
        }
        if (isChanged)
            frame.UpdateAllChunks();
    }
}

void ReplaceVoxelColorsInChildren::HueShiftTargetColorsTo(const Colour& newColor)
{
    float hue, saturation, brightness;
    newColor.ToHsb(hue, saturation, brightness);
    for (ColorPair& pair : ColorsToReplace)
    {
        const Colour before = pair.New;
        float oldHue;
        // Overwrites the saturation and brightness of `newColor`, of which only the hue is used. A
        // dark blue thus becomes a dark red if `newColor` is red, and a grey stays grey because
        // its saturation is 0.
        before.ToHsb(oldHue, saturation, brightness);
        pair.New = Colour::FromHsb(hue, saturation, brightness, before.A).Bytes();
    }
}

} // namespace tarnwick
