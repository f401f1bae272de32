#include "match/hub/MatchLevels.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/levels/LevelLists.h"
#include "flow/records/GameDataManager.h"
#include "flow/run/StartUp.h"
#include "match/MultiplayerLevelStreamingManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "match/hub/MatchServer.h"
#include "match/hub/MultiplayerLevelState.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "net/schema/EntityTemplateTable.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "story/garbage/GarbageManager.h"

namespace tarnwick
{

namespace
{
/// How a match starts in each game mode.
struct Beginning
{
    tarnwick::GameMode GameMode;
    EntityTemplateTable::Ids Leader;
    /// Tags for choosing the first level.
    LevelTags IncludeTags = LevelTags::None, ExcludeTags = LevelTags::None;
};
constexpr Beginning beginnings[] = {
    {GameMode::MultiplayerDuel, EntityTemplateTable::GameFlow1v1Manager},
    {GameMode::BattleRoyale, EntityTemplateTable::BattleRoyaleManager, LevelTags::None, LevelTags::WaitingRoom},
    {GameMode::EndlessCoop, EntityTemplateTable::ArenaCoopManager, LevelTags::CoopWaitingRoom},
    {GameMode::CoopChallenge, EntityTemplateTable::ArenaCoopManager, LevelTags::CoopWaitingRoom}};
} // namespace

void MultiplayerLevelState::Attached() { MultiplayerMatchManager::Instance()->OnLevelStateCreated(*this); }

void MatchLevels::OnLevelStateCreated(MultiplayerLevelState& levelState)
{
    GameDataManager::Instance()->ResetCurrentLevelID();
    MultiplayerSpectateManager::Instance()->ExitSpectatorMode();
    GarbageManager::Instance()->DestroyAllGarbage();
    _levelState = levelState;
    _loadedLevelID.clear();
    levelState.AddLevelIDCallback(Callback<>(_match, [this] { refreshCurrentLevel(); }));
    refreshCurrentLevel();
}

bool MatchLevels::HasLoadedCurrentLevel() const
{
    if (!_levelState || _levelState->IsDetached())
        return false;
    const std::string& levelID = _levelState->State()->CurrentLevelID;
    return !levelID.empty() && LevelManager::Instance()->GetLastSpawnedLevelID() == levelID;
}

// --- On every peer ---

void MatchLevels::refreshCurrentLevel()
{
    if (GameModeManager::IsCoopChallenge() && !ChallengeManager::Instance()->HasActiveChallenge())
    {
        if (!std::exchange(_isWaitingForChallenge, true))
            GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::CoopChallengeUpdated,
                                                                 Callback<>(_match,
                                                                            [this]
                                                                            {
                                                                                _isWaitingForChallenge = false;
                                                                                refreshCurrentLevel();
                                                                            }));
        return;
    }
    const std::string levelID =
        _levelState && !_levelState->IsDetached() ? _levelState->State()->CurrentLevelID.Get() : "";
    if (levelID.empty() || levelID == _loadedLevelID)
        return;
    _loadedLevelID = levelID;
    _loading.Stop();
    _loading = _match.Start(loadLevel(levelID));
}

Routine MatchLevels::loadLevel(std::string levelID)
{
    LevelManager& levels = *LevelManager::Instance();
    MultiplayerLevelStreamingManager& streaming = *MultiplayerLevelStreamingManager::Instance();
    const bool isClient = TheSession().IsClient(),
               isStreamed = isClient && _levelState->State()->IsStreamingWorkShopLevel;
    if (isClient)
        levels.CleanUpLevelThisFrame();
    co_await EndOfFrame(); // by then, the old level is gone
    // A hosted level can be here as an old file, because its last download may have failed.
    const LevelDescription* known = levels.GetLevelWithID(levelID);
    if (isStreamed && !streaming.HasLevelData(levelID))
    {
        streaming.RequestDownloadFromServer(levelID, {});
        co_await Until([&streaming] { return !streaming.IsWaitingForServerToSendLevel(); });
    }
    else if (isClient && GameModeManager::IsBattleRoyale() && (!known || known->IsPlayfabHostedLevel))
        co_await PlayfabLevelDownloadManager::Instance()->FetchLevel(levelID);
    if (levels.HasLevelWithID(levelID)) // otherwise another level would be spawned instead
    {
        if (GameModeManager::LevelsHaveAWaitingRoom())
            levels.SpawnLevelWithIDNextToMainLevel(std::string(WaitingRoomID));
        co_await levels.SpawnCurrentLevel(true, levelID);
    }
    if (levels.GetLastSpawnedLevelID() != levelID || levels.HasSpawnFailed())
        giveUp(levelID);
    else
        _match.trySendClientLoadedLevelEventAndStartCombat();
}

void MatchLevels::giveUp(const std::string& levelID)
{
    if (TheSession().IsServer())
        fail("The match's level could not be spawned: " + levelID);
    TheLog().Warning("The match's level could not be loaded: " + levelID);
    StartUp::ReturnToTitleScreenWithMessage("errorMatchLevelCouldNotLoad");
}

void MatchLevels::fail(const std::string& reason)
{
    if (GameVersionManager::IsMultiplayerServerBuild())
    {
        // Players who join would wait forever.
        MatchServer::Settings().ExitCode = 1;
        App::Current().Quit();
    }
    throw std::runtime_error(reason);
}

// --- Choosing levels, on the server ---

void MatchLevels::SwitchToRandomLevel(LevelTags includeTags, LevelTags excludeTags)
{
    _loading.Stop();
    _match.Server().OnLevelLeft();
    LevelManager::Instance()->CleanUpLevelThisFrame();
    GameDataManager::Instance()->ResetCurrentLevelID();
    if (GameModeManager::IsNonCoopMultiplayer())
        CharacterTracker::Instance()->DestroyAllLivingCharacters();
    if (!_levelState || _levelState->IsDetached())
        _levelState = TheSession().Instantiate(EntityTemplateTable::LevelState).Find<MultiplayerLevelState>();
    const std::string before = _levelState->State()->CurrentLevelID;
    chooseLevel(includeTags, excludeTags);
    if (!before.empty() && _levelState->State()->CurrentLevelID == before)
    {
        // Clients would not notice that the level has been reloaded, so they get a new state object.
        const bool isStreamed = _levelState->State()->IsStreamingWorkShopLevel;
        _levelState->Self().Destroy();
        _levelState = TheSession().Instantiate(EntityTemplateTable::LevelState).Find<MultiplayerLevelState>();
        _levelState->State()->CurrentLevelID = before;
        _levelState->State()->IsStreamingWorkShopLevel = isStreamed;
    }
    _loadedLevelID.clear(); // so that the same level is loaded again
    refreshCurrentLevel();
}

void MatchLevels::chooseLevel(LevelTags includeTags, LevelTags excludeTags)
{
    LevelManager& levels = *LevelManager::Instance();
    const BattleRoyaleCustomGameManager& custom = *BattleRoyaleCustomGameManager::Instance();
    LevelState& state = *_levelState->State();
    const auto random = [&] { return levels.GetRandomLevelID(includeTags, excludeTags); };
    std::string levelID;
    if (!GameModeManager::IsBattleRoyale())
        levelID = GameModeManager::IsCoop() && includeTags == LevelTags::CoopWaitingRoom
                      ? std::string(CoopWaitingRoomID)
                      : random();
    else if (!_match.IsGameModeBattleRoyaleInvite())
    {
        const LevelDescription* chosen =
            PlayfabLevelDownloadManager::Instance()->GetLastBotStandingOverrideLevelDescription();
        levelID = chosen ? chosen->LevelID : random();
        state.IsStreamingWorkShopLevel = false;
    }
    else if (custom.IsUsingStandardLevels() || !custom.HasWorkshopLevels())
    {
        levelID = random();
        const LevelDescription* chosen = levels.GetLevelWithID(levelID);
        state.IsStreamingWorkShopLevel = chosen && chosen->IsStreamedMultiplayerLevel;
    }
    else
    {
        levelID = custom.GetRandomWorkshopLevelID();
        state.IsStreamingWorkShopLevel = true;
    }
    if (levelID.empty())
        fail("There is no level for this match");
    state.CurrentLevelID = levelID;
}

Routine MatchLevels::EnsureLevelDataLoadedThenPickLevel()
{
    while (!PlayfabLevelDownloadManager::Instance()->HasDownloadedRequiredLevels())
        co_await Seconds(0.1);
    if (_match.IsGameModeBattleRoyaleInvite())
        while (!BattleRoyaleCustomGameManager::Instance()->HasServerReceivedAllWorkshopLevelData())
            co_await Seconds(0.1);

    const Beginning* beginning =
        std::ranges::find_if(beginnings, [](const Beginning& each) { return GameModeManager::Is(each.GameMode); });
    if (beginning == std::end(beginnings))
        fail("This game mode cannot be played as a match");
    SwitchToRandomLevel(beginning->IncludeTags, beginning->ExcludeTags);
    co_await Seconds(0.1);
    TheSession().Instantiate(beginning->Leader);
    GameFlowManager& game = *GameFlowManager::Instance();
    if (!game.HasRoundStarted() && !GameModeManager::IsCoop())
        game.StartCombat();
}

} // namespace tarnwick
