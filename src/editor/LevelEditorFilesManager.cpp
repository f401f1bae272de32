#include "editor/LevelEditorFilesManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "engine/base/Files.h"
#include "level/document/LevelEditorDataManager.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

namespace
{
namespace fs = std::filesystem;
const std::string levelEnding = ".json", backupEnding = ".bak";
/// File names are limited to 255 bytes, and the store needs some of them for its extensions.
constexpr size_t longestName = 200;
} // namespace

void LevelFileEntry::MoveWith(const LevelFileEntry& moved, const std::string& newPath)
{
    const std::string& before = moved.PathUnderLevelsFolder;
    if (*this == moved || (moved.IsFolder && PathUnderLevelsFolder.starts_with(before + "/")))
        PathUnderLevelsFolder.replace(0, before.size(), newPath);
}

void LevelEditorFilesManager::Describe(TypeOf<LevelEditorFilesManager>& type)
{
    type.Field("DefaultLevelBasePath", &LevelEditorFilesManager::DefaultLevelBasePath);
    type.Field("DefaultFolderBasePath", &LevelEditorFilesManager::DefaultFolderBasePath);
    type.Field("FileNumberSeparator", &LevelEditorFilesManager::FileNumberSeparator);
    type.Field("LocalLevelsFolder", &LevelEditorFilesManager::LocalLevelsFolder);
}

std::string LevelEditorFilesManager::GetRootDataPath() const
{
    return DataRepository::Instance()->GetRootDataPath(LevelEditorDataManager::Instance()->IsUsingResourcesFolder());
}

std::string LevelEditorFilesManager::levelsFolder() const
{
    return GetRootDataPath() + "/" + LocalLevelsFolder.substr(0, LocalLevelsFolder.size() - 1);
}

bool LevelEditorFilesManager::liesInside(const std::string& levelPath) const
{
    return Files::Within(levelsFolder(), "./" + levelPath + levelEnding) &&
           (levelPath.empty() || Files::Within(levelsFolder(), "./" + levelPath));
}

bool LevelEditorFilesManager::isReallyInside(const std::string& path) const
{
    if (path.empty() || !liesInside(path))
        return false;
    std::error_code error;
    const fs::path folder = fs::weakly_canonical(levelsFolder(), error),
                   place = fs::weakly_canonical(fs::path(levelsFolder() + "/" + path).parent_path(), error);
    return !error && std::ranges::mismatch(folder, place).in1 == folder.end();
}

std::string LevelEditorFilesManager::SavePathForLevel(const std::string& levelPathFromLevelsDir) const
{
    if (!liesInside(levelPathFromLevelsDir))
        throw std::invalid_argument("'" + levelPathFromLevelsDir + "' is not a valid name for a level");
    // The store only adds an ending to names without one, and a level can be called "Pit.json".
    return LocalLevelsFolder + levelPathFromLevelsDir + levelEnding;
}

std::string LevelEditorFilesManager::FullPathForLevel(const std::string& levelPathFromLevelsDir,
                                                      bool includeExtension) const
{
    const std::string path = GetRootDataPath() + "/" + SavePathForLevel(levelPathFromLevelsDir);
    return includeExtension ? path : path.substr(0, path.size() - levelEnding.size());
}

std::string LevelEditorFilesManager::FullPathFor(const std::string& pathUnderLevelsFolder, bool isFolder) const
{
    const std::string path = FullPathForLevel(pathUnderLevelsFolder, !isFolder);
    return isFolder && !path.ends_with('/') ? path + "/" : path;
}

std::string LevelEditorFilesManager::FullPathToPathUnderLevelsFolder(const std::string& fullPath) const
{
    return fs::path(fullPath).lexically_relative(levelsFolder()).generic_string();
}

std::string LevelEditorFilesManager::FullPathToPathUnderLevelsFolderForFile(const std::string& fullPath) const
{
    return FullPathToPathUnderLevelsFolder(fs::path(fullPath).replace_extension().string());
}

bool LevelEditorFilesManager::LevelFileExists(const std::string& levelPathFromLevelsDir) const
{
    if (!liesInside(levelPathFromLevelsDir))
        return false;
    // The store also knows levels that have not been written yet because the disk is full.
    return LevelEditorDataManager::Instance()->IsUsingResourcesFolder()
               ? Files::FileExists(FullPathForLevel(levelPathFromLevelsDir, true))
               : DataRepository::Instance()->FileExists(SavePathForLevel(levelPathFromLevelsDir));
}

bool LevelEditorFilesManager::exists(const LevelFileEntry& entry) const
{
    const std::string path = FullPathForLevelFolderPath(entry);
    return entry.IsFolder ? Files::FolderExists(path) : Files::FileExists(path);
}

std::vector<LevelFileEntry> LevelEditorFilesManager::GetLevelFilesAndFolders(bool includeFolders) const
{
    const std::string folder = levelsFolder();
    std::vector<LevelFileEntry> entries;
    for (const std::string& file : Files::ListTree(folder, "*" + levelEnding))
        entries.push_back({FullPathToPathUnderLevelsFolderForFile(file)});
    if (includeFolders)
        for (const std::string& path : Files::ListFolderTree(folder))
            entries.push_back({FullPathToPathUnderLevelsFolder(path), true});
    return entries;
}

std::string LevelEditorFilesManager::GetUnusedNewFilename() const
{
    std::string name = DefaultLevelBasePath;
    for (int number = 2; LevelFileExists(name); ++number)
        name = DefaultLevelBasePath + FileNumberSeparator + std::to_string(number);
    return name;
}

std::string LevelEditorFilesManager::GetUnusedNewFolderName() const
{
    std::string name = DefaultFolderBasePath;
    for (int number = 2; LevelFileExists(name) || exists({name, true}); ++number)
        name = DefaultFolderBasePath + FileNumberSeparator + std::to_string(number);
    return name;
}

std::string LevelEditorFilesManager::unusedPath(std::string path, const std::string& ending) const
{
    int number = 1;
    const size_t digits = path.find_last_not_of("0123456789") + 1, count = path.size() - digits;
    if (count > 0 && count < 9 && std::string_view(path).substr(0, digits).ends_with(FileNumberSeparator))
        number = std::stoi(path.substr(digits));
    while (fs::exists(path + ending) || DataRepository::Instance()->IsWaitingToWrite(path + ending))
    {
        if (const std::string last = FileNumberSeparator + std::to_string(number); path.ends_with(last))
            path.resize(path.size() - last.size());
        path += FileNumberSeparator + std::to_string(++number);
    }
    return path + ending;
}

std::string LevelEditorFilesManager::GetUnusedPathForDirectory(const std::string& path) const
{
    return unusedPath(path, "");
}

std::string LevelEditorFilesManager::GetUnusedPathForFullPath(const std::string& path) const
{
    return unusedPath(path.substr(0, path.size() - levelEnding.size()), levelEnding);
}

bool LevelEditorFilesManager::IsValidName(const std::string& name)
{
    return name.find_first_not_of(' ') != name.npos && name.size() <= longestName && Files::SafeName(name) == name;
}

void LevelEditorFilesManager::Attempt(const std::function<void()>& work)
{
    try
    {
        work();
    }
    catch (const MissingReference&)
    {
        throw; // not an error of the disk
    }
    catch (const std::runtime_error& error)
    {
        TheLog().Warning(error.what());
        GameUIRoot::Instance()->ShowCannotSave();
        DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
    }
}

void LevelEditorFilesManager::CreateNewFolder()
{
    Files::CreateFolder(FullPathForLevel(GetUnusedNewFolderName(), false));
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
}

bool LevelEditorFilesManager::relocate(const LevelFileEntry& from, const std::string& to)
{
    // A pending save would create a second file at the old path.
    const std::string source = FullPathForLevelFolderPath(from);
    if (DataRepository::Instance()->IsWaitingToWrite(source))
        return false;
    const std::string target = FullPathForLevel(to, !from.IsFolder);
    Files::Move(FullPathForLevel(from.PathUnderLevelsFolder, !from.IsFolder), target);
    if (!from.IsFolder && Files::FileExists(source + backupEnding))
    {
        // A backup that is already there belongs to a level that no longer exists.
        Files::Delete(target + backupEnding);
        Files::Move(source + backupEnding, target + backupEnding);
    }
    ChallengeEditorDataManager::Instance()->RenameLevelInAllChallenges(from, to);
    LevelEditorObjectPlacementManager::Instance()->OnFileMoved(from, to);
    return true;
}

void LevelEditorFilesManager::MoveIntoDirectory(std::vector<LevelFileEntry> selectedFileItems, LevelFileEntry folder)
{
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    const std::string target = FullPathForLevelFolderPath(folder);
    bool isSaved = false, hasMoved = false;
    for (const LevelFileEntry& entry : selectedFileItems)
    {
        const std::string source = FullPathForLevelFolderPath(entry), name = entry.GetLevelName();
        if (name.empty() || source == target + name + (entry.IsFolder ? "/" : levelEnding) || !exists(entry) ||
            !Files::FolderExists(target) || (entry.IsFolder && target.starts_with(source)))
            continue;
        if (!std::exchange(isSaved, true))
            levels.SaveLevel();
        const std::string free = unusedPath(target + name, entry.IsFolder ? "" : levelEnding),
                          path = entry.IsFolder ? FullPathToPathUnderLevelsFolder(free)
                                                : FullPathToPathUnderLevelsFolderForFile(free);
        if (!relocate(entry, path))
            continue;
        hasMoved = true;
        if (entry.IsFolder)
            levels.OnFolderMoved(entry.PathUnderLevelsFolder, path);
        else
            levels.OnFileMoved(entry.PathUnderLevelsFolder, path);
    }
    if (hasMoved)
        DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
}

void LevelEditorFilesManager::rename(LevelFileEntry& item, const std::string& newName)
{
    const std::string before = item.PathUnderLevelsFolder, after = before.substr(0, before.rfind('/') + 1) + newName;
    if (!IsValidName(newName) || before.empty() || fs::exists(FullPathForLevel(after, !item.IsFolder)))
        return;
    LevelEditorDataManager& levels = *LevelEditorDataManager::Instance();
    if (!item.IsFolder) // the level is opened again under its new name
        levels.SaveLevel();
    if (!exists(item) || !relocate(item, after))
        return;
    item.PathUnderLevelsFolder = after;
    if (item.IsFolder)
        levels.OnFolderRenamed(before, after);
    else
        levels.OnFileMoved(before, after);
}

void LevelEditorFilesManager::DuplicateAll(const std::vector<LevelFileEntry>& selectedFileItems)
{
    for (const LevelFileEntry& entry : selectedFileItems)
    {
        const std::string path = FullPathForLevel(entry.PathUnderLevelsFolder, !entry.IsFolder);
        const std::string copy = entry.IsFolder ? GetUnusedPathForDirectory(path) : GetUnusedPathForFullPath(path);
        try
        {
            Files::Copy(path, copy);
        }
        catch (const std::runtime_error&) // do not leave an incomplete copy behind
        {
            Files::Delete(copy);
            throw;
        }
    }
}

void LevelEditorFilesManager::DeleteAll(std::vector<LevelFileEntry> selectedFileItems)
{
    for (const LevelFileEntry& entry : selectedFileItems)
        if (!isReallyInside(entry.PathUnderLevelsFolder))
            throw std::invalid_argument("Cannot delete file or folder not in persistent data path.");
    for (const LevelFileEntry& entry : selectedFileItems)
    {
        const std::string path = FullPathForLevel(entry.PathUnderLevelsFolder, !entry.IsFolder);
        if (!exists(entry))
            continue;
        Files::Delete(path);
        LevelEditorObjectPlacementManager::Instance()->OnFileMoved(entry, "");
        if (!entry.IsFolder) // otherwise, a new level with that name could be restored from it one day
            Files::Delete(path + backupEnding);
    }
    DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
}

} // namespace tarnwick
