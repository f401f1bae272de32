/*
 * Brings the scene's managers up in a fixed order, answers questions about the game mode, starts
 * endless games and puts the player's robot into the world. OnStarted runs the whole start-up and
 * then announces it through a global event, so listeners find the managers initialised. Starting a
 * mode stores it first and then goes through the server starter, because spawning a player is
 * refused anywhere but on the server. Spawning works on the session's entity and leaves the main
 * player with CharacterTracker.
 */
#include "flow/GameFlowManager.h"
#include "ai/CharacterTracker.h"
#include "ai/HumanFactsManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/ChallengeManager.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/SingleplayerServerStarter.h"
#include "net/schema/EntityTemplateTable.h"
#include "robot/body/SeveredVolumeGenerator.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterAnimationManager.h"
#include "robot/model/CharacterModel.h"
#include "ui/GameUIRoot.h"
#include "ui/SaveDataResetDialog.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
/// Scenes for trying something out have only those that they need.
template <class Manager>
void initialize()
{
    // Instance() is null where the scene lacks the manager, and its step is then skipped.
    if (Manager* manager = Manager::Instance())
        manager->Initialize();
}

// The order of the calls is the order of start-up: a manager can rely on those above it, not on
// those below.
void initializeManagers()
{
    NotYet(); // those that are still to come have their places among these
    initialize<InputManager>();
    if (GameUIRoot* root = GameUIRoot::Instance())
        root->InitializeUI();
    initialize<SettingsManager>();
    initialize<LocalizationManager>();
    initialize<HumanFactsManager>();
    initialize<GameDataManager>();
    initialize<MetagameProgressManager>();
    initialize<UpgradeManager>();
    // Bindings are handled only when the input manager has a store for them. Loading comes before
    // migrating, so the migration finds the loaded settings.
    if (InputManager* input = InputManager::Instance(); input && input->BindingDataStore)
    {
        input->LoadControllerSettings();
        input->MigrateInputMappings();
    }
    initialize<AudioManager>();
    initialize<CharacterAnimationManager>();
    initialize<SeveredVolumeGenerator>();

    DataRepository* store = DataRepository::Instance();
    // The dialog needs both the UI root and the store, and is shown only when the list has
    // entries. Start-up does not wait for an answer.
    if (GameUIRoot* root = GameUIRoot::Instance(); root && store)
        if (const auto& corrupt = store->GetLoadedDataCorruptWithNoRecovery(); !corrupt.empty())
            root->SaveDataResetDialog->Show(corrupt);
    // Comes after GameDataManager's own Initialize, and runs whether or not the dialog was shown.
    if (GameDataManager* runs = GameDataManager::Instance())
        runs->RepairAnyMissingFields();
}

} // namespace

void GameFlowManager::Describe(TypeOf<GameFlowManager>& type)
{
    type.Field("PlayerTemplate", &GameFlowManager::PlayerTemplate);
    type.Field("StartRoomSpawnPoint", &GameFlowManager::StartRoomSpawnPoint);
}

// The class name in front of these three calls is needed: without it each method would find itself
// and recurse without end.
bool GameFlowManager::TimeScaleChangesAllowed() const { return GameModeManager::TimeScaleChangesAllowed(); }
bool GameFlowManager::UseChapter3CombatMusic() const { return GameModeManager::UseChapter3CombatMusic(); }
bool GameFlowManager::ShouldUpdateVoxelMeshes() const { return GameModeManager::ShouldUpdateVoxelMeshes(); }

void GameFlowManager::OnStarted()
{
    initializeManagers();
    // Sent last, since a listener may use any manager initialised above.
    DispatchEvent(GlobalEvents::GameInitializtionCompleted);
}

void GameFlowManager::StartEndlessModeGame()
{
    NotYet();
    SetGameMode(GameMode::Endless);
    // The music is handed over as a callback, which leaves its moment to the server starter. The
    // lambda captures nothing, so it holds no pointer to this manager.
    SingleplayerServerStarter::Instance()->StartServerThenCall([] { AudioManager::Instance()->PlayCombatMusic(); });
}

// Returns a reference into what the current App keeps, so callers assign through it and the value
// does not depend on an instance of this manager.
bool& GameFlowManager::ShouldUseAsyncLoading() { return App::Current().Kept<bool>(); }
Signal<>& GameFlowManager::OnTitleScreenInitializeFinished() { return App::Current().Kept<Signal<>>(); }
bool GameFlowManager::IsGameModeEndlessChallenge() const
{
    // The mode is tested first, so ChallengeManager need not exist outside a challenge; within one
    // its instance is used without a null check.
    return GameModeManager::IsChallenge() && ChallengeManager::Instance()->IsCurrentChallengeEndless();
}
bool GameFlowManager::IsGameModeChallengeWithCustomLevels() const
{
    // The other half of the challenges. An endless challenge gives false here and true above;
    // outside a challenge both give false.
    return GameModeManager::IsChallenge() && !IsGameModeEndlessChallenge();
}
void GameFlowManager::ResetForTitleScreen() { NotYet(); }
void GameFlowManager::ShowTitleScreen() { NotYet(); }
void GameFlowManager::SwapOutTitleScreenLevel() { NotYet(); }
void GameFlowManager::HideTitleScreen(bool) { NotYet(); }
bool GameFlowManager::IsOnTitleScreen() const
{
    NotYet();
    return {};
}
bool GameFlowManager::IsInMainMenu() const
{
    NotYet();
    return {};
}
bool GameFlowManager::IsOnCreditsScreen() const
{
    NotYet();
    return {};
}
bool GameFlowManager::IsOnEulaScreen() const
{
    NotYet();
    return {};
}
void GameFlowManager::StartStoryModeGame(bool) { NotYet(); }
void GameFlowManager::StartChallengeGame(bool) { NotYet(); }
void GameFlowManager::StartLevelEditorPlaytestGame() { NotYet(); }
void GameFlowManager::StartTwitchModeGame() { NotYet(); }
void GameFlowManager::StartLevelEditorMode() { NotYet(); }
void GameFlowManager::StartConnectingToMultiplayerGame(GameMode) { NotYet(); }
void GameFlowManager::StartMultiplayerGameAsServer() { NotYet(); }
void GameFlowManager::LoadGameplaySceneAndStartStoryMode() { NotYet(); }
void GameFlowManager::SpawnPlayerAllyWithMidnTransfer(const Object&) { NotYet(); }
void GameFlowManager::ResetGameDataToStart() { NotYet(); }
void GameFlowManager::ResetGameToStart(bool) { NotYet(); }
void GameFlowManager::CleanUpLevelObjects() { NotYet(); }
void GameFlowManager::ResetGameAndSpawnHuman(bool) { NotYet(); }
void GameFlowManager::ResetMetagameProgress() { NotYet(); }
void GameFlowManager::PlayCurrentLevelIntroSpeech(float) { NotYet(); }
void GameFlowManager::PlayVictorySound(bool) { NotYet(); }
void GameFlowManager::ShowChallengeDefeatedUIAndMarkItComplete() { NotYet(); }
void GameFlowManager::StopAllSawblades() { NotYet(); }

FirstPersonMover* GameFlowManager::SpawnPlayer(const Object& spawnPoint, bool destroyConstructionProps,
                                               bool assignMainPlayer, const Colour&, const CharacterModel* model)
{
    NotYet();
    return SpawnPlayer(spawnPoint, destroyConstructionProps, assignMainPlayer, model);
}

// Returns null when not on the server, so callers must check the result. Otherwise the robot comes
// back with its model made and its camera on.
FirstPersonMover* GameFlowManager::SpawnPlayer(const Object& spawnPoint, bool destroyConstructionProps,
                                               bool assignMainPlayer, const CharacterModel*)
{
    Session& session = TheSession();
    if (!session.IsServer())
    {
        TheLog().Error("Only the server may spawn players!");
        return nullptr;
    }
    Entity& entity =
        session.Instantiate(EntityTemplateTable::Mech_Player, Placement(spawnPoint.Position(), spawnPoint.Rotation()));
    // Dereferenced at once: the Mech_Player template must carry a FirstPersonMover.
    FirstPersonMover& player = *entity.Find<FirstPersonMover>();
    if (assignMainPlayer)
    {
        CharacterTracker::Instance()->SetPlayer(&player);
        // With assignMainPlayer the tracker learns of the robot in either case, but control is
        // taken here only outside multiplayer. Without it, neither happens.
        if (!GameModeManager::IsMultiplayer())
            entity.TakeControl();
    }
    // Must come before the props are removed, as GetCharacterModel() is dereferenced there without
    // a check.
    player.CreateCharacterModel(*player.CharacterModelTemplate);
    if (destroyConstructionProps)
        player.GetCharacterModel()->DestroyConstructionProps();
    player.SetPlayerCameraEnabled(true);
    return &player;
}

} // namespace tarnwick
