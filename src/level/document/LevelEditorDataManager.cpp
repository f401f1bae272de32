#include "level/document/LevelEditorDataManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorFilesManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/challenges/ChallengeEditorDataManager.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Memory.h"
#include "engine/base/Text.h"
#include "level/document/LevelReader.h"
#include "level/timeline/LevelEditorAnimationManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
const std::string editorRecordsFolder = "LevelEditorData", editorStateName = "LevelEditorData";

std::string fileOfLevel(const std::string& path)
{
    return LevelEditorFilesManager::Instance()->FullPathForLevel(path, true);
}

/// Identifies the text of a level.
struct KnownText
{
    std::string File;
    size_t Hash = 0;
    static KnownText Of(const std::string& file, const std::string& text)
    {
        return {file, std::hash<std::string>()(text)};
    }
    bool operator==(const KnownText&) const = default;
};
/// The texts that were written and read last. Reading them again would take longer than writing them, and as much
/// memory as the level itself.
struct KnownTexts
{
    KnownText Written, Read;
};
KnownTexts& known() { return App::Current().Kept<KnownTexts>(); }

bool holdsALevel(const std::string& file)
{
    try
    {
        const std::string text = Files::ReadText(file);
        const KnownText present = KnownText::Of(file, text);
        return known().Written == present || known().Read == present || LevelEditorLevelData::FromJson(text, file);
    }
    catch (const std::runtime_error&)
    {
        return false;
    }
}

/// Prevents a new level or the next backup from overwriting a text that somebody may still be able to repair.
void putAsideIfUnreadable(const std::string& file)
{
    if (!Files::FileExists(file) || holdsALevel(file))
        return;
    std::string aside = file + ".unreadable";
    for (int number = 2; Files::FileExists(aside); ++number)
        aside = file + ".unreadable" + std::to_string(number);
    try
    {
        Files::Move(file, aside);
    }
    catch (const std::runtime_error& error) // nothing can be saved in such a folder either, and the store reports that
    {
        return TheLog().Warning(error.what());
    }
    TheLog().Warning("The level cannot be read. Its file was renamed to " + aside);
    if (const GameUIRoot* panels = GameUIRoot::Instance())
        panels->MessageMenu->Show({.Title = Translated("level_unreadable_title"),
                                   .Description = Format(Translated("level_unreadable_text"),
                                                         std::filesystem::path(aside).filename().string())});
}

template <class V>
V* valueNamed(const LevelEditorLevelObject& object, std::string_view fieldName)
{
    for (const auto& value : object.GetValues())
        if (value->FieldName == fieldName)
            return dynamic_cast<V*>(value.get());
    return nullptr;
}

void tellAboutBackup(const std::string& path)
{
    if (const GameUIRoot* panels = GameUIRoot::Instance())
        panels->MessageMenu->Show({.Title = Translated("level_unreadable_title"),
                                   .Description = Format(Translated("level_backup_text"), path),
                                   .HasMarkup = false});
}
} // namespace

void LevelEditorConfigData::Describe(TypeOf<LevelEditorConfigData>& type)
{
    using Self = LevelEditorConfigData;
    type.Field("LastEditedLevelPathUnderLevelsFolder", &Self::LastEditedLevelPathUnderLevelsFolder);
    type.Field("ToggledOpenFolderPaths", &Self::ToggledOpenFolderPaths);
    type.Field("IsUsingResourcesFolder", &Self::IsUsingResourcesFolder);
    type.Field("LastCameraPosition", &Self::LastCameraPosition);
    type.Field("LastCameraEulerAngles", &Self::LastCameraEulerAngles);
    type.Field("LastCameraOrtographicSize", &Self::LastCameraOrtographicSize);
}

void LevelEditorDataManager::Initialize()
{
    if (!TryLoadAndMigrateLevelEditorData(editorStateName, _currentLevelEditorConfigData))
        _currentLevelEditorConfigData = {};
    GlobalEventManager& events = *GlobalEventManager::Instance();
    using Self = LevelEditorDataManager;
    for (auto [name, method] : {std::pair(GlobalEvents::LevelEditorLevelChanged, &Self::onLevelChanged),
                                {GlobalEvents::LevelEditorItemMovedScaledOrRotated, &Self::onItemMoved},
                                {GlobalEvents::LevelEditorFileTreeChanged, &Self::onFileTreeChanged},
                                {GlobalEvents::LevelEditorLevelSaved, &Self::onLevelSaved}})
    {
        events.RemoveEventListener(name, this, method); // it may be listening already
        events.AddEventListener(name, this, method);
    }
}

void LevelEditorDataManager::onItemMoved() { DispatchEvent(GlobalEvents::LevelEditorLevelChanged); }

std::string LevelEditorDataManager::migrate(const std::string& name)
{
    const DataRepository& store = *DataRepository::Instance();
    const std::string newName = editorRecordsFolder + "/" + name;
    if (GameVersionManager::IsConsoleBuild())
        return newName; // console versions are newer than the migration
    try
    {
        Files::CreateFolder(store.GetRootDataPath() + "/" + editorRecordsFolder);
        if (store.FileExists(name) && !store.FileExists(newName))
            Files::Move(store.GetFullPath(name), store.GetFullPath(newName));
    }
    catch (const std::runtime_error& error) // the game works without a writable save folder
    {
        TheLog().Warning(error.what());
    }
    return newName;
}

void LevelEditorDataManager::SaveLevelEditorConfigData() const
{
    DataRepository::Instance()->Save(_currentLevelEditorConfigData, editorRecordsFolder + "/" + editorStateName);
}

void LevelEditorDataManager::SetIsUsingResourcesFolder(bool isUsing)
{
    _currentLevelEditorConfigData.IsUsingResourcesFolder = isUsing;
    SaveLevelEditorConfigData();
}

void LevelEditorDataManager::StoreFolderState(const std::string& folderPath, bool isOpen)
{
    std::vector<std::string>& open = _currentLevelEditorConfigData.ToggledOpenFolderPaths;
    std::erase(open, folderPath);
    if (isOpen)
        open.push_back(folderPath);
    SaveLevelEditorConfigData();
}

bool LevelEditorDataManager::IsFolderPathToggledOpen(const std::string& folderPath) const
{
    return std::ranges::count(_currentLevelEditorConfigData.ToggledOpenFolderPaths, folderPath) > 0;
}

std::string LevelEditorDataManager::GetCurrentlyEditedLevelPath() const
{
    return _currentLevelEditorConfigData.LastEditedLevelPathUnderLevelsFolder.value_or("");
}

void LevelEditorDataManager::LoadLastLevelOrCreateDefault()
{
    const LevelEditorFilesManager& tree = *LevelEditorFilesManager::Instance();
    const std::vector<LevelFileEntry> files = tree.GetLevelFiles();
    const std::string last = GetCurrentlyEditedLevelPath();
    LoadOrCreateAndLoadLevel(files.empty()  ? tree.DefaultLevelBasePath
                             : last.empty() ? files.front().PathUnderLevelsFolder
                                            : last);
}

void LevelEditorDataManager::LoadOrCreateAndLoadLevel(std::string pathUnderLevelsFolder)
{
    fileOfLevel(pathUnderLevelsFolder); // throws for an invalid path, while the old level is still there
    _currentLevelDataNeedsSaving = false;
    // Two large levels at once would need too much memory.
    constexpr int large = 2000;
    Object& root = *LevelEditorObjectPlacementManager::Instance()->GetLevelRoot();
    const bool wasLarge = root.ChildCount() > large;
    App::Current().World.FreeChildren(root);
    _currentLevelData = nullptr; // so that nothing can save the empty scene as the old level
    if (wasLarge)
        ReturnFreedMemory();
    loadOrCreateLevelDataFor(pathUnderLevelsFolder);
    populateCurrentLevel();
}

void LevelEditorDataManager::populateCurrentLevel()
{
    putUnknownObjectsAside();
    DeserializeInto(*LevelEditorObjectPlacementManager::Instance()->GetLevelRoot(), _currentLevelData).Advance();
    for (const LevelEditorLevelObject& object : _unknownObjects)
        LevelEditorObjectPlacementManager::Instance()->KeepPlaceOf(object);
    if (_currentLevelData->RootLevelObject)
        takeLevelFromScene(); // shares the values of the objects, instead of keeping those from the file as well
    DispatchEvent(GlobalEvents::LevelEditorLevelOpened);
}

void LevelEditorDataManager::putUnknownObjectsAside()
{
    _unknownObjects.clear();
    if (!_currentLevelData->RootLevelObject)
        return;
    std::erase_if(_currentLevelData->RootLevelObject->Children,
                  [&](const LevelEditorLevelObject& object)
                  {
                      const bool isUnknown = object.LevelObjectEntry &&
                                             !LevelEditorObjectPlacementManager::IsKnown(*object.LevelObjectEntry);
                      if (isUnknown)
                          _unknownObjects.push_back(object);
                      return isUnknown;
                  });
    if (_unknownObjects.empty())
        return;
    const std::string& first = _unknownObjects.front().LevelObjectEntry->PathUnderResources;
    TheLog().Warning("Objects of the level that this version does not know: " + std::to_string(_unknownObjects.size()) +
                     ", the first one is " + first);
    // A message that the file is damaged matters more.
    if (const GameUIRoot* panels = GameUIRoot::Instance(); panels && !panels->MessageMenu->IsOpen())
        panels->MessageMenu->Show(
            {.Title = Translated("level_unknown_title"),
             .Description = Format(Translated("level_unknown_text"), std::to_string(_unknownObjects.size()), first)});
}

void LevelEditorDataManager::DeleteDifficultyOfUnknownObjects(int index)
{
    for (LevelEditorLevelObject& object : std::exchange(_unknownObjects, {}))
    {
        auto* difficulty = valueNamed<CustomInspectorIntValue>(object, "DifficultyGroupIndex");
        const auto* shared = valueNamed<CustomInspectorBoolValue>(object, "SharedAcrossDifficulties");
        if (difficulty && difficulty->Value == index && !(shared && shared->Value))
            continue;
        if (difficulty && difficulty->Value > index)
            --difficulty->Value;
        _unknownObjects.push_back(std::move(object));
    }
}

std::shared_ptr<LevelEditorLevelData> LevelEditorDataManager::tryLoad(const std::string& path) const
{
    // All objects at once would take more memory than the editor itself.
    std::shared_ptr<LevelEditorLevelData> level;
    const auto read = [&](const std::string& text, const std::string& file)
    {
        if (text.size() > LargeLevelText)
            ReturnFreedMemory();
        // Forgotten if it cannot be read after all. Otherwise, the next save would overwrite it.
        KnownText written = std::exchange(known().Written, {});
        LevelReader reader(text, file);
        while (!reader.IsDone())
            reader.Advance();
        level = reader.Level();
        known() = {.Written = std::move(written), .Read = KnownText::Of(fileOfLevel(path), text)};
        if (file.ends_with(".bak"))
            tellAboutBackup(path);
    };
    DataRepository::Instance()->TryLoadWith(LevelEditorFilesManager::Instance()->SavePathForLevel(path), read,
                                            IsUsingResourcesFolder());
    return level;
}

void LevelEditorDataManager::loadOrCreateLevelDataFor(const std::string& path)
{
    std::shared_ptr<LevelEditorLevelData> level = tryLoad(path);
    if (!level)
    {
        // The backup comes first: only the last message stays visible, and it should name the newer file.
        putAsideIfUnreadable(fileOfLevel(path) + ".bak");
        putAsideIfUnreadable(fileOfLevel(path));
        level = std::make_shared<LevelEditorLevelData>();
        Start(saveNextFrame(level));
    }
    if (level->DifficultyConfigurations.empty())
        level->DifficultyConfigurations.emplace_back();
    _currentLevelData = std::move(level);
    _currentLevelEditorConfigData.LastEditedLevelPathUnderLevelsFolder = path;
    SaveLevelEditorConfigData();
}

Routine LevelEditorDataManager::saveNextFrame(std::shared_ptr<LevelEditorLevelData> level)
{
    co_await AfterPhysicsStep();
    if (level == _currentLevelData)
        SaveLevel();
}

void LevelEditorDataManager::CreateAndLoadNewLevel()
{
    SaveLevel();
    LoadOrCreateAndLoadLevel(LevelEditorFilesManager::Instance()->GetUnusedNewFilename());
}

void LevelEditorDataManager::takeLevelFromScene()
{
    LevelEditorLevelObject& root = _currentLevelData->RootLevelObject.emplace();
    root.SerializeFrom(*LevelEditorObjectPlacementManager::Instance()->GetLevelRoot());
    root.Children.insert(root.Children.end(), _unknownObjects.begin(), _unknownObjects.end());
}

void LevelEditorDataManager::SaveLevel()
{
    if (!_currentLevelData)
        return;
    DispatchEvent(GlobalEvents::LevelEditorLevelAboutToSave);
    takeLevelFromScene();
    const std::string path = GetCurrentlyEditedLevelPath();
    const bool existed = LevelEditorFilesManager::Instance()->LevelFileExists(path);
    if (!existed || _currentLevelDataNeedsSaving || checkHasChangedFromFile())
        SaveLevelData(path, *_currentLevelData);
    DispatchEvent(GlobalEvents::LevelEditorLevelSaved);
    if (!existed)
        DispatchEvent(GlobalEvents::LevelEditorFileTreeChanged);
}

void LevelEditorDataManager::SaveLevelIfChanged()
{
    if (_currentLevelDataNeedsSaving)
        SaveLevel();
}

void LevelEditorDataManager::onLevelSaved()
{
    // If the save folder is not writable, the changes exist only in memory.
    _currentLevelDataNeedsSaving =
        DataRepository::Instance()->IsWaitingToWrite(fileOfLevel(GetCurrentlyEditedLevelPath()));
}

void LevelEditorDataManager::SaveCurrentLevelWithoutBumpingVersion()
{
    if (!_currentLevelData)
        return;
    DispatchEvent(GlobalEvents::LevelEditorLevelAboutToSave); // puts back what an animation has changed
    takeLevelFromScene();
    SaveLevelData(GetCurrentlyEditedLevelPath(), *_currentLevelData);
    LevelEditorAnimationManager::Instance()->RefreshCurrentFrameForSelectedAnimation();
}

bool LevelEditorDataManager::checkHasChangedFromFile() const
{
    const std::string file = fileOfLevel(GetCurrentlyEditedLevelPath());
    try
    {
        // Compares hashes, because both texts of a large level at once would need too much memory.
        const KnownText stored = KnownText::Of(file, Files::ReadText(file));
        const std::string present = _currentLevelData->ToJson();
        return stored != KnownText::Of(file, present) &&
               (stored == known().Written || !LevelJsonObjectsAreEqual(Files::ReadText(file), present));
    }
    catch (const std::runtime_error&) // unreadable, or still waiting to be written
    {
        return true;
    }
}

bool LevelEditorDataManager::LevelJsonObjectsAreEqual(std::string_view a, std::string_view b)
{
    try
    {
        return ParseJson(a).Same(ParseJson(b));
    }
    catch (const DataError&)
    {
        return false;
    }
}

void LevelEditorDataManager::onFileTreeChanged()
{
    if (!_currentLevelData || LevelEditorFilesManager::Instance()->LevelFileExists(GetCurrentlyEditedLevelPath()))
        return;
    _currentLevelEditorConfigData.LastEditedLevelPathUnderLevelsFolder.reset();
    LoadLastLevelOrCreateDefault();
}

void LevelEditorDataManager::OnFileMoved(const std::string& originalItemPath, const std::string& newPathForLevel)
{
    if (originalItemPath == GetCurrentlyEditedLevelPath())
        LoadOrCreateAndLoadLevel(newPathForLevel);
}

void LevelEditorDataManager::OnFolderMoved(const std::string& originalFolderPath, const std::string& destinationFolder)
{
    const std::string before = GetCurrentlyEditedLevelPath();
    OnFolderRenamed(originalFolderPath, destinationFolder);
    if (const std::string now = GetCurrentlyEditedLevelPath(); now != before)
        LoadOrCreateAndLoadLevel(now);
}

void LevelEditorDataManager::OnFolderRenamed(const std::string& originalFolderPath,
                                             const std::string& destinationFolder)
{
    const std::string target = destinationFolder.substr(0, destinationFolder.find_last_not_of('/') + 1);
    auto isInside = [&](const std::string& path) { return path.starts_with(originalFolderPath + "/"); };
    auto moved = [&](const std::string& path) { return target + path.substr(originalFolderPath.size()); };

    std::vector<std::string> open;
    for (const std::string& path : _currentLevelEditorConfigData.ToggledOpenFolderPaths)
        if (std::string now = path == originalFolderPath || isInside(path) ? moved(path) : path;
            !std::ranges::count(open, now))
            open.push_back(std::move(now));
    _currentLevelEditorConfigData.ToggledOpenFolderPaths = std::move(open);
    if (const std::string path = GetCurrentlyEditedLevelPath(); isInside(path))
        _currentLevelEditorConfigData.LastEditedLevelPathUnderLevelsFolder = moved(path);
    SaveLevelEditorConfigData();
}

void LevelEditorDataManager::SetArenaIsHidden(bool isHidden)
{
    if (_currentLevelData)
        _currentLevelData->ArenaIsHidden = isHidden;
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
    DispatchEvent(GlobalEvents::HideArenaToggleChanged);
}

void LevelEditorDataManager::SetLevelType(LevelType type)
{
    if (!_currentLevelData)
        return;
    _currentLevelData->LevelType = type;
    SetArenaIsHidden(type == LevelType::LastBotStanding);
}

void LevelEditorDataManager::BumpVersionInAllChallengesReferencingCurrentLevel() const
{
    ChallengeEditorDataManager::Instance()->BumpVersionInAllChallengesReferencing(GetCurrentlyEditedLevelPath());
}

bool LevelEditorDataManager::AnyPlaytestsDependentOnThisLevel() const
{
    return _currentLevelData &&
           (std::ranges::any_of(_currentLevelData->DifficultyConfigurations, &LevelEditorDifficultyData::IsBeaten) ||
            ChallengeEditorDataManager::Instance()->DoAnyBeatenChallengesReference(GetCurrentlyEditedLevelPath()));
}

std::shared_ptr<LevelEditorLevelData>
LevelEditorDataManager::LoadLevelData(const std::string& pathUnderLevelsFolder) const
{
    const bool exists = LevelEditorFilesManager::Instance()->LevelFileExists(pathUnderLevelsFolder);
    if (auto level = exists ? tryLoad(pathUnderLevelsFolder) : nullptr)
        return level;
    throw std::runtime_error("Level in challenge not found!");
}

bool LevelEditorDataManager::SaveLevelData(const std::string& levelPathFromLevelsDir,
                                           const LevelEditorLevelData& document) const
{
    const LevelEditorFilesManager& tree = *LevelEditorFilesManager::Instance();
    const bool existed = tree.LevelFileExists(levelPathFromLevelsDir);
    putAsideIfUnreadable(fileOfLevel(levelPathFromLevelsDir));
    std::string text = document.ToJson();
    KnownText written = KnownText::Of(fileOfLevel(levelPathFromLevelsDir), text);
    DataRepository::Instance()->AddLevelEditorLevelDataJsonString(std::move(text),
                                                                  tree.SavePathForLevel(levelPathFromLevelsDir),
                                                                  IsUsingResourcesFolder(), !IsUsingResourcesFolder());
    DataRepository::Instance()->SaveLevelData(); // consoles keep levels in memory until this call
    known().Written = std::move(written);
    return existed;
}

std::string LevelEditorDataManager::CreateExportedLevelFolder(const LevelEditorLevelData& document)
{
    const std::string folder = Folders::Of("tarnwick", {}).Cache + "/ExportedLevel-" + NewGuid() + "/";
    Files::WriteText(folder + "LevelData.json", document.ToJson());
    return folder;
}

} // namespace tarnwick
