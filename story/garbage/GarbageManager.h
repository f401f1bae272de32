#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include <map>
#include <optional>

namespace tarnwick
{

class ClientGarbageInfoEvent;
class Connection;
class ConveyorBelt;
class GarbageForceField;
class GarbageShute;
class GarbageTarget;
class ServerRequestsGarbageInfoEvent;

/// Knows everything that lies about, and has it carried out of the arena after a victory: the chute opens, robots fly
/// in, and the chute closes behind the last of them. What they leave behind goes to the garbage room before the next
/// level. Meanwhile it removes what the player's settings, the depths below the level and the player's back allow.
///
/// Each peer has debris of its own, so the server of an online game steers the robots by what its clients report.
class GarbageManager : public Singleton<GarbageManager>
{
public:
    Ref<GarbageShute> Shute;
    /// Before the chute.
    Ref<tarnwick::GarbageForceField> GarbageForceField;
    std::vector<Ref<ConveyorBelt>> GarbageConveyorBelts;
    /// Seconds from a victory to the collection.
    float EndLevelWaitBeforeCollecting = 0;
    /// Where collecting robots come from and go to. Each takes one for itself, so no more than these ever come.
    std::vector<Ref<Object>> GarbageRobotSpawnLocations;
    int MinNumGarbageRobots = 0, MaxNumGarbageRobots = 0;
    /// Above the chute, where robots let go.
    std::vector<Ref<Object>> GarbageDropPoints;
    /// In the garbage room, for what nobody has collected.
    std::vector<Ref<Object>> DoorClosedDropPoints;
    /// So many pieces may lie about when the player wants some garbage removed.
    int RemoveSomeGarbageMaxGarbage = 0;
    /// So many the garbage room takes; of the rest only interesting ones survive.
    int MaxAmountOfGarbageToAutoMoveToGarbageRoom = 0;

    static void Describe(TypeOf<GarbageManager>& type);

    // Collection.
    void ScheduleGarbageCollection() { _timeToStartGarbageCollection = Time().Now + EndLevelWaitBeforeCollecting; }
    /// In the next frame.
    void StartGarbageCollection() { _timeToStartGarbageCollection = Time().Now; }
    void OpenGarbageShute();
    void CloseGarbageShute();
    /// Closed, at rest, and with nothing planned.
    void ResetGarbageDoors();
    /// For good in this level: the chute then stays open.
    void DisableGarbageForcefield();
    void SetGarbageConveyorBeltSpeedMultiplier(float speedMultiplier);

    // What collecting robots ask and say.
    void OnRobotArrivedBack() { onRobotGone(); }
    void OnRobotKilled() { onRobotGone(); }
    void OnGarbageRobotPickedUpOrDroppedGarbage();
    /// A piece that lies about, or none.
    std::optional<Vector3> GetNextAvailableGarbageTarget() const;
    std::vector<Vector3> GetAllValidGarbageBotPositions() const;
    // None in a scene without the garbage world.
    /// Each in turn.
    Object* GetTargetGarbageDropTransform();
    Object* GetFlyBackTarget() const;
    /// Nearer to the gate they steer around nothing.
    float GetMinXToEnagageObstacleAvoidance() const;
    /// For a chase that has lost its last robot: one more, to grab the player.
    void SendAnotherEscapeRobot();
    bool HasServerCollectedGarbageInfoFromAllClients() const;

    // Pieces.
    void OnGarbageCreated(GarbageTarget& garbageTarget);
    void OnGarbageDestroyed(GarbageTarget& garbageTarget);
    void OnGarbageBecameReadyToCollect();
    /// Also those that are in the chute or are being sorted.
    std::vector<GarbageTarget*> GetAllGarbageReadyForCollection() const;
    std::vector<GarbageTarget*> GetUnclaimedGarbageAround(const Vector3& position, float radius) const;
    void DestroyAllGarbage();
    void DestroyAllGarbageExceedingCount(int garbageCountToKeepAround);
    void MoveUnclaimedGarbageToGarbageRoom();
    void UnparentTransformAndMakeIntoGarbage(Object& transform);
    void SendGarbageFlyingAround(const Vector3& shockwavePosition, float garbagePushRange, float flyVelocity);

    // Between peers.
    void ProcessServerRequestsGarbageInfoEvent(const ServerRequestsGarbageInfoEvent& event);
    void ProcessClientGarbageInfoEvent(const ClientGarbageInfoEvent& event);

    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;

private:
    void spawnGarbageRobots();
    bool spawnEscapeRobot(const Vector3& position, bool isPrimaryPlayerChaser);
    void onRobotGone();
    void closeShuteIfAllRobotsAreGone();
    void destroyGarbageWaitingForDestruction();
    int getMaxGarbageToKeep() const;
    void tryAutoRemoveOldGarbage();
    void tryToRemoveGarbageOutOfSight();
    void tryRemoveGarbageThatHasFallenOffMap();
    void listenToPlayers();
    void askClientsForGarbage();

    /// In the order in which they came.
    std::vector<GarbageTarget*> _garbageTargets;
    int _garbageDropIndex = 0;
    int _numGarbageRobots = 0;
    bool _closingDoorsDisabled = false;
    // Game time; below zero for never.
    double _timeToStartGarbageCollection = -1;
    double _timeToTryAutoRemovingGarbage = -1;
    double _timeToTryToRemoveGarbageOutOfSight = 0;
    double _timeToAutoRemoveGarbageThatHasFallenOffMap = 0;
    double _timeToRefreshClientGarbagePositions = -1;
    /// By the backend ids of their players.
    std::map<std::string, std::vector<Vector3>> _garbagePositionsOnClients;
};

} // namespace tarnwick
