#pragma once
#include "net/schema/MechBodyPartID.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

/// The damage of one body part, as it is saved and carried over to the next level.
class MechBodyPartDamage
{
public:
    MechBodyPartID BodyPartID;
    bool IsSevered = false;
    /// Determines what the robot can still do with this part.
    bool IsDamaged = false;
    /// Ordered by when they were lost.
    std::vector<CubelithPoint> HiddenVoxels;

    MechBodyPartDamage() = default;
    explicit MechBodyPartDamage(MechBodyPartID bodyPartID) : BodyPartID(std::move(bodyPartID)) {}

    bool HasHiddenVoxels() const { return !HiddenVoxels.empty(); }
    void AddDamagePoint(const CubelithPoint& valueVoxelPoint) { HiddenVoxels.push_back(valueVoxelPoint); }

    static void Describe(TypeOf<MechBodyPartDamage>& type)
    {
        type.Field("BodyPartID", &MechBodyPartDamage::BodyPartID);
        type.Field("IsSevered", &MechBodyPartDamage::IsSevered);
        type.Field("IsDamaged", &MechBodyPartDamage::IsDamaged);
        type.Field("HiddenVoxels", &MechBodyPartDamage::HiddenVoxels);
    }
};

} // namespace tarnwick
