#include "core/persistence/DataRepository.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/Overlays.h"
#include "core/persistence/SaveFolder.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
constexpr double secondsBetweenTries = 5;

SaveFolder& saveFolder() { return SaveFolder::Get(); }
} // namespace

void DataRepository::OnCreated()
{
    if (Instance())
    {
        TheLog().Warning("在场景中检测到重复的 DataRepository 组件，删除这个组件。");
        DestroyNow();
        return;
    }
    Singleton::OnCreated();
    if (GameVersionManager::IsConsoleBuild())
        loadConsole();
    IsInitialized = true;
}

void DataRepository::Initialize()
{
    if (!_saveDataContainer)
        return;
    GlobalEventManager& events = *GlobalEventManager::Instance();
    for (Event<> event : {GlobalEvents::PlayerKilled, GlobalEvents::LevelDefeated, GlobalEvents::ExitingToMainMenu,
                          GlobalEvents::ArenaLiftPassedHalfwayPoint})
        events.AddEventListener(event, this, &DataRepository::SaveDataContainer);
}

void DataRepository::OnFrame()
{
    SaveFolder& folder = saveFolder();
    folder.Look();
    if (folder.Unwritten.empty())
        return;
    if (Overlays* overlays = Above<Overlays>(); overlays && !std::exchange(folder.HasToldPlayer, true))
        overlays->ShowCannotSave();
    if (Time().UnscaledNow < _nextTry)
        return;
    _nextTry = Time().UnscaledNow + secondsBetweenTries;
    folder.TryToWriteAll();
}

void DataRepository::OnDestroyed()
{
    if (_saveDataContainer)
    {
        writeContainer(*_saveDataContainer, {});
        SaveLevelData();
    }
    saveFolder().WaitForAll();
    saveFolder().TryToWriteAll();
}

// --- Consoles ---

void DataRepository::loadConsole()
{
    Self().SetParent(nullptr);
    Self().SurviveLoads();
    _currentSaveController = std::make_unique<FileSaveController>(GetRootDataPath());
    _saveDataContainer = std::make_unique<tarnwick::SaveDataContainer>();
    _levelDataContainer = std::make_unique<LevelDataContainer>();
    readContainer(*_saveDataContainer, {});
    readContainer(*_levelDataContainer, LevelDataContainer::DataContainerLabel);
}

void DataRepository::readContainer(DataContainer& container, const std::string& saveSubName)
{
    try
    {
        if (const std::string json = _currentSaveController->LoadDataContainer(saveSubName); !Trim(json).empty())
            container.ReadJson(json);
    }
    catch (const std::exception& error)
    {
        // The game starts with new data and logs a warning.
        TheLog().Warning("无法反序列化 json！");
        TheLog().Warning("------------------------------");
        TheLog().Warning(error.what());
        _loadedDataCorruptWithNoRecovery.push_back(saveSubName.empty() ? "SaveData" : saveSubName);
    }
}

void DataRepository::writeContainer(DataContainer& container, const std::string& saveSubName)
{
    if (std::exchange(container.IsChanged, false))
        _currentSaveController->SaveDataContainer(container.ToJson(), saveSubName);
}

void DataRepository::SaveDataContainer()
{
    if (_saveDataContainer)
        Start(saveNextFrame());
}

Routine DataRepository::saveNextFrame()
{
    co_await NextFrame();
    co_await EndOfFrame();
    writeContainer(*_saveDataContainer, {});
}

void DataRepository::SaveLevelData()
{
    if (_levelDataContainer)
        writeContainer(*_levelDataContainer, LevelDataContainer::DataContainerLabel);
}

bool DataRepository::tryLoadFrom(const DataContainer& container, std::string_view name, const ReadText& read)
{
    const Node* record = container.Find(name);
    if (!record)
        return false;
    const std::string text = WriteJson(*record);
    try
    {
        read(text, std::string(name));
        return true;
    }
    catch (const std::exception& error)
    {
        if (ErrorManager* errors = ErrorManager::Instance())
            errors->LogExceptionWithoutPausingGame(error, text);
    }
    _loadedDataCorruptWithNoRecovery.emplace_back(name);
    return false;
}

DataContainer* DataRepository::containerOf(std::string_view name, bool inResources) const
{
    if (!_saveDataContainer || inResources)
        return nullptr;
    if (_saveDataContainer->HasPlaceFor(name))
        return _saveDataContainer.get();
    return _levelDataContainer.get();
}

RecordStyle DataRepository::styleOf(std::string_view name, bool inResources) const
{
    const DataContainer* container = containerOf(name, inResources);
    return container ? container->Style : RecordStyle::Tagged;
}

// --- Files ---

std::string DataRepository::GetRootDataPath(bool inResources) const
{
    const AppSettings& settings = App::Current().Settings;
    if (inResources)
        return (settings.Data.empty() ? std::string() : settings.Data.front().string()) + "/Resources/Data";
    if (GameVersionManager::IsDemoVersion())
        return settings.Saves + "/demo";
    ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    return branch && branch->IsExperimentalBranch ? settings.Saves + "/experimentalbranch" : settings.Saves;
}

std::string DataRepository::GetFullPath(std::string_view name, bool inResources) const
{
    if (GameVersionManager::IsSwitchBuild())
        return {};
    std::string file(name);
    if (!file.ends_with(".json"))
        file += ".json";
    std::optional<std::string> path = Files::Within(GetRootDataPath(inResources), file);
    if (name.empty() || !path)
        throw std::invalid_argument("'" + std::string(name) + "' is not a valid name for save data");
    return *path;
}

void DataRepository::EnsureDirectoryForFileCreated(const std::string& fullPath)
{
    if (std::string folder = std::filesystem::path(fullPath).parent_path().string(); !folder.empty())
        Files::CreateFolder(folder);
}

std::string DataRepository::NameWithId(std::string_view kind, std::string_view id)
{
    if (id.empty() || Files::SafeName(id) != id)
        throw std::invalid_argument("'" + std::string(id) + "' is not a valid id for save data");
    return std::string(kind) + std::string(id);
}

bool DataRepository::FileExists(std::string_view name) const
{
    if (const DataContainer* container = containerOf(name, false))
        return container->Find(name);
    const std::string path = GetFullPath(name);
    saveFolder().WaitFor(path);
    return saveFolder().Unwritten.contains(path) || Files::FileExists(path);
}

bool DataRepository::IsWaitingToWrite(const std::string& fullPath) const
{
    saveFolder().WaitForAll();
    const auto& unwritten = saveFolder().Unwritten;
    const auto next = unwritten.lower_bound(fullPath);
    return next != unwritten.end() && next->first.starts_with(fullPath);
}

void DataRepository::saveText(std::string text, std::string_view name, bool inResources, bool writeBackup)
{
    if (DataContainer* container = containerOf(name, inResources))
        return container->Set(name, ParseJson(text, std::string(name)));
    const std::string path = GetFullPath(name, inResources);
    if (inResources)
        return Files::WriteText(path, text);
    saveFolder().WaitFor(path);
    saveFolder().Unwritten[path] = {std::move(text), writeBackup};
    saveFolder().TryToWrite(path);
}

bool DataRepository::TryLoadWith(std::string_view name, const ReadText& read, bool inResources)
{
    if (const DataContainer* container = containerOf(name, inResources))
        return tryLoadFrom(*container, name, read);
    const std::string path = GetFullPath(name, inResources);
    SaveFolder& folder = saveFolder();
    folder.WaitFor(path);
    const auto waiting = folder.Unwritten.find(path);
    const bool isWaiting = waiting != folder.Unwritten.end();
    if (!isWaiting && !Files::FileExists(path))
        return false;
    bool isDamaged = true;
    for (const bool isBackup : {false, true})
    {
        const std::string file = isBackup ? path + ".bak" : path;
        if (isBackup && !Files::FileExists(file))
            break;
        std::string text;
        try
        {
            text = isWaiting && !isBackup ? waiting->second.Text : Files::ReadText(file);
            // Nearly every file begins with its record. The text of a level is too long to trim it for nothing.
            const std::string trimmed = text.starts_with('{') ? "{" : Trim(text);
            if (trimmed == "null")
                return false;
            // An empty file contains no record, but is not treated as damaged. A power cut can leave such files, so try
            // the backup.
            if (trimmed.empty())
            {
                isDamaged = false;
                continue;
            }
            read(text, file);
            if (isBackup)
                folder.Recovered.insert(path);
            return true;
        }
        catch (const std::exception& error)
        {
            if (ErrorManager* errors = ErrorManager::Instance())
                errors->LogExceptionWithoutPausingGame(error, text);
        }
    }
    if (isDamaged)
        _loadedDataCorruptWithNoRecovery.emplace_back(name);
    return false;
}

void DataRepository::ResetAllSaveData()
{
    if (_saveDataContainer)
    {
        _saveDataContainer = std::make_unique<tarnwick::SaveDataContainer>();
        _levelDataContainer = std::make_unique<LevelDataContainer>();
    }
    std::string root = GetRootDataPath();
    saveFolder().WaitForAll();
    std::erase_if(saveFolder().Unwritten,
                  [&](const auto& record) { return record.first.find('/', root.size() + 1) == std::string::npos; });
    for (const char* pattern : {"*.json", "*.json.bak"})
        for (const std::string& file : Files::List(root, pattern))
            Files::Delete(file);
    Preferences& preferences = App::Current().Preferences;
    preferences.DeleteAll();
    preferences.Flush();
}

void DataRepository::AddLevelEditorLevelDataJsonString(std::string json, std::string_view name, bool inResources,
                                                       bool writeBackup)
{
    try
    {
        saveText(std::move(json), name, inResources, writeBackup);
    }
    catch (const DataError& error)
    {
        TheLog().Warning("错误级别编辑器。");
        throw std::invalid_argument(error.what());
    }
}

} // namespace tarnwick
