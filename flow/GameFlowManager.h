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

/// Leads through a game: brings all managers up, shows the title screen, starts the modes and restarts a run. What
/// happens within a run is decided by its RoundLoop; see flow/run for that and the rest of its work.
///
/// In a scene without a StartRoomSpawnPoint it brings the managers up and no more.
class GameFlowManager : public Singleton<GameFlowManager, GameRules>
{
public:
    /// When all managers of the scene have started.
    static constexpr int StartStage = 10;

    /// A robot that the player's mind moves into takes its speed and upgrades from this one.
    Ref<FirstPersonMover> PlayerTemplate;
    /// Where a run begins, and where it goes on.
    Ref<Object> StartRoomSpawnPoint, UpgradeRoomSpawnPoint;
    AudioClipDefinition TitleScreenMusic;
    /// Seconds.
    float CommentatorDelayAfterRoundEnd = 0, AnnouncerDelayAfterRoundEnd = 0, VictoryMusicDelayAfterRoundEnd = 0;

    static void Describe(TypeOf<GameFlowManager>& type);
    /// Large levels are loaded behind a screen. Outlives the scene, as the next one does.
    static bool& ShouldUseAsyncLoading();
    /// The title screen says that it is ready.
    static Signal<>& OnTitleScreenInitializeFinished();

    // What is being played.
    GameMode GetCurrentGameMode() const { return _gameMode; }
    /// What every start of a game does first.
    void SetGameMode(GameMode gameMode) { _gameMode = gameMode; }
    bool IsStoryMode() const { return _gameMode == GameMode::Story; }
    bool IsInEditorMode() const override { return _gameMode == GameMode::LevelEditor; }
    bool IsGameModeEndlessChallenge() const;
    bool IsGameModeChallengeWithCustomLevels() const;
    /// Its level is still behind a loading screen: robots stand still.
    bool IsAsyncLoadingInProgress() const { return _isAsyncLoadingInProgress; }

    // The title screen.
    void ResetForTitleScreen();
    void ShowTitleScreen();
    /// Another level behind it. Nothing while the last one is on its way.
    void SwapOutTitleScreenLevel();
    void HideTitleScreen(bool showPlayerUIStuff);
    bool IsFirstTimeSeeingTitleScreen() const { return _isFirstTimeSeeingTitleScreen; }
    bool IsOnTitleScreen() const;
    bool IsInMainMenu() const;
    bool IsOnCreditsScreen() const;
    bool IsOnEulaScreen() const;

    // Starts. Those of a single player go on with the run that was saved, and end in "GameRestarted"; one that fails
    // leads back to the title screen, with a message.
    void StartStoryModeGame(bool resetData);
    void StartEndlessModeGame();
    void StartChallengeGame(bool resetGameData);
    void StartLevelEditorPlaytestGame();
    void StartTwitchModeGame();
    void StartLevelEditorMode();
    void StartConnectingToMultiplayerGame(GameMode gameMode);
    /// Of the mode that the command line names.
    void StartMultiplayerGameAsServer();
    /// From within a game.
    void LoadGameplaySceneAndStartStoryMode();

    // The player's robot. On the server only; elsewhere it is an error, and none comes.
    /// In the favourite colour of the run's human.
    FirstPersonMover* SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options = {},
                                  const CharacterModel* characterModelTemplateOverride = nullptr);
    FirstPersonMover* SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options,
                                  const Colour& favouriteColor, const CharacterModel* characterModelTemplateOverride);
    void SpawnPlayerAllyWithMidnTransfer(const Object& spawnPoint);

    // Beginning anew.
    /// Of the present run.
    void ResetGameDataToStart();
    /// The same where the mode asks for it, and everything is cleared away.
    void ResetGameToStart(bool resetIsFromLoss);
    void CleanUpLevelObjects();
    /// And then a new level and a new robot.
    void ResetGameAndSpawnHuman(bool resetIsFromLoss);
    void ResetMetagameProgress();

    // The round; see RoundLoop.
    bool HasRoundStarted() const { return _round.HasStarted(); }
    bool IsInCombat() const { return _round.HasStarted(); }
    bool HasWonRound() const { return _round.IsWon(); }
    /// In this level, and a clone was waiting.
    bool HasPlayerDied() const { return _round.HasPlayerDied(); }
    bool IsWaitingToSpawnClone() const { return _round.IsWaitingToSpawnClone(); }
    /// Nobody is left in whose body the player could go on.
    bool HasLostRound() const { return _round.IsLost(); }
    /// The clone for which the dead player waited has died too: he has lost after all.
    void OnNoCloneLeftToActivate() { _round.OnNoCloneLeft(); }
    void StartCombat() { _round.StartCombat(); }
    void SetRoundNotStarted() { _round.SetNotStarted(); }
    void ResetArenaGameStateBooleans() { _round.Reset(); }
    /// Harmless at any time.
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
    // For the ground; the game asks GameModeManager.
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
