/*
 * Drives a duel on the server as a state machine over MatchProgress, which Advance reads afresh on
 * every call. The phases lead from NotStarted through the choice of upgrades and the countdown to
 * the fight and its settlement; a player lost before the fight leads back to NotStarted, and so
 * does a rematch. Killed robots are collected in _fallen by an event callback and are handled or
 * dropped by the next Advance. _end is shared between phases: it first limits the assembly of the
 * robots and later times the shutdown.
 */
#include "modes/DuelReferee.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/LevelTags.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "match/hub/MatchServer.h"
#include "modes/GameFlow1v1Manager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "modes/Multiplayer1v1DialogueManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
std::vector<MultiplayerPlayerInfoState*> duellists()
{
    return MultiplayerPlayerInfoManager::Instance()->GetPresentPlayerInfoStates();
}

MatchServer& serverOfDuel() { return MultiplayerMatchManager::Instance()->Server(); }

FirstPersonMover* robotOf(const MultiplayerPlayerInfoState& player)
{
    return dynamic_cast<FirstPersonMover*>(
        CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(player.State()->PlayFabID));
}
} // namespace

void DuelReferee::Begin()
{
    _duel.State()->TimeUntilAutoShutDown = _duel.MaxTimeToHangAroundAfterSettled;
    GlobalEventManager::Instance()->AddEventListener(
        GlobalEvents::CharacterKilled,
        Callback<Character*>(_duel, [this](Character* character) { _fallen.emplace_back(character); }));
}

void DuelReferee::Advance()
{
    const bool isComplete = _duel.IsRequiredNumberOfPlayersPresent();
    switch (_duel.State()->MatchProgress.As<MatchProgress1v1>())
    {
    case MatchProgress1v1::NotStarted:
        if (isComplete && canBegin())
            letPlayersChoose();
        break;
    case MatchProgress1v1::SelectingUpgrades:
    case MatchProgress1v1::WaitingForOpponent:
        isComplete ? buildRobotsOnceChosen() : waitForSomebodyElse();
        break;
    case MatchProgress1v1::CountingDownToStart:
        isComplete ? startFightOnceBuilt() : waitForSomebodyElse();
        break;
    case MatchProgress1v1::Fighting:
        // Deaths are judged before departures. If a death has just settled the duel, the check of
        // IsMatchSettled below keeps a departure in the same tick from naming another winner.
        countFallen();
        bringBackFallen();
        if (!isComplete && !_duel.IsMatchSettled())
            settle(duellists().empty() ? std::string() : duellists().front()->State()->PlayFabID.Get());
        break;
    case MatchProgress1v1::MatchSettled:
        _rematch.DoAllWantIt() ? beginAnew() : countDownToEnd();
        break;
    }
    // Deaths in phases that do not count them, such as NotStarted, are dropped here; otherwise
    // they would cost a clone once the fight starts.
    _fallen.clear();
}

// --- Before the fight ---

bool DuelReferee::canBegin() const
{
    // HasLoadedLevel also holds up a rematch until everyone has arrived in the new arena. If the
    // creator may choose the rules, they must be here too, because letPlayersChoose hands out
    // clones and skill points according to them.
    const std::vector<MultiplayerPlayerInfoState*> players = duellists();
    const auto isInArena = [](const MultiplayerPlayerInfoState* player)
    { return serverOfDuel().HasLoadedLevel(player->State()->PlayFabID); };
    return std::ranges::all_of(players, isInArena) &&
           (Multiplayer1v1CustomGameManager::Instance()->HasReceivedCustomServerSettings() ||
            !serverOfDuel().MayCreatorChooseRules());
}

void DuelReferee::letPlayersChoose()
{
    int team = 0; // numbered again, because players may have left and each team has its own station
    for (MultiplayerPlayerInfoState* player : duellists())
    {
        // This also resets a player who stayed behind when the opponent left, so both start with
        // the same clones, points and upgrades.
        _duel.initializePlayerInfoState(*player);
        player->State()->TeamIndex = team++;
        player->State()->Kills = 0;
        serverOfDuel().SpawnWhenPossible(player->State()->PlayFabID);
    }
    _duel.SetProgress(MatchProgress1v1::SelectingUpgrades);
}

void DuelReferee::buildRobotsOnceChosen()
{
    constexpr double longestBuilding = 10;
    const std::vector<MultiplayerPlayerInfoState*> players = duellists();
    for (const MultiplayerPlayerInfoState* player : players)
        if (std::ranges::any_of(_fallen, [&](const Ref<Character>& robot)
                                { return robot && robot->GetPlayFabID() == player->State()->PlayFabID.Get(); }))
            replace(*player);
    // The confirmation alone is not enough: if the rules give 0 skill points, players are
    // confirmed before they have a robot.
    if (!std::ranges::all_of(players, [](const MultiplayerPlayerInfoState* player)
                             { return player->State()->HasConfirmedUpgrades && robotOf(*player); }))
        return;
    _duel.SetProgress(MatchProgress1v1::CountingDownToStart);
    _end = Time().Now + longestBuilding;
    MultiplayerMatchManager::Instance()->SpawnAllReadyPlayersWaitingAtSpawnPoints();
}

/// Called if a player's robot has died while it was waiting. The player chooses upgrades for a new one.
void DuelReferee::replace(const MultiplayerPlayerInfoState& player)
{
    if (MultiplayerSpawnPoint* station =
            MultiplayerMatchManager::Instance()->GetSpawnPointCurrentlySpawningTeam(player.State()->TeamIndex))
    {
        station->CloseScreenDueToDisconnectServer();
        station->DisableSpawnCampSphereServer();
    }
    serverOfDuel().SpawnWhenPossible(player.State()->PlayFabID);
}

void DuelReferee::startFightOnceBuilt()
{
    // A player without a living robot counts as built, so a death during the assembly does not
    // hold up the other one. After 10 seconds the fight starts even if a robot is unfinished.
    const auto isBuilt = [](const MultiplayerPlayerInfoState* player)
    {
        const FirstPersonMover* robot = robotOf(*player);
        return !robot || robot->HasConstructionFinished();
    };
    if (std::ranges::all_of(duellists(), isBuilt) || Time().Now > _end)
        _duel.SetProgress(MatchProgress1v1::Fighting);
    // Deaths during the countdown cost a clone, as in the fight. This comes after the change to
    // Fighting because it may settle the duel at once, and that result must not be overwritten.
    countFallen();
}

void DuelReferee::waitForSomebodyElse()
{
    CharacterTracker::Instance()->DestroyAllLivingCharacters();
    serverOfDuel().FreeAllStations();
    // Deaths in the countdown may have scheduled returns, which would otherwise request another
    // robot during the next fight.
    _returns.clear();
    _duel.SetProgress(MatchProgress1v1::NotStarted);
}

// --- The fight ---

void DuelReferee::countFallen()
{
    MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    std::vector<std::string> out;
    // Drops robots that no longer exist and those without a player record, since the loops below
    // dereference both without checking.
    std::erase_if(_fallen, [&](const Ref<Character>& robot)
                  { return !robot || !players.GetPlayerInfoState(robot->GetPlayFabID()); });
    for (const Ref<Character>& robot : _fallen)
    {
        const std::string playFabID = robot->GetPlayFabID();
        PlayerInfoState& record = *players.GetPlayerInfoState(playFabID)->State();
        // With 1 clone, the first death leaves 0 and schedules a return; the second finds 0 and is
        // final.
        if (record.NumClones <= 0)
        {
            out.push_back(playFabID);
            continue;
        }
        record.NumClones += -1;
        record.SkillPoints += Multiplayer1v1CustomGameManager::Instance()->GetSkillPointsPerDeath();
        _returns[playFabID] = Time().Now + _duel.TimeToWaitBeforeRespawn;
    }
    // The same explosion may have killed both players.
    if (!out.empty())
    {
        const std::vector<MultiplayerPlayerInfoState*> present = duellists();
        // Picks the first present player who is not out. If A and B are present and only A is out,
        // B wins; if both are out, nobody does.
        const auto winner =
            std::ranges::find_if(present, [&](const MultiplayerPlayerInfoState* player)
                                 { return !std::ranges::count(out, player->State()->PlayFabID.Get()); });
        settle(winner == present.end() ? std::string() : (*winner)->State()->PlayFabID.Get());
    }
    for (const Ref<Character>& robot : _fallen)
        Multiplayer1v1DialogueManager::Instance()->CommentOnPlayerDeath(*robot);
    _fallen.clear();
}

void DuelReferee::bringBackFallen()
{
    // The predicate itself asks for the robot. Returning true then removes the entry, so each
    // return is requested once.
    std::erase_if(_returns,
                  [](const auto& each)
                  {
                      if (each.second > Time().Now)
                          return false;
                      serverOfDuel().SpawnWhenPossible(each.first);
                      return true;
                  });
}

// --- After the duel ---

void DuelReferee::settle(const std::string& winner)
{
    const MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(winner);
    // The winner is written before the progress changes, because the reactions to MatchSettled
    // look up the result.
    _duel.State()->WinnerName = player ? GameFlow1v1Manager::NameOfWinner(*player) : GameFlow1v1Manager::Nobody;
    _returns.clear();
    _rematch.Clear();
    _end = Time().Now + _duel.MaxTimeToHangAroundAfterSettled;
    _duel.SetProgress(MatchProgress1v1::MatchSettled);
}

void DuelReferee::countDownToEnd()
{
    // Clients leave on their own when the countdown reaches 0, so give them time.
    constexpr double graceForLeaving = 3;
    // Rounded up, 4.2 seconds left become 5, and the state is written only when that number
    // changes. At -0.5 the result is still 0; from -1 on nothing is written, and below -3 the
    // session ends.
    const double left = _end - Time().Now;
    const auto seconds = static_cast<float>(std::ceil(left));
    if (seconds >= 0 && _duel.State()->TimeUntilAutoShutDown != seconds)
        _duel.State()->TimeUntilAutoShutDown = seconds;
    if (left < -graceForLeaving)
        TheSession().Leave("The duel is over");
}

void DuelReferee::OnWantsToPlayAgain(const std::string& playFabID)
{
    if (_duel.IsMatchSettled())
        _rematch.Want(playFabID);
}

void DuelReferee::beginAnew()
{
    MultiplayerPlayerInfoManager::Instance()->LeaveOutThoseWhoAreGone();
    // ShouldShowAutoShutDownMessage depends on this value, so a leftover countdown could keep the
    // message up in the new duel.
    _duel.State()->TimeUntilAutoShutDown = _duel.MaxTimeToHangAroundAfterSettled;
    _duel.SetProgress(MatchProgress1v1::NotStarted);
    MultiplayerMatchManager::Instance()->SwitchToRandomLevel(LevelTags::None, LevelTags::None);
}

} // namespace tarnwick
