/*
 * Measures how long a won round has gone on without an animation that involves the holder. The
 * clock restarts whenever a condition fails, so the wait has to be unbroken.
 */
#include "level/staging/FilmAfterVictory.h"
#include "engine/world/App.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/timeline/LevelEditorAnimation.h"

namespace tarnwick
{

namespace
{
/// A film that repeats for ever never ends itself.
bool isInAnimation(const ObjectPlacedInLevel* object)
{
    return std::ranges::any_of(App::Current().World.All<LevelEditorAnimation>(),
                               [&](const LevelEditorAnimation* animation)
                               {
                                   return animation->IsPlaying() && !animation->Looping &&
                                          std::ranges::count(animation->GetAllObjectsReferencedByTracks(), object) > 0;
                               });
}
} // namespace

bool FilmAfterVictory::HasPassedWithoutEnd(const Component& holder, bool isHolding)
{
    constexpr double patience = 5; // another animation may only begin after a pause
    const GameFlowManager* game = isHolding ? GameFlowManager::Instance() : nullptr;
    // Each of these clears the clock. With no animation since time 100, the result is true after
    // 105. If one plays from 103 to 110, the clock starts again at 110, and the result is true
    // after 115.
    if (!game || !game->HasWonRound() || !LevelManager::Instance()->ShouldReturnToElevatorAfterVictory() ||
        isInAnimation(holder.Find<ObjectPlacedInLevel>()))
        _waitsSince = -1;
    else if (_waitsSince < 0)
        _waitsSince = Time().Now;
    return _waitsSince >= 0 && Time().Now > _waitsSince + patience;
}

} // namespace tarnwick
