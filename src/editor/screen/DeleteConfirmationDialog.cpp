#include "editor/screen/DeleteConfirmationDialog.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/timeline/TimelinePropertyNameView.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void DeleteConfirmationDialog::Describe(TypeOf<DeleteConfirmationDialog>& type)
{
    using T = DeleteConfirmationDialog;
    type.Base<GamePanel>();
    type.Field("ActionDescription", &T::ActionDescription);
    type.Method("OnYesDeleteClicked", &T::OnYesDeleteClicked);
    type.Method("OnCancelDeletionClicked", &T::OnCancelDeletionClicked);
}

void DeleteConfirmationDialog::Show(const std::string& actionText, const Callback<>& onConfirmDeleteCallback)
{
    ActionDescription->Text = actionText;
    _onConfirmation = onConfirmDeleteCallback;
    Self().SetActive(true);
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

void DeleteConfirmationDialog::Show(const std::vector<Ref<ObjectPlacedInLevel>>& selectedSceneObjects,
                                    const Callback<>& onConfirmDeleteCallback)
{
    Show(selectedSceneObjects.size() > 1
             ? Format(Translated("deleteConfirmNumItems"), std::to_string(selectedSceneObjects.size()))
             : Format(Translated("editorDeleteOne"), selectedSceneObjects.front()->GetDisplayName()),
         onConfirmDeleteCallback);
}

void DeleteConfirmationDialog::Show(const AnimatedTracks& selectedTracks, const Callback<>& onConfirmDeleteCallback)
{
    const AnimatedPropertyTrack& first = *selectedTracks.front();
    const std::string object = first.IsFolder() || first.GetTargetObject()
                                   ? first.GetObjectDisplayName()
                                   : Translated("editorMissingObject") + " " + std::to_string(first.TargetObjectID);
    Show(selectedTracks.size() > 1 ? Format(Translated("editorDeleteTracks"), std::to_string(selectedTracks.size()))
         : first.IsFolder()
             ? Format(Translated("editorDeleteTrackFolder"), object)
             : Format(Translated("editorDeleteOne"), object + " : " + TimelinePropertyNameView::NameOf(first)),
         onConfirmDeleteCallback);
}

void DeleteConfirmationDialog::Show(const std::vector<LevelFileEntry>& levelFileEntries,
                                    const Callback<>& onConfirmDeleteCallback)
{
    const LevelFileEntry& first = levelFileEntries.front();
    std::string question =
        levelFileEntries.size() > 1
            ? Format(Translated("editorDeleteLevels"), std::to_string(levelFileEntries.size()))
            : Format(Translated(first.IsFolder ? "editorDeleteFolder" : "editorDeleteLevel"), first.GetLevelName());
    const std::string open = LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath();
    if (std::ranges::count(levelFileEntries, LevelFileEntry{open}) > 0)
        question += "\n" + Translated("editorDeletesOpenLevel");
    Show(question, onConfirmDeleteCallback);
}

void DeleteConfirmationDialog::Hide()
{
    _onConfirmation = {};
    GamePanel::Hide();
    DispatchEvent(GlobalEvents::LevelEditorDialogueOpenedOrClosed);
}

void DeleteConfirmationDialog::OnYesDeleteClicked()
{
    const Callback<> confirmed = _onConfirmation;
    Hide(); // first, so that there can be only one answer, whatever follows
    confirmed();
}

} // namespace tarnwick
