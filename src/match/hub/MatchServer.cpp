/*
 * Admits players to the match, keeps track of who is host, and gives players their robots. A join
 * request is postponed until the player is identified; the accepted identity then passes through
 * _arriving to OnConnected, which registers the player. When the player's level has loaded,
 * OnClientLoadedLevel either hands over a robot that is still alive or puts the player into
 * _waitingForStation, which OnFrame works through as spawn points become free. _answers keeps the
 * function that let a player in, so that SendAway can use it later to end the connection.
 * MatchRegistration takes part only if the server has a lobby ID.
 */
#include "match/hub/MatchServer.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/MultiplayerDamageManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "match/hub/MatchRegistration.h"
#include "modes/MatchLeader.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/MatchEvents.h"
#include "online/GameModeExtensions.h"
#include "robot/body/BaseBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/debug/DebugManager.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorPiece.h"

namespace tarnwick
{

MatchServer::MatchServer(MultiplayerMatchManager& match) : _match(match) {}
// Defined here because the owner of _registration needs the complete type MatchRegistration to
// delete it.
MatchServer::~MatchServer() = default;

void MatchServer::Listen()
{
    if (!Settings().Listen)
        throw std::logic_error("The match server has no address to listen at");
    // The list is read at the time of each test, so changes that MatchRegistration makes when
    // players connect take effect at once. A connection without a known player is refused.
    DebugManager::Instance()->SetAdministratorTest(
        [](const Connection& sender)
        {
            const std::string player = MultiplayerPlayerInfoManager::Instance()->GetPlayFabID(sender);
            return !player.empty() && std::ranges::count(Settings().Administrators, player) > 0;
        });
    TheSession().StartServer(Settings().Listen(), Settings().HostName);
    // Without a lobby ID, _registration stays null. Then victories are not recorded, and OnFrame
    // uses endWhenEverybodyHasLeft instead of the rules of MatchRegistration.
    if (!Settings().AtBackend.LobbyID.empty())
        _registration = std::make_unique<MatchRegistration>(_match);
}

// --- Joining ---

bool MatchServer::mayJoin(const ConnectProtocolToken& token, const PlayerIdentity& identity) const
{
    const std::string& mode = _match.GetGameModeString();
    if (identity.PlayFabID.empty() || !GameModeExtensions::Plays(mode, token.GameRequestType))
        return false;
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    if (players.GetConnection(identity.PlayFabID))
        return true; // the server has not noticed yet that the earlier connection is dead
    const MatchLeader* leader = MatchLeader::Instance();
    // A player whom the match already knows may return even when it is closed to new players, but
    // the limit on the number of players still applies. Only the case above, a player who still
    // counts as connected, passes without it.
    return (players.GetPlayerInfoState(identity.PlayFabID) || !leader || leader->CanNewPlayersJoin()) &&
           players.GetPlayerCount() < GameModeExtensions::GetMaxPlayers(mode);
}

void MatchServer::OnJoinRequested(JoinRequest& request)
{
    const auto token = std::dynamic_pointer_cast<const ConnectProtocolToken>(request.Token);
    request.IsRefused = !token || !Settings().Identify;
    if (request.IsRefused)
        return;
    // The answer may come long after this method has returned, so the lambda holds its own copies
    // of the token and the answer function instead of a reference to the request.
    request.IsPostponed = true;
    const auto letInOrNot = [this, token, answer = request.Answer](const std::optional<PlayerIdentity>& identity)
    {
        // Checked after identification and not when the request arrives, because the match may
        // have filled up or closed in between.
        if (!identity || !mayJoin(*token, *identity))
            return answer(false);
        // OnConnected receives only the connection, so the identity is left here for it. mayJoin
        // has ruled out an empty PlayFabID, so an empty one afterwards shows that OnConnected has
        // taken the identity.
        _arriving = *identity;
        // The answer function must be stored after this call, not before. OnConnected calls
        // SendAway for the same ID to end an earlier connection, and would otherwise send away the
        // newcomer.
        answer(true);
        // OnConnected has taken the identity, unless the newcomer has left in the meantime. Then an earlier connection
        // of the same player still counts.
        if (std::exchange(_arriving, {}).PlayFabID.empty())
            _answers[identity->PlayFabID] = answer;
    };
    Settings().Identify(*token, MatchServerSettings::Introduction(_match, letInOrNot));
}

void MatchServer::OnConnected(Connection& connection)
{
    const PlayerIdentity identity = std::exchange(_arriving, {});
    MultiplayerPlayerInfoState& player = MultiplayerPlayerInfoManager::Instance()->AddPlayer(connection, identity);
    // If the player has restarted the game, the server may not have noticed yet that the earlier connection is dead. It
    // no longer counts as the player's, so the robot stays.
    SendAway(identity.PlayFabID);
    // What the earlier connection had reached no longer counts: the new one must load the level
    // before it gets a robot. Being in _newcomers makes OnClientLoadedLevel send the state of the
    // armour once.
    std::erase(_waitingForStation, identity.PlayFabID);
    _playersInLevel.erase(identity.PlayFabID);
    _newcomers.insert(identity.PlayFabID);
    if (_registration)
        _registration->OnConnected(identity);
    // Must come before the comparison with _creator, so that the player who creates the match
    // becomes host on this first connection.
    findCreator(connection, identity.PlayFabID);
    if (identity.PlayFabID == _creator)
        MultiplayerPlayerInfoManager::Instance()->MakeHost(player);
    // Tests the state and not _creator, so that a host who did not create the game also gets the
    // code.
    if (player.State()->IsHost)
        SendCodeToHost();
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerJoinedMultiplayerMatch, &connection);
}

/// The first player who claims to have created this game is its creator, because nobody else could know of it before.
/// Creators who come back may use the code, like their friends.
void MatchServer::findCreator(const Connection& connection, const std::string& playFabID)
{
    const auto* token = dynamic_cast<const ConnectProtocolToken*>(connection.JoinToken().get());
    if (_creator.empty() && token && GameRequestTypeExtensions::IsCreatingMatch(token->GameRequestType))
        _creator = playFabID;
}

/// Otherwise nobody could start the match before its time.
void MatchServer::replaceHost(const std::string& leaver) const
{
    MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    const std::vector<MultiplayerPlayerInfoState*> present = players.GetPresentPlayerInfoStates();
    if (present.empty())
        return;
    // Prefers the host that the manager names for the leaver's platform. If that player is not
    // among those present, the first one present takes over.
    const auto heir = std::ranges::find(present, players.GetHostPlayerInfoState(players.GetPlayerPlatform(leaver)));
    players.MakeHost(heir == present.end() ? *present.front() : **heir);
    SendCodeToHost();
}

void MatchServer::SendCodeToHost() const
{
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    for (const MultiplayerPlayerInfoState* player : players.GetPresentPlayerInfoStates())
        if (Connection* connection = players.GetConnection(player->State()->PlayFabID);
            connection && player->State()->IsHost)
        {
            // Hosts who are not asked for the rules find the code in the pause menu.
            const MatchLeader* leader = MatchLeader::Instance();
            // The creator is also waited for while there is no MatchLeader yet. A host who has
            // taken over from the creator gets the code with this flag false.
            const bool isWaitedFor = player->State()->PlayFabID == _creator && MayCreatorChooseRules() &&
                                     (!leader || leader->IsWaitingForHost());
            const GameRequestType request = OnlineMode::Named(_match.GetGameModeString())->LastRequest;
            // Without a backend, the server's address serves as the code.
            MatchInstance::Post(*connection, static_cast<int>(request), isWaitedFor,
                                _registration ? _registration->GetMatchID() : Settings().AtBackend.Address,
                                Settings().AtBackend.LobbyID);
        }
}

void MatchServer::OnDisconnected(const Connection& connection)
{
    MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    // Empty if a newer connection of the same player has replaced this one. Returning here keeps
    // that player marked as present.
    const std::string playFabID = players.GetPlayFabID(connection);
    if (playFabID.empty())
        return;
    // Read before the player is marked as disconnected, while the role is still theirs.
    // replaceHost comes after the marking, so that it chooses among those who remain.
    const bool wasHost = players.IsHost(&connection);
    players.MarkPlayerDisconnected(playFabID);
    if (wasHost)
        replaceHost(playFabID);
    std::erase(_waitingForStation, playFabID);
    _playersInLevel.erase(playFabID);
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerDisconnected, playFabID);
}

void MatchServer::SendAway(const std::string& playFabID)
{
    // Taking the entry out before calling it means that a second call for the same player finds
    // nothing. IDs without an entry are ignored, so the backend's list of banned players may name
    // people who are not here.
    if (const auto let = _answers.extract(playFabID))
        let.mapped()(false);
}

void MatchServer::OnShutdown()
{
    if (_registration)
        _registration->OnShutdown();
}

void MatchServer::AddWin(const std::string& playFabID)
{
    if (_registration)
        _registration->AddWin(playFabID);
}

// --- Robots ---

void MatchServer::OnClientLoadedLevel(const std::string& playFabID)
{
    _playersInLevel.insert(playFabID);
    if (Connection* player = MultiplayerPlayerInfoManager::Instance()->GetConnection(playFabID))
    {
        MultiplayerDamageManager::Instance()->TellOfEarlierDamage(*player);
        // erase returns 1 only for the first level loaded after connecting, so armour is sent once
        // per connection, while earlier damage is sent after each load.
        if (_newcomers.erase(playFabID) > 0)
            tellOfArmour(*player);
    }
    // A player who restarted the game still has a living robot and gets control of it through the
    // new connection. Without one, the player waits for a station, unless the MatchLeader does the
    // spawning itself.
    const Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID);
    const MatchLeader* leader = MatchLeader::Instance();
    if (!robot && leader && leader->SpawnsPlayersItself())
        return;
    if (!robot)
        SpawnWhenPossible(playFabID);
    else if (Connection* connection = MultiplayerPlayerInfoManager::Instance()->GetConnection(playFabID))
        robot->Net().AssignControl(*connection);
}

/// The new player was not connected when the others got their armour, or when some of it was destroyed.
void MatchServer::tellOfArmour(Connection& newcomer) const
{
    const ArmorManager& armourer = *ArmorManager::Instance();
    for (const Ref<Character>& wearer : CharacterTracker::Instance()->GetAllLivingCharacters())
    {
        // Somebody who has lost the whole armour has none now, but must still be included so that
        // the newcomer learns which pieces are gone.
        const bool hasAny = armourer.HasAnyArmor(wearer);
        if (!wearer || !wearer->IsAttachedAndAlive() || !(hasAny || wearer->HasLostAnyArmor()))
            continue;
        if (hasAny)
            ArmorAppliedEvent::Post(newcomer, std::string(), wearer->GetNetworkID());
        // A part that could take a piece of the patterns used is treated as having lost it. If
        // that is true of one part out of four, the newcomer gets one event for the armour and
        // then one for the destroyed piece.
        const std::vector<Ref<Object>> patterns = wearer->GetArmorTemplatesUsed();
        for (const BaseBodyPart* part : wearer->GetAllBaseBodyParts())
            if (part && std::ranges::any_of(patterns, [&](const Ref<Object>& pattern)
                                            { return part->CanApplyArmorPiece(*pattern->Find<ArmorPiece>()); }))
                DestroyArmorPieceEvent::Post(newcomer, Vector3::Up(), wearer->GetNetworkID(),
                                             part->GetBodyPartID().Name, static_cast<int>(part->GetBodyPartID().Type),
                                             NetworkId());
    }
}

void MatchServer::OnLevelLeft()
{
    // _newcomers is kept: whoever was still loading the old level has not been told about the
    // armour yet.
    _playersInLevel.clear();
    _waitingForStation.clear();
}

void MatchServer::SpawnWhenPossible(const std::string& playFabID)
{
    // Keeps a player from being queued twice. New entries go to the end, so those who have waited
    // longest stay in front.
    if (std::ranges::count(_waitingForStation, playFabID) == 0)
        _waitingForStation.push_back(playFabID);
}

bool MatchServer::areStationsOpen()
{
    // Last Bot Standing equips its players, so nobody spawns before its MatchLeader exists.
    const MatchLeader* leader = MatchLeader::Instance();
    return leader ? leader->AreSpawnPointsOpen() : !GameModeManager::IsBattleRoyale();
}

bool MatchServer::IsCreatorOfGamePresent() const
{
    // _creator is kept when the creator disconnects, so a creator who comes back counts as present
    // again.
    return MultiplayerPlayerInfoManager::Instance()->GetConnection(_creator) != nullptr;
}

void MatchServer::FreeAllStations()
{
    // Otherwise OnFrame could fill the stations again with players who were still waiting.
    _waitingForStation.clear();
    for (MultiplayerSpawnPoint* station : MultiplayerSpawnPoint::multiplayerSpawnPoints())
    {
        station->CloseScreenDueToDisconnectServer();
        station->DisableSpawnCampSphereServer();
    }
}

void MatchServer::endWhenEverybodyHasLeft()
{
    constexpr double patience = 20; // everybody may have lost the connection, and can come back
    const bool isEmpty = TheSession().Connections().empty();
    _hasHadPlayers |= !isEmpty;
    // The time moves along while somebody is connected or nobody has come yet, so a server waiting
    // for its first player does not end here. If the last one leaves at second 100, the session
    // ends just after second 120.
    if (!isEmpty || !_hasHadPlayers)
        _emptySince = Time().Now;
    else if (Time().Now > _emptySince + patience && !TheSession().IsLeaving())
        TheSession().Leave("Everybody has left");
}

void MatchServer::OnFrame()
{
    const MatchLeader* leader = MatchLeader::Instance();
    // Stays true once set, even when the MatchLeader is gone.
    _hasMatchBegun |= leader && leader->IsMatchStarted();
    if (_registration)
        _registration->OnFrame();
    else if (GameVersionManager::IsMultiplayerServerBuild() && TheSession().IsServer())
        endWhenEverybodyHasLeft();
    constexpr double betweenTries = 0.25;
    if (_waitingForStation.empty() || Time().Now < _nextTry || !_match.HasLoadedCurrentLevel() || !areStationsOpen())
        return;
    _nextTry = Time().Now + betweenTries;
    // The test itself does the work: TrySpawnPlayer creates the robot, and success removes the
    // player from the list. Players who already have a living robot are removed without getting a
    // second one. Nothing called from here may change _waitingForStation, because it is being
    // rearranged at the time.
    std::erase_if(_waitingForStation,
                  [this](const std::string& playFabID) {
                      return CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID) ||
                             TrySpawnPlayer(playFabID);
                  });
}

bool MatchServer::TrySpawnPlayer(const std::string& playFabID)
{
    MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    Connection* connection = players.GetConnection(playFabID);
    const int team = players.GetTeamIndex(playFabID);
    // Nothing has been changed up to this point, so a failed try leaves the player in the queue
    // and can simply be repeated a quarter of a second later.
    MultiplayerSpawnPoint* station = connection ? _match.GetFreeSpawnPointForTeam(team) : nullptr;
    if (!station)
        return false;
    const Object& place = *station->SpawnLocation;
    CreateRobot(*connection, place.Position(), place.Rotation()).GetState()->IsWaitingForConstruction = true;

    station->SetCurrentlySpawningTeamIndex(team);
    station->State()->IsAntiCampingSphereActive = true;
    // With points to spend, the station stays open and the time for choosing starts now. Otherwise
    // the choice counts as made and the station closes at once.
    if (players.GetSkillPoints(playFabID) > 0 && !GameModeManager::IsCoop()) // co-op runs have an upgrade room
    {
        station->State()->IsShowingUpgradeScreen = true;
        players.SetUpgradesNeedsToBeSelected(playFabID);
        players.SetUpgradeSelectingStartTimeToNow(playFabID);
    }
    else
        _match.SetHasSelectedUpgradesAndCloseSpawnPoint(playFabID);
    return true;
}

FirstPersonMover& MatchServer::CreateRobot(Connection& player, const Vector3& position, const Quaternion& rotation)
{
    Entity& entity = TheSession().Instantiate(EntityTemplateTable::Mech_Player, Placement(position, rotation));
    FirstPersonMover& robot = *entity.Find<FirstPersonMover>();
    // The ID ties the robot to the player and not to the connection, so that OnClientLoadedLevel
    // can find it again after a reconnection.
    robot.GetState()->PlayFabID = MultiplayerPlayerInfoManager::Instance()->GetPlayFabID(player);
    entity.AssignControl(player);
    return robot;
}

} // namespace tarnwick
