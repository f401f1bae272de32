/*
 * Holds what the victory screens share: an animated entrance, the way to the main menu and the way
 * back into the game. Derived screens call appear from their own Show.
 */
#include "ui/editor/VictoryScreen.h"

#include "ai/CharacterTracker.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/WinLoseDialog.h"

namespace tarnwick
{

void VictoryScreen::Describe(TypeOf<VictoryScreen>& type)
{
    type.Base<GamePanel>();
    type.Method("OnMainMenuClicked", &VictoryScreen::OnMainMenuClicked);
    type.Method("OnContinuePlayingClicked", &VictoryScreen::OnContinuePlayingClicked);
}

void VictoryScreen::appear()
{
    // The object is activated before its animation is started.
    Self().SetActive(true);
    Find<Animator>()->Play("Intro");
}

void VictoryScreen::OnMainMenuClicked() { SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu(); }

void VictoryScreen::OnContinuePlayingClicked()
{
    // There may be no player robot left, as the winner can die while the screen is open.
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->DisableCinematicCameraRotation();
    Hide();
    if (GameFlowManager::Instance()->HasLostRound()) // the winner has died behind this screen
        GameUIRoot::Instance()->WinLoseDialog->ShowLoss();
}

} // namespace tarnwick
