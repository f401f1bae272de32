#include "editor/screen/ChangeLevelLosePlaytestDialog.h"
#include "core/foundation/GlobalEventManager.h"
#include "level/document/LevelEditorDataManager.h"

namespace tarnwick
{

void ChangeLevelLosePlaytestDialog::Describe(TypeOf<ChangeLevelLosePlaytestDialog>& type)
{
    type.Base<GamePanel>();
    type.Method("OnYesMakeChangesClicked", &ChangeLevelLosePlaytestDialog::OnYesMakeChangesClicked);
    type.Method("OnUndoChangesClicked", &ChangeLevelLosePlaytestDialog::OnUndoChangesClicked);
}

void ChangeLevelLosePlaytestDialog::setOpen(bool isOpen)
{
    Self().SetActive(isOpen);
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

void ChangeLevelLosePlaytestDialog::OnYesMakeChangesClicked()
{
    LevelEditorDataManager::Instance()->SaveLevel();
    Hide();
}

void ChangeLevelLosePlaytestDialog::OnUndoChangesClicked()
{
    LevelEditorDataManager::Instance()->LoadLastLevelOrCreateDefault();
    Hide();
}

} // namespace tarnwick
