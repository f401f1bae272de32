#pragma once
#include "core/foundation/Singleton.h"
#include "core/persistence/DataContainer.h"
#include "core/persistence/SaveController.h"

namespace tarnwick
{

/// Stores the game's records in the save folder, as one JSON file per data name: "StoryModeData" is in
/// StoryModeData.json. The owner of a record describes its type, calls TryLoad when it initialises, starts with a new
/// record if that returns false, and saves after changes. The previous version of each file is kept next to it as a
/// backup. TryLoad uses the backup if it cannot read the file.
///
/// A full or read-only save folder does not stop the game. Records that cannot be written stay in memory, even across
/// scene loads. They are read from there, and written again every few seconds until that succeeds. The player is told
/// once.
///
/// Consoles have no such files. There the repository lives as long as the program, keeps all records in memory and
/// writes them together, at certain moments of the game.
class DataRepository : public Singleton<DataRepository>
{
public:
    /// True when the repository can read and write.
    bool IsInitialized = false;

    void OnCreated() override;
    /// Called when a game's managers start. On consoles, the repository then also writes changes after a defeat, a
    /// victory or a lift ride, and on the way to the title screen.
    void Initialize();
    void OnFrame() override;
    void OnDestroyed() override;

    /// Replaces the whole file or leaves it as it was. With `inResources`, authoring tools write into the game's own
    /// data; only then a failure throws.
    template <class T>
    void Save(const T& record, std::string_view name, bool inResources = false, bool writeBackup = true)
    {
        saveText(WriteRecord(App::Current().Types, record, styleOf(name, inResources)), name, inResources, writeBackup);
    }
    /// Returns true if it has read a record; otherwise `record` is unchanged. If neither the file nor its backup can be
    /// read, the name is added to GetLoadedDataCorruptWithNoRecovery.
    template <class T>
    bool TryLoad(std::string_view name, T& record, bool inResources = false)
    {
        const auto read = [&](const std::string& text, const std::string& file)
        { ReadRecord(App::Current().Types, text, record, {}, file); };
        return TryLoadWith(name, read, inResources);
    }
    using ReadText = std::function<void(const std::string& text, const std::string& file)>;
    /// Does the same for a record with a reader of its own. `read` throws if the text cannot be read. It is then called
    /// again with the text of the backup.
    bool TryLoadWith(std::string_view name, const ReadText& read, bool inResources = false);
    bool FileExists(std::string_view name) const;
    // Write what has changed since the last time. For consoles; these do nothing on other platforms.
    /// Writes in the next frame, because the change that triggered the call may not have reached the records yet.
    void SaveDataContainer();
    void SaveLevelData();
    /// True if the file with this full path, or a file in the folder with this path, has changes that could not be
    /// written yet.
    bool IsWaitingToWrite(const std::string& fullPath) const;

    /// Throws std::invalid_argument if the name leads out of the save folder. Returns an empty path on the console
    /// without files.
    std::string GetFullPath(std::string_view name, bool inResources = false) const;
    std::string GetRootDataPath(bool inResources = false) const;
    static void EnsureDirectoryForFileCreated(const std::string& fullPath);
    /// Returns the data name of one record among many of its kind, such as "ChallengeData" plus the challenge's id. Ids
    /// can come from other players, so it throws std::invalid_argument for an id that is empty or not a plain file
    /// name.
    static std::string NameWithId(std::string_view kind, std::string_view id);

    /// The names for which neither the file nor its backup could be read, since this repository was created.
    std::vector<std::string>& GetLoadedDataCorruptWithNoRecovery() { return _loadedDataCorruptWithNoRecovery; }
    /// Deletes all files directly in the save folder, and all preferences. Files in subfolders, which hold the level
    /// editor's data, stay. Throws std::runtime_error if a file cannot be deleted.
    void ResetAllSaveData();
    /// Stores a level document that is already JSON text. On consoles it throws std::invalid_argument if the text is
    /// not valid JSON.
    void AddLevelEditorLevelDataJsonString(std::string json, std::string_view name, bool inResources = false,
                                           bool writeBackup = false);

private:
    /// Returns the console container that holds this name; null on other platforms.
    DataContainer* containerOf(std::string_view name, bool inResources) const;
    RecordStyle styleOf(std::string_view name, bool inResources) const;
    bool tryLoadFrom(const DataContainer& container, std::string_view name, const ReadText& read);
    void loadConsole();
    void readContainer(DataContainer& container, const std::string& saveSubName);
    void writeContainer(DataContainer& container, const std::string& saveSubName);
    Routine saveNextFrame();
    void saveText(std::string text, std::string_view name, bool inResources, bool writeBackup);

    std::unique_ptr<tarnwick::SaveDataContainer> _saveDataContainer;
    std::unique_ptr<LevelDataContainer> _levelDataContainer;
    std::unique_ptr<ISaveController> _currentSaveController;
    std::vector<std::string> _loadedDataCorruptWithNoRecovery;
    /// In real time.
    double _nextTry = 0;
};

} // namespace tarnwick
