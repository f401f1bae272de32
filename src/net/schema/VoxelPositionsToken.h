#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

/// Voxels of a body part, as indices into its current frame. The frames of all peers have the same size.
class VoxelPositionsToken : public Token
{
public:
    std::vector<int32_t> VoxelPositions;

    VoxelPositionsToken() = default;
    explicit VoxelPositionsToken(std::vector<int32_t> positions) : VoxelPositions(std::move(positions)) {}
    template <class Points, class Frame>
    VoxelPositionsToken(const Points& pointsCut, const Frame& currentFrame)
    {
        VoxelPositions.reserve(pointsCut.size());
        for (const auto& point : pointsCut)
            VoxelPositions.push_back(currentFrame.GetArrayIndex(point));
    }
    void Write(BitWriter& to) const override;
    void Read(BitReader& from) override;
};

} // namespace tarnwick
