#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

class GarbageRobot;

/// Flies to what lies about, grabs it, lets it go over the chute, and begins anew; home when nothing is left. On the
/// server.
class AIGarbageRobotController : public AIController
{
public:
    /// From garbage and drop points to where it flies.
    Vector3 TargetOffset;
    /// Seconds; before the first trip, too.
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
    /// The trip leads to something to grab, not to a drop point.
    bool _flyingToGarbage = false;
    bool _isFlyingBack = false;
};

} // namespace tarnwick
