/*
 * Replaces the current level, either after a full clean-up or while the old level's objects stay
 * in the world. SwapInLevel cleans up at once and leaves the building to a routine in _swap that
 * runs a moment later. The variants without clean-up put a level root on
 * _levelRootsWaitingForDestruction, where it waits for CleanUpLevelRootsWaitingForDestruction.
 * Both clean-ups collect objects first and then pass them through the same filter, which spares a
 * few robots and recycles pooled objects.
 */
#include "ai/PlayerAllyManager.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/CacheManager.h"
#include "core/util/PooledTemplateReference.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/levels/LevelSource.h"
#include "flow/levels/LevelSpawner.h"
#include "flow/levels/TrackedLevelObjects.h"
#include "flow/records/GameDataManager.h"
#include "robot/character/FirstPersonMover.h"

namespace tarnwick
{

namespace
{
// Copies the references, so the list being walked stays intact when a child is destroyed or loses
// its parent. A null parent adds nothing, for example when no additional level is loaded.
void addChildrenOf(const Object* parent, std::vector<Ref<Object>>& objects)
{
    if (parent)
        objects.insert(objects.end(), parent->Children().begin(), parent->Children().end());
}

/// Destroys all children except those that are still needed: pooled objects return to their pools, and the player's
/// ally and the rider of a living mount stay.
void safelyDestroyChildren(const std::vector<Ref<Object>>& children)
{
    for (Object* child : children)
    {
        if (!child)
            continue;
        const Character* robot = child->Find<Character>();
        const FirstPersonMover* humanoid = child->Find<FirstPersonMover>();
        // The order of the branches matters: a pooled object goes back to its pool even if it is
        // also a robot. An ally is detached from its parent, so that it doesn't go down with the
        // level root.
        if (PooledTemplateReference* pooled = child->Find<PooledTemplateReference>())
            pooled->DestroyOrReturnToPool();
        else if (robot && !robot->IsDetached() && PlayerAllyManager::Instance()->IsStoryModeAlly(*robot))
            child->SetParent(nullptr);
        else if (!humanoid || !humanoid->IsDetached() || !humanoid->IsLastCharacterWeRodeStillAlive())
            child->Destroy();
    }
}
} // namespace

// --- Removing levels ---

void LevelManager::CleanUpLevelThisFrame()
{
    _swap.Stop(); // otherwise it would keep building in a level that is being removed
    DispatchEvent(GlobalEvents::LevelCleanupStarted);
    std::vector<Ref<Object>> objects;
    addChildrenOf(LevelSpecificWorldRoot::Root(), objects);
    addChildrenOf(_currentAdditionalLevelTransform, objects);
    safelyDestroyChildren(objects);
    _levelRootsWaitingForDestruction.clear();
    _tracked->JumpPads.clear();
    _tracked->Hazards.clear();
    // Flagged laser sources stay tracked across levels, unlike the jump pads and hazards, which
    // are all forgotten.
    std::erase_if(_tracked->LaserSources, [](const AutomatedLaserBlastSource* source)
                  { return !source || !source->PreserveTrackingAfterLevelCleanup; });
    CacheManager::CreateOrClearInstance();
}

void LevelManager::CleanUpLevelRootsWaitingForDestruction()
{
    std::vector<Ref<Object>> objects;
    // The member is emptied before anything is destroyed, so no root is handled twice.
    for (const Ref<Object>& root : std::exchange(_levelRootsWaitingForDestruction, {}))
    {
        addChildrenOf(root, objects);
        // The root follows its children, so an ally has already been taken out when the root
        // itself is destroyed.
        objects.push_back(root);
    }
    safelyDestroyChildren(objects);
    CacheManager::CreateOrClearInstance();
    DispatchEvent(GlobalEvents::LevelUnloaded);
}

// --- Switching levels without the lift ---

void LevelManager::SwapInLevel(const std::string& levelID, const std::string& additionalLevelIDToLoad,
                               Callback<> levelLoadedCallback)
{
    // The callback isn't called in this case.
    if (levelID == GetCurrentLevelID())
        return;
    GameDataManager::Instance()->SetCurrentLevelID(levelID);
    CleanUpLevelThisFrame();
    // This must follow the clean-up, which stops whatever routine _swap holds.
    _swap = Start(waitThenSwapInLevel(additionalLevelIDToLoad, std::move(levelLoadedCallback)));
}

// The parameters are taken by value because the routine outlives the call that starts it.
// References could dangle after the wait.
Routine LevelManager::waitThenSwapInLevel(std::string additionalLevelIDToLoad, Callback<> levelLoadedCallback)
{
    co_await Seconds(0.2);
    _currentlySwappingInLevel = true;
    if (!additionalLevelIDToLoad.empty())
        SpawnLevelWithIDNextToMainLevel(additionalLevelIDToLoad);
    SpawnCurrentLevelNow();
    _currentlySwappingInLevel = false;
    if (levelLoadedCallback && !HasSpawnFailed())
        levelLoadedCallback();
}

void LevelManager::SwapInLevelWithoutCleaningUpOldOne(const std::string& levelID, Callback<> completeCallback)
{
    if (levelID == GetCurrentLevelID())
        return;
    // The old root must be noted before the spawn makes another one current.
    _levelRootsWaitingForDestruction.emplace_back(GetCurrentLevelTransform());
    GameDataManager::Instance()->SetCurrentLevelID(levelID);
    _swap = Start(SpawnCurrentLevel(true, {}, std::move(completeCallback)));
}

void LevelManager::SwapInLevelAsNotCurrentLevelWithoutCleaningUpOldOne(const std::string& levelID,
                                                                       Callback<> completeCallback)
{
    // The old root is captured now, because GetCurrentLevelTransform returns the new level by the
    // time the callback runs. If A is current and B is spawned, B goes on the waiting list and A
    // becomes the spawner's root again.
    const auto keepBeside = [this, current = Ref<Object>(GetCurrentLevelTransform()), completeCallback]
    {
        TheLog().Message(
            "[LevelManager.SwapInLevelAsNotCurrentLevelWithoutCleaningUpOldOne] SpawnCurrentLevel Callback");
        _levelRootsWaitingForDestruction.emplace_back(GetCurrentLevelTransform());
        _spawner->SetRoot(current);
        if (completeCallback)
            completeCallback();
    };
    _swap = Start(SpawnCurrentLevel(true, levelID, keepBeside));
}

void LevelManager::SpawnLevelWithIDNextToMainLevel(const std::string& levelID)
{
    const LevelDescription* level = GetLevelWithID(levelID);
    if (!level || !level->HasTag(LevelTags::LevelEditor))
        return;
    if (const LevelSource source = LevelSource::Of(*level); source.Document)
        _currentAdditionalLevelTransform = LevelSpawner::CreateLevelTransformFromLevelEditorData(source.Document);
}

void LevelManager::MoveAdditionalLevelWorldRoot(const Vector3& moveDelta)
{
    if (Object* root = _currentAdditionalLevelTransform)
        root->SetPosition(root->Position() + moveDelta);
}

} // namespace tarnwick
