#pragma once
#include "core/foundation/Singleton.h"
#include "core/localization/TextsOfLastTime.h"
#include "engine/session/GlobalListener.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

/// The logo screen. It leads to the gameplay scene, unless the player presses S to manage the save data.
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

    /// True if the player pressed the key in the previous scene.
    static bool& WantsSaveDataManagement();
    /// While true, only the panel's buttons lead on.
    bool IsPausedForSaveDataManagement() const { return _isPausedForSaveDataManagement; }
    void GoToNextScene();

    // Called by the panel's buttons. A reset asks for confirmation before it deletes anything. If it fails, the panel
    // shows the error and stays open.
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
