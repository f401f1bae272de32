#include "ui/editor/VictoryScreen.h"

#include "ai/CharacterTracker.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "robot/character/FirstPersonMover.h"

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
}

void VictoryScreen::OnMainMenuClicked() { SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu(); }

void VictoryScreen::OnContinuePlayingClicked()
{
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->DisableCinematicCameraRotation();
    Hide();
}

} // namespace tarnwick
