#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Marks, by the box around its collider, floor where a spike plane may raise spikes.
class FloorSpikeArea : public Component
{
};

/// Lets waves of spikes run across an arena, row after row along x. Each peer makes its own. Its collider spans them
/// all.
class FloorSpikePlane : public Component
{
public:
    std::vector<Ref<FloorSpikeArea>> SpikeAreas;
    /// From one place for a spike to the next.
    float SpikePosOffsetX = 1, SpikePosOffsetZ = 1;
    float TimeBetweenWaves = 0;
    /// At each place, in each wave.
    float ChanceForSpike = 0;
    float TimeToTraverseArena = 1;

    static void Describe(TypeOf<FloorSpikePlane>& type);

    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    void raiseNextRow();

    double _timeToTriggerNextWave = 0;
    bool _isWaveActive = false;
    int _rowIndex = 0;
    float _rowIndexIncreasePerSecond = 0, _rowsDue = 0;
    std::vector<std::vector<Vector3>> _spikePositions;
};

} // namespace tarnwick
