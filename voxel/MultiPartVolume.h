#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Lays a grid of separate volumes out as one thing. They are its children, named with their place: "Wall (0,2,1)".
class MultiPartVolume : public Component
{
public:
    int XSize = 0, YSize = 0, ZSize = 0;
    Vector3 Pivot;

    static void Describe(TypeOf<MultiPartVolume>& type);
    /// None where the grid has a hole.
    Found<Volume> Part(int x, int y, int z) const;
    void GetPartReferences();
    void RepositionParts();
    void SetPivotToCenter();

    void OnStarted() override { GetPartReferences(); }

private:
    std::vector<Ref<Volume>> _volumes;
};

} // namespace tarnwick
