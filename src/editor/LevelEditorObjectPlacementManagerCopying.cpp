#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "editor/LevelEditorToolManager.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/objects/PlacedIdentity.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "level/timeline/LevelEditorAnimationManager.h"

namespace tarnwick
{

namespace
{
struct CopiedObjects
{
    /// Empty if keyframes were copied instead.
    std::vector<LevelEditorLevelObject> Objects;
    LevelFileEntry Level;
    /// The highest UniqueIndex of the level at that time.
    int LastIndex = 0;
};
CopiedObjects& clipboard() { return App::Current().Kept<CopiedObjects>(); }

template <class Work>
void forEachText(const LevelEditorObjectPlacementManager::Objects& objects, Work work)
{
    for (const auto& placed : objects)
        for (const auto& value : placed->GetCustomInspectorValues())
            if (auto* text = dynamic_cast<CustomInspectorStringValue*>(value.get()); text && text->Value)
                work(*text, *text->Value);
}

/// Gives copied zones, sections and move groups ids of their own. Whatever was copied with them then refers to the
/// copies instead of the originals.
void renewIDs(const LevelEditorObjectPlacementManager::Objects& copies)
{
    std::map<std::string, std::string> newIDs;
    forEachText(copies,
                [&](const CustomInspectorStringValue& value, const std::string& text)
                {
                    if (std::ranges::count(PlacedIdentity::FieldsForIDs, value.FieldName) > 0 && !text.empty())
                        newIDs.emplace(text, NewGuid());
                });
    if (newIDs.empty())
        return;
    forEachText(copies,
                [&](CustomInspectorStringValue& value, const std::string& text)
                {
                    std::vector<std::string> ids = Split(text, ',');
                    bool hasChanged = false;
                    for (std::string& id : ids)
                        if (const auto renewed = newIDs.find(id); renewed != newIDs.end())
                            id = renewed->second, hasChanged = true;
                    if (hasChanged)
                        value.SetValue(Join(ids, ","));
                });
}
} // namespace

std::vector<LevelEditorLevelObject> LevelEditorObjectPlacementManager::snapshotsOfSelection() const
{
    // If the timeline shows a gate open, its copy appears there. But if the animation is copied with it, the copy must
    // be closed until that animation plays.
    LevelEditorAnimationManager& animations = *LevelEditorAnimationManager::Instance();
    const bool isWithShownAnimation =
        animations.HasSelectedAnimation() && isSelected(animations.GetSelectedAnimation()->GetObjectPlacedInLevel());
    if (isWithShownAnimation)
        animations.ShowObjectsAtRest();
    std::vector<LevelEditorLevelObject> snapshots;
    for (const auto& placed : _selectedSceneObjects)
    {
        if (LevelEditorAnimation* animation = placed->Find<LevelEditorAnimation>())
            animation->StoreTracks();
        snapshots.emplace_back().SerializeFrom(*placed);
        snapshots.back().KeepPresentValues();
    }
    if (isWithShownAnimation)
        animations.RefreshCurrentFrameForSelectedAnimation();
    return snapshots;
}

void LevelEditorObjectPlacementManager::placeCopies(const std::vector<LevelEditorLevelObject>& snapshots,
                                                    bool isInAnotherLevel)
{
    DeselectEverything();
    Objects copies;
    std::map<int, int> newIndices;
    int enemies = 0;
    const LevelEditorLevelData::Limit* reached = nullptr;
    for (LevelEditorLevelObject snapshot : snapshots)
    {
        const int original = std::exchange(snapshot.UniqueIndex, 0); // the copy gets the next index of this level
        // Without room for an object's copy, the copied animation must not move the original.
        if (!snapshot.LevelObjectEntry->CanOnlyPlaceOne())
            newIndices[original] = 0;
        if (const auto* limit = limitReachedBy(*snapshot.LevelObjectEntry))
            reached = limit;
        else if (snapshot.LevelObjectEntry->CanPlaceAnotherOfObject(enemies))
            if (ObjectPlacedInLevel* copy = PlaceObjectInLevelRoot(snapshot.LevelObjectEntry, *_levelRoot))
            {
                snapshot.DeserializeInto(*copy);
                newIndices[original] = copy->UniqueIndex;
                copies.push_back(copy);
                enemies += snapshot.LevelObjectEntry->IsEnemy();
            }
    }
    if (reached)
        tellThatItIsFull(*reached);
    if (copies.empty())
        return;
    renewIDs(copies);
    for (const auto& copy : copies)
        if (LevelEditorAnimation* animation = copy->Find<LevelEditorAnimation>())
            animation->AnimateCopies(newIndices, isInAnotherLevel);
    SelectAll(copies);
    LevelEditorToolManager::Instance()->SetActiveTool(LevelEditorToolType::Move);
    DispatchEvent(GlobalEvents::LevelEditorLevelChanged);
}

void LevelEditorObjectPlacementManager::CopyCurrentSelection()
{
    LevelEditorAnimationManager::Instance()->ClearCopiedKeyframes();
    ClearCopiedObjects();
    clipboard().Objects = snapshotsOfSelection();
}

void LevelEditorObjectPlacementManager::PasteCurrentSelection()
{
    if (!clipboard().Objects.empty())
        placeCopies(clipboard().Objects, IsCopyFromAnotherLevel());
}

void LevelEditorObjectPlacementManager::DuplicateCurrentSelection() { placeCopies(snapshotsOfSelection(), false); }

void LevelEditorObjectPlacementManager::ClearCopiedObjects()
{
    clipboard() = {.Objects = {},
                   .Level = {LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath()},
                   .LastIndex = _currentMaxUniqueIndex};
}

bool LevelEditorObjectPlacementManager::IsCopyFromAnotherLevel()
{
    return clipboard().Level.PathUnderLevelsFolder != LevelEditorDataManager::Instance()->GetCurrentlyEditedLevelPath();
}

void LevelEditorObjectPlacementManager::OnFileMoved(const LevelFileEntry& moved, const std::string& newPath)
{
    clipboard().Level.MoveWith(moved, newPath);
}

/// A copied animation must not move a new object that has got the index of a deleted one.
void LevelEditorObjectPlacementManager::reserveCopiedIndices()
{
    if (!IsCopyFromAnotherLevel())
        OnExistingUniqueIndexLoaded(clipboard().LastIndex);
}

} // namespace tarnwick
