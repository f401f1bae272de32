/*
 * Brings up the managers of the gameplay scene in a fixed sequence, and carries one message across
 * a scene change. InitializeManagers goes from input and panels through stored data, online
 * services, progress and sound to the final checks of loaded data. A message takes another path:
 * ReturnToTitleScreenWithMessage leaves a text id in the App and exits, and
 * ShowMessageLeftForTitleScreen collects it in the next scene. Both share MessageForTitleScreen,
 * whose empty id means that nothing is waiting.
 */
#include "flow/run/StartUp.h"
#include "ai/HumanFactsManager.h"
#include "ai/PlayerAllyManager.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizationManager.h"
#include "core/persistence/DataRepository.h"
#include "core/settings/SettingsManager.h"
#include "editor/LevelEditorDialogueManager.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "flow/GameplayAchievementManager.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/light/SkyBoxManager.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerDamageManager.h"
#include "modes/BattleRoyaleCustomGameManager.h"
#include "modes/CoopCustomGameManager.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "online/MultiplayerLoginManager.h"
#include "online/PlayFabPlayerDataManager.h"
#include "online/PlayFabPlayerStatsManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "presentation/arena/ArenaCustomizationManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/body/SeveredVolumeGenerator.h"
#include "robot/model/CharacterAnimationManager.h"
#include "story/CentauriStationCinematicManager.h"
#include "story/CutSceneManager.h"
#include "story/emperor/EmperorArrivalManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/SaveDataResetDialog.h"
#include "ui/menus/MessageMenu.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
// Holds an id and not the finished text, so the translation happens when the message is shown. A
// second id left before then replaces the first.
struct MessageForTitleScreen
{
    std::string TextID;
};

// The fold over the comma operator runs from left to right, so the order of the template arguments
// is the order of initialisation: initialize<DataRepository, SettingsManager>() finishes the
// repository before it looks up the settings. A null Instance() skips that manager and goes on
// with the next.
template <class... Managers>
void initialize()
{
    ((Managers::Instance() ? Managers::Instance()->Initialize() : void()), ...);
}

// Steam builds get the managers and log in here, console builds get the managers only, and other
// builds get neither.
void initializeOnlineServices()
{
    const bool logsInAtOnce = GameVersionManager::IsSteamBuild();
    if (logsInAtOnce || GameVersionManager::IsConsoleBuild())
        initialize<PlayFabPlayerStatsManager, PlayFabPlayerDataManager, PlayfabLevelDownloadManager>();
    // The event follows the login call, and is not sent if there is no login manager.
    if (MultiplayerLoginManager* login = MultiplayerLoginManager::Instance(); login && logsInAtOnce)
    {
        login->AuthorizeWithPlayfab(false);
        DispatchEvent(GlobalEvents::SteamInitializeUpdate);
    }
}
} // namespace

void StartUp::InitializeManagers()
{
    GameUIRoot* panels = GameUIRoot::Instance();
    initialize<InputManager>();
    if (panels)
        panels->InitializeUI();
    initialize<DataRepository, SettingsManager, LocalizationManager>();
    initializeOnlineServices();
    initialize<ChallengeManager, ChallengeEditorDataManager, LevelManager, LevelEditorDialogueManager,
               HumanFactsManager, GameDataManager, MetagameProgressManager, UpgradeManager, EmperorArrivalManager,
               CentauriStationCinematicManager, SkyBoxManager>();
    if (CutSceneManager* cutscenes = CutSceneManager::Instance())
        cutscenes->HideCutsceneObjects();
    initialize<EmoteManager, GameplayAchievementManager>();
    // Runs after DataRepository and SettingsManager have been initialised, not together with
    // InputManager's own Initialize. Without a BindingDataStore, both steps are skipped.
    if (InputManager* input = InputManager::Instance(); input && input->BindingDataStore)
    {
        input->LoadControllerSettings();
        input->MigrateInputMappings();
    }
    initialize<AudioManager, SpeechAudioManager, Multiplayer1v1CustomGameManager, BattleRoyaleCustomGameManager,
               CoopCustomGameManager, TwitchManager, PlayerAllyManager, MultiplayerDamageManager,
               SeveredVolumeGenerator, CharacterAnimationManager>();
    if (ChallengeManager* challenges = ChallengeManager::Instance())
        challenges->EnsureAllChallengesHaveSaveFiles();
    initialize<ArenaCustomizationManager, TwitchExtensionManager>();

    // Needs the repository and the panels from above. An empty list opens no dialog.
    if (DataRepository* store = DataRepository::Instance();
        store && panels && !store->GetLoadedDataCorruptWithNoRecovery().empty())
        panels->SaveDataResetDialog->Show(store->GetLoadedDataCorruptWithNoRecovery());
    if (GameDataManager* runs = GameDataManager::Instance())
        runs->RepairAnyMissingFields();
}

void StartUp::ReturnToTitleScreenWithMessage(const std::string& textID)
{
    // The id must be stored before the exit, because the next scene reads it.
    App::Current().Kept<MessageForTitleScreen>().TextID = textID;
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

void StartUp::ShowMessageLeftForTitleScreen()
{
    // Taking the id also clears it, so a message appears once: after GameCouldNotStart was left,
    // the first call gets "errorGameCouldNotStart", and the next call finds nothing and returns.
    const std::string textID = std::exchange(App::Current().Kept<MessageForTitleScreen>().TextID, {});
    if (textID.empty())
        return;
    // With a message waiting, the scene must contain both a LocalizationManager and a GameUIRoot.
    const LocalizationManager& texts = *LocalizationManager::Instance();
    MessageMenu::Args message;
    message.Title = texts.GetTranslatedString("errorGameStoppedTitle");
    message.Description = texts.GetTranslatedString(textID);
    GameUIRoot::Instance()->MessageMenu->Show(message);
}

} // namespace tarnwick
