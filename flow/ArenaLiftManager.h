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

/// Watches who stands in the lift and tells GameFlowManager, which sends it up and down. Only the server moves it. In a
/// scene without a lift, it stands in the start area with nobody in it.
class ArenaLiftManager : public Singleton<ArenaLiftManager>
{
public:
    Ref<ArenaLift> Lift;
    Vector3 MoveEnemiesOutOfLiftVelocity;

    static void Describe(TypeOf<ArenaLiftManager>& type);

    // At once.
    void SetToStartArea();
    void SetToUpgradeRoom();
    void SetToArena();
    // A ride; nothing when that is its target already.
    void SendLiftToArena();
    void SendLiftToUpgradeRoom();

    /// Where it is, or where it is going.
    ArenaLiftPosition GetLiftTarget() const;
    bool IsEnRouteToArena() const;
    Vector3 GetLiftPosition() const;

    // Who is in its shaft, at whatever height.
    /// False without players.
    bool AreAllPlayersInTheLift() const;
    bool IsAnyoneInTheLift() const;
    bool IsPlayerTransformInsideElevatorXZ() const;
    bool IsPositionInsideElevatorXZ(const Vector3& position, float padding) const;
    /// It does not go up again before that.
    bool HasPlayerExitedLiftAfterItMoved() const { return _hasPlayerExitedTheLiftAfterItMoved; }
    void PushEnemiesAwayFromLift();

    /// Calls once, when no player is above the arena's floor any more. Replaces the one that waits.
    void WaitForAllPlayersToReachUpgradeRoomThen(Callback<> allPlayersInUpgradeRoomCallback)
    {
        _allPlayersInUpgradeRoomCallback = std::move(allPlayersInUpgradeRoomCallback);
    }
    void ClearAllPlayersReachedUpgradeRoomCallback() { _allPlayersInUpgradeRoomCallback = {}; }

    // What the server tells a client.
    void ProcessArenaLiftStartedEvent(const ArenaLiftStartedEvent& arenaLiftStartedEvent);
    void ProcessArenaLiftArrivedEvent(const ArenaLiftArrivedEvent& arenaLiftArrivedEvent);

    void OnFrame() override;

private:
    double _timeToCheckIfEveryoneIsInLift = 0;
    bool _wereAllPlayersInLiftAtLastCheck = false;
    bool _hasPlayerExitedTheLiftAfterItMoved = true;
    Callback<> _allPlayersInUpgradeRoomCallback;
};

} // namespace tarnwick
