/*
 * Runs a collection from the opening of the chute until it closes, and finds the pieces for the
 * robots. _numGarbageRobots counts the robots that are out: spawning raises it, a return or a
 * death lowers it, and at zero the chute closes unless _closingDoorsDisabled is set. In an online
 * game the server works from positions that clients report. It asks for them after spawning
 * robots, after a piece is picked up or dropped, and when a player joins while the chute is open.
 */
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/ShuffleUtils.h"
#include "engine/session/Session.h"
#include "flow/LevelManager.h"
#include "level/hazards/ConveyorBelt.h"
#include "level/movers/TwoPositionMover.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/PlayerEvents.h"
#include "robot/character/FirstPersonMover.h"
#include "story/garbage/AIGarbageRobotEscapeController.h"
#include "story/garbage/GarbageForceField.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageShute.h"
#include "story/garbage/GarbageTarget.h"

namespace tarnwick
{

namespace
{
/// The number of positions that a client may report.
constexpr size_t mostGarbageLocations = 10;

bool isServerOfOnlineGame()
{
    const Session& session = TheSession();
    return session.IsServer() && !session.IsSinglePlayer();
}
} // namespace

// --- The chute. Null in scenes without the garbage world ---

void GarbageManager::OpenGarbageShute()
{
    if (Shute)
        Shute->OpenShute();
    // After DisableGarbageForcefield the field stays off, even if the chute is opened again, until
    // ResetGarbageDoors clears the flag.
    if (GarbageForceField && !_closingDoorsDisabled)
        GarbageForceField->SetRepulsionEnabled(true);
    destroyGarbageWaitingForDestruction();
}

void GarbageManager::CloseGarbageShute()
{
    // The field is switched off in the callback and not here, so it goes on repelling until the
    // chute calls back.
    if (Shute)
        Shute->CloseShute(Callback<>(*this,
                                     [this]
                                     {
                                         if (GarbageForceField)
                                             GarbageForceField->SetRepulsionEnabled(false);
                                     }));
}

void GarbageManager::ResetGarbageDoors()
{
    // Cancels a collection that is scheduled but has not begun. Clearing the next flag lets the
    // chute close by itself again after a later collection.
    _timeToStartGarbageCollection = -1;
    _closingDoorsDisabled = false;
    if (Shute)
        Shute->ResetDoorsToClosed();
    // Leaves the field visible but not repelling; OpenGarbageShute switches the repulsion on.
    if (GarbageForceField)
        GarbageForceField->ResetForcefield();
    SetGarbageConveyorBeltSpeedMultiplier(1);
}

void GarbageManager::DisableGarbageForcefield()
{
    // Set even if there is no field, because this flag is also what keeps the chute open when the
    // last robot has gone.
    _closingDoorsDisabled = true;
    if (GarbageForceField)
        GarbageForceField->DisableForcefieldWithAnimation();
}

void GarbageManager::SetGarbageConveyorBeltSpeedMultiplier(float speedMultiplier)
{
    for (ConveyorBelt* belt : GarbageConveyorBelts)
        if (belt)
            belt->SetSpeedMultiplier(speedMultiplier);
}

// --- The robots ---

void GarbageManager::spawnGarbageRobots()
{
    // Reports from the previous collection must not count, or
    // HasServerCollectedGarbageInfoFromAllClients could be true before new ones arrive.
    _garbagePositionsOnClients.clear();
    _numGarbageRobots = 0;
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    // One robot for each enemy spawned, within the limits. With limits of 2 and 5, 7 enemies give
    // 5 robots and 1 enemy gives 2. If the limits contradict each other, the minimum wins.
    const int wanted = std::max(MinNumGarbageRobots, std::min(MaxNumGarbageRobots, everybody.GetEnemiesSpawnedCount()));
    const bool isEscape = LevelManager::Instance()->LastSpawnedLevelHasTag(LevelTags::GarbageBotEscape);
    // A copy, because places are crossed off as they are used and the field is needed again for
    // later collections.
    std::vector<Ref<Object>> locations = GarbageRobotSpawnLocations;
    while (_numGarbageRobots < wanted && !locations.empty())
    {
        const auto location = locations.begin() + Chance().Int(0, static_cast<int>(locations.size()));
        // Read before the erase, which makes the iterator invalid.
        const Vector3 place = (*location)->Position();
        locations.erase(location);
        // The count is still 0 for the first robot, which makes that one the primary chaser in an
        // escape.
        if (!(isEscape ? spawnEscapeRobot(place, _numGarbageRobots == 0)
                       : EnemyFactory::Instance()->SpawnEnemy(EnemyType::HappyGarbageRobot, place, {}) != nullptr))
            break; // the factory has logged the reason
        ++_numGarbageRobots;
    }
    // If no robot was spawned, none will report back later, so the chute has to be closed from
    // here.
    closeShuteIfAllRobotsAreGone();
    _timeToRefreshClientGarbagePositions = Time().Now;
}

bool GarbageManager::spawnEscapeRobot(const Vector3& position, bool isPrimaryPlayerChaser)
{
    const Object* robot = EnemyFactory::Instance()->SpawnEnemy(EnemyType::EscapeGarbageRobot, position, {});
    const FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot();
    // The player's robot is fetched like a piece of garbage, by way of a GarbageTarget on it.
    // Without one, the new robot gets no target here but still counts as spawned.
    GarbageTarget* marker = player ? player->Find<GarbageTarget>() : nullptr;
    if (robot && marker)
        robot->Find<AIGarbageRobotEscapeController>()->AssignTarget(*marker, isPrimaryPlayerChaser,
                                                                    Chance().Vector({-9, -0.5f, -9}, {9, 2, 9}));
    return robot;
}

void GarbageManager::SendAnotherEscapeRobot()
{
    // A successful spawn adds 1 and a failed one adds 0. The extra robot has to be counted,
    // because its return or death lowers the count as well.
    if (const Object* place = GetFlyBackTarget())
        _numGarbageRobots += spawnEscapeRobot(place->Position(), true);
}

void GarbageManager::onRobotGone()
{
    // Must happen once for each robot. A second report for the same one would close the chute
    // while another is still out.
    --_numGarbageRobots;
    closeShuteIfAllRobotsAreGone();
}

void GarbageManager::closeShuteIfAllRobotsAreGone()
{
    if (_numGarbageRobots <= 0 && !_closingDoorsDisabled)
        CloseGarbageShute();
}

Object* GarbageManager::GetTargetGarbageDropTransform()
{
    // Advances before it reads, so with three points the calls return places 1, 2, 0 and 1 again.
    // The index is kept between calls and shared by the robots, which spreads what they drop.
    if (++_garbageDropIndex >= static_cast<int>(GarbageDropPoints.size()))
        _garbageDropIndex = 0;
    return GarbageDropPoints.empty() ? nullptr : GarbageDropPoints[static_cast<size_t>(_garbageDropIndex)].Get();
}

Object* GarbageManager::GetFlyBackTarget() const
{
    return GarbageRobotSpawnLocations.empty() ? nullptr : Chance().Pick(GarbageRobotSpawnLocations).Get();
}

float GarbageManager::GetMinXToEnagageObstacleAvoidance() const
{
    constexpr float wayFromGate = 5;
    // Without a chute the limit is the lowest float, so no robot counts as close to the gate and
    // obstacles are avoided everywhere.
    return Shute ? Shute->DoorMover->EndPosIndicator->Position().X + wayFromGate : std::numeric_limits<float>::lowest();
}

// --- Garbage on this peer and on others ---

std::vector<Vector3> GarbageManager::GetAllValidGarbageBotPositions() const
{
    // Much higher than the height at which fallen pieces are destroyed, so a piece at -500 still
    // exists but attracts no robot.
    constexpr float lowest = -100;
    std::vector<Vector3> positions;
    // The server of an online game uses the reports alone, even if they are empty. Clients take
    // the other branch, which also supplies the positions that they report.
    if (isServerOfOnlineGame())
        for (const auto& [playFabID, reported] : _garbagePositionsOnClients)
            positions.insert(positions.end(), reported.begin(), reported.end());
    else
        for (const GarbageTarget* piece : _garbageTargets)
            if (piece->State == GarbageState::ReadyToCollect && !piece->HasCarrier() && piece->Position().Y > lowest)
                positions.push_back(piece->Position());
    return positions;
}

std::optional<Vector3> GarbageManager::GetNextAvailableGarbageTarget() const
{
    std::vector<Vector3> positions = GetAllValidGarbageBotPositions();
    return positions.empty() ? std::nullopt : std::optional(ShuffleUtils::PickRandom(positions));
}

bool GarbageManager::HasServerCollectedGarbageInfoFromAllClients() const
{
    // Counts the entries and not their positions, so a client that reports no garbage is still
    // counted as having answered.
    return TheSession().IsSinglePlayer() || static_cast<int>(_garbagePositionsOnClients.size()) >=
                                                MultiplayerPlayerInfoManager::Instance()->GetPlayerCount();
}

void GarbageManager::OnGarbageRobotPickedUpOrDroppedGarbage()
{
    // The wait merges events that follow each other closely: changes at 8.0 and 8.3 lead to one
    // request after 8.8.
    _timeToRefreshClientGarbagePositions = Time().Now + 0.5;
}

void GarbageManager::listenToPlayers()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayerJoinedMultiplayerMatch,
                            Callback<Connection*>(*this,
                                                  [this](Connection* player)
                                                  {
                                                      // Somebody who joins during a collection has missed
                                                      // the request that went to the others, so this
                                                      // player is asked alone.
                                                      if (isServerOfOnlineGame() && Shute && Shute->IsOpen())
                                                          ServerRequestsGarbageInfoEvent::Post(*player);
                                                  }));
    // Otherwise robots would still be sent to pieces that just the departed player had.
    events.AddEventListener(GlobalEvents::PlayerDisconnected,
                            Callback<std::string>(*this, [this](const std::string& playFabID)
                                                  { _garbagePositionsOnClients.erase(playFabID); }));
}

void GarbageManager::askClientsForGarbage()
{
    if (!isServerOfOnlineGame() || _timeToRefreshClientGarbagePositions <= 0 ||
        Time().Now <= _timeToRefreshClientGarbagePositions)
        return;
    // Cleared so that one change leads to one request; the next spawn, pickup or drop sets it
    // again.
    _timeToRefreshClientGarbagePositions = -1;
    ServerRequestsGarbageInfoEvent::Post(GlobalTargets::AllClients);
}

void GarbageManager::ProcessServerRequestsGarbageInfoEvent(const ServerRequestsGarbageInfoEvent&)
{
    if (!TheSession().IsClient())
        return;
    std::vector<Vector3> positions = GetAllValidGarbageBotPositions();
    // Keeps the first ten in registry order. The minimum matters, because resizing to ten directly
    // would pad a shorter list with made-up positions.
    positions.resize(std::min(positions.size(), mostGarbageLocations));
    ClientGarbageInfoEvent::Post(GlobalTargets::OnlyServer, std::make_shared<Vector3ListToken>(std::move(positions)));
}

void GarbageManager::ProcessClientGarbageInfoEvent(const ClientGarbageInfoEvent& event)
{
    const Connection* sender = event.Source();
    // The player is identified by the connection that delivered the event, so a report can replace
    // just the sender's own entry.
    const MultiplayerPlayerInfoState* player =
        sender && isServerOfOnlineGame() ? MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(*sender)
                                         : nullptr;
    if (!player || player->IsDetached())
        return;
    // Creates the entry even if nothing is added below, which is how an empty report counts as an
    // answer.
    std::vector<Vector3>& positions = _garbagePositionsOnClients[player->State()->PlayFabID];
    positions.clear();
    if (const auto& reported = event.GarbageLocations.Get())
        for (const Vector3& position : reported->VectorList)
            if (position.IsFinite() && positions.size() < mostGarbageLocations)
                positions.push_back(position);
}

} // namespace tarnwick
