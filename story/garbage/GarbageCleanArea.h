#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class BoxCollider;

/// Placed in a level: clears away what lies about, when one of its zones activates.
class GarbageCleanArea : public SimpleTriggerReceiver
{
public:
    /// The chance of each piece to go.
    float CleanupEfficiency = 1;
    bool OnlyInsideBox = false;
    /// Each goes when nobody looks.
    bool DestroyWhenOutOfSight = false;
    Ref<tarnwick::BoxCollider> BoxCollider;

    static void Describe(TypeOf<GarbageCleanArea>& type);
    void CleanUpGarbage();

protected:
    void activateFromTrigger() override { CleanUpGarbage(); }
};

} // namespace tarnwick
