/*
 * Lets selected files be dropped into a folder. OnPointerEnter() registers the target and tints
 * its image, and OnDrop() moves the files and ends the highlight. The saved colour is also the
 * sign that the target is highlighted.
 */
#include "editor/files/LevelFolderDropTarget.h"
#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorSelectionManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Interface.h"

namespace tarnwick
{

void LevelFolderDropTarget::Describe(TypeOf<LevelFolderDropTarget>& type)
{
    using T = LevelFolderDropTarget;
    type.Field("IsTopLevelDirectoryDropTarget", &T::IsTopLevelDirectoryDropTarget);
    type.Field("OnDraggingOverColor", &T::OnDraggingOverColor);
    type.Field("OnDraggingOverImageToChange", &T::OnDraggingOverImageToChange);
}

void LevelFolderDropTarget::OnCreated()
{
    // No row hands an item to this target, so it makes its own.
    if (IsTopLevelDirectoryDropTarget)
        SetItem(std::make_shared<LevelFileEntry>(LevelFileEntry{"", true}));
}

void LevelFolderDropTarget::SetItem(std::shared_ptr<LevelFileEntry> item) { _item = std::move(item); }

LevelFolderDropTarget* LevelFolderDropTarget::GetTopDroppableObject()
{
    const App& app = App::Current();
    // Hits without a target are passed over, so an element drawn above a folder does not hide it.
    for (const Interface::Hit& hit : app.Get<Interface>().At(app.Get<Input>().MousePosition()))
        if (LevelFolderDropTarget* target = hit.Element->Find<LevelFolderDropTarget>())
            return target;
    return nullptr;
}

void LevelFolderDropTarget::OnPointerEnter()
{
    // Entering again while highlighted would save the highlight as the normal colour.
    if (_preDraggingOverColor || LevelEditorSelectionManager::Instance()->GetSelectedFileItems().empty())
        return;
    LevelEditorDraggingManager::Instance()->SetCurrentFolderDropTarget(this);
    _preDraggingOverColor = std::exchange(OnDraggingOverImageToChange->Tint, OnDraggingOverColor);
}

void LevelFolderDropTarget::StopHighlighting()
{
    if (_preDraggingOverColor)
        OnDraggingOverImageToChange->Tint = *_preDraggingOverColor;
    // If the colour stayed set, the next OnPointerEnter() would return at once.
    _preDraggingOverColor.reset();
}

void LevelFolderDropTarget::OnDrop()
{
    if (const auto& selected = LevelEditorSelectionManager::Instance()->GetSelectedFileItems(); !selected.empty())
        LevelEditorFilesManager::Attempt([&]
                                         { LevelEditorFilesManager::Instance()->MoveIntoDirectory(selected, *_item); });
    StopHighlighting();
}

} // namespace tarnwick
