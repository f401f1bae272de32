#include "modes/lastbot/BattleRoyaleReferee.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Ascii.h"
#include "engine/session/Session.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "match/hub/MatchServer.h"
#include "modes/BattleRoyaleUpgradeDropManager.h"
#include "modes/lastbot/BattleRoyaleFinalZone.h"
#include "modes/lastbot/BattleRoyalePlaces.h"
#include "modes/lastbot/BattleRoyaleTransportBot.h"
#include "modes/lastbot/UpgradeDropRobotStation.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

using enum BattleRoyaleMatchProgress;

namespace
{
MultiplayerPlayerInfoManager& thePlayers() { return *MultiplayerPlayerInfoManager::Instance(); }

std::vector<std::string> playersWhoAreThere()
{
    std::vector<std::string> all;
    for (const MultiplayerPlayerInfoState* player : thePlayers().GetPresentPlayerInfoStates())
        all.push_back(player->State()->PlayFabID);
    return all;
}

FirstPersonMover* robotOf(const std::string& playFabID)
{
    Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID);
    return robot ? robot->As<FirstPersonMover>() : nullptr;
}

/// True for administrators who are spectating and have no robot. They get no new one.
bool onlyWatches(const std::string& playFabID)
{
    return !robotOf(playFabID) && MultiplayerSpectateManager::Instance()->IsSpectatingAdmin(playFabID);
}

template <class T>
void destroyAll()
{
    for (T* one : App::Current().World.All<T>())
        one->Self().Destroy();
}
} // namespace

BattleRoyaleReferee::BattleRoyaleReferee(BattleRoyaleManager& match) : _match(match) { _stepBegan = Time().Now; }

std::string BattleRoyaleReferee::WinnerNameOf(const MultiplayerPlayerInfoState& player)
{
    const std::string name = ToAscii(player.State()->DisplayName);
    return name == BattleRoyaleManager::NobodysName ? name + " " : name;
}

bool BattleRoyaleReferee::isFighting() const
{
    return _match.IsProgress(FightingStarted) || _match.IsProgress(CombatAreaShrinking);
}

void BattleRoyaleReferee::Begin(BattleRoyaleMatchProgress step)
{
    _stepBegan = Time().Now;
    switch (step)
    {
    case GarbageBotsGrabbingPlayers:
        return sendTransportBots();
    case FightingStarted:
        return dropPlayers();
    case CombatAreaShrinking:
        return beginFinalZone();
    default:
        return;
    }
}

void BattleRoyaleReferee::OnFrame()
{
    removeRobotsOfThoseWhoLeft();
    if (_match.IsProgress(InWaitingArea))
        waitForPlayers();
    else if (_match.IsProgress(GarbageBotsGrabbingPlayers))
        waitForPassengers();
    else if (_match.IsProgress(GatheringGarbageBotsInRing))
        waitForRing();
    else if (isFighting())
        referee();
    else if (_match.IsProgress(MatchSettled))
        waitForEnd();
}

// --- Players come and go ---

void BattleRoyaleReferee::OnPlayerDisconnected(const std::string& playFabID)
{
    constexpr double patience = 12;
    const bool canComeBack = _match.IsPrivateMatch() && !_match.IsProgress(InWaitingArea);
    _respawns.erase(playFabID);
    _absent[playFabID] = Time().Now + (canComeBack ? patience : 0);
}

void BattleRoyaleReferee::removeRobotsOfThoseWhoLeft()
{
    std::erase_if(_absent,
                  [this](const auto& absent)
                  {
                      const auto& [playFabID, patience] = absent;
                      if (thePlayers().GetConnection(playFabID))
                          return true; // the player is back
                      if (Time().Now < patience)
                          return false;
                      if (FirstPersonMover* robot = robotOf(playFabID))
                      {
                          if (isFighting())
                              robot->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
                          else
                              robot->Self().Destroy();
                      }
                      return true;
                  });
}

void BattleRoyaleReferee::OnCharacterKilled(const Character& character)
{
    const std::string playFabID = character.GetPlayFabID();
    if (playFabID.empty())
        return;
    if (_match.IsProgress(InWaitingArea))
        _respawns[playFabID] = Time().Now + _match.TimeToWaitBetweenRespawnsInWaitingArea;
    else if (isFighting())
    {
        _lastDeath = Time().Now;
        // The first place is reserved for the winner, even if nobody wins.
        thePlayers().SetGamePlacement(playFabID,
                                      std::max(2, CharacterTracker::Instance()->GetNumPlayerCharactersAlive() + 1));
    }
}

// --- The waiting area ---

void BattleRoyaleReferee::waitForPlayers()
{
    std::erase_if(_respawns,
                  [](const auto& respawn)
                  {
                      if (Time().Now < respawn.second)
                          return false;
                      if (!onlyWatches(respawn.first))
                          MultiplayerMatchManager::Instance()->Server().SpawnWhenPossible(respawn.first);
                      return true;
                  });
    BattleRoyaleManagerState& state = *_match.State();
    if (state.TimeToGameStart < 0)
        return;
    state.TimeToGameStart = std::max(0.0f, state.TimeToGameStart - Time().Delta);
    if (state.TimeToGameStart > 0)
        return;
    DispatchEvent(GlobalEvents::BattleRoyaleMatchIsAboutToStartServer);
    _match.SetProgress(GarbageBotsGrabbingPlayers);
}

// --- Transport to the ring ---

void BattleRoyaleReferee::sendTransportBots()
{
    _respawns.clear();
    const BattleRoyaleTransportBotLocation* gathering = App::Current().World.First<BattleRoyaleTransportBotLocation>();
    if (!gathering)
        throw std::runtime_error("This level has no place where its players could gather");
    int number = 0;
    for (const std::string& playFabID : playersWhoAreThere())
    {
        if (onlyWatches(playFabID))
            continue;
        const std::vector<Ref<Object>>& points = gathering->TargetLocations;
        const Vector3 point =
            points.empty() ? gathering->Position() : points[static_cast<size_t>(number) % points.size()]->Position();
        Entity& entity = TheSession().Instantiate(EntityTemplateTable::BattleRoyaleTransportBot,
                                                  Placement(point + gathering->SpawnOffsetFromTarget));
        BattleRoyaleTransportBot& bot = *entity.Find<BattleRoyaleTransportBot>();
        bot.SetNumWins(thePlayers().GetNumLastBotStandingWins(playFabID));
        if (FirstPersonMover* robot = robotOf(playFabID))
            bot.MoveToPickUpTargetCharacter(*robot, point);
        else if (Connection* connection = thePlayers().GetConnection(playFabID))
            bot.WaitThenSpawnCharacterWithConnection(*connection, point);
        _transportBots.emplace_back(bot);
        ++number;
    }
    _fetched = number;
}

void BattleRoyaleReferee::waitForPassengers()
{
    constexpr double longestChoice = 10, longestWait = 45;
    if (secondsInStep() > longestChoice)
        for (const std::string& playFabID : playersWhoAreThere())
            if (!thePlayers().HasConfirmedUpgrades(playFabID))
                MultiplayerMatchManager::Instance()->SetHasSelectedUpgradesAndCloseSpawnPoint(playFabID);
    std::erase(_transportBots, nullptr);
    if (secondsInStep() > longestWait ||
        std::ranges::all_of(_transportBots, [](const auto& bot) { return bot->IsCarryingPlayer(); }))
        _match.SetProgress(GatheringGarbageBotsInRing);
}

void BattleRoyaleReferee::waitForRing()
{
    constexpr double shortestWait = 2, longestWait = 15;
    std::erase(_transportBots, nullptr);
    if (secondsInStep() > longestWait ||
        (secondsInStep() > shortestWait &&
         std::ranges::all_of(_transportBots, [](const auto& bot) { return bot->HasArrivedInRing(); })))
        _match.SetProgress(FightingStarted);
}

void BattleRoyaleReferee::dropPlayers()
{
    thePlayers().ResetKillCounts(); // only kills in the fight count
    std::vector<BattleRoyaleSpawnTarget*> targets = App::Current().World.All<BattleRoyaleSpawnTarget>();
    Chance().Shuffle(targets);
    for (BattleRoyaleTransportBot* bot : std::exchange(_transportBots, {}))
        if (bot && !bot->IsCarryingPlayer())
            bot->Self().Destroy();
        else if (bot)
        {
            const size_t number = static_cast<size_t>(_participants++);
            bot->SetPlayerDropOffTarget(targets.empty() ? bot->Position()
                                                        : targets[number % targets.size()]->Position());
        }
    _fightBegan = _lastDeath = Time().Now;
    if (BattleRoyaleUpgradeDropManager* drops = BattleRoyaleUpgradeDropManager::Instance())
        drops->StartSpawningUpgrades();
}

// --- The fight ---

void BattleRoyaleReferee::referee()
{
    constexpr double untilSettled = 1.5; // one hit may kill the last two players
    if (Time().Now - _fightBegan < _match.TransportBotTravelTime)
        return; // the players are still in the air
    const int alive = CharacterTracker::Instance()->GetNumPlayerCharactersAlive();
    // A player who tries out a level alone can look around in it. This does not apply if the others have left on the
    // way here: then the remaining player has won.
    const bool isTrial = _fetched == 1;
    if (alive > 1 || (alive == 1 && isTrial))
        _timeDecided.reset();
    else if (!_timeDecided && !playersWhoAreThere().empty()) // otherwise, whoever left last would win
        _timeDecided = Time().Now;
    if (_timeDecided && Time().Now - *_timeDecided >= untilSettled)
        return settle(alive == 1);
    if (isTrial)
        return;

    const double sinceDeath = Time().Now - _lastDeath;
    if (_match.IsProgress(FightingStarted) &&
        (Time().Now - _fightBegan > _match.TimeToFinalZone || sinceDeath > _match.TimeWithoutDeathToFinalZone))
        return _match.SetProgress(CombatAreaShrinking);
    if (_match.IsProgress(CombatAreaShrinking) && (!_zone || _zone->HasClosed()) &&
        std::min(sinceDeath, secondsInStep()) > _match.TimeWithoutDeathToEnd)
        settle(false);
}

void BattleRoyaleReferee::beginFinalZone()
{
    std::vector<BattleRoyaleFinalZoneSpawner*> places = App::Current().World.All<BattleRoyaleFinalZoneSpawner>();
    if (places.empty())
        return TheLog().Warning("This level has no final zone");
    const BattleRoyaleFinalZoneSpawner& place = *Chance().Pick(places);
    _zone = TheSession()
                .Instantiate(EntityTemplateTable::BattleRoyaleFinalZone, Placement(place.Position(), place.Rotation()))
                .Find<BattleRoyaleFinalZone>();
    _zone->Initialize(place);
}

// --- The end ---

void BattleRoyaleReferee::settle(bool hasWinner)
{
    BattleRoyaleManagerState& state = *_match.State();
    state.WinnerName = std::string(BattleRoyaleManager::NobodysName);
    const FirstPersonMover* winner =
        hasWinner ? CharacterTracker::Instance()->GetFirstLivingPlayerCharacter() : nullptr;
    MultiplayerPlayerInfoState* player = winner ? thePlayers().GetPlayerInfoState(winner->GetPlayFabID()) : nullptr;
    if (player && !player->IsDetached())
    {
        state.WinnerName = WinnerNameOf(*player);
        player->State()->GamePlacement = 1;
        if (_participants >= _match.PlayerCountToTrackWins)
        {
            player->State()->LastBotStandingWins += 1;
            MultiplayerMatchManager::Instance()->Server().AddWin(player->State()->PlayFabID);
        }
    }
    for (BattleRoyaleFinalZone* zone : App::Current().World.All<BattleRoyaleFinalZone>())
        zone->HoldFire();
    state.TimeUntilAutoShutDown = _match.MaxTimeToHangAroundAfterSettled;
    _match.SetProgress(MatchSettled);
}

void BattleRoyaleReferee::waitForEnd()
{
    BattleRoyaleManagerState& state = *_match.State();
    if (state.TimeUntilAutoShutDown <= 0)
        return;
    const float left = state.TimeUntilAutoShutDown - Time().Delta;
    if (_rematch.IsDue(left <= 0))
        return startOver();
    state.TimeUntilAutoShutDown = std::max(0.0f, left);
    if (left <= 0)
        // Clients leave on their own when they receive this value.
        _match.After(3, [] { TheSession().Leave("The match is over"); });
}

void BattleRoyaleReferee::OnClientWantsToPlayAgain(const std::string& playFabID)
{
    if (_match.IsProgress(MatchSettled) && _match.IsPrivateMatch())
        _rematch.Want(playFabID);
}

/// The next match gets its own manager and new robots.
void BattleRoyaleReferee::startOver()
{
    destroyAll<BattleRoyaleTransportBot>();
    destroyAll<BattleRoyaleFinalZone>();
    destroyAll<UpgradeDropRobotStation>();
    for (const std::vector<Ref<Character>> robots = CharacterTracker::Instance()->GetAllLivingCharacters();
         Character * robot : robots)
        if (robot)
            robot->Self().Destroy();
    _match.Self().Destroy();
    MultiplayerMatchManager::Instance()->StartOver();
}

} // namespace tarnwick
