#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

struct LevelFileEntry
{
    /// Without ending.
    std::string PathUnderLevelsFolder;
    bool IsFolder = false;
};

/// Knows where the levels of the editor lie. A path that leads out of their folder names no level: it does not exist,
/// and asking for its file throws std::invalid_argument.
class LevelEditorFilesManager : public Singleton<LevelEditorFilesManager>
{
public:
    /// The name of a new level, and what stands between it and a number.
    std::string DefaultLevelBasePath, FileNumberSeparator;
    /// Below the data root, with "/" at its end.
    std::string LocalLevelsFolder;

    static void Describe(TypeOf<LevelEditorFilesManager>& type);

    std::string GetRootDataPath() const;
    std::string FullPathForLevel(const std::string& levelPathFromLevelsDir, bool includeExtension) const;
    /// Its name for DataRepository.
    std::string SavePathForLevel(const std::string& levelPathFromLevelsDir) const;
    bool LevelFileExists(const std::string& levelPathFromLevelsDir) const;
    std::vector<LevelFileEntry> GetLevelFiles() const;
    std::string GetUnusedNewFilename() const;

private:
    std::string levelsFolder() const;
    bool liesInside(const std::string& levelPath) const;
};

} // namespace tarnwick
