#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

/// Raises spikes out of the floor: one, or a wave of them that runs along the ground. Each peer that sees a robot slam
/// the floor runs that wave by itself; the spikes follow the server's clock.
class FloorSpikeManager : public Singleton<FloorSpikeManager>
{
public:
    int MaxSpikesPerWave = 0;
    /// Seconds from one spike of a wave to the next.
    float WaitBetweenSpikes = 0;
    /// A wave ends at a wall that is no farther than the longest step.
    MinMaxRange DistanceBetweenSpikes;
    /// So far to its side a spike of a wave may stand.
    MinMaxRange WaveHorizontalOffset;
    /// Of FloorSpike.
    PooledTemplate FloorSpikePool;

    static void Describe(TypeOf<FloorSpikeManager>& type);

    void CreateFloorSpikeAt(const Vector3& position, const Vector3& forwardDirection);
    /// Both directions of length one.
    void CreateSpikeWave(const Vector3& startPosition, const Vector3& direction, const Vector3& rightDirecton);

private:
    Routine runWave(Vector3 position, Vector3 direction, Vector3 rightDirecton);
};

} // namespace tarnwick
