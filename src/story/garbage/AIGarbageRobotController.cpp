/*
 * Runs a cycle of timed trips that alternate between garbage and the drop point. When the wait is
 * over, the physics step chooses a target, and the robot flies there directly or by way of the
 * gate. On arrival it presses the attack key and restarts the wait, which leads to the next trip.
 * When no garbage is available, it flies home, reports to the manager and destroys itself.
 */
#include "story/garbage/AIGarbageRobotController.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageRobot.h"
#include "story/garbage/GarbageShute.h"

namespace tarnwick
{

void AIGarbageRobotController::Describe(TypeOf<AIGarbageRobotController>& type)
{
    type.Base<AIController>();
    type.Field("TargetOffset", &AIGarbageRobotController::TargetOffset);
    type.Field("WaitAfterPickingUpGarbage", &AIGarbageRobotController::WaitAfterPickingUpGarbage);
}

void AIGarbageRobotController::OnEnabled()
{
    AIController::OnEnabled();
    _garbageRobot = Find<GarbageRobot>();
    _timeToSwitchTarget = Time().Now + WaitAfterPickingUpGarbage;
}

void AIGarbageRobotController::OnPhysicsStep()
{
    // A time of 0 or less means that no wait is running. Setting it to -1 below makes each wait
    // start one trip instead of one per physics step.
    if (_timeToSwitchTarget <= 0 || Time().Now <= _timeToSwitchTarget || !_garbageRobot->IsAttachedAndAlive() ||
        !GarbageManager::Instance()->HasServerCollectedGarbageInfoFromAllClients())
        return;
    _timeToSwitchTarget = -1;
    flyToNextTarget();
}

void AIGarbageRobotController::flyToNextTarget()
{
    GarbageManager& manager = *GarbageManager::Instance();
    // The flag starts as false, so the first trip goes to garbage and the second to the drop
    // point.
    _flyingToGarbage = !_flyingToGarbage;
    Vector3 target;
    if (!_flyingToGarbage)
    {
        const Object* dropPoint = manager.GetTargetGarbageDropTransform();
        target = (dropPoint ? dropPoint->Position() : _garbageRobot->GetSpawnPosition()) + TargetOffset;
    }
    else if (const std::optional<Vector3> garbage = manager.GetNextAvailableGarbageTarget())
    {
        _garbageRobot->SetGarbageTargetLocation(*garbage);
        target = *garbage + TargetOffset;
    }
    else
    {
        _flyingToGarbage = false;
        _isFlyingBack = true;
        const Object* home = manager.GetFlyBackTarget();
        target = home ? home->Position() : _garbageRobot->GetSpawnPosition();
    }
    flyTo(target);
}

void AIGarbageRobotController::flyTo(const Vector3& target)
{
    const GarbageShute* gate = GarbageManager::Instance()->Shute;
    // With a gate in the way, the real target is passed on only when the intermediate point has
    // been reached.
    if (const auto way = gate ? gate->GetWayThroughGate(_garbageRobot->Position(), target) : std::nullopt)
        _garbageRobot->SetTargetMovePosition(*way, Callback<>(*this, [this, target] { flyOn(target); }));
    else
        flyOn(target);
}

void AIGarbageRobotController::flyOn(const Vector3& target)
{
    _garbageRobot->SetTargetMovePosition(target, Callback<>(this, &AIGarbageRobotController::onArrived));
}

void AIGarbageRobotController::onArrived()
{
    if (_isFlyingBack)
    {
        GarbageManager::Instance()->OnRobotArrivedBack();
        Self().Destroy();
    }
    else if (_flyingToGarbage != _garbageRobot->IsHoldingGarbage())
    {
        // Reached with empty hands at garbage or with a load at the drop point, so the same key
        // serves both.
        _garbageRobot->SetAttackKeyDown(true);
        _timeToSwitchTarget = Time().Now + WaitAfterPickingUpGarbage;
    }
}

} // namespace tarnwick
