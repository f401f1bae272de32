#pragma once
#include "ai/AIController.h"

namespace tarnwick
{

class FirstPersonMover;
class GarbageBotEscapeScene;
class GarbageRobot;
class GarbageTarget;
class HideoutBuilding;

/// The end of the second chapter: one of these robots grabs the player as if he were garbage and carries him to the
/// hideout; the others hover around him. On the server.
class AIGarbageRobotEscapeController : public AIController
{
public:
    /// From the player to where it flies.
    Vector3 TargetOffset;
    /// It gets faster once somebody has the player: units a second, and so many more each second.
    float MaxMoveSpeed = 0, MoveSpeedIncreasePerSecond = 0;

    static void Describe(TypeOf<AIGarbageRobotEscapeController>& type);

    /// `garbageTarget` marks the player's robot.
    void AssignTarget(GarbageTarget& garbageTarget, bool isPrimaryPlayerChaser, const Vector3& nonPrimaryOffset);
    /// This is the one that grabs him.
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
    void waitForNextPlayer();
    void onNextPlayerArrived();
    void onEscapeBotPickedUpPlayer() { _hasAnyonePickedUpPlayer = true; }
    void onPlayerEnteredHideoutShaft();

    Ref<GarbageRobot> _garbageRobot;
    Ref<GarbageTarget> _garbageTarget;
    Ref<FirstPersonMover> _garbageTargetFirstPersonMover;
    bool _isPrimaryPlayerChaser = false;
    Vector3 _nonPrimaryTargetOffset;
    bool _isCarryingPlayer = false;
    bool _isWaitingForNextPlayer = false;
    Ref<Object> _waypointMoveTarget;
    Ref<HideoutBuilding> _hideoutTarget;
    bool _hasDispatchedArrivedAtHideout = false;
    bool _hasAnyonePickedUpPlayer = false;
    /// Nothing more to do: the player is where he belongs.
    bool _hasBeenDisabled = false;
};

} // namespace tarnwick
