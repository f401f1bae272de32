/*
 * Lets a playtest that ended in victory return to the level editor, with the intro and the other
 * buttons inherited from VictoryScreen.
 */
#include "ui/editor/PlaytestSuccessScreen.h"

#include "editor/LevelEditorManager.h"

namespace tarnwick
{

void PlaytestSuccessScreen::Describe(TypeOf<PlaytestSuccessScreen>& type)
{
    type.Base<VictoryScreen>();
    type.Method("OnBackToLevelEditorClicked", &PlaytestSuccessScreen::OnBackToLevelEditorClicked);
}

void PlaytestSuccessScreen::OnBackToLevelEditorClicked() { LevelEditorManager::GoBackToLevelEditorFromPlaytest(); }

} // namespace tarnwick
