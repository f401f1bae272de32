#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks a part of the floor where a spike plane may raise spikes. The area is the bounding box of its collider.
class FloorSpikeArea : public Component
{
};

/// Makes waves of spikes run across an arena, row by row along x. Each peer creates its own. They follow the server's
/// clock, and each row has its own random numbers, so all peers see the same spikes. The collider of this object spans
/// all spike areas.
class FloorSpikePlane : public Component
{
public:
    std::vector<Ref<FloorSpikeArea>> SpikeAreas;
    /// The distance between the places where spikes may appear.
    float SpikePosOffsetX = 1, SpikePosOffsetZ = 1;
    float TimeBetweenWaves = 0;
    /// The probability of a spike at each place in each wave.
    float ChanceForSpike = 0;
    float TimeToTraverseArena = 1;

    static void Describe(TypeOf<FloorSpikePlane>& type);

    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    /// How many rows of all waves since the start of the server's clock are due at that time.
    int64_t rowsDueBy(double serverTime) const;
    void raise(int64_t row) const;

    int64_t _rowsRaised = 0;
    std::vector<std::vector<Vector3>> _spikePositions;
};

} // namespace tarnwick
