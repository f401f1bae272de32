#include "ui/story/ChapterEnding.h"

#include "flow/GameFlowManager.h"

namespace tarnwick
{

void ChapterEnding::OnMainMenuClicked()
{
    Hide();
    GameFlowManager::Instance()->ResetGameDataToStart();
    GameFlowManager::Instance()->LoadGameplaySceneAndStartStoryMode();
}

} // namespace tarnwick
