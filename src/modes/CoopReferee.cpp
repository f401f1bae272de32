#include "modes/CoopReferee.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/lift/ArenaLift.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerUpgradeBotController.h"
#include "match/hub/MatchServer.h"
#include "modes/ArenaCoopManager.h"
#include "modes/CoopCustomGameManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/MatchEvents.h"
#include "online/GameModeExtensions.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/UpgradeStation.h"

namespace tarnwick
{

namespace
{
constexpr double untilFightIsOver = std::numeric_limits<double>::infinity();

/// Players find the match by it, and the next run starts with the same one.
std::string& challengeOfMatch() { return MatchServer::Settings().AtBackend.ChallengeID; }

MatchServer& serverOfRun() { return MultiplayerMatchManager::Instance()->Server(); }

std::vector<MultiplayerPlayerInfoState*> playersOfRun()
{
    return MultiplayerPlayerInfoManager::Instance()->GetPresentPlayerInfoStates();
}

bool isPlayerOfRun(const std::string& playFabID)
{
    return !playFabID.empty() && MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(playFabID);
}

Vector3 placeInLift(const ArenaCoopManager& run)
{
    const float right = run.ElevatorSpawnOffsetXZ.GetRandomValue();
    const float forward = run.ElevatorSpawnOffsetXZ.GetRandomValue();
    return ArenaLiftManager::Instance()->Lift->PlayerSpawnPoint->Position() + Vector3(right, 0, forward);
}

/// They were only for practice.
void killWaitingRoomEnemies()
{
    for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        enemy->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
}
} // namespace

bool CoopReferee::isPrivate() const
{
    const MultiplayerMatchManager& match = *MultiplayerMatchManager::Instance();
    return match.IsGameModeCoopInvite() || match.IsGameModeCoopChallengeInvite();
}

// --- Start and end ---

void CoopReferee::Begin()
{
    ArenaCoopManagerState& state = *_run.State();
    state.HasWonRound = state.HasRoundStarted = state.HasLostGame = state.IsGarbageDoorOpen = false;
    state.IsWaitingForPlayersToJoin = true;
    state.UpgradeTimerStartTime = -100;
    OnChallengePicked(challengeOfMatch());
    GameFlowManager& game = *GameFlowManager::Instance();
    if (isPrivate() && !CoopCustomGameManager::Instance()->HasReceivedCustomizationSettings())
        state.IsWaitingForInviteConfiguration = true;
    else
        applyRules();
    game.ResetArenaGameStateBooleans();
    listen();
    createUpgradeRobots();
    ArenaLiftManager::Instance()->SetToArena();
    _run.After(1, [&game] { game.StartCombat(); });
}

void CoopReferee::listen()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(
        GlobalEvents::MultiplayerPlayerInfoStateAdded,
        Callback<MultiplayerPlayerInfoState*>(_run,
                                              [this](MultiplayerPlayerInfoState* player)
                                              {
                                                  waitForRules();
                                                  // A returning player keeps the upgrades of a robot that is still
                                                  // standing.
                                                  if (!CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(
                                                          player->State()->PlayFabID))
                                                      initializePlayer(*player);
                                              }));
    events.AddEventListener(
        GlobalEvents::PlayerDisconnected,
        Callback<std::string>(_run, [this](const std::string& playFabID) { onPlayerDisconnected(playFabID); }));
    events.AddEventListener(GlobalEvents::CharacterKilled,
                            Callback<Character*>(_run, [this](Character* character) { onCharacterKilled(character); }));
    events.AddEventListener(GlobalEvents::LevelSpawned,
                            Callback<>(_run,
                                       [this]
                                       {
                                           _hasSpawnedLevelBeyondWaitingRoom =
                                               !LevelManager::Instance()->LastSpawnedLevelHasTag(
                                                   LevelTags::CoopWaitingRoom);
                                       }));
    events.AddEventListener(GlobalEvents::ArenaLiftArrived, Callback<>(_run, [this] { onLiftArrived(); }));
    events.AddEventListener(GlobalEvents::ArenaLiftStarted, Callback<>(_run,
                                                                       [this]
                                                                       {
                                                                           _run.State()->UpgradeTimerStartTime = -100;
                                                                           _liftLeaves = -1;
                                                                       }));
    events.AddEventListener(GlobalEvents::CoopChallengeUpdated,
                            Callback<>(_run,
                                       [this]
                                       {
                                           for (MultiplayerPlayerInfoState* player : playersOfRun())
                                               if (!player->State()->HasConfirmedUpgrades)
                                                   initializePlayer(*player);
                                       }));
    events.AddEventListener(GlobalEvents::ExistingPlayerStateAboutToBeReplacedByReconnect,
                            Callback<MultiplayerPlayerInfoState*>(
                                _run,
                                [this](MultiplayerPlayerInfoState* before)
                                {
                                    const std::string& id = before->State()->PlayFabID;
                                    const int bought = MultiplayerPlayerInfoManager::Instance()->GetUgradeLevel(
                                        id, UpgradeType::CoopClone);
                                    if (bought > 0)
                                        _teamRevives[id] = bought;
                                }));
}

void CoopReferee::createUpgradeRobots()
{
    UpgradeManager& upgrades = *UpgradeManager::Instance();
    upgrades.RefreshUpgradeStationsVisibility();
    for (const UpgradeStation* station : upgrades.CoopUpgradeStations)
        TheSession()
            .Instantiate(EntityTemplateTable::MultiplayerUpgradeBotController)
            .Find<MultiplayerUpgradeBotController>()
            ->State()
            ->UpgradeStationID = station->MultiplayerID;
}

void CoopReferee::End()
{
    if (!TheSession().IsServer())
        return;
    for (Entity* entity : TheSession().Entities())
        if (entity->Find<MultiplayerUpgradeBotController>())
            entity->Self().Destroy();
}

// --- Settings and players ---

/// A host who has lost the connection while choosing the settings can still choose them until the run begins.
/// Meanwhile, the others stay in the waiting room.
void CoopReferee::waitForRules()
{
    if (!isPrivate() || _run.IsMatchStarted() || !serverOfRun().MayCreatorChooseRules() ||
        CoopCustomGameManager::Instance()->HasReceivedCustomizationSettings())
        return;
    _run.State()->IsWaitingForInviteConfiguration = true;
    _run.State()->UpgradeTimerStartTime = -100;
    killWaitingRoomEnemies(); // the host's robot cannot defend itself
}

void CoopReferee::OnRulesReceived()
{
    _run.State()->IsWaitingForInviteConfiguration = false;
    if (_firstArrival >= 0)
        _firstArrival = Time().Now; // the players could not do anything until now
    applyRules();
}

int CoopReferee::startNumLevelsWon() const
{
    return GameModeManager::IsEndlessCoop() ? EndlessModeManager::Instance()->GetNumLevelsToBeatToStartDifficultyTier(
                                                  CoopCustomGameManager::Instance()->GetServerSettings().StartingTier)
                                            : 0;
}

void CoopReferee::applyRules()
{
    _isWaitingRoomOpen = true;
    _run.State()->IsFriendlyFireOn = CoopCustomGameManager::Instance()->GetServerSettings().FriendlyFire;
    if (GameModeManager::IsEndlessCoop())
        _run.State()->NumLevelsWon = startNumLevelsWon();
    for (MultiplayerPlayerInfoState* player : MultiplayerPlayerInfoManager::Instance()->GetAllPlayerInfoStates())
        initializePlayer(*player);
}

void CoopReferee::initializePlayer(MultiplayerPlayerInfoState& player)
{
    if (player.IsDetached() ||
        (GameModeManager::IsCoopChallenge() && !ChallengeManager::Instance()->HasActiveChallenge()))
        return;
    PlayerInfoState& record = *player.State();
    const std::string& id = record.PlayFabID;
    if (!std::ranges::count(_playersAwaitingSkillPoints, id))
        _playersAwaitingSkillPoints.push_back(id);
    record.NumClones = 0; // clones belong to the whole team
    record.HasConfirmedUpgrades = true;
    auto upgrades = std::make_shared<UpgradeCollectionToken>();
    upgrades->UpgradeCollection = UpgradeManager::Instance()->CreateDefaultPlayerUpgrades();
    if (const auto bought = _teamRevives.find(id); bought != _teamRevives.end())
        upgrades->UpgradeCollection[UpgradeType::CoopClone] = bought->second;
    record.Upgrades = std::shared_ptr<const UpgradeCollectionToken>(std::move(upgrades));
    if (_firstArrival < 0)
        _firstArrival = Time().Now;
}

/// Returns the skill points that a returning player has already spent on clones for the team. The team has kept these.
int CoopReferee::pointsSpentOnTeam(const std::string& playFabID) const
{
    const auto bought = _teamRevives.find(playFabID);
    return bought == _teamRevives.end()
               ? 0
               : bought->second *
                     UpgradeManager::Instance()->GetUpgrade(UpgradeType::CoopClone, 1)->GetSkillPointCost();
}

void CoopReferee::giveSkillpointsToNewPlayers()
{
    const int points = std::max(0, _run.GetNumberOfLevelsWon()) +
                       CoopCustomGameManager::Instance()->GetServerSettings().StartSkillPoints - startNumLevelsWon();
    for (const std::string& id : std::exchange(_playersAwaitingSkillPoints, {}))
        if (MultiplayerPlayerInfoState* player = MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(id);
            player && !player->IsDetached())
            player->State()->SkillPoints = std::max(0, points - pointsSpentOnTeam(id));
}

void CoopReferee::OnChallengePicked(const std::string& challengeID)
{
    if (_run.IsDetached() || !GameModeManager::ShouldCoopClientsPickChallengeID() ||
        !_run.State()->ActiveChallengeID.Get().empty() ||
        !std::ranges::count(ChallengeManager::Instance()->CoopChallenges, challengeID,
                            &ChallengeDefinition::ChallengeID))
        return;
    _run.State()->ActiveChallengeID = challengeOfMatch() = challengeID;
}

// --- The run ---

void CoopReferee::Advance()
{
    if (_run.IsWaitingToStartInviteMatch() && !serverOfRun().MayCreatorChooseRules() && !playersOfRun().empty())
        OnRulesReceived(); // nobody is left to choose the settings
    if (!_run.IsWaitingToStartInviteMatch() && !_playersAwaitingSkillPoints.empty())
        giveSkillpointsToNewPlayers();
    if (_run.HasLostGame() || HasWonChallenge())
        return endOrBeginAgain();
    if (!_run.IsMatchStarted())
        wait();
    else if (!_hasSpawnedLevelBeyondWaitingRoom && GameFlowManager::Instance()->HasRoundStarted())
        GameFlowManager::Instance()->RefreshIsLevelWon(); // there may have been no living player when the wait ended
    std::erase_if(_fallen, [](const auto& each) { return each.second < Time().Now; });
    bringInNewcomers();
    if (const auto& robots = CharacterTracker::Instance()->GetAllLivingCharacters();
        robots != _robotsWithAssignedAllies && assignAllies())
        _robotsWithAssignedAllies = robots;
    reviveTeam();
    watchLift();
    refreshHasLostGame();
}

void CoopReferee::wait()
{
    constexpr double longestWait = 45, longestWaitForHost = 300;
    if (_run.IsWaitingToStartInviteMatch() || playersOfRun().empty())
        return;
    const bool isFull = std::ssize(playersOfRun()) >=
                        GameModeExtensions::GetMaxPlayers(MultiplayerMatchManager::Instance()->GetGameModeString());
    const bool hasHost = isPrivate() && serverOfRun().IsCreatorOfGamePresent();
    if (hasHost)
        _hostLastSeen = Time().Now;
    const double arrival = _firstArrival < 0 ? Time().Now : _firstArrival;
    // A host who has just lost the connection gets time to come back.
    const double end = hasHost ? arrival + longestWaitForHost : std::max(arrival, _hostLastSeen) + longestWait;
    const double left = end - Time().Now;
    if (CharacterTracker::Instance()->IsAnyPlayerAlive() && ((isFull && !isPrivate()) || left < 0))
        return EndWaiting();
    showTimeLeft(static_cast<float>(left));
    if (Time().Now > _nextWaitingRoomEnemy && GameFlowManager::Instance()->HasRoundStarted())
        sendWaitingRoomEnemy();
}

/// Shows another waiting time on the clock for upgrades.
void CoopReferee::showTimeLeft(float seconds)
{
    const auto start = static_cast<float>(TimeManager::GetTavrinServerTime()) + seconds -
                       static_cast<float>(_run.SelectUpgradesDuration);
    if (std::abs(start - _run.State()->UpgradeTimerStartTime) > 0.5f)
        _run.State()->UpgradeTimerStartTime = start;
}

void CoopReferee::sendWaitingRoomEnemy()
{
    _nextWaitingRoomEnemy = Time().Now + _run.WaitBetweenWaitingRoomEnemies;
    if (_run.WaitingRoomEnemyTypes.empty() || !CharacterTracker::Instance()->IsAnyPlayerAlive() ||
        CharacterTracker::Instance()->GetNumEnemyCharactersAlive() >= _run.MaxWaitingRoomEnemies)
        return;
    constexpr float farFromLift = 30;
    const float angle = Chance().Float(-1, 1);
    const Vector3 place(farFromLift * std::sin(angle), 0, farFromLift * std::cos(angle));
    EnemyFactory::Instance()->SpawnEnemy(Chance().Pick(_run.WaitingRoomEnemyTypes), place, {});
    CreateCoopSpawnVFXEvent::Post(GlobalTargets::Everyone, place);
}

void CoopReferee::EndWaiting()
{
    if (_run.IsDetached() || _run.IsMatchStarted() || _run.IsWaitingToStartInviteMatch())
        return;
    _run.State()->IsWaitingForPlayersToJoin = false;
    _run.State()->UpgradeTimerStartTime = -100;
    const ChallengeManager& challenges = *ChallengeManager::Instance();
    if (MultiplayerMatchManager::Instance()->IsGameModeCoopInvite() ||
        (challenges.HasActiveChallenge() && !challenges.IsCurrentChallengeEndless()))
    {
        // The waiting room does not count as a level.
        _run.State()->NumLevelsWon += -1;
        MultiplayerPlayerInfoManager::Instance()->IncreaseSkillPointsForAllPlayers(-1);
    }
    killWaitingRoomEnemies(); // in some challenges, players have no weapon against them
    GameFlowManager::Instance()->RefreshIsLevelWon();
    SpeechAudioManager::Instance()->PlaySequence("Coop_StartMatch", false, 0);
}

void CoopReferee::OnLevelDefeated()
{
    if (_run.IsDetached())
        return;
    _run.State()->NumLevelsWon += 1;
    MultiplayerPlayerInfoManager::Instance()->IncreaseSkillPointsForAllPlayers(1);
    if (ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::UpgradeRoom)
        beginUpgradeTime(); // the last enemy burnt to death after the team had returned
    if (GameModeManager::IsCoopChallenge() && !isPrivate() &&
        _run.GetNumberOfLevelsWon() >= _run.ChallengeLevelsWonToSetInProgress)
        _hasMarkedGameAsInProgress = true;
}

// --- Robots ---

void CoopReferee::bringInNewcomers()
{
    if (!_isWaitingRoomOpen || _teamReturn >= 0)
        return;
    // The lift must be checked as well. Once it has gone down, nobody may appear in the arena, even if the next level
    // has not been loaded yet.
    const bool isInWaitingRoom =
        !_hasSpawnedLevelBeyondWaitingRoom && ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::Arena;
    for (const MultiplayerPlayerInfoState* player : playersOfRun())
    {
        const std::string& id = player->State()->PlayFabID;
        if (!serverOfRun().HasLoadedLevel(id) || _fallen.contains(id) ||
            CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(id))
            continue;
        if (isInWaitingRoom)
            serverOfRun().SpawnWhenPossible(id);
        else if (!ArenaLiftManager::Instance()->Lift->IsMoving())
        {
            const Vector3 place = placeInLift(_run);
            Connection* connection = MultiplayerPlayerInfoManager::Instance()->GetConnection(id);
            if (!connection)
                continue;
            serverOfRun().CreateRobot(*connection, place).GetState()->HasConstructionFinished = true;
            CreateCoopSpawnVFXEvent::Post(GlobalTargets::Everyone, place);
            GameFlowManager::Instance()->RefreshIsLevelWon(); // the last enemy may have died while no player was alive
        }
    }
}

/// The server does not send a robot's team. Clients take a robot for an ally if a living player has summoned it. So an
/// ally that came with the level, or whose summoner has died, is assigned to another player. A player who is summoning
/// would take it for the new robot, which is still incomplete. Returns false if an ally is still without a player.
bool CoopReferee::assignAllies()
{
    bool areAllAssigned = true;
    const CharacterTracker& everybody = *CharacterTracker::Instance();
    std::vector<FirstPersonMover*> players = everybody.GetAllPlayers();
    std::erase_if(players, [](const FirstPersonMover* each) { return each->IsUsingAbility(UpgradeType::SummonAlly); });
    for (Character* each : everybody.GetAllPlayersAndAllies())
    {
        const FirstPersonMover* ally = each->As<FirstPersonMover>();
        if (!ally || ally->IsDetached() || !ally->IsAIControlled() || ally->HasCharacterRiding())
            continue;
        const Character* summoner = everybody.GetCharacterWithNetworkID(ally->GetState()->BeingSummonedBy);
        if (summoner && summoner->IsAttachedAndAlive())
            continue;
        if (players.empty())
            areAllAssigned = false;
        else
            ally->GetState()->BeingSummonedBy = players.front()->GetNetworkID();
    }
    return areAllAssigned;
}

void CoopReferee::onCharacterKilled(Character* character)
{
    constexpr double secondsOut = 3;
    const std::string id = character->GetPlayFabID();
    if (!isPlayerOfRun(id))
        return;
    // HasRoundStarted alone is not enough: it stays true until everybody is down and the next level is built.
    const bool isInFight = _run.IsMatchStarted() && _run.HasRoundStarted() &&
                           ArenaLiftManager::Instance()->GetLiftTarget() == ArenaLiftPosition::Arena;
    _fallen[id] = isInFight ? untilFightIsOver : Time().Now + secondsOut;
}

void CoopReferee::onPlayerDisconnected(const std::string& playFabID)
{
    // Without the robot, the others need not wait for it at the lift. A player who leaves during a fight counts as
    // dead, so that nobody can heal by leaving and returning.
    if (Character* robot = CharacterTracker::Instance()->TryGetLivingCharacterWithPlayFabID(playFabID))
        robot->DestroyIfAlive();
    if (_run.IsMatchStarted() && _run.IsCombatActive())
        _fallen[playFabID] = untilFightIsOver;
}

void CoopReferee::onLiftArrived()
{
    if (ArenaLiftManager::Instance()->GetLiftTarget() != ArenaLiftPosition::UpgradeRoom)
        return;
    beginUpgradeTime();
    _fallen.clear();
}

void CoopReferee::beginUpgradeTime()
{
    _run.State()->UpgradeTimerStartTime = TimeManager::GetTavrinServerTime();
    _liftLeaves = Time().Now + _run.SelectUpgradesDuration;
}

/// True if somebody who is here has died and not come back yet.
bool CoopReferee::isAnyoneOut() const
{
    return std::ranges::any_of(playersOfRun(), [this](const MultiplayerPlayerInfoState* player)
                               { return _fallen.contains(player->State()->PlayFabID); });
}

/// True if somebody who has no robot will get one during this fight.
bool CoopReferee::isAnyoneComing() const
{
    return std::ranges::any_of(playersOfRun(),
                               [this](const MultiplayerPlayerInfoState* player)
                               {
                                   const std::string& id = player->State()->PlayFabID;
                                   const auto fall = _fallen.find(id);
                                   return fall == _fallen.end() ? serverOfRun().HasLoadedLevel(id)
                                                                : fall->second < untilFightIsOver;
                               });
}

/// Only players who have died can lose. Newcomers can still fight if the others leave while they load the level.
void CoopReferee::refreshHasLostGame()
{
    if (!_run.IsMatchStarted() || !_hasSpawnedLevelBeyondWaitingRoom || _teamReturn >= 0 ||
        CharacterTracker::Instance()->GetNumPlayerCharactersAlive() > 0 || !isAnyoneOut() ||
        !_run.IsCombatActiveOrElevatorMovingToArena() || isAnyoneComing())
        return;
    _run.State()->HasLostGame = true;
}

/// Brings the team back when all of its players are dead, if the level has been won or if there is a clone left.
void CoopReferee::reviveTeam()
{
    GameFlowManager& game = *GameFlowManager::Instance();
    if (_teamReturn < 0)
    {
        if (_run.IsMatchStarted() && isAnyoneOut() &&
            CharacterTracker::Instance()->GetNumPlayerCharactersAlive() == 0 &&
            (game.HasWonRound() || (_run.GetNumSharedClones() > 0 && !isAnyoneComing())))
        {
            _teamReturn = Time().Now + _run.WaitBeforeSpawningClone;
            _hadWonBeforeReturn = game.HasWonRound();
        }
        return;
    }
    if (Time().Now < _teamReturn)
        return;
    _teamReturn = -1;
    _fallen.clear();
    ArenaLiftManager::Instance()->SetToUpgradeRoom();
    if (_hadWonBeforeReturn || game.HasWonRound())
        beginUpgradeTime();
    else
    {
        _run.State()->SharedNumClones += -1;
        AIManager::Instance()->DeactivateEnemyAI();
        game.SetRoundNotStarted();
        _liftLeaves = Time().Now + _run.WaitAfterTeamReviveToAutoTriggerElevator;
    }
    bringInNewcomers();
    DispatchEvent(GlobalEvents::TeamRevivedServer);
}

/// The lift does not wait forever for players who do nothing, neither in the arena nor in the upgrade room.
void CoopReferee::watchLift()
{
    constexpr float timeToReturn = 30;
    ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    const bool hasWon = GameFlowManager::Instance()->HasWonRound();
    if (hasWon && _liftLeaves < 0 && lift.GetLiftTarget() == ArenaLiftPosition::Arena)
    {
        _liftLeaves = Time().Now + timeToReturn;
        showTimeLeft(timeToReturn);
    }
    if (_liftLeaves < 0 || Time().Now < _liftLeaves)
        return;
    for (UpgradeStation* station : UpgradeManager::Instance()->CoopUpgradeStations)
        station->ServerReleaseAnyGrabbedPlayer();
    if (hasWon)
    {
        bringTeamIntoLift();
        return lift.SendLiftToUpgradeRoom(); // the next level is loaded when everyone is down
    }
    if (!MultiplayerMatchManager::Instance()->HasLoadedCurrentLevel() || lift.Lift->IsMoving())
        return;
    lift.SendLiftToArena(); // players who are left behind are moved into it when it arrives
}

/// Leaves out players who are in the upgrade room.
void CoopReferee::bringTeamIntoLift()
{
    const ArenaLiftManager& lift = *ArenaLiftManager::Instance();
    const float floor = lift.Lift->PlayerSpawnPoint->Position().Y;
    const bool isUp = lift.GetLiftTarget() == ArenaLiftPosition::Arena;
    for (FirstPersonMover* player : CharacterTracker::Instance()->GetAllPlayers())
        if (const Vector3 at = player->Position();
            at.Y > floor + 5 || (isUp && !lift.IsPositionInsideElevatorXZ(at, 0)))
        {
            player->Self().SetPosition(placeInLift(_run));
            player->SetVelocity({}); // otherwise, a robot in flight would leave the lift again
        }
}

// --- After the run ---

void CoopReferee::OnWantsToPlayAgain(const std::string& playFabID)
{
    if (_run.HasLostGame())
        _rematch.Want(playFabID);
}

bool CoopReferee::IsClosedToStrangers() const
{
    return _hasMarkedGameAsInProgress || (_run.IsMatchStarted() && !isPrivate() && playersOfRun().empty());
}

bool CoopReferee::HasWonChallenge() const
{
    return _run.IsMatchStarted() && GameModeManager::IsCoopChallenge() && GameFlowManager::Instance()->HasWonRound() &&
           ChallengeManager::Instance()->IsOnLastLevelOfChallenge();
}

void CoopReferee::endOrBeginAgain()
{
    constexpr double longestStay = 120;
    if (_end < 0)
        _end = Time().Now + longestStay;
    const bool isTimeUp = Time().Now > _end;
    if (_rematch.IsDue(isTimeUp))
    {
        _rematch.Clear();
        _run.Self().Destroy();
        CharacterTracker::Instance()->DestroyAllLivingCharacters();
        GameFlowManager::Instance()->ResetGameDataToStart();
        MultiplayerMatchManager::Instance()->StartOver();
    }
    else if (isTimeUp)
        TheSession().Leave("The run is over");
}

} // namespace tarnwick
