#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "combat/ProjectileManager.h"
#include "core/foundation/CommandLineArgumentParser.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/input/InputManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/CacheManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/CloneManager.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/levels/LevelSource.h"
#include "flow/lift/ReturnToElevatorManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "flow/run/PlayerSpawning.h"
#include "flow/run/StartUp.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "level/document/LevelTemplates.h"
#include "match/MultiplayerMatchManager.h"
#include "match/SingleplayerServerStarter.h"
#include "online/GameModeExtensions.h"
#include "robot/character/TemporaryPlayerCamera.h"
#include "story/CutSceneManager.h"
#include "story/garbage/GarbageManager.h"
#include "twitch/TwitchAudienceEmoteManager.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchCheeringManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include "ui/hud/DifficultyShiftUI.h"
#include "ui/hud/LoadingScreen.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/online/MultiplayerConnectingScreen.h"
#include "ui/settings/SettingsMenu.h"
#include "ui/twitch/CheerProgressPanel.h"
#include "ui/twitch/TwitchBetPoolDisplay.h"
#include "ui/twitch/TwitchEnemyVoteUI.h"
#include "ui/twitch/TwitchRoundSpawnInfo.h"
#include "ui/twitch/TwitchSkipCurrentLevelHint.h"
#include "ui/upgrades/UpgradeUI.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
bool loadsBehindAScreen()
{
    return GameFlowManager::ShouldUseAsyncLoading() && GameModeManager::UsesAsyncLevelLoading();
}

/// Reads the current level and its templates over several frames, so that it can then be built in one.
Routine readLevelAhead()
{
    const LevelDescription* current = LevelManager::Instance()->GetCurrentLevelDescription();
    if (!current || LevelSource::IsTemplate(*current))
        co_return;
    const LevelDescription level = *current;
    LevelSource source;
    co_await LevelSource::Read(level, true, source);
    if (!source.Document || !source.Document->RootLevelObject)
        co_return;
    co_await ReadLevelTemplates(source.Document);
    co_await EndOfFrame();
    LevelSource::KeepForNextRead(level, std::move(source));
}
} // namespace

// --- Modes ---

void GameFlowManager::StartStoryModeGame(bool resetData)
{
    _gameMode = GameMode::Story;
    const bool hasNoRun = !resetData && LevelManager::Instance()->IsRunOutsideStory();
    if (hasNoRun) // only the start of a chapter gives the player everything that it needs
        MetagameProgressManager::Instance()->ResetToStartOfChapter();
    if (resetData || hasNoRun || LevelManager::Instance()->IsRunBehindStory())
        ResetGameDataToStart();
    MetagameProgressManager::Instance()->MigrateMetagameProgressFromOldVersions();
    startSingplayerGameFromTitleScreen();
}

void GameFlowManager::StartEndlessModeGame()
{
    _gameMode = GameMode::Endless;
    startSingplayerGameFromTitleScreen();
}

void GameFlowManager::StartChallengeGame(bool resetGameData)
{
    _gameMode = GameMode::Challenge;
    GameDataManager& run = *GameDataManager::Instance();
    run.IntializeChallengeData(ChallengeManager::Instance()->GetCurrentChallengeID());
    if (resetGameData)
        ResetGameToStart(false);
    if (run.GetNumberOfLevelsWon() == 0)
        run.AddArmorToPlayerIfHasUpgrade();
    startSingplayerGameFromTitleScreen();
}

void GameFlowManager::StartLevelEditorPlaytestGame()
{
    _gameMode = GameMode::SingleLevelPlaytest;
    GameDataManager::Instance()->CreateSingleLevelTemporaryGameData();
    LevelEditorDataManager::Instance()->Initialize();
    startSingplayerGameFromTitleScreen();
}

void GameFlowManager::StartTwitchModeGame()
{
    _gameMode = GameMode::Twitch;
    TwitchCurrencyManager::Instance()->Initialize();
    TwitchAudienceEmoteManager::Instance()->Initialize();
    TwitchCheeringManager::Instance()->Initialize();
    TwitchEnemySpawnManager::Instance()->Initialize();
    TwitchBettingManager::Instance()->Initialize();
    TwitchExtensionManager::Instance()->DispatchInitialData();
    GameUIRoot& panels = *GameUIRoot::Instance();
    panels.TwitchKillerBetPoolDisplay->Show();
    panels.TwitchGameOverBetPoolDisplay->Show();
    panels.TwitchCheerProgressPanel->Show();
    panels.TwitchRoundSpawnInfo->Show();
    panels.TwitchSkipCurrentLevelHint->Initialize();
    panels.TwitchEnemyVoteUI->OpenBeforeRounds();
    startSingplayerGameFromTitleScreen();
}

void GameFlowManager::StartLevelEditorMode()
{
    _gameMode = GameMode::LevelEditor;
    clearTitleScreenAway(false);
    LevelEditorManager::Instance()->Initialize();
}

void GameFlowManager::StartConnectingToMultiplayerGame(GameMode gameMode)
{
    _gameMode = gameMode;
    clearTitleScreenAway(false);
    GameUIRoot::Instance()->MultiplayerConnectingScreen->Show();
    MultiplayerMatchManager::Instance()->OnClientStartedConnecting();
}

void GameFlowManager::StartMultiplayerGameAsServer()
{
    _gameMode = GameModeExtensions::GetGameMode(CommandLineArgumentParser::GetCommandLineArgWithEquals("game_mode"));
    clearTitleScreenAway(true);
    MultiplayerMatchManager::Instance()->OnMultiplayerGameServerStarted();
}

void GameFlowManager::clearTitleScreenAway(bool showPlayerUIStuff)
{
    LevelManager::Instance()->CleanUpLevelThisFrame();
    HideTitleScreen(showPlayerUIStuff);
}

// --- Starting a single-player game ---

void GameFlowManager::startSingplayerGameFromTitleScreen()
{
    clearTitleScreenAway(true);
    _isAsyncLoadingInProgress = loadsBehindAScreen();
    GameUIRoot& panels = *GameUIRoot::Instance();
    if (GameModeManager::ShowLoadingScreen())
        panels.LoadingScreen->Show();
    if (_isAsyncLoadingInProgress)
        panels.ChapterLoadingScreen->Show();
    GameDataManager::Instance()->SaveHighScoreDataWithoutModifyingIt();
    CacheManager::CreateOrClearInstance();
    SingleplayerServerStarter::Instance()->StartServerThenCall(
        [this]
        {
            if (_isAsyncLoadingInProgress)
                GameUIRoot::Instance()->ChapterLoadingScreen->Show();
            _gameStart = Start(spawnLevelAsyncAndStart(false));
        },
        [] { StartUp::ReturnToTitleScreenWithMessage(StartUp::GameCouldNotStart); });
}

Routine GameFlowManager::spawnLevelAsyncAndStart(bool isRestart)
{
    co_await LevelManager::Instance()->SpawnCurrentLevel(true);
    if (!placePlayerInLevel())
        co_return;
    co_await dispatchGameRestarted();
    // Until then, a cutscene has its first picture, and the triggers of a checkpoint have shown the halls around it.
    constexpr int framesToAppear = 6;
    ChapterLoadingScreen& curtain = *GameUIRoot::Instance()->ChapterLoadingScreen;
    for (int i = 0; i < framesToAppear && curtain.Self().IsActive(); ++i)
        co_await NextFrame();
    curtain.TryHideLoadingScreen();
    if (isRestart)
        cleanupAfterRestart();
}

/// Returns false if the game cannot continue.
bool GameFlowManager::placePlayerInLevel()
{
    if (SceneTransitionManager::Instance()->IsDisconnecting() || !TheSession().IsServer())
        return false;
    if (LevelManager::Instance()->HasSpawnFailed())
    {
        StartUp::ReturnToTitleScreenWithMessage(StartUp::LevelCouldNotLoad);
        return false;
    }
    PlayerSpawning::CreatePlayerAndSetLift();
    return true;
}

Routine GameFlowManager::dispatchGameRestarted()
{
    co_await EndOfFrame();
    if (GameModeManager::ShowLoadingScreen())
        GameUIRoot::Instance()->LoadingScreen->Hide();
    _isAsyncLoadingInProgress = false;
    DispatchEvent(GlobalEvents::GameRestarted);
}

// --- Restarting ---

void GameFlowManager::ResetGameDataToStart()
{
    using Mode = GameModeManager;
    CloneManager::Instance()->ResetData();
    ChallengeManager::Instance()->ResetChallengeAttemptData();
    UpgradeManager::Instance()->ResetPlayerUpgrades(0);
    LevelManager::Instance()->ResetCurrentLevelToStart();
    GameDataManager& run = *GameDataManager::Instance();
    run.SetTwitchNumClones(0);
    if (Mode::IsStoryChapter4() || (Mode::IsChallenge() && !Mode::ConsciousnessTransferToKillerEnabled()))
        run.SetEnemyTypeOfTransferTarget(EnemyType::None);
}

bool GameFlowManager::DoesStoryGoOnWithNewChapter()
{
    // Lists and runs depend on the mode, and this is for the title screen.
    const GameMode present = std::exchange(_gameMode, GameMode::Story);
    const bool isBehind = LevelManager::Instance()->IsRunBehindStory();
    _gameMode = present;
    return isBehind;
}

void GameFlowManager::ResetGameToStart(bool resetIsFromLoss)
{
    if (GameModeManager::IsLevelPlaytest())
        GameDataManager::Instance()->CreateSingleLevelTemporaryGameData();
    else if (!resetIsFromLoss || GameModeManager::ShouldResetGameDataOnLoss())
        ResetGameDataToStart();
    CleanUpLevelObjects();
}

void GameFlowManager::CleanUpLevelObjects()
{
    _gameStart.Stop();
    _round.Abandon();
    CharacterTracker::Instance()->DestroyExistingPlayer();
    PlayerAllyManager::Instance()->DestroyAllPlayerAllies();
    LevelManager::Instance()->CleanUpLevelThisFrame();
    ProjectileManager::Instance()->DestroyAllProjectiles();
    ReturnToElevatorManager::Instance()->StopReturnSpeech();
    GarbageManager::Instance()->ResetGarbageDoors();
    GarbageManager::Instance()->DestroyAllGarbage();
    CutSceneManager::Instance()->HideCutsceneObjects();
    ArenaLiftManager::Instance()->SetToUpgradeRoom();
}

void GameFlowManager::ResetGameAndSpawnHuman(bool resetIsFromLoss)
{
    // The dead player's camera stays until the new robot has its own. Otherwise, the screen would be black meanwhile.
    if (!loadsBehindAScreen())
        for (TemporaryPlayerCamera* camera : App::Current().World.All<TemporaryPlayerCamera>())
            camera->Self().SetParent(nullptr);
    ResetGameToStart(resetIsFromLoss);
    if (GameModeManager::UsesChallengeExtraClones())
        GameDataManager::Instance()->SetNumClones(ChallengeManager::Instance()->GetChallengeStartClones());
    _isAsyncLoadingInProgress = loadsBehindAScreen();
    if (_isAsyncLoadingInProgress)
        GameUIRoot::Instance()->ChapterLoadingScreen->Show();
    _gameStart = Start(_isAsyncLoadingInProgress ? spawnLevelAsyncAndStart(true) : waitThenRestart());
}

Routine GameFlowManager::waitThenRestart()
{
    co_await EndOfFrame();
    co_await readLevelAhead();
    LevelManager::Instance()->SpawnCurrentLevelNow();
    if (!placePlayerInLevel())
        co_return;
    cleanupAfterRestart();
    co_await dispatchGameRestarted();
}

void GameFlowManager::cleanupAfterRestart()
{
    InputManager::Instance()->SetCursorEnabled(false);
    GameUIRoot& panels = *GameUIRoot::Instance();
    panels.EscMenu->Hide();
    panels.SettingsMenu->Hide();
    panels.WinLoseDialog->Hide();
    panels.UpgradeUI->Hide();
    HideTitleScreen(true);
    DispatchEvent(GlobalEvents::GameRestarted);
}

void GameFlowManager::ResetMetagameProgress()
{
    MetagameProgressManager::Instance()->ResetProgress();
    SettingsManager::Instance()->ResetData(); // shows the tutorials again
    if (!IsOnTitleScreen())
    {
        // From chapter 4 on, the player has an enemy's body.
        GameDataManager::Instance()->SetEnemyTypeOfTransferTarget(EnemyType::None);
        return ResetGameAndSpawnHuman(false);
    }
    // No game is running, so this resets the saved story run.
    const GameMode present = std::exchange(_gameMode, GameMode::Story);
    ResetGameDataToStart();
    _gameMode = present;
}

} // namespace tarnwick
