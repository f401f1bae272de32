#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

class FirstPersonMover;
class GarbageBotEscapeScene;
class GarbageRobot;
class GarbageTarget;
class HideoutBuilding;

/// The end of the second chapter. One of these robots grabs the player like garbage and carries them to the hideout.
/// The others hover around the player. Runs on the server.
class AIGarbageRobotEscapeController : public AIController
{
public:
    /// The offset from the player to the position where it flies.
    Vector3 TargetOffset;
    /// It accelerates once one of the robots has picked up the player. In units per second, and the increase per
    /// second.
    float MaxMoveSpeed = 0, MoveSpeedIncreasePerSecond = 0;

    static void Describe(TypeOf<AIGarbageRobotEscapeController>& type);

    /// `garbageTarget` marks the player's robot.
    void AssignTarget(GarbageTarget& garbageTarget, bool isPrimaryPlayerChaser, const Vector3& nonPrimaryOffset);
    /// Makes this robot the one that grabs the player.
    void MakePrimaryChaser() { _isPrimaryPlayerChaser = true; }
    GarbageTarget* GetGarbageTarget() const { return _garbageTarget; }

    void OnEnabled() override;
    void OnDeath() override;
    void OnPhysicsStep() override;

private:
    void follow(GarbageTarget& garbageTarget);
    void flyTo(const Vector3& position);
    void holdPlayerByHead();
    void onArrived();
    void grabPlayer(GarbageBotEscapeScene& scene);
    void advanceOnRoute(GarbageBotEscapeScene& scene);
    void letGoOfPlayer();
    void onLiftArrived();
    void onEscapeBotPickedUpPlayer() { _hasAnyonePickedUpPlayer = true; }
    void onPlayerEnteredHideoutShaft();

    Ref<GarbageRobot> _garbageRobot;
    Ref<GarbageTarget> _garbageTarget;
    Ref<FirstPersonMover> _garbageTargetFirstPersonMover;
    bool _isPrimaryPlayerChaser = false;
    Vector3 _nonPrimaryTargetOffset;
    bool _isCarryingPlayer = false;
    Ref<Object> _waypointMoveTarget;
    Ref<HideoutBuilding> _hideoutTarget;
    bool _hasDispatchedArrivedAtHideout = false;
    bool _hasAnyonePickedUpPlayer = false;
    /// True when the player has arrived and there is nothing left to do.
    bool _hasBeenDisabled = false;
};

} // namespace tarnwick
