#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "robot/body/SeveredBodyPart.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

class Volume;

/// A voxel that is moved to a severed piece.
struct VoxelAtPosition
{
    tarnwick::Voxel Voxel;
    /// For code that builds robots from the ground up.
    Vector3 LocalWorldPosition, OriginalGlobalWorldPosition;
    CubelithPoint ArrayPosition;

    /// Sorts the lower one first. Returns -1, 0 or 1.
    static int CompareWorldYAsc(const VoxelAtPosition& a, const VoxelAtPosition& b)
    {
        const float ay = a.OriginalGlobalWorldPosition.Y, by = b.OriginalGlobalWorldPosition.Y;
        return ay < by ? -1 : ay > by ? 1 : 0;
    }
};

/// Creates the pieces that fall off robots.
class SeveredVolumeGenerator : public Singleton<SeveredVolumeGenerator>
{
public:
    /// Units per second, in the direction of the blow.
    float SeveredPartVelocity = 4;
    /// Approximate value, in radians per second.
    float SeveredPartSpin = 6;
    PooledTemplate SeveredBodyPartTemplate;
    Ref<MechBodyPart> EmptyBodyPartTemplate;

    static void Describe(TypeOf<SeveredVolumeGenerator>& type);

    /// Fills the pool gradually, so that the first cuts take no longer than later ones.
    void Initialize();
    /// Creates a piece that has the look and position of the source, but only these voxels, at the same array
    /// positions.
    SeveredBodyPart& CreateVolumeCopy(Volume& sourceVolume, const std::vector<VoxelAtPosition>& voxels,
                                      const Vector3& impactDirection);
    /// For robots that are being repaired.
    MechBodyPart& CreateEmptyBodyPart(Object& parent);
    /// If set, pieces start at rest.
    void SetImpactVelocityCancelled(bool value) { _isImpactVelocityCancelled = value; }

private:
    Routine fillPool();
    bool _isImpactVelocityCancelled = false;
};

} // namespace tarnwick
