/*
 * Fills the error screen with the message and a line telling where the game stood, then leads the
 * player out to the main menu. Show reads the version, level, lift target and mode anew at each
 * call.
 */
#include "core/foundation/ErrorWindow.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Selectable.h"
#include "flow/RunningGame.h"
#include "twitch/VersionText.h"

namespace tarnwick
{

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

    const RunningGame& game = Neighbour<RunningGame>();
    std::string context;
    // Parts without a value leave no separator behind: version "a", no level and lift target "b"
    // give "a | b | ", followed by the mode.
    for (const std::optional<std::string>& part :
         {Neighbour<VersionText>().GetVersionString(), game.LastSpawnedLevelID(), game.LiftTargetName()})
        if (part)
            context += *part + " | ";
    ContextInfoLabel->SetText(context + game.ModeName().value_or(""));

    // For keys and controllers. Not at once: the jump that the player was about to make would press the button.
    constexpr float secondsToNotice = 1;
    Interface& interface = App::Current().Get<Interface>();
    // Without a Selectable below the window, nothing is selected and the window still shows.
    if (Selectable* exit = FindBelow<Selectable>())
        interface.SelectAfterSeconds(&exit->Self(), secondsToNotice);
}

void ErrorWindow::Hide() { Self().SetActive(false); }

void ErrorWindow::OnExitClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    Hide();
}

} // namespace tarnwick
