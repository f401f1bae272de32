#pragma once
#include "core/audio/AudioClipDefinition.h"
#include "core/foundation/GameRules.h"
#include "core/foundation/Singleton.h"
#include "engine/base/Colour.h"
#include "flow/run/PlayerSpawning.h"
#include "flow/run/RoundLoop.h"
#include "net/schema/GameMode.h"

namespace tarnwick
{

class CharacterModel;
class FirstPersonMover;

/// Controls the course of a game: initialises all managers, shows the title screen, starts the game modes and restarts
/// runs. Its RoundLoop decides what happens within a run; flow/run contains that and the rest of its implementation. In
/// a scene without a StartRoomSpawnPoint it only initialises the managers.
class GameFlowManager : public Singleton<GameFlowManager, GameRules>
{
public:
    /// Starts after all other managers of the scene.
    static constexpr int StartStage = 10;

    /// When the player's mind moves into another robot, that robot gets its speed and upgrades from this one.
    Ref<FirstPersonMover> PlayerTemplate;
    /// Where a new run starts, and where a saved one continues.
    Ref<Object> StartRoomSpawnPoint, UpgradeRoomSpawnPoint;
    AudioClipDefinition TitleScreenMusic;
    /// In seconds.
    float CommentatorDelayAfterRoundEnd = 0, AnnouncerDelayAfterRoundEnd = 0, VictoryMusicDelayAfterRoundEnd = 0;

    static void Describe(TypeOf<GameFlowManager>& type);
    /// If true, large levels are loaded behind a loading screen. The value outlives the scene, because the next scene
    /// needs it.
    static bool& ShouldUseAsyncLoading();
    /// Fires when the title screen is ready.
    static Signal<>& OnTitleScreenInitializeFinished();

    // The current game mode.
    GameMode GetCurrentGameMode() const { return _gameMode; }
    /// Must come first whenever a game starts.
    void SetGameMode(GameMode gameMode) { _gameMode = gameMode; }
    bool IsStoryMode() const { return _gameMode == GameMode::Story; }
    bool IsInEditorMode() const override { return _gameMode == GameMode::LevelEditor; }
    bool IsGameModeEndlessChallenge() const;
    bool IsGameModeChallengeWithCustomLevels() const;
    /// True while the level is loading behind a loading screen. Robots stand still meanwhile.
    bool IsAsyncLoadingInProgress() const { return _isAsyncLoadingInProgress; }

    // The title screen.
    void ResetForTitleScreen();
    void ShowTitleScreen();
    /// Replaces the level behind the title screen. Does nothing while the previous replacement is still loading.
    void SwapOutTitleScreenLevel();
    void HideTitleScreen(bool showPlayerUIStuff);
    bool IsFirstTimeSeeingTitleScreen() const { return _isFirstTimeSeeingTitleScreen; }
    bool IsOnTitleScreen() const;
    bool IsInMainMenu() const;
    bool IsOnCreditsScreen() const;
    bool IsOnEulaScreen() const;

    // Starting games. Single-player games continue the saved run and dispatch "GameRestarted" at the end. If a start
    // fails, the player returns to the title screen and gets a message.
    void StartStoryModeGame(bool resetData);
    void StartEndlessModeGame();
    void StartChallengeGame(bool resetGameData);
    void StartLevelEditorPlaytestGame();
    void StartTwitchModeGame();
    void StartLevelEditorMode();
    void StartConnectingToMultiplayerGame(GameMode gameMode);
    /// Starts the mode given on the command line.
    void StartMultiplayerGameAsServer();
    /// For use within a game.
    void LoadGameplaySceneAndStartStoryMode();

    // Spawning the player's robot. Only works on the server; elsewhere it logs an error and returns null.
    /// Uses the favourite colour of the run's human.
    FirstPersonMover* SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options = {},
                                  const CharacterModel* characterModelTemplateOverride = nullptr);
    FirstPersonMover* SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options,
                                  const Colour& favouriteColor, const CharacterModel* characterModelTemplateOverride);
    void SpawnPlayerAllyWithMidnTransfer(const Object& spawnPoint);

    // Restarting.
    /// Resets the current run.
    void ResetGameDataToStart();
    /// True if the saved story continues with the first level of a chapter, because its run ended with the chapter
    /// before.
    bool DoesStoryGoOnWithNewChapter();
    /// Also resets the run if the mode requires it, and removes the level.
    void ResetGameToStart(bool resetIsFromLoss);
    void CleanUpLevelObjects();
    /// The same, then spawns a new level and a new robot.
    void ResetGameAndSpawnHuman(bool resetIsFromLoss);
    void ResetMetagameProgress();

    // The round; see RoundLoop.
    bool HasRoundStarted() const { return _round.HasStarted(); }
    bool IsInCombat() const { return _round.HasStarted(); }
    bool HasWonRound() const { return _round.IsWon(); }
    /// True from the players' arrival in the arena until their victory. False while a new clone is on its way.
    bool IsFightGoingOn() const { return HasRoundStarted() && !HasWonRound(); }
    /// True while hazards may harm or move robots. They rest between fights in the arena, because the enemies of the
    /// next level are already waiting there. Levels without the arena have no such pause.
    bool AreHazardsOn() const;
    /// True if the player has died in this level and a clone was available.
    bool HasPlayerDied() const { return _round.HasPlayerDied(); }
    bool IsWaitingToSpawnClone() const { return _round.IsWaitingToSpawnClone(); }
    /// True if no body is left in which the player could continue.
    bool HasLostRound() const { return _round.IsLost(); }
    /// Call it if the clone that the dead player was waiting for has died too. The player has then lost.
    void OnNoCloneLeftToActivate() { _round.OnNoCloneLeft(); }
    void StartCombat() { _round.StartCombat(); }
    void SetRoundNotStarted() { _round.SetNotStarted(); }
    void ResetArenaGameStateBooleans() { _round.Reset(); }
    /// Can be called at any time.
    void RefreshIsLevelWon() { _round.RefreshIsLevelWon(); }
    void OnAllPlayersInLiftThatsNotMoving() { _round.OnAllPlayersInStandingLift(); }
    void OnAnyoneIsInLiftThatsNotMoving() { _round.OnAnyoneInStandingLift(); }
    void OnLiftArrived() { _round.OnLiftArrived(); }
    void SetHasRoundStartedFromNetworkUpdate(bool value) { _round.FollowServerStarted(value); }
    void SetHasWonLevelFromNetworkUpdate(bool value) { _round.FollowServerWon(value); }
    void PlayCurrentLevelIntroSpeech(float delayBeforeStart);
    void PlayVictorySound(bool announceVictory);
    void ShowChallengeDefeatedUIAndMarkItComplete();
    void StopAllSawblades();

    void OnStarted() override;

private:
    // Implement GameRules for the ground layer. The game itself uses GameModeManager.
    bool TimeScaleChangesAllowed() const override;
    bool UseChapter3CombatMusic() const override;
    bool ShouldUpdateVoxelMeshes() const override;

    void startWhatWasAskedFor();
    Routine showTitleScreenCamera();
    Routine swapInTitleScreenLevel();
    void clearTitleScreenAway(bool showPlayerUIStuff);
    void startSingplayerGameFromTitleScreen();
    Routine spawnLevelAsyncAndStart(bool isRestart);
    bool placePlayerInLevel();
    Routine waitThenRestart();
    Routine dispatchGameRestarted();
    void cleanupAfterRestart();

    RoundLoop _round{*this};
    GameMode _gameMode = GameMode::None;
    bool _isFirstTimeSeeingTitleScreen = false;
    bool _isAsyncLoadingInProgress = false;
    Running _titleScreenCamera, _titleScreenSwap, _gameStart;
};

} // namespace tarnwick
