#include "editor/LevelEditorObjectPlacementManager.h"
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorDifficultyManager.h"
#include "engine/base/Text.h"
#include "engine/render/Material.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/SectionMember.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/MessageMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

namespace
{
/// Paths may come from other players' levels. Only one spelling per template is accepted; otherwise the template would
/// be loaded once for each spelling.
Object* placeableTemplate(const std::string& path)
{
    if (!path.starts_with(LevelObjectEntry::Folder) || path.find_first_of(std::string_view("\\\0", 2)) != path.npos)
        return nullptr;
    for (const std::string& step : Split(path, '/'))
        if (step.empty() || step == "." || step == "..")
            return nullptr;
    return App::Current().Resources.Template(path);
}

/// Also finds templates by a previous name.
Object* templateOf(const LevelObjectEntry& entry)
{
    Object* source = placeableTemplate(entry.PathUnderResources);
    return source ? source
                  : placeableTemplate(LevelObjectsLibraryManager::Instance()->GetRenamedPath(entry.PathUnderResources));
}
} // namespace

void LevelEditorObjectPlacementManager::Describe(TypeOf<LevelEditorObjectPlacementManager>& type)
{
    type.Field("SelectedMaterialTemplate", &LevelEditorObjectPlacementManager::SelectedMaterialTemplate);
    type.Field("EnemyMoveRangePreviewTemplate", &LevelEditorObjectPlacementManager::EnemyMoveRangePreviewTemplate);
}

bool LevelEditorObjectPlacementManager::IsKnown(const LevelObjectEntry& entry) { return templateOf(entry); }

ObjectPlacedInLevel* LevelEditorObjectPlacementManager::PlaceObjectInLevelRoot(
    const std::shared_ptr<LevelObjectEntry>& objectPlacedLevelObjectEntry, Object& levelRoot)
{
    if (!objectPlacedLevelObjectEntry)
        return nullptr;
    const std::string& path = objectPlacedLevelObjectEntry->PathUnderResources;
    const Object* source = templateOf(*objectPlacedLevelObjectEntry);
    if (!source)
    {
        if (path.starts_with("modded/"))
            TheLog().Error("Looks like this level requires a mod called " + Split(path, '/')[1] +
                           "ask in the community of the game how you fix this :)");
        else
            TheLog().Error("PlaceObjectInLevelRoot, Can't find asset: " + path);
        return nullptr;
    }
    Object& object = App::Current().World.Instantiate(*source, Placement(levelRoot));
    if (!objectPlacedLevelObjectEntry->IsSection())
        object.Add<SectionMember>();
    ObjectPlacedInLevel& placed = object.Add<ObjectPlacedInLevel>();
    placed.LevelObjectEntry = objectPlacedLevelObjectEntry;
    placed.Initialize(levelRoot);
    _allObjectsInLevel.push_back(placed);
    _amounts.Count(placed.LevelObjectEntry.get());
    _objectsByID.clear();
    DispatchEvent(GlobalEvents::LevelEditorObjectCountChanged);
    return &placed;
}

ObjectPlacedInLevel* LevelEditorObjectPlacementManager::placeNew(const std::shared_ptr<LevelObjectEntry>& entry)
{
    ObjectPlacedInLevel* placed = entry && HasRoomFor(*entry) ? PlaceObjectInLevelRoot(entry, *_levelRoot) : nullptr;
    if (placed)
        placed->ForceNewUniqueIndex();
    return placed;
}

ObjectPlacedInLevel* LevelEditorObjectPlacementManager::CreateObjectFromTemplatePath(std::string_view path)
{
    const auto entry = LevelObjectsLibraryManager::Instance()->GetEntry(path);
    if (const LevelEditorLevelData::Limit* limit = entry ? limitReachedBy(*entry) : nullptr)
        tellThatItIsFull(*limit);
    return placeNew(entry);
}

void LevelEditorObjectPlacementManager::tellThatItIsFull(const LevelEditorLevelData::Limit& limit)
{
    if (const GameUIRoot* panels = GameUIRoot::Instance())
        panels->MessageMenu->Show({.Title = Translated("editorFull"),
                                   .Description = Format(Translated(limit.Text), std::to_string(limit.Most))});
}

void LevelEditorObjectPlacementManager::ResetLevelObjectCount()
{
    _currentMaxUniqueIndex = 0;
    _allObjectsInLevel.clear();
    _amounts = {};
    _objectsByID.clear();
}

void LevelEditorObjectPlacementManager::OnExistingUniqueIndexLoaded(int uniqueIndex)
{
    // Only a forged level has higher ones. If new objects continued from there, their level could not be read again.
    constexpr int highest = 500'000'000;
    if (uniqueIndex <= highest)
        _currentMaxUniqueIndex = std::max(_currentMaxUniqueIndex, uniqueIndex);
    _objectsByID.clear();
}

void LevelEditorObjectPlacementManager::KeepPlaceOf(const LevelEditorLevelObject& unknown)
{
    OnExistingUniqueIndexLoaded(unknown.UniqueIndex);
    _amounts.Count(unknown.LevelObjectEntry.get());
}

int LevelEditorObjectPlacementManager::GetNextUniqueIndex()
{
    _objectsByID.clear();
    return ++_currentMaxUniqueIndex;
}

void LevelEditorObjectPlacementManager::RemoveObjectfromAllObjectList(ObjectPlacedInLevel& objectPlaced)
{
    const Ref<ObjectPlacedInLevel> gone = objectPlaced;
    std::erase(_selectedSceneObjects, gone);
    if (std::erase(_allObjectsInLevel, gone) == 0)
        return;
    _amounts.Count(objectPlaced.LevelObjectEntry.get(), -1);
    _objectsByID.clear();
    if (GlobalEventManager* events = GlobalEventManager::Instance())
    {
        events->Dispatch(GlobalEvents::LevelEditorObjectCountChanged);
        events->Dispatch(GlobalEvents::ObjectPlacedInLevelDestroyed, &objectPlaced);
    }
}

ObjectPlacedInLevel* LevelEditorObjectPlacementManager::GetObjectWithID(int targetObjectID,
                                                                        const Object* levelRoot) const
{
    if (_objectsByID.empty())
        for (const auto& placed : _allObjectsInLevel)
            if (placed)
                _objectsByID.try_emplace({placed->GetLevelRoot(), placed->UniqueIndex}, placed);
    auto found = _objectsByID.find({levelRoot, targetObjectID});
    return found == _objectsByID.end() ? nullptr : found->second.Get();
}

bool LevelEditorObjectPlacementManager::isOfEditedDifficulty(const ObjectPlacedInLevel& placed)
{
    if (const LevelEnemySpawner* spawner = placed.Find<LevelEnemySpawner>())
        return spawner->IsPartOfDifficultyGroup(LevelEditorDifficultyManager::Instance()->GetCurrentDifficultyIndex());
    return true;
}

LevelEditorObjectPlacementManager::Objects
LevelEditorObjectPlacementManager::GetAllObjectsInLevelSameDifficultyGroup() const
{
    Objects objects = _allObjectsInLevel;
    std::erase_if(objects, [](const auto& placed) { return !placed || !isOfEditedDifficulty(*placed); });
    return objects;
}

bool LevelEditorObjectPlacementManager::HasExistingObjectInLevel(const LevelObjectEntry& entry) const
{
    return std::ranges::any_of(App::Current().World.All<ObjectPlacedInLevel>(),
                               [&](const ObjectPlacedInLevel* placed) { return placed->IsSameObject(entry); });
}

const LevelEditorLevelData::Limit*
LevelEditorObjectPlacementManager::limitReachedBy(const LevelObjectEntry& entry) const
{
    LevelEditorLevelData::Amounts amounts = _amounts;
    amounts.Count(&entry);
    return amounts.Exceeded();
}

void LevelEditorObjectPlacementManager::SetIsHidingSpecialObjects(bool value)
{
    if (std::exchange(_isHidingSpecialObjects, value) != value)
        DispatchEvent(GlobalEvents::LevelEditorHidingSpecialObjectsChanged);
}

} // namespace tarnwick
