#include "editor/screen/SaveBeforeActionDialog.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

void SaveBeforeActionDialog::Describe(TypeOf<SaveBeforeActionDialog>& type)
{
    using T = SaveBeforeActionDialog;
    type.Base<GamePanel>();
    type.Field("CurrentLevelName", &T::CurrentLevelName);
    type.Method("OnSaveFirstClicked", &T::OnSaveFirstClicked);
    type.Method("OnDiscardChangesClicked", &T::OnDiscardChangesClicked);
    type.Method("OnCancelClicked", &T::OnCancelClicked);
}

void SaveBeforeActionDialog::Show(const std::string& levelName, const Callback<>& onSaveFirstClicked,
                                  const Callback<>& onDiscardChangesClicked)
{
    CurrentLevelName->Text = levelName;
    _onSaveFirstClicked = onSaveFirstClicked;
    _onDiscardChangesClicked = onDiscardChangesClicked;
    Self().SetActive(true);
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

void SaveBeforeActionDialog::Hide()
{
    _onSaveFirstClicked = _onDiscardChangesClicked = {};
    GamePanel::Hide();
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

void SaveBeforeActionDialog::answer(Callback<> chosen)
{
    Hide(); // first, so that there can be only one answer, whatever follows
    chosen();
}

} // namespace tarnwick
