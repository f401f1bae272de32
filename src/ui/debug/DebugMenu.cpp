/*
 * Turns button presses into debug actions along two paths. Some act at once in this process,
 * through DebugManager and other managers. The rest go through sendCommand to the match manager,
 * and on the server DebugManager::OnEvent decides about them. Handlers that call Hide close the
 * menu, while the others leave it open for further presses.
 */
#include "ui/debug/DebugMenu.h"

#include "ai/AIController.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/DelegateScheduler.h"
#include "engine/ui/Interface.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerSpectateManager.h"
#include "net/schema/PlayerEvents.h"
#include "robot/character/Character.h"
#include "ui/debug/DebugManager.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
using AdminCommand = BattleRoyaleAdminCommandType;

void sendCommand(AdminCommand command) { MultiplayerMatchManager::Instance()->TryDispatchAdminCommand(command); }
} // namespace

// The strings are the names under which the handlers are registered; renaming a method does not
// change them.
void DebugMenu::Describe(TypeOf<DebugMenu>& type)
{
    using T = DebugMenu;
    type.Base<GamePanel>();
    type.Method("OnKillAllEnemiesClicked", &T::OnKillAllEnemiesClicked);
    type.Method("OnKillPlayerClicked", &T::OnKillPlayerClicked);
    type.Method("OnDisableAllEnemiesClicked", &T::OnDisableAllEnemiesClicked);
    type.Method("OnIncreaseSkillPointsClicked", &T::OnIncreaseSkillPointsClicked);
    type.Method("OnResetDataClicked", &T::OnResetDataClicked);
    type.Method("OnThrowErrorClicked", &T::OnThrowErrorClicked);
    type.Method("OnStartBRMatchClicked", &T::OnStartBRMatchClicked);
    type.Method("OnTurnOnServerDebugLoggingClicked", &T::OnTurnOnServerDebugLoggingClicked);
    type.Method("OnTurnOnSwordCutVisualizationClicked", &T::OnTurnOnSwordCutVisualizationClicked);
    type.Method("OnTurnOffSwordCutVisualizationClicked", &T::OnTurnOffSwordCutVisualizationClicked);
    type.Method("OnMakeOneEnemyBeOnPlayerTeamClicked", &T::OnMakeOneEnemyBeOnPlayerTeamClicked);
    type.Method("OnAdminSpectateClicked", &T::OnAdminSpectateClicked);
    type.Method("OnCrashServerClicked", &T::OnCrashServerClicked);
}

void DebugMenu::Show()
{
    Self().SetActive(true);
    App::Current().Get<Interface>().IgnorePresses(0); // the player has asked for it
}

void DebugMenu::OnKillAllEnemiesClicked()
{
    DebugManager::Instance()->KillAllEnemies();
    Hide();
}

void DebugMenu::OnKillPlayerClicked()
{
    DebugManager::Instance()->KillPlayer();
    Hide();
}

void DebugMenu::OnDisableAllEnemiesClicked()
{
    // Switches off the AI component of living enemies and leaves the rest of the robot as it is.
    // Enemies without such a component are passed over.
    for (const Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
        if (AIController* ai = enemy->Find<AIController>(); ai && enemy->IsAlive())
            ai->SetEnabled(false);
    Hide();
}

// The menu stays open, so that repeated presses can add several points.
void DebugMenu::OnIncreaseSkillPointsClicked() { UpgradeManager::Instance()->IncreaseSkillPoints(); }

void DebugMenu::OnResetDataClicked()
{
    GameFlowManager::Instance()->ResetMetagameProgress();
    Hide();
}

void DebugMenu::OnThrowErrorClicked()
{
    // Closes the menu first, since nothing after the throw would run.
    Self().SetActive(false);
    throw std::runtime_error("this error was requested in the debug menu");
}

void DebugMenu::OnStartBRMatchClicked()
{
    sendCommand(AdminCommand::StartMatch);
    Hide();
}

void DebugMenu::OnTurnOnServerDebugLoggingClicked() { sendCommand(AdminCommand::TurnOnServerLogging); }

void DebugMenu::OnTurnOnSwordCutVisualizationClicked() { sendCommand(AdminCommand::TurnOnSwordVisualization); }

void DebugMenu::OnTurnOffSwordCutVisualizationClicked() { sendCommand(AdminCommand::TurnOffSwordVisualization); }

void DebugMenu::OnMakeOneEnemyBeOnPlayerTeamClicked() { sendCommand(AdminCommand::MakeOneEnemyPlayerTeam); }

void DebugMenu::OnAdminSpectateClicked()
{
    sendCommand(AdminCommand::ForcePlayerToSpectate);
    // Runs after a delay of 1, when the menu is already hidden. The function captures nothing and
    // looks up the manager only then, so it does not depend on this menu.
    DelegateScheduler::Instance()->Schedule([] { MultiplayerSpectateManager::Instance()->EnterSpectatorMode(); }, 1);
    Hide();
}

void DebugMenu::OnCrashServerClicked()
{
    // DebugManager::OnEvent has no case for this command, so a server that receives it keeps
    // running.
    sendCommand(AdminCommand::MakeServerCrash);
    Hide();
}

} // namespace tarnwick
