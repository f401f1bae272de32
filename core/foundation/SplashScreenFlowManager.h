#pragma once
#include "core/foundation/Singleton.h"
#include "core/localization/TextsOfLastTime.h"
#include "engine/session/GlobalListener.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

/// The logo screen: leads on to the gameplay scene, unless the player opens the management of save data with the key S.
class SplashScreenFlowManager : public Singleton<SplashScreenFlowManager, GlobalListener>
{
public:
    static constexpr std::string_view ArrivedWithSessionRunning = "Arrived at the logo screen with a session running";

    std::string GameplaySceneName = "Gameplay";
    Ref<Label> SaveDataLabel;
    Ref<Object> SaveDataManagementGroup;
    Ref<Object> ReallySureText, EditorReallySureText;
    Ref<Button> GoToNextSceneButton;
    Ref<Button> ResetDataButton, ResetDataButtonConfirm;
    Ref<Button> ResetLevelEditorDataButton, ResetLevelEditorDataButtonConfirm;

    static void Describe(TypeOf<SplashScreenFlowManager>& type);
    void OnCreated() override;
    void OnStarted() override;
    void OnFrame() override;
    void OnShutdownBegins(Shutdown& shutdown) override;

    /// The key was pressed in the scene before this one.
    static bool& WantsSaveDataManagement();
    /// From then on only the panel's buttons lead further.
    bool IsPausedForSaveDataManagement() const { return _isPausedForSaveDataManagement; }
    void GoToNextScene();

    // The panel's buttons: a reset asks once more before it deletes. One that fails says so, and the panel stays.
    void ChangeToResetConfirmationUI();
    void ChangeToLevelEditorResetConfirmationUI();
    void ResetAllSaveDataAndGoToNextScene();
    void ResetAllLevelEditorSaveDataAndGoToNextScene();

private:
    void showSaveDataManagementUI();
    void hideSaveDataManagementUI() { SaveDataManagementGroup->SetActive(false); }
    static void resetAllLevelEditorSaveData();
    void resetAndGoToNextScene(void (*reset)());
    void onShutDownComplete();

    TextsOfLastTime _textOf;
    bool _isPausedForSaveDataManagement = false;
    bool _isDisconnectingFromTavrin = false;
};

} // namespace tarnwick
