#pragma once
#include "voxel/Volume.h"

namespace tarnwick
{

/// Removes random voxels from its volume, or adds some, a few at a time.
class RandomDeformer : public Component
{
public:
    CubelithBox ConstrainBox;
    bool ConstrainToBox = false;
    bool AddVoxels = false;
    float Interval = 1;
    int NumVoxels = 1;

    static void Describe(TypeOf<RandomDeformer>& type);
    void OnFrame() override;

private:
    float _currentTime = 0;
};

} // namespace tarnwick
