/*
 * Turns level names into store names and full paths, lists the levels on disk and finds free names
 * for new ones. The data root is asked for anew on each call and depends on whether
 * LevelEditorDataManager uses the resources folder, so one name can lead to different files. A
 * name passes liesInside before a path is made from it.
 */
#include "editor/LevelEditorFilesManager.h"
#include "engine/base/Files.h"
#include "level/document/LevelEditorDataManager.h"

namespace tarnwick
{

void LevelEditorFilesManager::Describe(TypeOf<LevelEditorFilesManager>& type)
{
    type.Field("DefaultLevelBasePath", &LevelEditorFilesManager::DefaultLevelBasePath);
    type.Field("FileNumberSeparator", &LevelEditorFilesManager::FileNumberSeparator);
    type.Field("LocalLevelsFolder", &LevelEditorFilesManager::LocalLevelsFolder);
}

std::string LevelEditorFilesManager::GetRootDataPath() const
{
    return DataRepository::Instance()->GetRootDataPath(LevelEditorDataManager::Instance()->IsUsingResourcesFolder());
}

std::string LevelEditorFilesManager::levelsFolder() const
{
    // Cuts off the closing "/", which LocalLevelsFolder must have; without it the folder's name
    // would lose its last letter.
    return GetRootDataPath() + "/" + LocalLevelsFolder.substr(0, LocalLevelsFolder.size() - 1);
}

bool LevelEditorFilesManager::liesInside(const std::string& levelPath) const
{
    // The leading "./" keeps a name that begins with "/" relative: "/Pit" is tested as
    // ".//Pit.json", not as a path from the root.
    return Files::Within(levelsFolder(), "./" + levelPath + ".json").has_value();
}

std::string LevelEditorFilesManager::SavePathForLevel(const std::string& levelPathFromLevelsDir) const
{
    if (!liesInside(levelPathFromLevelsDir))
        throw std::invalid_argument("'" + levelPathFromLevelsDir + "' is no name for a level");
    return LocalLevelsFolder + levelPathFromLevelsDir;
}

std::string LevelEditorFilesManager::FullPathForLevel(const std::string& levelPathFromLevelsDir,
                                                      bool includeExtension) const
{
    return GetRootDataPath() + "/" + SavePathForLevel(levelPathFromLevelsDir) + (includeExtension ? ".json" : "");
}

bool LevelEditorFilesManager::LevelFileExists(const std::string& levelPathFromLevelsDir) const
{
    // Has to come first, since both ways of asking below throw for such a name.
    if (!liesInside(levelPathFromLevelsDir))
        return false;
    // The store also knows those that wait for a full disk to take them.
    return LevelEditorDataManager::Instance()->IsUsingResourcesFolder()
               ? Files::FileExists(FullPathForLevel(levelPathFromLevelsDir, true))
               : DataRepository::Instance()->FileExists(SavePathForLevel(levelPathFromLevelsDir));
}

std::vector<LevelFileEntry> LevelEditorFilesManager::GetLevelFiles() const
{
    const std::string folder = levelsFolder();
    std::vector<LevelFileEntry> levels;
    // "Caves/Pit.json" below the folder is listed as "Caves/Pit".
    for (const std::string& file : Files::ListTree(folder, "*.json"))
        levels.push_back({std::filesystem::path(file).lexically_relative(folder).replace_extension().generic_string()});
    return levels;
}

std::string LevelEditorFilesManager::GetUnusedNewFilename() const
{
    std::string name = DefaultLevelBasePath;
    // Each number is put behind the default name, not behind the last attempt: with "Pit" and "Pit
    // 2" taken, "Pit 3" results. Nothing reserves the name.
    for (int number = 2; LevelFileExists(name); ++number)
        name = DefaultLevelBasePath + FileNumberSeparator + std::to_string(number);
    return name;
}

} // namespace tarnwick
