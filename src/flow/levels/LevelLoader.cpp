/*
 * Lets triggers in a level bring in another level beside it, and later remove what has been left
 * behind. A zone and an animation both end up in the same public method, whose _hasActivated flag
 * makes sure that each object acts at most once. The work on the levels themselves is done by
 * LevelManager, which calls back when the loaded level is there.
 */
#include "flow/levels/LevelLoader.h"
#include "ai/CharacterTracker.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/triggers/LevelLoaderFinishedTrigger.h"
#include "robot/character/Character.h"
#include "story/garbage/GarbageManager.h"

namespace tarnwick
{

void LevelLoader::Describe(TypeOf<LevelLoader>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("LevelID", &LevelLoader::LevelID).IncludeInLevelEditor();
    type.Field("SetAsCurrent", &LevelLoader::SetAsCurrent).IncludeInLevelEditor();
    type.Method("LoadLevel", &LevelLoader::LoadLevel).CallFromAnimation();
}

void LevelLoader::LoadLevel()
{
    // The exchange sets the flag and returns its old value, so a second call ends here. In a
    // playtest the first test already ends the call and the flag stays false.
    if (GameModeManager::IsLevelPlaytest() || std::exchange(_hasActivated, true))
        return;
    const Callback<> whenLoaded(this, &LevelLoader::onLevelLoaded);
    if (SetAsCurrent)
        LevelManager::Instance()->SwapInLevelWithoutCleaningUpOldOne(LevelID, whenLoaded);
    else
        LevelManager::Instance()->SwapInLevelAsNotCurrentLevelWithoutCleaningUpOldOne(LevelID, whenLoaded);
}

void LevelLoader::onLevelLoaded()
{
    if (LevelLoaderFinishedTrigger* loadedTrigger = Find<LevelLoaderFinishedTrigger>())
        loadedTrigger->DispatchTheTrigger();
}

void LevelUnloader::Describe(TypeOf<LevelUnloader>& type)
{
    type.Base<SimpleTriggerReceiver>();
    type.Field("UnloadEnemies", &LevelUnloader::UnloadEnemies).IncludeInLevelEditor();
    type.Field("CleanUpGarbage", &LevelUnloader::CleanUpGarbage).IncludeInLevelEditor();
    type.Method("UnloadLevel", &LevelUnloader::UnloadLevel).CallFromAnimation();
}

void LevelUnloader::UnloadLevel()
{
    if (std::exchange(_hasActivated, true))
        return;
    // Loops over a copy, because destroying a robot may change the tracker's own list during the
    // loop.
    if (UnloadEnemies)
        for (Character* robot : std::vector(CharacterTracker::Instance()->GetAllLivingCharacters()))
            if (robot && !robot->IsMainPlayer())
                robot->Self().Destroy();
    if (CleanUpGarbage)
        GarbageManager::Instance()->DestroyAllGarbage();
    LevelManager::Instance()->CleanUpLevelRootsWaitingForDestruction();
}

} // namespace tarnwick
