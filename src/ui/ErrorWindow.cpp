#include "ui/ErrorWindow.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/ui/Selectable.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "twitch/VersionNumberManager.h"

namespace tarnwick
{

namespace
{
/// An error can occur at any time, even before these managers exist or after they are gone.
std::string whereTheGameIs()
{
    std::string context;
    auto add = [&](const std::string& part) { context += part.empty() ? "" : part + " | "; };
    if (const VersionNumberManager* version = VersionNumberManager::Instance())
        add(version->GetVersionString());
    if (const LevelManager* levels = LevelManager::Instance())
        add(levels->GetLastSpawnedLevelID());
    if (const ArenaLiftManager* lift = ArenaLiftManager::Instance())
        add(EnumName(lift->GetLiftTarget()));
    const GameFlowManager* flow = GameFlowManager::Instance();
    return flow ? context + EnumName(flow->GetCurrentGameMode()) : context;
}
} // namespace

void ErrorWindow::Describe(TypeOf<ErrorWindow>& type)
{
    type.Field("StackTraceLabel", &ErrorWindow::StackTraceLabel);
    type.Field("ContextInfoLabel", &ErrorWindow::ContextInfoLabel);
    type.Field("StackTraceWindow", &ErrorWindow::StackTraceWindow);
    type.Method("OnExitClicked", &ErrorWindow::OnExitClicked);
}

void ErrorWindow::Show(const std::string& errorMessage)
{
    Self().SetActive(true);
    StackTraceWindow->SetActive(GameVersionManager::IsEditorBuild() || !GameVersionManager::IsConsoleBuild());
    StackTraceLabel->SetText(errorMessage);

    ContextInfoLabel->SetText(whereTheGameIs());

    Start(offerExit());
}

Routine ErrorWindow::offerExit()
{
    // Until then, no key or controller can reach the button. They were meant for what the player was doing.
    constexpr double secondsToNotice = 1;
    co_await RealSeconds(secondsToNotice);
    if (Selectable* exit = FindBelow<Selectable>())
    {
        exit->TakesFirstFocus = true;
        exit->Select();
    }
}

void ErrorWindow::InitializeUI()
{
    if (const ErrorManager* errors = ErrorManager::Instance(); !errors || !errors->HasCrashed())
        Hide();
}

void ErrorWindow::OnExitClicked()
{
    // The player cannot leave in any other way, and the level is rarely the cause of the error.
    if (LevelEditorDataManager* levels = LevelEditorDataManager::Instance())
        App::Current().World.Guard(*this, "SaveLevelIfChanged", [&] { levels->SaveLevelIfChanged(); });
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    Hide();
}

} // namespace tarnwick
