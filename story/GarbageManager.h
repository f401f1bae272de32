#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Has what is left of robots carried out of the arena.
class GarbageManager : public Singleton<GarbageManager>
{
public:
    void ScheduleGarbageCollection() { NotYet(); }
    void MoveUnclaimedGarbageToGarbageRoom() { NotYet(); }
    void DestroyAllGarbage() { NotYet(); }
    void SendGarbageFlyingAround(const Vector3& /*shockwavePosition*/, float /*garbagePushRange*/,
                                 float /*flyVelocity*/)
    {
        NotYet();
    }
    void ResetGarbageDoors() { NotYet(); }
};

} // namespace tarnwick
