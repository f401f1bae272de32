/*
 * Turns data names into paths below a root folder and reads, writes and deletes the JSON texts
 * there. Saving and loading both go through GetFullPath, which refuses names that lead outside
 * that root. saveText keeps the previous text as ".bak", and tryLoad turns to it when the main
 * file cannot be read or parsed. Names for which that fails as well gather in
 * _loadedDataCorruptWithNoRecovery.
 */
#include "core/persistence/DataRepository.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/ExperimentalBranchManager.h"
#include "core/foundation/GameVersionManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"

namespace tarnwick
{

void DataRepository::OnCreated()
{
    // The store that came first stays; a second one leaves before it registers or sets
    // IsInitialized.
    if (Instance())
    {
        TheLog().Warning("在场景中检测到重复的 DataRepository 组件，删除这个组件。");
        DestroyNow();
        return;
    }
    Singleton::OnCreated();
    IsInitialized = true;
}

std::string DataRepository::GetRootDataPath(bool inResources) const
{
    const AppSettings& settings = App::Current().Settings;
    if (inResources)
        return (settings.Data.empty() ? std::string() : settings.Data.front().string()) + "/Resources/Data";
    // The demo is tested first, so a demo build uses "/demo" even when the experimental branch is
    // on.
    if (GameVersionManager::IsDemoVersion())
        return settings.Saves + "/demo";
    ExperimentalBranchManager* branch = ExperimentalBranchManager::Instance();
    return branch && branch->IsExperimentalBranch ? settings.Saves + "/experimentalbranch" : settings.Saves;
}

std::string DataRepository::GetFullPath(std::string_view name, bool inResources) const
{
    std::string file(name);
    if (!file.ends_with(".json"))
        file += ".json";
    std::optional<std::string> path = Files::Within(GetRootDataPath(inResources), file);
    // The name itself is tested for emptiness, because by now `file` would be ".json".
    if (name.empty() || !path)
        throw std::invalid_argument("'" + std::string(name) + "' is no name for save data");
    return *path;
}

void DataRepository::EnsureDirectoryForFileCreated(const std::string& fullPath)
{
    if (std::string folder = std::filesystem::path(fullPath).parent_path().string(); !folder.empty())
        Files::CreateFolder(folder);
}

std::string DataRepository::NameWithId(std::string_view kind, std::string_view id)
{
    // An id that SafeName would alter is refused, not altered, so two different ids cannot end up
    // sharing one file.
    if (id.empty() || Files::SafeName(id) != id)
        throw std::invalid_argument("'" + std::string(id) + "' is no id for save data");
    return std::string(kind) + std::string(id);
}

bool DataRepository::FileExists(std::string_view name) const { return Files::FileExists(GetFullPath(name)); }

void DataRepository::saveText(const std::string& text, std::string_view name, bool inResources, bool writeBackup)
{
    std::string path = GetFullPath(name, inResources);
    // This must come before WriteText, while the file still holds the old text. A first save has
    // nothing to keep.
    if (writeBackup && !inResources && Files::FileExists(path))
        Files::KeepBackup(path, path + ".bak");
    Files::WriteText(path, text);
}

bool DataRepository::tryLoad(std::string_view name, bool inResources, const ReadText& read)
{
    std::string path = GetFullPath(name, inResources);
    // Without a main file the backup is not consulted: the record counts as never saved.
    if (!Files::FileExists(path))
        return false;
    for (const std::string& file : {path, path + ".bak"})
    {
        if (!Files::FileExists(file))
            break;
        std::string text;
        try
        {
            text = Files::ReadText(file);
            // A file holding just "null" means no record. It is neither an error nor a reason to
            // try the backup.
            if (Trim(text) == "null")
                return false;
            read(text, file);
            return true;
        }
        catch (const std::exception& error)
        {
            if (ErrorManager* errors = ErrorManager::Instance())
                errors->LogExceptionWithoutPausingGame(error, text);
        }
    }
    // Reached when the main file failed and the backup failed too or does not exist.
    _loadedDataCorruptWithNoRecovery.emplace_back(name);
    return false;
}

void DataRepository::ResetAllSaveData()
{
    std::string root = GetRootDataPath();
    for (const char* pattern : {"*.json", "*.json.bak"})
        for (const std::string& file : Files::List(root, pattern))
            Files::Delete(file);
    Preferences& preferences = App::Current().Preferences;
    preferences.DeleteAll();
    preferences.Flush();
}

void DataRepository::AddLevelEditorLevelDataJsonString(std::string_view json, std::string_view name)
{
    Files::WriteText(GetFullPath(name), json);
}

} // namespace tarnwick
