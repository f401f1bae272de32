#include "twitch/TwitchEnemySpawnManager.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "engine/physics/Collider.h"
#include "flow/ArenaLiftManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "presentation/audience/AudienceManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "twitch/TwitchAudienceEmoteManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCheeringManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include "twitch/TwitchSpawnPlaces.h"
#include "twitch/TwitchSpawnRequestReference.h"
#include "ui/AnalyticsManager.h"
#include "ui/GameUIRoot.h"
#include "ui/match/EnemyNameTag.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

namespace
{
constexpr const char* waitingRobotsFile = "TwitchWaitingRobots";
/// A busy chat may change the queue in every frame, and each save writes all of it. So the more robots are waiting, the
/// longer the time between saves.
constexpr double secondsBetweenSaves = 1, secondsForEachRobot = 0.001;
} // namespace

void TwitchTierConfig::Describe(TypeOf<TwitchTierConfig>& type)
{
    type.Field("Tier", &TwitchTierConfig::Tier);
    type.Field("ArmorChance", &TwitchTierConfig::ArmorChance);
}

void TwitchEnemySpawnManager::Describe(TypeOf<TwitchEnemySpawnManager>& type)
{
    using T = TwitchEnemySpawnManager;
    type.Field("CloneCost", &T::CloneCost);
    type.Field("MaxClones", &T::MaxClones);
    type.Field("SecondsBetweenViewerSpawns", &T::SecondsBetweenViewerSpawns);
    type.Field("SecondsBetweenAutoSpawns", &T::SecondsBetweenAutoSpawns);
    type.Field("MaxEnemiesToAutoSpawnMore", &T::MaxEnemiesToAutoSpawnMore);
    type.Field("MaxEnemiesToSpawnMoreViewers", &T::MaxEnemiesToSpawnMoreViewers);
    type.Field("TierConfigs", &T::TierConfigs);
    type.Field("ReinforcementSpawnArea", &T::ReinforcementSpawnArea);
    type.Field("TwitchEnemyNameTagPool", &T::TwitchEnemyNameTagPool);
    type.Field("TwitchStreamToChatDelay", &T::TwitchStreamToChatDelay);
    type.Field("MinViewerSpawnsPerWorkshopLevel", &T::MinViewerSpawnsPerWorkshopLevel);
}

void TwitchEnemySpawnManager::Initialize()
{
    TwitchChatClient* chat = TwitchChatClient::Instance();
    if (_hasAddedChatListener || !chat)
        return;
    _hasAddedChatListener = true;
    chat->AddChatMessageListener({this, &TwitchEnemySpawnManager::onTwitchChatMessage});
    _currentRound.emplace();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelDefeated, this, &TwitchEnemySpawnManager::onLevelDefeated);
    events.AddEventListener(GlobalEvents::PlayerKilledWithNoClones, this, &TwitchEnemySpawnManager::onGameOver);
    events.AddEventListener(GlobalEvents::EnemySpawnedFromLevelSpawnPoint, this,
                            &TwitchEnemySpawnManager::onEnemySpawnedFromLevelSpawnPoint);
    events.AddEventListener(GlobalEvents::CutsceneExited, this, &TwitchEnemySpawnManager::onCutsceneExited);
    loadWaitingRobots();
}

// --- Saving ---

void TwitchEnemySpawnManager::loadWaitingRobots()
{
    std::vector<TwitchWaitingRobot> waiting;
    DataRepository::Instance()->TryLoad(waitingRobotsFile, waiting);
    const EnemyFactory& robots = *EnemyFactory::Instance();
    for (const TwitchWaitingRobot& robot : waiting)
        if (robot.IsCheerBot)
            TwitchCheeringManager::Instance()->SendWithLaterLevel(robot.UserName);
        else if (Character* kind = robots.GetEnemyTemplate(robot.Enemy))
        {
            auto request = std::make_shared<TwitchSpawnRequestData>();
            request->UserName = robot.UserName;
            request->EnemyTemplate = kind;
            if (robot.Rider != EnemyType::None)
                request->RiderTemplate = robots.GetEnemyTemplate(robot.Rider);
            request->IsAlliedWithPlayer = robot.IsAlliedWithPlayer;
            request->IsArmored = robot.IsArmored;
            request->BitsSpent = robot.BitsSpent;
            EnqueueEnemy(std::move(request));
        }
}

void TwitchEnemySpawnManager::AddChanges(std::vector<SaveFolder::LargeRecord>& records)
{
    if (!std::exchange(_hasUnsavedRobots, false))
        return;
    std::vector<TwitchWaitingRobot> waiting;
    const auto add = [&](const std::vector<TwitchSpawnRequest>& requests)
    { std::ranges::transform(requests, std::back_inserter(waiting), [](const auto& one) { return one->ForSave(); }); };
    add(TwitchCheeringManager::Instance()->GetBotsWithUnfinishedAward());
    if (_currentRound)
        add(_currentRound->GetViewersRobotsToSave()); // after loading, the fight starts again without them
    add(_enemySpawnQueue);
    add(TwitchCheeringManager::Instance()->GetBotsOfLaterLevels());
    _nextSave = Time().RealNow() + secondsBetweenSaves + secondsForEachRobot * static_cast<double>(waiting.size());
    records.push_back({DataRepository::Instance()->GetFullPath(waitingRobotsFile),
                       [waiting = std::move(waiting)](Types& types) { return WriteRecord(types, waiting); }});
}

// --- The queue ---

void TwitchEnemySpawnManager::EnqueueEnemy(TwitchSpawnRequest request)
{
    MarkWaitingRobotsChanged();
    if (request->QueueNumber == 0) // those that come again keep theirs
        request->QueueNumber = ++_requestsSoFar;
    addToQueue(std::move(request));
}

void TwitchEnemySpawnManager::addToQueue(TwitchSpawnRequest request)
{
    _viewersInQueue.insert(LowerCase(request->UserName));
    const auto comesBefore = [&](const TwitchSpawnRequest& other)
    {
        return request->BitsSpent != other->BitsSpent ? request->BitsSpent > other->BitsSpent
                                                      : request->QueueNumber < other->QueueNumber;
    };
    const auto next = std::ranges::find_if(_enemySpawnQueue, comesBefore);
    _enemySpawnQueue.insert(next, std::move(request));
    TwitchExtensionManager::Instance()->UpdateSpawnQueue(_enemySpawnQueue);
}

void TwitchEnemySpawnManager::DebugEnqueueEnemy(const std::string& spawnID)
{
    auto request = std::make_shared<TwitchSpawnRequestData>();
    request->UserName = "TestViewer" + NewGuid();
    request->EnemyTemplate = EnemyFactory::Instance()->GetEnemyTemplateFromSpawnID(spawnID);
    if (request->EnemyTemplate)
        EnqueueEnemy(request);
}

TwitchSpawnRequest TwitchEnemySpawnManager::dequeueEnemy(TwitchSpawnRequest next)
{
    _enemySpawnQueue.erase(std::ranges::find(_enemySpawnQueue, next));
    _viewersInQueue.erase(_viewersInQueue.find(LowerCase(next->UserName)));
    TwitchExtensionManager::Instance()->UpdateSpawnQueue(_enemySpawnQueue);
    return next;
}

std::vector<TwitchSpawnRequest> TwitchEnemySpawnManager::lineUp() const
{
    int places = placesLeft();
    bool hasOpponents = _currentRound->HasOpponents();
    // Somebody is always ready to spend bits. So the first robot of each fight is the one that has waited longest.
    // Otherwise, some would never come. If there is only one place, it belongs to whoever has paid for it. But an ally
    // may come first, in addition.
    TwitchSpawnRequest first;
    if (_currentRound->GetNumEnemiesSpawnedFromViewers() == 0)
        for (const TwitchSpawnRequest& one : _enemySpawnQueue)
            if ((places > 1 || (one->IsAlliedWithPlayer && !hasOpponents)) &&
                (!first || one->QueueNumber < first->QueueNumber))
                first = one;
    if (first && places == 1)
        ++places;
    std::vector<TwitchSpawnRequest> coming;
    auto next = _enemySpawnQueue.begin();
    for (; places > 0; --places)
    {
        // If no opponent has appeared yet, the last place must not go to an ally. Otherwise, three cheers would win the
        // fight.
        const auto mayCome = [&, isForOpponent = places == 1 && !hasOpponents](const TwitchSpawnRequest& one)
        { return (!isForOpponent || !one->IsAlliedWithPlayer) && isWithinLimit(*one, coming); };
        if (first && coming.empty() && mayCome(first))
            coming.push_back(first);
        else
        {
            next = std::find_if(next, _enemySpawnQueue.end(),
                                [&](const TwitchSpawnRequest& one) { return one != first && mayCome(one); });
            coming.push_back(next == _enemySpawnQueue.end() ? nullptr : *next++);
        }
        hasOpponents |= !coming.back() || !coming.back()->IsAlliedWithPlayer;
    }
    return coming;
}

void TwitchEnemySpawnManager::UpdateBitsAndQueuePositions()
{
    TwitchExtensionManager& extension = *TwitchExtensionManager::Instance();
    const std::map<std::string, int>& placed = extension.GetAllQueuedBits();
    for (const TwitchSpawnRequest& request : _enemySpawnQueue)
        if (const auto his = placed.find(LowerCase(request->UserName)); his != placed.end() && !request->IsCheerBot)
            request->BitsSpent = his->second;
    std::ranges::stable_sort(_enemySpawnQueue, std::greater(), [](const auto& request) { return request->BitsSpent; });
    extension.UpdateSpawnQueue(_enemySpawnQueue);
}

void TwitchEnemySpawnManager::TrySetEmoteForLaterSpawn(const std::string& userName, const ChatEmote& emote)
{
    if (const auto* his = _currentRound ? _currentRound->TryGetSpawnRequestForUser(userName) : nullptr)
        for (const TwitchSpawnRequest& request : *his)
            if (!request->HasBeenSpawned())
                request->EmoteData = emote;
}

// --- Sending robots ---

void TwitchEnemySpawnManager::OnFrame()
{
    if (!GameModeManager::IsTwitchMode() || !_currentRound)
        return;
    if (!spawningCurrentlyDisabled())
    {
        const bool hadPlacesLeft = std::exchange(_hadPlacesLeft, placesLeft() > 0);
        if (_hadPlacesLeft)
            sendNextOne();
        else if (hadPlacesLeft)
            GameFlowManager::Instance()->RefreshIsLevelWon(); // the streamer may have lowered a limit
    }
    countArrivals();
    if (_hasUnsavedRobots && Time().RealNow() >= _nextSave)
        TwitchCurrencyManager::Instance()->SaveIfChanged();
}

void TwitchEnemySpawnManager::sendNextOne()
{
    if (!AudienceManager::Instance()->HasTwitchSpawnsAvailable())
        return; // the first in the queue waits until a member of the audience is back
    const CharacterTracker& robots = *CharacterTracker::Instance();
    const int enemies = robots.GetNumEnemyCharactersAlive();
    const auto hasRoom = [&](int most) { return enemies == 0 || enemies + robots.GetNumNonPlayerAlliesAlive() < most; };
    const double elapsed = Time().Now - _lastEnemySpawnTime;
    const TwitchSpawnRequest next = lineUp().front();
    if (elapsed >= SecondsBetweenViewerSpawns && next)
    {
        if (hasRoom(MaxEnemiesToSpawnMoreViewers))
            startAudienceMemberSpawnEnemy(dequeueEnemy(next));
    }
    else if (elapsed >= SecondsBetweenAutoSpawns && hasRoom(MaxEnemiesToAutoSpawnMore))
        startAudienceMemberSpawnEnemy(makeAutomaticRequest());
}

std::vector<EnemyCount> TwitchEnemySpawnManager::PlanFight()
{
    const std::vector<TwitchSpawnRequest> coming = lineUp();
    const auto own = static_cast<size_t>(std::ranges::count(coming, nullptr));
    while (_plannedEnemies.size() < own)
        _plannedEnemies.emplace_back(EnemyFactory::Instance()->GetRandomEnemyTemplateForTier(
            EndlessModeManager::Instance()->GetCurrentDifficultyTier()));
    std::vector<EnemyCount> kinds;
    const auto add = [&](const Character* enemy)
    {
        if (!enemy)
            return;
        const auto known = std::ranges::find(kinds, enemy->CharacterType, &EnemyCount::EnemyType);
        if (known == kinds.end())
            kinds.push_back({enemy->CharacterType, 1});
        else
            ++known->Count;
    };
    for (const TwitchSpawnRequest& request : coming)
        if (request && !request->IsAlliedWithPlayer)
            add(request->EnemyTemplate.Get());
    for (size_t i = 0; i < own; ++i)
        add(_plannedEnemies[i].Get());
    return kinds;
}

TwitchSpawnRequest TwitchEnemySpawnManager::makeAutomaticRequest()
{
    auto request = std::make_shared<TwitchSpawnRequestData>();
    if (_plannedEnemies.empty())
        request->EnemyTemplate = EnemyFactory::Instance()->GetRandomEnemyTemplateForTier(
            EndlessModeManager::Instance()->GetCurrentDifficultyTier());
    else
    {
        request->EnemyTemplate = _plannedEnemies.front();
        _plannedEnemies.pop_front();
    }
    const TwitchTierConfig* tier = getCurrentTierConfig();
    request->IsArmored = tier && Chance().Value() < tier->ArmorChance;
    request->AutoSpawnedByGame = true;
    return request;
}

void TwitchEnemySpawnManager::startAudienceMemberSpawnEnemy(const TwitchSpawnRequest& request)
{
    _currentRound->TrackSpawnRequestData(request);
    _lastEnemySpawnTime = Time().Now;
    const std::optional<Vector3> location = request->EnemyTemplate ? tryGetSpawnLocation(*request) : std::nullopt;
    if (!location)
    {
        if (request->EnemyTemplate)
            AnalyticsManager::Instance()->LogNonCrashingError("SpawnLocationNotFound",
                                                              "No spawn location found for enemy on level");
        GameFlowManager::Instance()->RefreshIsLevelWon(); // this may have been the last robot
        return;
    }
    _currentRound->TrackSpawningEnemyFromAudience();
    AudienceManager::Instance()->MakeRandomAudienceMemberSpawnEnemy(request, *location + Vector3(0, 5, 0));
}

Character* TwitchEnemySpawnManager::SpawnEnemy(const TwitchSpawnRequest& request, const Vector3& position)
{
    request->HasArrived = true;
    if (_currentRound && !request->UserName.empty() && !_currentRound->IsTracking(*request))
        _currentRound->TrackAward(request);
    MarkWaitingRobotsChanged();
    const Object* player = CharacterTracker::Instance()->GetPlayerTransform();
    Object& enemy = *EnemyFactory::Instance()->SpawnEnemy(request->EnemyTemplate->Self(), position,
                                                          player ? player->Position() : Vector3());
    Character& robot = *enemy.Find<Character>();
    linkToRequest(robot, request);
    AIManager::Instance()->OnEnemySpawnedWhileCombatActive(enemy);
    robot.IsPlayerTeam = request->IsAlliedWithPlayer;
    ArmorManager& armour = *ArmorManager::Instance();
    if (request->IsArmored)
        armour.ApplyArmorTo(robot, false);

    RidableCharacter* saddle = request->RiderTemplate ? enemy.Find<RidableCharacter>() : Found<RidableCharacter>();
    FirstPersonMover* rider = saddle ? saddle->SpawnRider(static_cast<int>(request->RiderTemplate->CharacterType),
                                                          request->IsAlliedWithPlayer)
                                     : nullptr;
    if (rider)
    {
        linkToRequest(*rider, request);
        if (request->IsArmored)
            armour.ApplyArmorTo(*rider, false);
    }
    Character& named = rider ? *rider : robot;
    EnemyNameTagConfig& tag = named.Find<TwitchSpawnRequestReference>()->NameTag.emplace();
    if (!rider)
        tag.BitsSpent = request->BitsSpent, tag.IsCheerBot = request->IsCheerBot;
    giveNameTag(named);
    Start(triggerEmoteAndMarkSpawned(request));
    return &robot;
}

void TwitchEnemySpawnManager::linkToRequest(Character& robot, const TwitchSpawnRequest& request)
{
    robot.Self().Add<TwitchSpawnRequestReference>().Request = request;
    ++request->RobotsAlive;
    robot.AddDeathListener({*this, [this, request]
                            {
                                --request->RobotsAlive;
                                MarkWaitingRobotsChanged();
                            }});
}

void TwitchEnemySpawnManager::giveNameTag(Character& robot)
{
    const TwitchSpawnRequestReference* sent = robot.Find<TwitchSpawnRequestReference>();
    if (!sent || !sent->NameTag || sent->Request->UserName.empty() || robot.HasNameTag())
        return;
    Object& tag = *TwitchEnemyNameTagPool.InstantiateNewObject();
    tag.SetParent(&GameUIRoot::Instance()->Self(), Keep::LocalPose);
    tag.MakeFirst();
    tag.Find<EnemyNameTag>()->Initialize(robot, sent->Request->UserName, *sent->NameTag);
    robot.SetHasNameTag(true);
}

/// Restores the name tags, which the cutscene has removed.
void TwitchEnemySpawnManager::onCutsceneExited()
{
    for (const Ref<Character>& robot : CharacterTracker::Instance()->GetAllLivingCharacters())
        if (robot)
            giveNameTag(*robot);
}

Routine TwitchEnemySpawnManager::triggerEmoteAndMarkSpawned(TwitchSpawnRequest request)
{
    co_await Seconds(1);
    if (request->EmoteData)
        TwitchAudienceEmoteManager::Instance()->StartEmoteForUser(*request->EmoteData, request->UserName);
    request->MarkSpawned();
    if (!request->UserName.empty())
        TwitchExtensionManager::Instance()->MarkEnemySpawned(request->UserName);
}

// --- The fight ---

bool TwitchEnemySpawnManager::IsExpected(const TwitchSpawnRequestData& request) const
{
    return _currentRound && _currentRound->IsTracking(request);
}

void TwitchEnemySpawnManager::OnSpawnedEnemyFromAudience()
{
    ++_enemySpawnCountToIncrease;
    _timeToIncreaseEnemySpawnCount = Time().Now + 0.1;
}

void TwitchEnemySpawnManager::countArrivals()
{
    if (_enemySpawnCountToIncrease < 1 || Time().Now <= _timeToIncreaseEnemySpawnCount)
        return;
    _timeToIncreaseEnemySpawnCount = -1;
    for (int arrived = std::exchange(_enemySpawnCountToIncrease, 0); arrived > 0; --arrived)
        _currentRound->TrackDoneSpawningEnemyFromAudience();
    GameFlowManager::Instance()->RefreshIsLevelWon();
}

int TwitchEnemySpawnManager::GetNumEnemiesToSpawn(DifficultyTier tier) const
{
    const SettingsManager& settings = *SettingsManager::Instance();
    return settings.GetTwitchSpawnsStartNumber() +
           (static_cast<int>(tier) - 1) * settings.GetTwitchSpawnsAddedPerDifficultyPerTier();
}

int TwitchEnemySpawnManager::GetNumEnemiesToSpawn() const
{
    return GetNumEnemiesToSpawn(EndlessModeManager::Instance()->GetCurrentDifficultyTier());
}

int TwitchEnemySpawnManager::GetNumEnemiesVisuallySpawned() const
{
    return _currentRound ? _currentRound->GetNumEnemiesVisuallySpawned() : 0;
}

bool TwitchEnemySpawnManager::IsWaitingToSpawnEnemies() const
{
    return _currentRound && (_currentRound->IsMidSpawningAnEnemy() || placesLeft() > 0);
}

bool TwitchEnemySpawnManager::spawningCurrentlyDisabled() const
{
    const GameFlowManager& game = *GameFlowManager::Instance();
    return ArenaLiftManager::Instance()->GetLiftTarget() != ArenaLiftPosition::Arena || !game.IsFightGoingOn() ||
           TimeManager::Instance()->IsGamePaused() || game.HasLostRound();
}

int TwitchEnemySpawnManager::placesLeft() const
{
    const int left =
        std::max(GetNumEnemiesToSpawn() - _currentRound->NumEnemiesSpawned(), _currentRound->HasOpponents() ? 0 : 1);
    const auto mayCome = [this](const TwitchSpawnRequest& one) { return isWithinLimit(*one); };
    if (!GameModeManager::IsPlayingWorkshopLevelInEndlessOrTwitch() || std::ranges::none_of(_enemySpawnQueue, mayCome))
        return left;
    return std::max(left, MinViewerSpawnsPerWorkshopLevel - _currentRound->GetNumEnemiesSpawnedFromViewers());
}

bool TwitchEnemySpawnManager::isWithinLimit(const TwitchSpawnRequestData& request,
                                            const std::vector<TwitchSpawnRequest>& coming) const
{
    if (request.IsCheerBot)
        return true; // TwitchCheeringManager limits them
    const auto hasRoomFor = [&](const Character* kind)
    {
        // The streamer may have forbidden this kind after the viewer had paid. Then those that are waiting come one by
        // one.
        const int most = std::max(SettingsManager::Instance()->GetMaxNumTwitchEnemiesPerRound(kind->SpawnID), 1);
        const auto has = [&](const TwitchSpawnRequest& other)
        { return other && (other->EnemyTemplate == kind || other->RiderTemplate == kind); };
        return _currentRound->GetNumSpawnedOfEnemyType(kind->SpawnID) + std::ranges::count_if(coming, has) < most;
    };
    return hasRoomFor(request.EnemyTemplate.Get()) &&
           (!request.RiderTemplate || hasRoomFor(request.RiderTemplate.Get()));
}

const TwitchTierConfig* TwitchEnemySpawnManager::getCurrentTierConfig() const
{
    const auto found = std::ranges::find(TierConfigs, EndlessModeManager::Instance()->GetCurrentDifficultyTier(),
                                         &TwitchTierConfig::Tier);
    return found == TierConfigs.end() ? nullptr : &*found;
}

std::optional<Vector3> TwitchEnemySpawnManager::tryGetSpawnLocation(const TwitchSpawnRequestData& request) const
{
    if (request.MaxDistanceFromPlayer <= 0)
        if (TwitchSpawnPoint* point = TwitchSpawnPoint::Next(request.EnemyTemplate->CharacterCategory))
        {
            point->MarkAsSpawned();
            return point->Position();
        }
    return TwitchSpawnArea::RandomPlace(ReinforcementSpawnArea, request.MaxDistanceFromPlayer);
}

void TwitchEnemySpawnManager::TargetNewRound()
{
    beginRound(_currentRound ? _currentRound->GetViewersRobotsOnTheirWay() : std::vector<TwitchSpawnRequest>());
}

void TwitchEnemySpawnManager::OnLevelSkippedByPlayer()
{
    beginRound(_currentRound ? _currentRound->GetViewersRobotsToSave() : std::vector<TwitchSpawnRequest>());
}

void TwitchEnemySpawnManager::beginRound(const std::vector<TwitchSpawnRequest>& comingAgain)
{
    if (!GameModeManager::IsTwitchMode())
        return;
    // They return to their places in the queue. They need new requests, because the old ones belong to robots that are
    // about to vanish, or to carriers that are still in the air.
    for (const TwitchSpawnRequest& request : comingAgain)
        addToQueue(request->ForAnotherFight());
    MarkWaitingRobotsChanged();
    _plannedEnemies.clear();
    _currentRound.emplace();
    _timeToIncreaseEnemySpawnCount = -1;
    _enemySpawnCountToIncrease = 0;
}

void TwitchEnemySpawnManager::onLevelDefeated()
{
    TargetNewRound();
    Start(announceNextRound());
}

Routine TwitchEnemySpawnManager::announceNextRound()
{
    co_await Seconds(TwitchStreamToChatDelay);
    TwitchExtensionManager::Instance()->RefreshRoundInfo();
    const LevelDescription* level = LevelManager::Instance()->GetCurrentLevelDescription();
    if (level && level->IsWorkshopLevel())
        TwitchManager::Instance()->EnqueueChatMessage(
            "BloodTrail Level won! Up next: " + WorkshopLevelManager::Instance()->GetCurrentWorkshopLevelDescription());
}

void TwitchEnemySpawnManager::onGameOver()
{
    beginRound(_currentRound->GetViewersRobotsToSave());
    // Cheer bots were paid for with money, so they are not lost with the run.
    std::erase_if(_enemySpawnQueue, [](const TwitchSpawnRequest& request) { return !request->IsCheerBot; });
    TwitchCheeringManager::Instance()->SendAgain(std::exchange(_enemySpawnQueue, {}));
    _viewersInQueue.clear();
    TwitchExtensionManager::Instance()->ClearRound();
}

} // namespace tarnwick
