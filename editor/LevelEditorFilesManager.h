#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

/// A level, or a folder of levels.
struct LevelFileEntry
{
    /// Parts joined by "/", a level's without ending. Empty for the levels folder itself.
    std::string PathUnderLevelsFolder;
    bool IsFolder = false;

    std::string GetLevelName() const { return PathUnderLevelsFolder.substr(PathUnderLevelsFolder.rfind('/') + 1); }
    /// Takes over the new path where that entry is this one, or a folder round it.
    void MoveWith(const LevelFileEntry& moved, const std::string& newPath);
    bool operator==(const LevelFileEntry&) const = default;
};

/// Knows where the levels of the editor lie, and does with their files what the file browser is asked to. Paths are
/// those of LevelFileEntry, unless they are called full. One that leads out of the levels folder names no level: it
/// does not exist, and asking for its file throws std::invalid_argument.
///
/// Where the edited level moves, by itself or in a folder, it is saved first and open at its new place afterwards. What
/// the save folder does not take at present stays where it is.
class LevelEditorFilesManager : public Singleton<LevelEditorFilesManager>
{
public:
    /// What new levels and folders are called, and what stands between a name and its number.
    std::string DefaultLevelBasePath, DefaultFolderBasePath, FileNumberSeparator;
    /// Below the data root, with "/" at its end.
    std::string LocalLevelsFolder;

    static void Describe(TypeOf<LevelEditorFilesManager>& type);

    // Paths.
    std::string GetRootDataPath() const;
    std::string FullPathForLevel(const std::string& levelPathFromLevelsDir, bool includeExtension) const;
    /// A folder's ends in "/".
    std::string FullPathFor(const std::string& pathUnderLevelsFolder, bool isFolder) const;
    std::string FullPathForLevelFolderPath(const LevelFileEntry& entry) const
    {
        return FullPathFor(entry.PathUnderLevelsFolder, entry.IsFolder);
    }
    // The way back.
    std::string FullPathToPathUnderLevelsFolder(const std::string& fullPath) const;
    std::string FullPathToPathUnderLevelsFolderForFile(const std::string& fullPath) const;
    /// Its name for DataRepository.
    std::string SavePathForLevel(const std::string& levelPathFromLevelsDir) const;
    /// 1 for what lies in the levels folder itself.
    static int GetPathDepth(const std::string& path) { return static_cast<int>(std::ranges::count(path, '/')) + 1; }

    // What there is.
    bool LevelFileExists(const std::string& levelPathFromLevelsDir) const;
    /// At any depth: first all levels, then all folders.
    std::vector<LevelFileEntry> GetLevelFilesAndFolders(bool includeFolders) const;
    std::vector<LevelFileEntry> GetLevelFiles() const { return GetLevelFilesAndFolders(false); }

    // Free names. A taken "Pit" makes "Pit 2", a taken "Pit 5" makes "Pit 6".
    std::string GetUnusedNewFilename() const;
    std::string GetUnusedNewFolderName() const;
    /// Full paths, the folder's without "/" at its end.
    std::string GetUnusedPathForDirectory(const std::string& path) const;
    std::string GetUnusedPathForFullPath(const std::string& path) const;
    /// One part of a path that every system can store.
    static bool IsValidName(const std::string& name);

    /// For what a button starts. A disk that refuses stops nobody: the player is told, and the tree shows what came of
    /// it.
    static void Attempt(const std::function<void()>& work);

    // Operations. Those that tell nobody of it leave "LevelEditorFileTreeChanged" to their caller.
    void CreateNewFolder();
    /// Passes over what lies there already, and folders that would end up in themselves.
    void MoveIntoDirectory(std::vector<LevelFileEntry> selectedFileItems, LevelFileEntry folder);
    /// Gives the last part of its path another name, and tells nobody. The entry is as it was where that name is taken
    /// or no valid one.
    void RenameFile(LevelFileEntry& item, const std::string& inputValue) { rename(item, inputValue); }
    void RenameFolder(LevelFileEntry& item, const std::string& inputValue) { rename(item, inputValue); }
    /// As they are stored, beside the originals. Tells nobody.
    void DuplicateAll(const std::vector<LevelFileEntry>& selectedFileItems);
    /// Throws std::invalid_argument, and deletes nothing, when one of them lies outside the levels folder.
    void DeleteAll(std::vector<LevelFileEntry> selectedFileItems);

private:
    std::string levelsFolder() const;
    bool liesInside(const std::string& levelPath) const;
    /// Wherever links lead.
    bool isReallyInside(const std::string& path) const;
    bool exists(const LevelFileEntry& entry) const;
    std::string unusedPath(std::string path, const std::string& ending) const;
    void rename(LevelFileEntry& item, const std::string& newName);
    /// False when it stayed.
    bool relocate(const LevelFileEntry& from, const std::string& to);
};

} // namespace tarnwick
