#include "ui/editor/VictoryScreen.h"

#include "ai/CharacterTracker.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "flow/GameFlowManager.h"
#include "robot/character/FirstPersonMover.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/WinLoseDialog.h"
#include "ui/widgets/MenuHelpers.h"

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
    Self().SetActive(true);
    Find<Animator>()->Play("Intro");
    std::vector<Ref<Button>> buttons;
    for (Button* button : Self().AllBelow<Button>(Look::Everywhere))
        buttons.emplace_back(button);
    GameUIRoot::Instance()->Start(FocusLater(std::move(buttons), 3)); // photo mode may hide this panel meanwhile
}

void VictoryScreen::OnMainMenuClicked() { SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu(); }

void VictoryScreen::OnContinuePlayingClicked()
{
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->DisableCinematicCameraRotation();
    Hide();
    if (GameFlowManager::Instance()->HasLostRound()) // the winner has died behind this screen
        GameUIRoot::Instance()->WinLoseDialog->ShowLoss();
}

} // namespace tarnwick
