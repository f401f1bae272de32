#include "flow/GameFlowManager.h"
#include "ai/HumanFactsManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "editor/challenges/WorkshopChallengeManager.h"
#include "flow/GameModeManager.h"
#include "flow/run/PlayerSpawning.h"
#include "flow/run/RoundShow.h"
#include "flow/run/StartUp.h"
#include "level/hazards/SawBlade.h"
#include "online/InviteBridge.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
/// State that one gameplay scene passes on to the next.
struct FlowAcrossScenes
{
    bool ShouldUseAsyncLoading = true;
    bool ShouldStartStoryModeOnLoad = false;
    Signal<> OnTitleScreenInitializeFinished;
};

FlowAcrossScenes& acrossScenes() { return App::Current().Kept<FlowAcrossScenes>(); }

/// Returns false if no match was requested. Takes only the first of several requests; the others wait for the next
/// call.
bool findMatchThatWasAskedFor()
{
    using Matchmaking = MultiplayerMatchmakingManager;
    if (const std::optional<GameRequestType> first = Matchmaking::TakeFirstRequestGivenByHand())
    {
        Matchmaking::Instance()->FindAndJoinMatch({.GameType = *first});
        return true;
    }
    if (const std::optional<GameRequest> again = std::exchange(Matchmaking::PrivateRequestOnLoad(), {}))
    {
        Matchmaking::Instance()->FindAndJoinMatch(*again);
        return true;
    }
    for (const auto& [isAskedFor, type] :
         {std::pair{&Matchmaking::ShouldStartDuelGameOnLoad(), GameRequestType::RandomDuel},
          {&Matchmaking::ShouldStartBattleRoyaleGameOnLoad(), GameRequestType::RandomBattleRoyale},
          {&Matchmaking::ShouldStartEndlessCoopGameOnLoad(), GameRequestType::RandomEndlessCoop}})
        if (std::exchange(*isAskedFor, false))
        {
            Matchmaking::Instance()->FindAndJoinMatch({.GameType = type});
            return true;
        }
    return false;
}
} // namespace

void GameFlowManager::Describe(TypeOf<GameFlowManager>& type)
{
    type.Field("PlayerTemplate", &GameFlowManager::PlayerTemplate);
    type.Field("StartRoomSpawnPoint", &GameFlowManager::StartRoomSpawnPoint);
    type.Field("UpgradeRoomSpawnPoint", &GameFlowManager::UpgradeRoomSpawnPoint);
    type.Field("TitleScreenMusic", &GameFlowManager::TitleScreenMusic);
    type.Field("CommentatorDelayAfterRoundEnd", &GameFlowManager::CommentatorDelayAfterRoundEnd).AtLeast(0);
    type.Field("AnnouncerDelayAfterRoundEnd", &GameFlowManager::AnnouncerDelayAfterRoundEnd).AtLeast(0);
    type.Field("VictoryMusicDelayAfterRoundEnd", &GameFlowManager::VictoryMusicDelayAfterRoundEnd).AtLeast(0);
}

bool& GameFlowManager::ShouldUseAsyncLoading() { return acrossScenes().ShouldUseAsyncLoading; }
Signal<>& GameFlowManager::OnTitleScreenInitializeFinished() { return acrossScenes().OnTitleScreenInitializeFinished; }

bool GameFlowManager::TimeScaleChangesAllowed() const { return GameModeManager::TimeScaleChangesAllowed(); }
bool GameFlowManager::UseChapter3CombatMusic() const { return GameModeManager::UseChapter3CombatMusic(); }
bool GameFlowManager::ShouldUpdateVoxelMeshes() const { return GameModeManager::ShouldUpdateVoxelMeshes(); }

bool GameFlowManager::IsGameModeEndlessChallenge() const
{
    return GameModeManager::IsChallenge() && ChallengeManager::Instance()->IsCurrentChallengeEndless();
}

bool GameFlowManager::IsGameModeChallengeWithCustomLevels() const
{
    return GameModeManager::IsChallenge() && !ChallengeManager::Instance()->IsCurrentChallengeEndless();
}

bool GameFlowManager::AreHazardsOn() const
{
    return IsFightGoingOn() || GameModeManager::IsCurrentLevelHidingTheArena();
}

// --- Start of the scene ---

void GameFlowManager::OnStarted()
{
    if (StartRoomSpawnPoint)
        _round.Listen();
    StartUp::InitializeManagers();
    if (StartRoomSpawnPoint)
    {
        _isFirstTimeSeeingTitleScreen = !SettingsManager::Instance()->HadSettingsDataSaved();
        ResetForTitleScreen();
        startWhatWasAskedFor();
        InviteBridge::Initialize();
    }
    DispatchEvent(GlobalEvents::GameInitializtionCompleted);
}

void GameFlowManager::startWhatWasAskedFor()
{
    if (GameVersionManager::IsMultiplayerServerBuild())
        StartMultiplayerGameAsServer();
    else if (std::exchange(acrossScenes().ShouldStartStoryModeOnLoad, false))
        StartStoryModeGame(false);
    else if (WorkshopChallengeManager::Instance()->HasAfterSceneLoadPlaytest())
        WorkshopChallengeManager::Instance()->StartAfterSceneLoadPlaytest();
    else if (WorkshopLevelManager::Instance()->HasAfterSceneLoadPlaytest())
        WorkshopLevelManager::Instance()->StartAfterSceneLoadPlaytest();
    else if (findMatchThatWasAskedFor())
        return;
    else if (LevelEditorManager::ShouldLaunchLevelEditorFromTitleScreen())
        DelegateScheduler::Instance()->Schedule(this, &GameFlowManager::StartLevelEditorMode, 0.01);
    else
        ShowTitleScreen();
}

void GameFlowManager::LoadGameplaySceneAndStartStoryMode()
{
    acrossScenes().ShouldStartStoryModeOnLoad = true;
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

// --- Implemented in flow/run ---

FirstPersonMover* GameFlowManager::SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options,
                                               const CharacterModel* characterModelTemplateOverride)
{
    return SpawnPlayer(spawnPoint, options, HumanFactsManager::Instance()->GetCurrentColorValue(),
                       characterModelTemplateOverride);
}

FirstPersonMover* GameFlowManager::SpawnPlayer(const Object& spawnPoint, const PlayerSpawnOptions& options,
                                               const Colour& favouriteColor,
                                               const CharacterModel* characterModelTemplateOverride)
{
    return PlayerSpawning::SpawnPlayer(spawnPoint, options, favouriteColor, characterModelTemplateOverride);
}

void GameFlowManager::SpawnPlayerAllyWithMidnTransfer(const Object& spawnPoint)
{
    PlayerSpawning::SpawnAlly(spawnPoint);
}
void GameFlowManager::PlayCurrentLevelIntroSpeech(float delayBeforeStart)
{
    RoundShow::IntroduceLevel(delayBeforeStart);
}
void GameFlowManager::PlayVictorySound(bool announceVictory) { RoundShow::PlayVictorySound(announceVictory); }
void GameFlowManager::ShowChallengeDefeatedUIAndMarkItComplete() { RoundShow::CompleteChallenge(); }

void GameFlowManager::StopAllSawblades()
{
    for (SawBlade* blade : App::Current().World.All<SawBlade>())
        blade->StopWhenReturnedToStart();
}

} // namespace tarnwick
