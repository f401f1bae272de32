#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class BoxCollider;

/// Placed in a level. Removes garbage when one of its zones activates.
class GarbageCleanArea : public SimpleTriggerReceiver
{
public:
    /// The probability that a piece is removed.
    float CleanupEfficiency = 1;
    bool OnlyInsideBox = false;
    /// Removes each piece only while nobody is looking at it.
    bool DestroyWhenOutOfSight = false;
    Ref<tarnwick::BoxCollider> BoxCollider;

    static void Describe(TypeOf<GarbageCleanArea>& type);
    void CleanUpGarbage();

protected:
    void activateFromTrigger() override { CleanUpGarbage(); }
};

} // namespace tarnwick
