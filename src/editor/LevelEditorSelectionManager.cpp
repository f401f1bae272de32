/*
 * Tracks which library item and which files are selected, and tells listeners through
 * LevelEditorSelectionChanged. Pressing a row changes the selection at once and informs the
 * dragging manager unless the multi-select key is held. Releasing it may then narrow several files
 * down to one, provided no drag is going on. A change to the file tree clears both selections.
 */
#include "editor/LevelEditorSelectionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "editor/LevelEditorDraggingManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "level/objects/LevelObjectEntry.h"

namespace tarnwick
{

void LevelEditorSelectionManager::Initialize()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorFileTreeChanged, this,
                                                     &LevelEditorSelectionManager::ClearFileAndLibrarySelections);
}

void LevelEditorSelectionManager::ClearFileAndLibrarySelections()
{
    // Without this, clearing an empty selection would still send an event.
    if (!_libraryItemSelected && _fileItemsSelected.empty())
        return;
    _libraryItemSelected = nullptr;
    _fileItemsSelected.clear();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

void LevelEditorSelectionManager::SetLibraryItemPointerDown(const std::shared_ptr<LevelObjectEntry>& item)
{
    // `item` must not be null. If it is refused, the previous selection stays.
    if (!item->CanPlaceAnotherOfObject())
        return;
    _libraryItemSelected = item;
    if (!InputManager::IsHoldingMultiSelectKey())
        LevelEditorDraggingManager::Instance()->OnLibraryItemPointerDown();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

bool LevelEditorSelectionManager::IsFileItemSelected(const LevelFileEntry& item) const
{
    return std::ranges::count(_fileItemsSelected, item) > 0;
}

void LevelEditorSelectionManager::SetFileItemPointerDown(const LevelFileEntry& item)
{
    const LevelFileEntry pressed = item; // a copy, because `item` may be an element of the list
    // Files and objects are never selected at the same time, so that it is clear what keys apply to.
    if (LevelEditorObjectPlacementManager& placement = *LevelEditorObjectPlacementManager::Instance();
        placement.HasObjectsSelected())
        placement.DeselectEverything();
    const bool isMultiSelecting = InputManager::IsHoldingMultiSelectKey();
    // An unselected file replaces the selection, or joins it if the key is held. A selected file
    // is removed if the key is held, and otherwise nothing changes yet: with A and B selected,
    // pressing B keeps both, because a drag may follow.
    if (!IsFileItemSelected(pressed))
    {
        if (!isMultiSelecting)
            ClearFileAndLibrarySelections();
        _fileItemsSelected.push_back(pressed);
    }
    else if (isMultiSelecting)
        std::erase(_fileItemsSelected, pressed);
    if (!isMultiSelecting)
        LevelEditorDraggingManager::Instance()->OnFileItemSingleClick();
    DispatchEvent(GlobalEvents::LevelEditorSelectionChanged);
}

void LevelEditorSelectionManager::SetFileItemPointerUp(const LevelFileEntry& item)
{
    // With fewer than two files there is nothing to narrow down. With the key held, the press has
    // already made the change.
    if (_fileItemsSelected.size() < 2 || InputManager::IsHoldingMultiSelectKey() ||
        LevelEditorDraggingManager::Instance()->IsDragging())
        return;
    // Copied for the same reason as in SetFileItemPointerDown: clearing the list would destroy an
    // element that `item` refers to.
    const LevelFileEntry released = item;
    ClearFileAndLibrarySelections();
    _fileItemsSelected.push_back(released);
    LevelEditorObjectPlacementManager::Instance()->DeselectEverything();
}

void LevelEditorSelectionManager::OnFileItemRenamed(const LevelFileEntry& before, const std::string& newPath)
{
    // Each selected item gets the call, not just the one equal to `before`. The order of the
    // selection is unchanged.
    for (LevelFileEntry& item : _fileItemsSelected)
        item.MoveWith(before, newPath);
}

} // namespace tarnwick
