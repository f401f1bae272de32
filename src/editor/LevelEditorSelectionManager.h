#pragma once
#include "core/foundation/Singleton.h"
#include "editor/LevelEditorFilesManager.h"

namespace tarnwick
{

struct LevelObjectEntry;

/// Knows the selection in the editor's library and file list, and updates it when one of their rows is pressed.
/// Selected placed objects are tracked by the placement manager.
class LevelEditorSelectionManager : public Singleton<LevelEditorSelectionManager>
{
public:
    /// Called when the editor starts.
    void Initialize();

    void ClearFileAndLibrarySelections();
    /// Does nothing if the level cannot have another one of these.
    void SetLibraryItemPointerDown(const std::shared_ptr<LevelObjectEntry>& item);
    /// May be null.
    const std::shared_ptr<LevelObjectEntry>& GetSelectedLibraryItem() const { return _libraryItemSelected; }
    bool IsLibraryItemSelected(const LevelObjectEntry& item) const { return _libraryItemSelected.get() == &item; }

    void SetFileItemPointerDown(const LevelFileEntry& item);
    /// If several files are selected, a click selects only the clicked one. A drag keeps the selection and moves all of
    /// them.
    void SetFileItemPointerUp(const LevelFileEntry& item);
    /// Keeps renamed items selected.
    void OnFileItemRenamed(const LevelFileEntry& before, const std::string& newPath);
    /// In the order in which they were selected.
    const std::vector<LevelFileEntry>& GetSelectedFileItems() const { return _fileItemsSelected; }
    bool IsFileItemSelected(const LevelFileEntry& item) const;

private:
    std::shared_ptr<LevelObjectEntry> _libraryItemSelected;
    std::vector<LevelFileEntry> _fileItemsSelected;
};

} // namespace tarnwick
