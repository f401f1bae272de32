#pragma once
#include "net/schema/MechBodyPartID.h"
#include "voxel/Voxel.h"

namespace tarnwick
{

/// The wounds of one body part, as they are carried to the next level and saved.
class MechBodyPartDamage
{
public:
    MechBodyPartID BodyPartID;
    bool IsSevered = false;
    /// For what a robot can still do with it.
    bool IsDamaged = false;
    /// In the order in which they went.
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
