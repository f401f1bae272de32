#include "flow/GameFlowManager.h"
#include "ai/CharacterTracker.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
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

namespace tarnwick
{

namespace
{
/// Scenes for trying something out have only those that they need.
template <class Manager>
void initialize()
{
    if (Manager* manager = Manager::Instance())
        manager->Initialize();
}
} // namespace

void GameFlowManager::Describe(TypeOf<GameFlowManager>& type)
{
    type.Field("StartRoomSpawnPoint", &GameFlowManager::StartRoomSpawnPoint);
}

bool GameFlowManager::TimeScaleChangesAllowed() const { return GameModeManager::TimeScaleChangesAllowed(); }
bool GameFlowManager::UseChapter3CombatMusic() const { return GameModeManager::UseChapter3CombatMusic(); }
bool GameFlowManager::ShouldUpdateVoxelMeshes() const { return GameModeManager::ShouldUpdateVoxelMeshes(); }

void GameFlowManager::OnStarted()
{
    initializeManagers();
    DispatchEvent(GlobalEvents::GameInitializtionCompleted);
    if (StartRoomSpawnPoint && !TheSession().IsRunning())
        SingleplayerServerStarter::Instance()->StartServerThenCall([this] { startGame(); });
}

void GameFlowManager::initializeManagers()
{
    NotYet(); // those that are still to come have their places among these
    initialize<InputManager>();
    initialize<SettingsManager>();
    initialize<LocalizationManager>();
    initialize<GameDataManager>();
    initialize<MetagameProgressManager>();
    if (InputManager* input = InputManager::Instance(); input && input->BindingDataStore)
    {
        input->LoadControllerSettings();
        input->MigrateInputMappings();
    }
    initialize<AudioManager>();
    initialize<CharacterAnimationManager>();
    initialize<SeveredVolumeGenerator>();

    DataRepository* store = DataRepository::Instance();
    if (GameUIRoot* root = GameUIRoot::Instance(); root && store)
        if (const auto& corrupt = store->GetLoadedDataCorruptWithNoRecovery(); !corrupt.empty())
            root->SaveDataResetDialog->Show(corrupt);
    if (GameDataManager* runs = GameDataManager::Instance())
        runs->RepairAnyMissingFields();
}

void GameFlowManager::startGame()
{
    NotYet(); // the title screen, and the start of a mode
    SetGameMode(GameMode::Endless);
    SpawnPlayer(*StartRoomSpawnPoint, true, true);
    if (AudioManager* audio = AudioManager::Instance())
        audio->PlayCombatMusic();
}

FirstPersonMover* GameFlowManager::SpawnPlayer(const Object& spawnPoint, bool destroyConstructionProps,
                                               bool assignMainPlayer)
{
    Session& session = TheSession();
    if (!session.IsServer())
    {
        TheLog().Error("Only the server may spawn players!");
        return nullptr;
    }
    Entity& entity =
        session.Instantiate(EntityTemplateTable::Mech_Player, Placement(spawnPoint.Position(), spawnPoint.Rotation()));
    FirstPersonMover& player = *entity.Find<FirstPersonMover>();
    if (assignMainPlayer)
    {
        CharacterTracker::Instance()->SetPlayer(&player);
        if (!GameModeManager::IsMultiplayer())
            entity.TakeControl();
    }
    player.CreateCharacterModel(*player.CharacterModelTemplate);
    if (destroyConstructionProps)
        player.GetCharacterModel()->DestroyConstructionProps();
    player.SetPlayerCameraEnabled(true);
    return &player;
}

} // namespace tarnwick
