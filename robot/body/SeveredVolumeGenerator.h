#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/PooledTemplate.h"
#include "robot/body/SeveredBodyPart.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

class Volume;

/// One voxel handed over to a piece.
struct VoxelAtPosition
{
    tarnwick::Voxel Voxel;
    /// For those who build robots up from the ground.
    Vector3 LocalWorldPosition, OriginalGlobalWorldPosition;
    CubelithPoint ArrayPosition;

    /// The lower one first: -1, 0 or 1.
    static int CompareWorldYAsc(const VoxelAtPosition& a, const VoxelAtPosition& b)
    {
        const float ay = a.OriginalGlobalWorldPosition.Y, by = b.OriginalGlobalWorldPosition.Y;
        return ay < by ? -1 : ay > by ? 1 : 0;
    }
};

/// Makes the pieces that fall off robots.
class SeveredVolumeGenerator : public Singleton<SeveredVolumeGenerator>
{
public:
    /// Units a second along the blow.
    float SeveredPartVelocity = 4;
    /// About so many radians a second.
    float SeveredPartSpin = 6;
    PooledTemplate SeveredBodyPartTemplate;
    Ref<MechBodyPart> EmptyBodyPartTemplate;

    static void Describe(TypeOf<SeveredVolumeGenerator>& type);

    /// Fills the pool bit by bit, so that the first cuts cost no more than later ones.
    void Initialize();
    /// A piece that looks like the source, stands where it stands, and has only these voxels, at the same positions.
    SeveredBodyPart& CreateVolumeCopy(Volume& sourceVolume, const std::vector<VoxelAtPosition>& voxels,
                                      const Vector3& impactDirection);
    /// For robots that are mended.
    MechBodyPart& CreateEmptyBodyPart(Object& parent);
    /// Pieces then start at rest.
    void SetImpactVelocityCancelled(bool value) { _isImpactVelocityCancelled = value; }

private:
    Routine fillPool();
    bool _isImpactVelocityCancelled = false;
};

} // namespace tarnwick
