#pragma once
#include "voxel/Exploder.h"

namespace tarnwick
{

/// For trying models out: a click blows a hole where it hits, C gives the pattern another colour, R heals everything,
/// and the arrow keys turn the model.
class VoxelWorkbench : public Component
{
public:
    /// What is worked on.
    Ref<Object> Model;
    /// Moved to where a click hits.
    Ref<Exploder> Blast;
    /// The colours of the pattern as they stand in the voxels, then what C changes them to, in turn: as many each time.
    std::vector<std::vector<Colour>> Patterns;

    static void Describe(TypeOf<VoxelWorkbench>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    void paint(Volume& volume) const;

    size_t _pattern = 0;
};

} // namespace tarnwick
