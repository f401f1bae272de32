/*
 * Sets a handful of randomly placed voxels each time an interval has passed, either to active or
 * to hidden, through the volume on the same object.
 */
#include "voxel/RandomDeformer.h"
#include "engine/world/App.h"

namespace tarnwick
{

void RandomDeformer::Describe(TypeOf<RandomDeformer>& type)
{
    type.Field("ConstrainBox", &RandomDeformer::ConstrainBox);
    type.Field("ConstrainToBox", &RandomDeformer::ConstrainToBox);
    type.Field("AddVoxels", &RandomDeformer::AddVoxels);
    type.Field("Interval", &RandomDeformer::Interval);
    type.Field("NumVoxels", &RandomDeformer::NumVoxels);
}

void RandomDeformer::OnFrame()
{
    Volume* volume = Find<Volume>();
    // Time only adds up while there is a volume, because the left side is tested first.
    if (!volume || (_currentTime += Time().Delta) < Interval)
        return;
    // The excess is dropped: with an interval of 1 and frames of 0.4, the third frame triggers at
    // 1.2 and counting restarts from 0, not 0.2.
    _currentTime = 0;
    const CubelithPoint low = ConstrainToBox ? ConstrainBox.BottomLeftFront : CubelithPoint();
    const CubelithPoint end =
        ConstrainToBox ? ConstrainBox.TopRightBack : CubelithPoint(volume->XSize, volume->YSize, volume->ZSize);
    Random& chance = Chance();
    for (int i = 0; i < NumVoxels; ++i)
    {
        const int x = chance.Int(low.X, end.X), y = chance.Int(low.Y, end.Y), z = chance.Int(low.Z, end.Z);
        const float red = chance.Value(), green = chance.Value(), blue = chance.Value();
        volume->SetVoxelAtArrayPosition(
            x, y, z, {AddVoxels ? VoxelState::Active : VoxelState::Hidden, 0, Colour(red, green, blue).Bytes()});
    }
}

} // namespace tarnwick
