#include "editor/LevelEditorManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "core/localization/LocalizedStrings.h"
#include "editor/LevelEditorCameraManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "editor/LevelEditorUI.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/publish/LevelPublishDialog.h"
#include "engine/input/Window.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "online/Backend.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
struct EditorAcrossScenes
{
    bool LaunchLevelEditorFromTitleScreen = false;
    /// The latest playtest.
    std::string PlayedLevel;
    int PlayedDifficulty = 0;
};

EditorAcrossScenes& acrossScenes() { return App::Current().Kept<EditorAcrossScenes>(); }
bool& shouldLaunch() { return acrossScenes().LaunchLevelEditorFromTitleScreen; }

/// Selects the difficulty that the author has just playtested.
void chooseDifficultyAgain()
{
    const LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    const EditorAcrossScenes& before = acrossScenes();
    if (before.PlayedLevel == levels.GetCurrentlyEditedLevelPath() &&
        before.PlayedDifficulty < std::ssize(levels.GetCurrentLevelData()->DifficultyConfigurations))
        LevelEditorDifficultyManager::Instance()->SetCurrentDifficultyIndex(before.PlayedDifficulty);
}
} // namespace

bool LevelEditorManager::ShouldLaunchLevelEditorFromTitleScreen() { return shouldLaunch(); }

void LevelEditorManager::Initialize()
{
    shouldLaunch() = false;
    if (Window* window = App::Current().Find<Window>())
        window->QuitAsked.Add({*this, []
                               {
                                   LevelEditorDataManager::Instance()->SaveLevelIfChanged();
                                   LevelEditorUI::Instance()->LevelPublishDialog->Hide(); // also saves its changes
                               }});
    LevelEditorObjectPlacementManager::Instance()->Initialize();
    LevelEditorSelectionManager::Instance()->Initialize();
    LevelEditorAnimationManager::Instance()->Initialize();
    LevelEditorDifficultyManager::Instance()->Initialize();
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    levels.Initialize();
    levels.LoadLastLevelOrCreateDefault();
    chooseDifficultyAgain();
    LevelEditorCameraManager::Instance()->CreateCamera();
    GameUIRoot::Instance()->LevelEditorUI->Show();
    DispatchEvent(GlobalEvents::LevelEditorStarted);
}

void LevelEditorManager::GoToPlaytest(int difficultyIndex)
{
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    levels.SaveLevel();
    const bool isForMatches = levels.GetCurrentLevelData()->LevelType == LevelType::LastBotStanding;
    if (isForMatches && Backend::Address().empty() && MultiplayerMatchmakingManager::ServerGivenByHand().empty())
        return GameUIRoot::Instance()->MessageMenu->Show(
            {.Title = LocalizedStrings::CONNECTION_PROBLEM(), .Description = Translated("playtestNeedsGameService")});
    acrossScenes().PlayedLevel = levels.GetCurrentlyEditedLevelPath();
    acrossScenes().PlayedDifficulty = difficultyIndex;
    LevelEditorFilesManager::Attempt(
        [&]
        {
            WorkshopLevelManager::SetAfterSceneLoadPlaytestPath(
                LevelEditorDataManager::CreateExportedLevelFolder(*levels.GetCurrentLevelData()), difficultyIndex,
                levels.GetCurrentlyEditedLevelPath());
            SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
        });
}

void LevelEditorManager::GoBackToLevelEditorFromPlaytest()
{
    shouldLaunch() = true;
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
