#pragma once
#include "core/persistence/DataRepository.h"
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// What the editor remembers from one visit to the next.
struct LevelEditorConfigData
{
    std::optional<std::string> LastEditedLevelPathUnderLevelsFolder;
    /// Each once.
    std::vector<std::string> ToggledOpenFolderPaths;
    /// Levels are those of the game's own data, not the player's.
    bool IsUsingResourcesFolder = false;
    Vector3 LastCameraPosition, LastCameraEulerAngles;
    /// Above zero once a view was stored.
    float LastCameraOrtographicSize = 0;

    static void Describe(TypeOf<LevelEditorConfigData>& type);
};

/// Turns level documents into objects, for play and for the editor; and opens, watches and saves the level that is
/// being edited. Levels are named by their path below the levels folder, without ending.
class LevelEditorDataManager : public Singleton<LevelEditorDataManager>
{
public:
    static constexpr int ObjectStartsPerFrame = 10;

    /// Places the level's objects below the root. Nothing happens until it is awaited or advanced; unless `isAsync`,
    /// its first step does it all. Otherwise it makes objects for a sixtieth of a second in each frame and then starts
    /// them by tens: sections and zones first, enemies and animations last.
    static Routine DeserializeInto(Ref<Object> levelRoot, std::shared_ptr<const LevelEditorLevelData> currentLevelData,
                                   bool isAsync = false);
    static bool LevelHasAtLeastOneEnemyForDifficulty(const Object& currentLevelTransform,
                                                     int currentWorkshopLevelDifficultyIndex);

    /// Before the editor shows a level, and before a playtest.
    void Initialize();
    void OnDestroyed() override;

    // The editor's own records.
    /// Older versions kept them beside the saves; they move into the editor's folder.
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
    /// Null before the first.
    const std::shared_ptr<LevelEditorLevelData>& GetCurrentLevelData() const { return _currentLevelData; }
    /// Empty when there is none.
    std::string GetCurrentlyEditedLevelPath() const;
    bool CurrentLevelNeedsSaving() const { return _currentLevelDataNeedsSaving; }
    void LoadLastLevelOrCreateDefault();
    /// A file that cannot be read is put aside under another name, and the player is told.
    void LoadOrCreateAndLoadLevel(std::string pathUnderLevelsFolder);
    void CreateAndLoadNewLevel();
    /// Writes only where something has changed.
    void SaveLevel();
    /// When the program ends without a question.
    void SaveLevelIfChanged();
    /// At once, and without telling anybody.
    void SaveCurrentLevelWithoutBumpingVersion();
    void OnFileMoved(const std::string& originalItemPath, const std::string& newPathForLevel);
    /// Folders that were open stay open.
    void OnFolderMoved(const std::string& originalFolderPath, const std::string& destinationFolder);
    bool IsCurrentLevelHidingTheArena() const { return _currentLevelData && _currentLevelData->ArenaIsHidden; }
    bool IsCurrentLevelLastBotStanding() const { return GetLevelType() == LevelType::LastBotStanding; }
    void SetArenaIsHidden(bool isHidden);
    LevelType GetLevelType() const { return _currentLevelData ? _currentLevelData->LevelType : LevelType::ArenaLevel; }
    void SetLevelType(LevelType type);
    void BumpVersionInAllChallengesReferencingCurrentLevel() const;
    /// Somebody has beaten it at one of its difficulties, or a challenge in which it is.
    bool AnyPlaytestsDependentOnThisLevel() const;

    // Any level of the levels folder.
    /// Throws std::runtime_error where there is none to be read.
    std::shared_ptr<LevelEditorLevelData> LoadLevelData(const std::string& pathUnderLevelsFolder) const;
    /// True when its file was there before.
    bool SaveLevelData(const std::string& levelPathFromLevelsDir, const LevelEditorLevelData& document) const;
    /// A new folder in the cache, with "/" at its end, that holds the level as "LevelData.json".
    static std::string CreateExportedLevelFolder(const LevelEditorLevelData& document);
    /// The order of members and white space do not count; what is no JSON equals nothing.
    static bool LevelJsonObjectsAreEqual(std::string_view a, std::string_view b);

private:
    static std::string migrate(const std::string& name);
    void listen(bool on);
    void onLevelChanged() { _currentLevelDataNeedsSaving = true; }
    void onLevelSaved();
    void onItemMoved();
    void onFileTreeChanged();
    std::shared_ptr<LevelEditorLevelData> tryLoad(const std::string& path) const;
    void loadOrCreateLevelDataFor(const std::string& path);
    /// Puts its objects in place of those of the last one.
    void populateCurrentLevel();
    void putUnknownObjectsAside();
    void takeLevelFromScene();
    bool checkHasChangedFromFile() const;
    Routine saveNextFrame(std::shared_ptr<LevelEditorLevelData> level);

    std::shared_ptr<LevelEditorLevelData> _currentLevelData;
    /// Things of the level that this version of the game lacks. They stay in its file.
    std::vector<LevelEditorLevelObject> _unknownObjects;
    LevelEditorConfigData _currentLevelEditorConfigData;
    bool _currentLevelDataNeedsSaving = false;
};

} // namespace tarnwick
