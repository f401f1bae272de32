/*
 * Builds the objects of a level in the world, either in one go or spread over frames. When spread,
 * it first reads the templates, then places all objects inactive, and at last activates them in
 * the order given by turnToStart. Otherwise the objects stay active as they are placed and the
 * routine ends without waiting. The loading screen, if there is one, is told about each object.
 * Anything may disappear while the routine waits, so objects are held by Ref and tested again
 * before use.
 */
#include "ai/LevelEnemySpawner.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorObjectPlacementManager.h"
#include "engine/world/FrameShare.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelTemplates.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"
#include <set>

namespace tarnwick
{

namespace
{
/// Objects are usually cheaper to create than to start, and an enemy is as expensive to start as several others.
constexpr int createdObjectsPerFrame = 100, startedObjectsPerFrame = 10, worthOfAnEnemy = 5;

/// Templates that have been requested in this scene, including missing ones. The next scene reads them again.
struct ReadTemplates
{
    // Tells whether the paths still belong to the present scene: once this is empty,
    // ReadLevelTemplates starts a new set.
    Ref<LevelEditorObjectPlacementManager> Scene;
    std::set<std::string> Paths;
};

/// Null in a scene without panels.
ChapterLoadingScreen* chapterLoadingScreen()
{
    const GameUIRoot* panels = GameUIRoot::Instance();
    return panels ? panels->ChapterLoadingScreen.Get() : nullptr;
}

/// Lower values start first: objects that others register with. Animations and enemies, which act on other objects,
/// start last.
auto turnToStart(const ObjectPlacedInLevel& placed)
{
    const LevelObjectEntry& entry = *placed.LevelObjectEntry;
    // False sorts before true and the first difference decides. An enemy gives (true, true, true,
    // false, true) and an animation (true, true, true, true, false), so enemies start before
    // animations, and plain objects before both.
    return std::tuple(!entry.IsSection(), !entry.IsTrigger(), !entry.IsPreviewCamera(), entry.IsAnimation(),
                      entry.IsEnemy());
}

// Leaves out objects that have disappeared. A multimap keeps equal keys in the order of insertion,
// so objects of the same turn start in the order of the level.
std::vector<Ref<ObjectPlacedInLevel>> inStartingOrder(const std::vector<Ref<ObjectPlacedInLevel>>& objects)
{
    // The expression inside decltype is not evaluated, so an empty list does no harm here.
    std::multimap<decltype(turnToStart(*objects[0])), Ref<ObjectPlacedInLevel>> byTurn;
    for (const auto& placed : objects)
        if (placed)
            byTurn.emplace(turnToStart(*placed), placed);
    std::vector<Ref<ObjectPlacedInLevel>> ordered;
    for (const auto& [turn, placed] : byTurn)
        ordered.push_back(placed);
    return ordered;
}
} // namespace

// The level must have a RootLevelObject; DeserializeInto makes sure of that before it calls this.
Routine ReadLevelTemplates(std::shared_ptr<const LevelEditorLevelData> level)
{
    ReadTemplates& known = App::Current().Kept<ReadTemplates>();
    if (!known.Scene)
        known = {LevelEditorObjectPlacementManager::Instance(), {}};
    std::shared_ptr<const TemplateLoad> last;
    // Each path is requested once per scene: of three objects with the same new template, only the
    // first insertion succeeds. If nothing is new, `last` stays null and no frame is spent
    // waiting.
    for (const LevelEditorLevelObject& node : level->RootLevelObject->Children)
        if (node.LevelObjectEntry && known.Paths.insert(node.LevelObjectEntry->PathUnderResources).second)
            last = App::Current().Resources.TemplateInBackground(node.LevelObjectEntry->PathUnderResources);
    while (last && !last->IsDone())
        co_await NextFrame();
}

// The parameters are taken by value because a coroutine keeps them across its waits. The shared
// pointer thus keeps the level data alive for `nodes`, which refers into it.
Routine LevelEditorDataManager::DeserializeInto(Ref<Object> levelRoot,
                                                std::shared_ptr<const LevelEditorLevelData> currentLevelData,
                                                bool isAsync)
{
    if (GameModeManager::IsInLevelEditor())
        LevelEditorObjectPlacementManager::Instance()->ResetLevelObjectCount();
    if (!currentLevelData || !currentLevelData->RootLevelObject)
        co_return;

    const std::vector<LevelEditorLevelObject>& nodes = currentLevelData->RootLevelObject->Children;
    if (ChapterLoadingScreen* screen = chapterLoadingScreen())
        screen->StartLoadingObjects(static_cast<int>(nodes.size()));
    if (isAsync)
        co_await ReadLevelTemplates(currentLevelData);
    std::vector<Ref<ObjectPlacedInLevel>> objectsToStart;
    FrameShare creation(createdObjectsPerFrame), starts(startedObjectsPerFrame);
    for (size_t i = 0; i < nodes.size(); ++i)
    {
        while (isAsync && creation.IsUsedUp())
            co_await EndOfFrame();
        if (!levelRoot || i >= nodes.size()) // the level has been removed in the meantime
            co_return;
        if (ObjectPlacedInLevel* placed = LevelEditorObjectPlacementManager::Instance()->PlaceObjectInLevelRoot(
                nodes[i].LevelObjectEntry, *levelRoot))
        {
            if (isAsync)
            {
                // Deactivated before its data is applied, so that it starts only in the second
                // pass, with its name, place and values set.
                placed->Self().SetActive(false);
                objectsToStart.push_back(placed);
            }
            nodes[i].DeserializeInto(*placed);
            placed->SetLoadedFromSaveFile(true);
        }
        // Counts nodes that produced no object as well, so that the count reaches the total given
        // to StartLoadingObjects.
        if (ChapterLoadingScreen* screen = chapterLoadingScreen())
            screen->CountDeserializedObject();
    }
    // When loading over several frames, listeners receive this while the new objects are still
    // inactive.
    DispatchEvent(GlobalEvents::LevelObjectsInstantiated);
    if (!isAsync)
        co_return;

    co_await NextFrame();
    objectsToStart = inStartingOrder(objectsToStart);
    if (ChapterLoadingScreen* screen = chapterLoadingScreen())
        screen->StartStartingObjects(static_cast<int>(objectsToStart.size()));
    for (size_t i = 0; i < objectsToStart.size(); ++i)
    {
        const Ref<ObjectPlacedInLevel>& placed = objectsToStart[i];
        // With a share of 10 per frame, two enemies at 5 each use it up, or ten other objects. An
        // object that has disappeared counts as 1.
        while (starts.IsUsedUp(placed && placed->LevelObjectEntry->IsEnemy() ? worthOfAnEnemy : 1))
            co_await EndOfFrame();
        if (placed)
            placed->Self().SetActive(true);
        App::Current().World.RunStarts(); // now, because enemies take most of their time when they start
        if (ChapterLoadingScreen* screen = chapterLoadingScreen())
            screen->CountStartedObject();
    }
    co_await NextFrame();
}

// Asks the spawners present below the transform, not the stored data, so the level must have been
// built first. Without spawners the answer is false.
bool LevelEditorDataManager::LevelHasAtLeastOneEnemyForDifficulty(const Object& currentLevelTransform,
                                                                  int currentWorkshopLevelDifficultyIndex)
{
    for (const LevelEnemySpawner* spawner : currentLevelTransform.AllBelow<LevelEnemySpawner>())
        if (spawner->IsPartOfDifficultyGroup(currentWorkshopLevelDifficultyIndex))
            return true;
    return false;
}

} // namespace tarnwick
