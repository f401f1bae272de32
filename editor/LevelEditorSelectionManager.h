#pragma once
#include "core/foundation/Singleton.h"
#include "editor/LevelEditorFilesManager.h"

namespace tarnwick
{

struct LevelObjectEntry;

/// Knows what is selected in the editor's library and among its files, and what a press on one of their rows changes.
/// Placed objects are the placement manager's.
class LevelEditorSelectionManager : public Singleton<LevelEditorSelectionManager>
{
public:
    /// When the editor starts.
    void Initialize();

    void ClearFileAndLibrarySelections();
    /// Nothing for one of which the level may have no more.
    void SetLibraryItemPointerDown(const std::shared_ptr<LevelObjectEntry>& item);
    /// Or none.
    const std::shared_ptr<LevelObjectEntry>& GetSelectedLibraryItem() const { return _libraryItemSelected; }
    bool IsLibraryItemSelected(const LevelObjectEntry& item) const { return _libraryItemSelected.get() == &item; }

    void SetFileItemPointerDown(const LevelFileEntry& item);
    /// A click on one of several leaves that one alone; a drag carries them all.
    void SetFileItemPointerUp(const LevelFileEntry& item);
    /// What is selected stays so.
    void OnFileItemRenamed(const LevelFileEntry& before, const std::string& newPath);
    /// In the order of selecting.
    const std::vector<LevelFileEntry>& GetSelectedFileItems() const { return _fileItemsSelected; }
    bool IsFileItemSelected(const LevelFileEntry& item) const;

private:
    std::shared_ptr<LevelObjectEntry> _libraryItemSelected;
    std::vector<LevelFileEntry> _fileItemsSelected;
};

} // namespace tarnwick
