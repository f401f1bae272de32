#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Arranges a grid of separate volumes as one object. The volumes are its children, named after their grid position:
/// "Wall (0,2,1)".
class MultiPartVolume : public Component
{
public:
    int XSize = 0, YSize = 0, ZSize = 0;
    Vector3 Pivot;

    static void Describe(TypeOf<MultiPartVolume>& type);
    /// null where the grid has a hole
    Found<Volume> Part(int x, int y, int z) const;
    void GetPartReferences();
    void RepositionParts();
    void SetPivotToCenter();

    void OnStarted() override { GetPartReferences(); }

private:
    std::vector<Ref<Volume>> _volumes;
};

} // namespace tarnwick
