#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// A level, or a folder of levels.
struct LevelFileEntry
{
    /// Path components joined by "/". A level's path has no extension. Empty for the levels folder itself.
    std::string PathUnderLevelsFolder;
    bool IsFolder = false;

    std::string GetLevelName() const { return PathUnderLevelsFolder.substr(PathUnderLevelsFolder.rfind('/') + 1); }
    /// Updates the path if `moved` is this entry or a folder that contains it.
    void MoveWith(const LevelFileEntry& moved, const std::string& newPath);
    bool operator==(const LevelFileEntry&) const = default;
};

/// Knows where the editor's levels are stored, and carries out the file browser's operations on them. Paths are those
/// of LevelFileEntry, unless they are called full. A path that leads out of the levels folder is never a level:
/// LevelFileExists returns false, and asking for its file throws std::invalid_argument.
///
/// If the level that is being edited moves, by itself or with a folder, it is saved first and then stays open at its
/// new path. A level that is still waiting to be written to the save folder is not moved.
class LevelEditorFilesManager : public Singleton<LevelEditorFilesManager>
{
public:
    /// Names for new levels and folders, and the text between a name and its number.
    std::string DefaultLevelBasePath, DefaultFolderBasePath, FileNumberSeparator;
    /// Relative to the data root, ending in "/".
    std::string LocalLevelsFolder;

    static void Describe(TypeOf<LevelEditorFilesManager>& type);

    // Paths.
    std::string GetRootDataPath() const;
    std::string FullPathForLevel(const std::string& levelPathFromLevelsDir, bool includeExtension) const;
    /// A folder's path ends in "/".
    std::string FullPathFor(const std::string& pathUnderLevelsFolder, bool isFolder) const;
    std::string FullPathForLevelFolderPath(const LevelFileEntry& entry) const
    {
        return FullPathFor(entry.PathUnderLevelsFolder, entry.IsFolder);
    }
    // The reverse conversion.
    std::string FullPathToPathUnderLevelsFolder(const std::string& fullPath) const;
    std::string FullPathToPathUnderLevelsFolderForFile(const std::string& fullPath) const;
    /// The level's name in DataRepository.
    std::string SavePathForLevel(const std::string& levelPathFromLevelsDir) const;
    /// 1 for entries directly in the levels folder.
    static int GetPathDepth(const std::string& path) { return static_cast<int>(std::ranges::count(path, '/')) + 1; }

    // Existing files.
    bool LevelFileExists(const std::string& levelPathFromLevelsDir) const;
    /// Includes all subfolders. Levels come first, then folders.
    std::vector<LevelFileEntry> GetLevelFilesAndFolders(bool includeFolders) const;
    std::vector<LevelFileEntry> GetLevelFiles() const { return GetLevelFilesAndFolders(false); }

    // Unused names. If "Pit" is taken, the next one is "Pit 2"; after "Pit 5" it is "Pit 6".
    std::string GetUnusedNewFilename() const;
    std::string GetUnusedNewFolderName() const;
    /// Both take and return full paths. A folder's path has no "/" at its end.
    std::string GetUnusedPathForDirectory(const std::string& path) const;
    std::string GetUnusedPathForFullPath(const std::string& path) const;
    /// True for a single path component that is valid on every system.
    static bool IsValidName(const std::string& name);

    /// Wraps an operation that a button starts. If the disk fails, the player gets a message, and the file tree shows
    /// the current state.
    static void Attempt(const std::function<void()>& work);

    // Operations. Those described as silent do not send "LevelEditorFileTreeChanged"; the caller has to.
    void CreateNewFolder();
    /// Skips entries that are already there, and folders that would be moved into themselves.
    void MoveIntoDirectory(std::vector<LevelFileEntry> selectedFileItems, LevelFileEntry folder);
    /// Renames the last component of the path. Silent. The entry stays unchanged if the new name is taken or invalid.
    void RenameFile(LevelFileEntry& item, const std::string& inputValue) { rename(item, inputValue); }
    void RenameFolder(LevelFileEntry& item, const std::string& inputValue) { rename(item, inputValue); }
    /// Copies the stored files, next to the originals. Silent.
    void DuplicateAll(const std::vector<LevelFileEntry>& selectedFileItems);
    /// Throws std::invalid_argument, and deletes nothing, if any entry is outside the levels folder.
    void DeleteAll(std::vector<LevelFileEntry> selectedFileItems);

private:
    std::string levelsFolder() const;
    bool liesInside(const std::string& levelPath) const;
    /// Also follows symbolic links.
    bool isReallyInside(const std::string& path) const;
    bool exists(const LevelFileEntry& entry) const;
    std::string unusedPath(std::string path, const std::string& ending) const;
    void rename(LevelFileEntry& item, const std::string& newName);
    /// False if the entry was not moved.
    bool relocate(const LevelFileEntry& from, const std::string& to);
};

} // namespace tarnwick
