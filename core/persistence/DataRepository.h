#pragma once
#include "core/foundation/Singleton.h"
#include "core/persistence/DataContainer.h"
#include "core/persistence/SaveController.h"

namespace tarnwick
{

/// Keeps the game's records in the save folder, one JSON file each, by data name: "StoryModeData" is
/// StoryModeData.json. Its owner describes the record, calls TryLoad when it initialises, starts afresh when that says
/// false, and saves after changes. The text before the last save stays beside the file as a backup, which TryLoad falls
/// back to when the file cannot be read.
///
/// A save folder that is full or read-only stops nobody. What cannot be written waits in memory, over scene loads too,
/// is read from there, and is tried again every few seconds; the player is told once.
///
/// Consoles have no such files. There the store lives as long as the program, keeps all records in memory and writes
/// them as a whole, at certain moments of the game.
class DataRepository : public Singleton<DataRepository>
{
public:
    /// The store can read and write.
    bool IsInitialized = false;

    void OnCreated() override;
    /// With the managers of a game. On consoles it writes from now on what a defeat, a victory, the lift or the way to
    /// the title screen has changed.
    void Initialize();
    void OnFrame() override;
    void OnDestroyed() override;

    /// Replaces the file as a whole or not at all. Authors' tools write into the game's own data with `inResources`;
    /// only there a failure is thrown.
    template <class T>
    void Save(const T& record, std::string_view name, bool inResources = false, bool writeBackup = true)
    {
        saveText(WriteRecord(App::Current().Types, record, styleOf(name, inResources)), name, inResources, writeBackup);
    }
    /// True when a record was read; otherwise `record` is as it was. What can be read neither from the file nor from
    /// its backup is noted in GetLoadedDataCorruptWithNoRecovery.
    template <class T>
    bool TryLoad(std::string_view name, T& record, bool inResources = false)
    {
        return tryLoad(name, inResources,
                       [&](const std::string& text, const std::string& file)
                       { ReadRecord(App::Current().Types, text, record, {}, file); });
    }
    bool FileExists(std::string_view name) const;
    // For consoles, and nothing elsewhere: writes what has changed since the last time.
    /// In the next frame, when what led to it has reached the records.
    void SaveDataContainer();
    void SaveLevelData();
    /// The file with this full path, or one below that folder, has changes that the save folder has not taken yet.
    bool IsWaitingToWrite(const std::string& fullPath) const;

    /// Throws std::invalid_argument for a name that leads out of the save folder. On the console without files it is
    /// empty.
    std::string GetFullPath(std::string_view name, bool inResources = false) const;
    std::string GetRootDataPath(bool inResources = false) const;
    static void EnsureDirectoryForFileCreated(const std::string& fullPath);
    /// The name of one of many records of a kind: "ChallengeData" and the challenge's id. Ids come from players, too:
    /// throws std::invalid_argument for one that is empty or no plain file name.
    static std::string NameWithId(std::string_view kind, std::string_view id);

    /// Names that could be read neither way since this store was created.
    std::vector<std::string>& GetLoadedDataCorruptWithNoRecovery() { return _loadedDataCorruptWithNoRecovery; }
    /// All files directly in the save folder, and all preferences. What lies in folders below, the level editor's data,
    /// stays. Throws std::runtime_error where the folder does not allow it.
    void ResetAllSaveData();
    /// Stores a level document that is text already. On consoles it throws std::invalid_argument where that is no JSON.
    void AddLevelEditorLevelDataJsonString(std::string_view json, std::string_view name, bool inResources = false,
                                           bool writeBackup = false);

private:
    using ReadText = std::function<void(const std::string& text, const std::string& file)>;
    /// Of a console's saves, the one for that name. Null elsewhere.
    DataContainer* containerOf(std::string_view name, bool inResources) const;
    RecordStyle styleOf(std::string_view name, bool inResources) const;
    bool tryLoadFrom(const DataContainer& container, std::string_view name, const ReadText& read);
    void loadConsole();
    void readContainer(DataContainer& container, const std::string& saveSubName);
    void writeContainer(DataContainer& container, const std::string& saveSubName);
    Routine saveNextFrame();
    void saveText(const std::string& text, std::string_view name, bool inResources, bool writeBackup);
    bool tryLoad(std::string_view name, bool inResources, const ReadText& read);

    std::unique_ptr<tarnwick::SaveDataContainer> _saveDataContainer;
    std::unique_ptr<LevelDataContainer> _levelDataContainer;
    std::unique_ptr<ISaveController> _currentSaveController;
    std::vector<std::string> _loadedDataCorruptWithNoRecovery;
    /// In real time.
    double _nextTry = 0;
};

} // namespace tarnwick
