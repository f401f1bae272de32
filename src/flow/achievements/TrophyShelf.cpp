/*
 * Fills one shelf with its slice of the trophies for completed challenges. Each refresh rebuilds
 * the shelf from scratch, once at the start and then after a restart or a completed challenge.
 */
#include "flow/achievements/TrophyShelf.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/challenges/ChallengeManager.h"

namespace tarnwick
{

void TrophyShelf::Describe(TypeOf<TrophyShelf>& type)
{
    // At least two, because the spacing divides by this number minus one.
    type.Field("NumTrophiesPerShelf", &TrophyShelf::NumTrophiesPerShelf).AtLeast(2);
    type.Field("ShelfTrophyStartIndex", &TrophyShelf::ShelfTrophyStartIndex).AtLeast(0);
    type.Field("HideShelfIfNoTrophies", &TrophyShelf::HideShelfIfNoTrophies);
    type.Field("SpawnStart", &TrophyShelf::SpawnStart);
    type.Field("SpawnEnd", &TrophyShelf::SpawnEnd);
    type.Field("TrophyHolder", &TrophyShelf::TrophyHolder);
}

void TrophyShelf::OnStarted()
{
    refresh();
    for (Event<> event : {GlobalEvents::GameRestarted, GlobalEvents::ChallengeCompleted})
        GlobalEventManager::Instance()->AddEventListener(event, this, &TrophyShelf::refresh);
}

void TrophyShelf::refresh()
{
    // Empties the holder first, or every refresh would add a second set of trophies.
    TrophyHolder->DestroyChildren();
    // Both ends are used: 5 trophies over a length of 8 have 4 gaps of 2.
    const Vector3 start = SpawnStart->Position(),
                  step = (SpawnEnd->Position() - start) / static_cast<float>(NumTrophiesPerShelf - 1);
    const std::vector<Object*> trophies = ChallengeManager::Instance()->GetTrophyTemplatesForCompletedChallenges();
    const int count = static_cast<int>(trophies.size());
    for (Object* child : Self().Children())
        child->SetActive(ShelfTrophyStartIndex < count || !HideShelfIfNoTrophies);
    // With start index 4, 4 per shelf and 6 trophies, this places numbers 4 and 5 in the first two
    // spots.
    for (int i = ShelfTrophyStartIndex; i < std::min(ShelfTrophyStartIndex + NumTrophiesPerShelf, count); ++i)
        App::Current()
            .World.Instantiate(*trophies[static_cast<size_t>(i)], *TrophyHolder)
            .SetPosition(start + step * static_cast<float>(i - ShelfTrophyStartIndex));
}

} // namespace tarnwick
