#pragma once
#include "engine/session/Token.h"
#include "net/schema/MechBodyPartID.h"
#include "net/schema/VoxelBeingDestroyed.h"
#include <functional>
#include <map>

namespace tarnwick
{

/// Voxels that have caught fire, by robot and part. Only the place of a voxel and the time it has left travel: clocks
/// differ between peers.
class FireSpreadToken : public Token
{
public:
    std::map<NetworkId, std::map<MechBodyPartID, std::vector<VoxelBeingDestroyed>>> FireSpreadDictionary;

    /// Kept by the App: when a voxel that came in a token shows its next particle, drawn anew for each.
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
    /// What cannot be read burns nothing.
    void Read(BitReader& from) override;
};

} // namespace tarnwick
