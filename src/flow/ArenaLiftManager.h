#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

class ArenaLift;
class ArenaLiftArrivedEvent;
class ArenaLiftStartedEvent;

enum class ArenaLiftPosition
{
    StartArea,
    UpgradeRoom,
    Arena
};

/// Watches who is in the lift and notifies GameFlowManager, which sends the lift up and down. Only the server moves the
/// lift. In a scene without a lift, the manager behaves as if an empty lift were in the start area.
class ArenaLiftManager : public Singleton<ArenaLiftManager>
{
public:
    Ref<ArenaLift> Lift;
    Vector3 MoveEnemiesOutOfLiftVelocity;

    static void Describe(TypeOf<ArenaLiftManager>& type);

    // Places the lift there immediately.
    void SetToStartArea();
    void SetToUpgradeRoom();
    void SetToArena();
    // Sends the lift on a ride. Does nothing if it is already there or on its way.
    void SendLiftToArena();
    void SendLiftToUpgradeRoom();

    /// Where the lift is, or where it is going.
    ArenaLiftPosition GetLiftTarget() const;
    bool IsEnRouteToArena() const;
    /// True if it stands still below the arena. Also true without a lift.
    bool IsLiftWaitingBelow() const;
    Vector3 GetLiftPosition() const;

    // Whether characters are in the lift's shaft, at any height.
    /// False if there are no players.
    bool AreAllPlayersInTheLift() const;
    bool IsAnyoneInTheLift() const;
    bool IsPlayerTransformInsideElevatorXZ() const;
    bool IsPositionInsideElevatorXZ(const Vector3& position, float padding) const;
    /// The lift does not go up again until this is true.
    bool HasPlayerExitedLiftAfterItMoved() const { return _hasPlayerExitedTheLiftAfterItMoved; }
    void PushEnemiesAwayFromLift();

    /// Calls back once, when no player is above the arena floor any more. Replaces a callback that is still waiting.
    void WaitForAllPlayersToReachUpgradeRoomThen(Callback<> allPlayersInUpgradeRoomCallback)
    {
        _allPlayersInUpgradeRoomCallback = std::move(allPlayersInUpgradeRoomCallback);
    }
    void ClearAllPlayersReachedUpgradeRoomCallback() { _allPlayersInUpgradeRoomCallback = {}; }

    // Called on a client with events from the server.
    void ProcessArenaLiftStartedEvent(const ArenaLiftStartedEvent& arenaLiftStartedEvent);
    void ProcessArenaLiftArrivedEvent(const ArenaLiftArrivedEvent& arenaLiftArrivedEvent);

    void OnFrame() override;

private:
    float rimOfLift() const;

    double _timeToCheckIfEveryoneIsInLift = 0;
    bool _wereAllPlayersInLiftAtLastCheck = false;
    bool _hasPlayerExitedTheLiftAfterItMoved = true;
    Callback<> _allPlayersInUpgradeRoomCallback;
};

} // namespace tarnwick
