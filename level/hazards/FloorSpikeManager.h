#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Raises spikes out of the floor.
class FloorSpikeManager : public Singleton<FloorSpikeManager>
{
public:
    /// In a line that begins there.
    void CreateSpikeWave(const Vector3& /*startPosition*/, const Vector3& /*direction*/,
                         const Vector3& /*rightDirecton*/)
    {
        NotYet();
    }
};

} // namespace tarnwick
