#pragma once
#include "core/persistence/DataRepository.h"
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// What the editor remembers between visits.
struct LevelEditorConfigData
{
    std::optional<std::string> LastEditedLevelPathUnderLevelsFolder;
    /// Without duplicates.
    std::vector<std::string> ToggledOpenFolderPaths;
    /// True if the editor works on the game's own levels instead of the player's.
    bool IsUsingResourcesFolder = false;
    Vector3 LastCameraPosition, LastCameraEulerAngles;
    /// Greater than zero once a view has been stored.
    float LastCameraOrtographicSize = 0;

    static void Describe(TypeOf<LevelEditorConfigData>& type);
};

/// Turns level documents into objects, for play and for the editor. Also opens, watches and saves the level that is
/// being edited. A level is named by its path below the levels folder, without the file extension.
class LevelEditorDataManager : public Singleton<LevelEditorDataManager>
{
public:
    /// Places the level's objects below the root. The routine does nothing until it is awaited or advanced. Unless
    /// `isAsync` is set, its first step does all the work. Otherwise it spreads the work over many frames: it creates
    /// all objects, and then starts them, sections and zones first, enemies and animations last.
    static Routine DeserializeInto(Ref<Object> levelRoot, std::shared_ptr<const LevelEditorLevelData> currentLevelData,
                                   bool isAsync = false);
    static bool LevelHasAtLeastOneEnemyForDifficulty(const Object& currentLevelTransform,
                                                     int currentWorkshopLevelDifficultyIndex);

    /// Call this before the editor shows a level, and before a playtest.
    void Initialize();

    // The editor's own records.
    /// Older versions kept these records beside the saves; this moves them into the editor's folder.
    template <class T>
    static bool TryLoadAndMigrateLevelEditorData(const std::string& name, T& record)
    {
        return DataRepository::Instance()->TryLoad(migrate(name), record);
    }
    void SaveLevelEditorConfigData() const;
    LevelEditorConfigData& GetLevelEditorConfigData() { return _currentLevelEditorConfigData; }
    bool IsUsingResourcesFolder() const { return _currentLevelEditorConfigData.IsUsingResourcesFolder; }
    void SetIsUsingResourcesFolder(bool isUsing);
    void StoreFolderState(const std::string& folderPath, bool isOpen);
    bool IsFolderPathToggledOpen(const std::string& folderPath) const;

    // The level that is being edited.
    /// Null until a level has been opened.
    const std::shared_ptr<LevelEditorLevelData>& GetCurrentLevelData() const { return _currentLevelData; }
    /// Empty if there is none.
    std::string GetCurrentlyEditedLevelPath() const;
    bool CurrentLevelNeedsSaving() const { return _currentLevelDataNeedsSaving; }
    void LoadLastLevelOrCreateDefault();
    /// Renames a file that cannot be read, and tells the player about it.
    void LoadOrCreateAndLoadLevel(std::string pathUnderLevelsFolder);
    void CreateAndLoadNewLevel();
    /// Writes the file only if something has changed.
    void SaveLevel();
    /// For when the program exits without asking the player.
    void SaveLevelIfChanged();
    /// Saves at once, without raising LevelEditorLevelSaved.
    void SaveCurrentLevelWithoutBumpingVersion();
    void OnFileMoved(const std::string& originalItemPath, const std::string& newPathForLevel);
    /// Folders that were open stay open.
    void OnFolderMoved(const std::string& originalFolderPath, const std::string& destinationFolder);
    /// The same, but a level inside stays open as it is, with its unsaved changes.
    void OnFolderRenamed(const std::string& originalFolderPath, const std::string& destinationFolder);
    bool IsCurrentLevelHidingTheArena() const { return _currentLevelData && _currentLevelData->ArenaIsHidden; }
    bool IsCurrentLevelLastBotStanding() const { return GetLevelType() == LevelType::LastBotStanding; }
    void SetArenaIsHidden(bool isHidden);
    LevelType GetLevelType() const { return _currentLevelData ? _currentLevelData->LevelType : LevelType::ArenaLevel; }
    void SetLevelType(LevelType type);
    void BumpVersionInAllChallengesReferencingCurrentLevel() const;
    /// True if somebody has beaten the level at one of its difficulties, or a challenge that contains it.
    bool AnyPlaytestsDependentOnThisLevel() const;

    /// True for the id of an object that this version does not know, and that therefore exists only in the level's
    /// file.
    bool HasUnknownObject(int uniqueIndex) const
    {
        return std::ranges::find(_unknownObjects, uniqueIndex, &LevelEditorLevelObject::UniqueIndex) !=
               _unknownObjects.end();
    }
    /// Removes their enemies of that difficulty. Those of later ones move up.
    void DeleteDifficultyOfUnknownObjects(int index);

    // Any level of the levels folder.
    /// Throws std::runtime_error if the level does not exist or cannot be read.
    std::shared_ptr<LevelEditorLevelData> LoadLevelData(const std::string& pathUnderLevelsFolder) const;
    /// Returns true if the file existed before.
    bool SaveLevelData(const std::string& levelPathFromLevelsDir, const LevelEditorLevelData& document) const;
    /// Creates a folder in the cache with the level as "LevelData.json" in it. Returns its path, with a "/" at the end.
    static std::string CreateExportedLevelFolder(const LevelEditorLevelData& document);
    /// Ignores white space and the order of members. Text that is not JSON equals nothing.
    static bool LevelJsonObjectsAreEqual(std::string_view a, std::string_view b);

private:
    static std::string migrate(const std::string& name);
    void onLevelChanged() { _currentLevelDataNeedsSaving = true; }
    void onLevelSaved();
    void onItemMoved();
    void onFileTreeChanged();
    std::shared_ptr<LevelEditorLevelData> tryLoad(const std::string& path) const;
    void loadOrCreateLevelDataFor(const std::string& path);
    /// Replaces the objects in the scene with those of the current level.
    void populateCurrentLevel();
    void putUnknownObjectsAside();
    void takeLevelFromScene();
    bool checkHasChangedFromFile() const;
    Routine saveNextFrame(std::shared_ptr<LevelEditorLevelData> level);

    std::shared_ptr<LevelEditorLevelData> _currentLevelData;
    /// Objects that this version of the game does not know. They stay in the level's file.
    std::vector<LevelEditorLevelObject> _unknownObjects;
    LevelEditorConfigData _currentLevelEditorConfigData;
    bool _currentLevelDataNeedsSaving = false;
};

} // namespace tarnwick
