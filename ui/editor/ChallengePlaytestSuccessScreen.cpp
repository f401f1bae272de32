/*
 * Registers the screen on top of its base VictoryScreen, with its button handler under a string
 * name; that handler leaves the playtest through a static call.
 */
#include "ui/editor/ChallengePlaytestSuccessScreen.h"

#include "editor/LevelEditorManager.h"

namespace tarnwick
{

void ChallengePlaytestSuccessScreen::Describe(TypeOf<ChallengePlaytestSuccessScreen>& type)
{
    type.Base<VictoryScreen>();
    type.Method("OnBackToLevelEditorClicked", &ChallengePlaytestSuccessScreen::OnBackToLevelEditorClicked);
}

void ChallengePlaytestSuccessScreen::OnBackToLevelEditorClicked()
{
    LevelEditorManager::GoBackToLevelEditorFromPlaytest();
}

} // namespace tarnwick
