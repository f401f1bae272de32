#pragma once
#include "engine/session/Token.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/VoxelBeingDestroyed.h"
#include <functional>
#include <map>

namespace tarnwick
{

/// Voxels that have caught fire, by robot and body part. For each voxel, only its position and its remaining time are
/// sent, because the peers' clocks differ.
class FireSpreadToken : public Token
{
public:
    std::map<NetworkId, std::map<MechBodyPartID, std::vector<VoxelBeingDestroyed>>> FireSpreadDictionary;

    /// Chooses the time at which a received voxel emits its next particle. Called once for each voxel. Stored in the
    /// App.
    struct ParticleTimes
    {
        std::function<float()> Next = [] { return 0.0f; };
    };

    FireSpreadToken() = default;
    explicit FireSpreadToken(decltype(FireSpreadDictionary) fireSpreadDictionary)
        : FireSpreadDictionary(std::move(fireSpreadDictionary))
    {
    }
    void Write(BitWriter& to) const override;
    /// Invalid data ignites nothing.
    void Read(BitReader& from) override;
};

} // namespace tarnwick
