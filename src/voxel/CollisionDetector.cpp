/*
 * Finds active voxels at world positions, either in a one-off query that returns its first hit or
 * in a physics step that raises Collided, each searching objects with a different tag.
 */
#include "voxel/CollisionDetector.h"
#include "engine/world/App.h"

namespace tarnwick
{

void CollisionDetector::Describe(TypeOf<CollisionDetector>& type)
{
    type.Field("DetectionPoints", &CollisionDetector::DetectionPoints);
}

CollisionDetector::Collision CollisionDetector::DetectCollision(const Vector3& worldPosition)
{
    for (Object* object : App::Current().World.ActiveWithTag("CubelithObject"))
        if (Volume* volume = object->Find<Volume>())
            if (std::optional<Voxel> voxel = volume->GetVoxelAtWorldPosition(worldPosition); voxel && voxel->Active())
                return {*voxel, volume};
    return {};
}

void CollisionDetector::OnPhysicsStep()
{
    if (Collided.IsEmpty())
        return;
    for (Object* object : App::Current().World.ActiveWithTag("CubelithVolume"))
    {
        // A volume on the detector's own object counts as missing, so a detector does not report
        // itself.
        Volume* volume = object == &Self() ? Found<Volume>() : object->Find<Volume>();
        if (!volume)
            continue;
        for (const Vector3& offset : DetectionPoints)
        {
            const Vector3 place = Position() + offset;
            if (std::optional<Voxel> voxel = volume->GetVoxelAtWorldPosition(place); voxel && voxel->Active())
            {
                Collided(*volume, *voxel, place);
                // The order of DetectionPoints decides which hit is reported.
                break;
            }
        }
    }
}

} // namespace tarnwick
