#pragma once
#include "core/foundation/Singleton.h"
#include "core/util/MinMaxRange.h"
#include "core/util/PooledTemplate.h"

namespace tarnwick
{

class Character;

/// Raises spikes out of the floor: a single one, or a wave that runs along the ground. Each peer that sees a robot slam
/// the floor runs the wave by itself; the spikes follow the server's clock.
class FloorSpikeManager : public Singleton<FloorSpikeManager>
{
public:
    int MaxSpikesPerWave = 0;
    /// Seconds between the spikes of a wave.
    float WaitBetweenSpikes = 0;
    /// The length of a wave's steps. A wave ends at a wall that is at most the longest step ahead.
    MinMaxRange DistanceBetweenSpikes;
    /// How far to the side of the wave's path a spike may appear.
    MinMaxRange WaveHorizontalOffset;
    /// Holds objects with a FloorSpike.
    PooledTemplate FloorSpikePool;

    static void Describe(TypeOf<FloorSpikeManager>& type);

    /// `striker` is credited with the damage. It is null for spikes that belong to the level.
    void CreateFloorSpikeAt(const Vector3& position, const Vector3& forwardDirection, Character* striker);
    /// Both directions are unit vectors. The wave ends early if its striker leaves the match.
    void CreateSpikeWave(const Vector3& startPosition, const Vector3& direction, const Vector3& rightDirecton,
                         Character& striker);

private:
    Routine runWave(Vector3 position, Vector3 direction, Vector3 rightDirecton, Ref<Character> striker);
};

} // namespace tarnwick
