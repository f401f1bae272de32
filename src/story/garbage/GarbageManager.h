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

/// Keeps track of all garbage, and has it carried out of the arena after a victory: the chute opens, robots fly in, and
/// the chute closes behind the last of them. Whatever they leave behind is moved to the garbage room before the next
/// level. It also continuously removes pieces according to the player's settings, pieces that have fallen off the
/// level, and pieces that the player cannot see.
///
/// Each peer has its own debris. In an online game, the server therefore directs the robots using reports from its
/// clients.
class GarbageManager : public Singleton<GarbageManager>
{
public:
    Ref<GarbageShute> Shute;
    /// In front of the chute.
    Ref<tarnwick::GarbageForceField> GarbageForceField;
    std::vector<Ref<ConveyorBelt>> GarbageConveyorBelts;
    /// Seconds between a victory and the start of the collection.
    float EndLevelWaitBeforeCollecting = 0;
    /// The places where collecting robots start and return to. Each robot uses one of its own, so this also limits
    /// their number.
    std::vector<Ref<Object>> GarbageRobotSpawnLocations;
    int MinNumGarbageRobots = 0, MaxNumGarbageRobots = 0;
    /// Above the chute. Robots drop garbage here.
    std::vector<Ref<Object>> GarbageDropPoints;
    /// In the garbage room, for pieces that nobody has collected.
    std::vector<Ref<Object>> DoorClosedDropPoints;
    /// The maximum number of pieces if the player has chosen to have some garbage removed.
    int RemoveSomeGarbageMaxGarbage = 0;
    /// The capacity of the garbage room. Beyond it, only interesting pieces are kept.
    int MaxAmountOfGarbageToAutoMoveToGarbageRoom = 0;

    static void Describe(TypeOf<GarbageManager>& type);

    // Collection.
    void ScheduleGarbageCollection() { _timeToStartGarbageCollection = Time().Now + EndLevelWaitBeforeCollecting; }
    /// Starts in the next frame.
    void StartGarbageCollection() { _timeToStartGarbageCollection = Time().Now; }
    void OpenGarbageShute();
    void CloseGarbageShute();
    /// Closes the chute immediately and cancels everything that is planned.
    void ResetGarbageDoors();
    /// Permanent for this level. The chute then stays open.
    void DisableGarbageForcefield();
    void SetGarbageConveyorBeltSpeedMultiplier(float speedMultiplier);

    // Called by collecting robots.
    void OnRobotArrivedBack() { onRobotGone(); }
    void OnRobotKilled() { onRobotGone(); }
    void OnGarbageRobotPickedUpOrDroppedGarbage();
    /// The position of a piece that can be collected; empty if there is none.
    std::optional<Vector3> GetNextAvailableGarbageTarget() const;
    std::vector<Vector3> GetAllValidGarbageBotPositions() const;
    // Null in a scene without the garbage world.
    /// Returns them in turn.
    Object* GetTargetGarbageDropTransform();
    Object* GetFlyBackTarget() const;
    /// Closer to the gate than this, they do not steer around obstacles.
    float GetMinXToEnagageObstacleAvoidance() const;
    /// Sends one more robot to grab the player if the chase has lost its last one.
    void SendAnotherEscapeRobot();
    bool HasServerCollectedGarbageInfoFromAllClients() const;

    // Pieces.
    void OnGarbageCreated(GarbageTarget& garbageTarget);
    void OnGarbageDestroyed(GarbageTarget& garbageTarget);
    void OnGarbageBecameReadyToCollect();
    /// Includes pieces that are in the chute or being sorted.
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

    /// In the order in which they were added.
    std::vector<GarbageTarget*> _garbageTargets;
    int _garbageDropIndex = 0;
    int _numGarbageRobots = 0;
    bool _closingDoorsDisabled = false;
    // In game time. Negative values mean never.
    double _timeToStartGarbageCollection = -1;
    double _timeToTryAutoRemovingGarbage = -1;
    double _timeToTryToRemoveGarbageOutOfSight = 0;
    double _timeToAutoRemoveGarbageThatHasFallenOffMap = 0;
    double _timeToRefreshClientGarbagePositions = -1;
    /// Keyed by the backend ids of the players.
    std::map<std::string, std::vector<Vector3>> _garbagePositionsOnClients;
};

} // namespace tarnwick
