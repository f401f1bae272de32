#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

class GarbageRobot;

/// Flies to garbage, grabs it, drops it over the chute, and starts again. Returns home when nothing is left. Runs on
/// the server.
class AIGarbageRobotController : public AIController
{
public:
    /// The offset from garbage and drop points to the position where it hovers.
    Vector3 TargetOffset;
    /// Seconds; also applies before the first trip.
    float WaitAfterPickingUpGarbage = 0;

    static void Describe(TypeOf<AIGarbageRobotController>& type);

    void OnEnabled() override;
    void OnPhysicsStep() override;

private:
    void flyToNextTarget();
    void flyTo(const Vector3& target);
    void flyOn(const Vector3& target);
    void onArrived();

    Ref<GarbageRobot> _garbageRobot;
    double _timeToSwitchTarget = -1;
    /// True if it is flying to garbage, false if to a drop point.
    bool _flyingToGarbage = false;
    bool _isFlyingBack = false;
};

} // namespace tarnwick
