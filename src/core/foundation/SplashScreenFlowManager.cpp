/*
 * Drives the save data panel and the step from the logo to the gameplay scene. OnFrame opens the
 * panel, whose buttons go on directly or pass through a confirmation and resetAndGoToNextScene;
 * both ways end in GoToNextScene unless the reset fails. That loads the scene in the background,
 * but if a session is still up it leaves the session first, and onShutDownComplete does the
 * loading. _isDisconnectingFromTavrin links these two halves and keeps the panel from opening in
 * between.
 */
#include "core/foundation/SplashScreenFlowManager.h"
#include "core/persistence/DataRepository.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"

namespace tarnwick
{

namespace
{
// Kept by the App and not by a component, so a wish made in the previous scene is still there when
// this one starts.
struct SaveDataWish
{
    bool IsOpen = false;
};
} // namespace

void SplashScreenFlowManager::Describe(TypeOf<SplashScreenFlowManager>& type)
{
    using T = SplashScreenFlowManager;
    type.Field("GameplaySceneName", &T::GameplaySceneName);
    type.Field("SaveDataLabel", &T::SaveDataLabel);
    type.Field("SaveDataManagementGroup", &T::SaveDataManagementGroup);
    type.Field("ReallySureText", &T::ReallySureText);
    type.Field("EditorReallySureText", &T::EditorReallySureText);
    type.Field("GoToNextSceneButton", &T::GoToNextSceneButton);
    type.Field("ResetDataButton", &T::ResetDataButton);
    type.Field("ResetDataButtonConfirm", &T::ResetDataButtonConfirm);
    type.Field("ResetLevelEditorDataButton", &T::ResetLevelEditorDataButton);
    type.Field("ResetLevelEditorDataButtonConfirm", &T::ResetLevelEditorDataButtonConfirm);
    type.Method("GoToNextScene", &T::GoToNextScene);
    type.Method("ChangeToResetConfirmationUI", &T::ChangeToResetConfirmationUI);
    type.Method("ChangeToLevelEditorResetConfirmationUI", &T::ChangeToLevelEditorResetConfirmationUI);
    type.Method("ResetAllSaveDataAndGoToNextScene", &T::ResetAllSaveDataAndGoToNextScene);
    type.Method("ResetAllLevelEditorSaveDataAndGoToNextScene", &T::ResetAllLevelEditorSaveDataAndGoToNextScene);
}

void SplashScreenFlowManager::OnCreated()
{
    Singleton::OnCreated();
    hideSaveDataManagementUI();
    if (TheSession().IsConnected() || TheSession().IsRunning())
        TheLog().Error(std::string(ArrivedWithSessionRunning));
}

bool& SplashScreenFlowManager::WantsSaveDataManagement() { return App::Current().Kept<SaveDataWish>().IsOpen; }

void SplashScreenFlowManager::OnStarted()
{
    _textOf.Load();
    // The text of each label serves as the key for its translation, so this must run only once: a
    // second pass would look up translated text.
    for (Label* label : SaveDataManagementGroup->AllBelow<Label>(Look::Everywhere))
        label->Text = _textOf(label->Text);
}

void SplashScreenFlowManager::OnFrame()
{
    // The wish is read and cleared in one step, so it opens the panel once and not in every frame.
    const bool isWanted =
        std::exchange(WantsSaveDataManagement(), false) || App::Current().Get<Input>().WentDown(Key::S);
    if (_isDisconnectingFromTavrin || !isWanted)
        return;
    // Stays set for the rest of this scene, so the animation's last event no longer moves on by
    // itself.
    _isPausedForSaveDataManagement = true;
    showSaveDataManagementUI();
}

// Puts the panel back to its first step whatever it showed before. This also makes it fit for use
// after a failed reset, when a confirm button was showing.
void SplashScreenFlowManager::showSaveDataManagementUI()
{
    SaveDataManagementGroup->SetActive(true);
    GoToNextSceneButton->Self().SetActive(true);
    SaveDataLabel->Self().SetActive(true);
    ResetDataButton->Self().SetActive(true);
    ResetLevelEditorDataButton->Self().SetActive(true);
    ReallySureText->SetActive(false);
    EditorReallySureText->SetActive(false);
    ResetDataButtonConfirm->Self().SetActive(false);
    ResetLevelEditorDataButtonConfirm->Self().SetActive(false);
    SaveDataLabel->SetText(_textOf("saveDataFolder") + " " + DataRepository::Instance()->GetRootDataPath());
    GoToNextSceneButton->Select();
}

void SplashScreenFlowManager::ChangeToResetConfirmationUI()
{
    ResetDataButton->Self().SetActive(false);
    ResetDataButtonConfirm->Self().SetActive(true);
    ReallySureText->SetActive(true);
    GoToNextSceneButton->Select(); // the pressed button is now hidden
}

void SplashScreenFlowManager::ChangeToLevelEditorResetConfirmationUI()
{
    ResetLevelEditorDataButton->Self().SetActive(false);
    ResetLevelEditorDataButtonConfirm->Self().SetActive(true);
    EditorReallySureText->SetActive(true);
    GoToNextSceneButton->Select();
}

void SplashScreenFlowManager::ResetAllSaveDataAndGoToNextScene()
{
    resetAndGoToNextScene([] { DataRepository::Instance()->ResetAllSaveData(); });
}

void SplashScreenFlowManager::ResetAllLevelEditorSaveDataAndGoToNextScene()
{
    resetAndGoToNextScene(resetAllLevelEditorSaveData);
}

void SplashScreenFlowManager::resetAllLevelEditorSaveData()
{
    // If the player has never opened the editor, neither folder exists and there is nothing to delete.
    std::string root = DataRepository::Instance()->GetRootDataPath();
    // Only files that match these two patterns are deleted from LevelEditorData, while
    // LevelEditorLevels is deleted by its own path.
    for (const char* pattern : {"*.json", "*.json.bak"})
        for (const std::string& file : Files::List(root + "/LevelEditorData", pattern))
            Files::Delete(file);
    Files::Delete(root + "/LevelEditorLevels");
}

void SplashScreenFlowManager::resetAndGoToNextScene(void (*reset)())
{
    try
    {
        reset();
    }
    catch (const std::runtime_error& error)
    {
        // Going on would suggest that the data has been deleted.
        TheLog().Warning(error.what());
        // Must come before the message, because showing the panel writes the folder path into the
        // same label.
        showSaveDataManagementUI();
        SaveDataLabel->SetText(_textOf("dataNotDeleted") + "\n" + error.what());
        return;
    }
    GoToNextScene();
}

void SplashScreenFlowManager::GoToNextScene()
{
    hideSaveDataManagementUI();
    if (_isDisconnectingFromTavrin)
        return; // the next scene loads when the shutdown has finished
    World& world = App::Current().World;
    Session& session = TheSession();
    if (!session.IsConnected() && !session.IsRunning())
    {
        world.LoadSceneInBackground(GameplaySceneName);
        return;
    }
    // Set before Leave, so that onShutDownComplete finds it even if the shutdown finishes within
    // the call.
    _isDisconnectingFromTavrin = true;
    try
    {
        session.Leave();
    }
    catch (const std::exception&)
    {
        // Leave has failed, so this loads the scene without waiting for a shutdown and then passes
        // the error on.
        world.LoadScene(GameplaySceneName);
        throw;
    }
}

void SplashScreenFlowManager::OnShutdownBegins(Shutdown& shutdown)
{
    shutdown.WhenDone(
        [self = Ref<SplashScreenFlowManager>(this)]
        {
            if (self)
                self->onShutDownComplete();
        });
}

void SplashScreenFlowManager::onShutDownComplete()
{
    // Leads on only if GoToNextScene is waiting. Clearing the flag in the same step keeps a second
    // report from loading the scene again.
    if (std::exchange(_isDisconnectingFromTavrin, false))
        App::Current().World.LoadSceneInBackground(GameplaySceneName);
}

} // namespace tarnwick
