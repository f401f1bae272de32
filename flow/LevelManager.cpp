/*
 * Holds the definitions behind the declarations of LevelManager and LevelHazard.
 * GetNumberOfLevelsWon takes its figure from GameDataManager; apart from construction, the other
 * methods call NotYet and, where a value is due, end in an empty one: null, false, zero or an
 * empty string. None of them reads or writes the manager's own fields.
 */
#include "flow/LevelManager.h"
#include "core/foundation/Unfinished.h"
#include "flow/LevelHazard.h"
#include "flow/records/GameDataManager.h"

namespace tarnwick
{

// The header only forward-declares this class and the three below, and holds them by unique_ptr.
// Deleting through such a pointer needs the complete type, so all four must be defined above the
// destructor.
class LevelLists
{
};
class LevelChoice
{
};
class LevelSpawner
{
};
class TrackedLevelObjects
{
};
// Defaulted here and not in the header, where the four helpers are still incomplete. Their
// pointers start null and are const, so an object for them can be given at construction only.
LevelManager::LevelManager() = default;
LevelManager::~LevelManager() = default;
// The result of Instance() is not tested, so GameDataManager must exist before this is called.
// HasPassedFirstLevel rests on the number too: at 0 it is false, at 1 true.
int LevelManager::GetNumberOfLevelsWon() const { return GameDataManager::Instance()->GetNumberOfLevelsWon(); }
void LevelManager::Describe(TypeOf<LevelManager>&) { NotYet(); }
void LevelManager::Initialize() { NotYet(); }
// Null stands for no such level; HasLevelWithID turns it into false.
const LevelDescription* LevelManager::GetLevelWithID(const std::string&) const
{
    NotYet();
    return {};
}
std::string LevelManager::GetCurrentLevelID() const
{
    NotYet();
    return {};
}
const LevelDescription* LevelManager::GetCurrentLevelDescription() const
{
    NotYet();
    return {};
}
std::string LevelManager::GetLastSpawnedLevelID() const
{
    NotYet();
    return {};
}
const LevelDescription* LevelManager::GetLastSpawnedLevelDescription() const
{
    NotYet();
    return {};
}
bool LevelManager::LastSpawnedLevelHasTag(LevelTags) const
{
    NotYet();
    return {};
}
bool LevelManager::IsCurrentLevelPlayfabHosted() const
{
    NotYet();
    return {};
}
void LevelManager::AddLevelToBattleRoyaleLevels(std::shared_ptr<LevelDescription>) { NotYet(); }
bool LevelManager::HasBattleRoyaleLevelWithID(const std::string&) const
{
    NotYet();
    return {};
}
std::shared_ptr<Sprite> LevelManager::GetPreviewSpriteForCurrentLevel() const
{
    NotYet();
    return {};
}
void LevelManager::MarkCurrentLevelAsWon() { NotYet(); }
// HasBeatenAllLevelsInSet compares the levels won with this by >=, so a count of 0 makes it true
// even without a victory: 0 >= 0.
int LevelManager::CountOfLevelsInSet() const
{
    NotYet();
    return {};
}
bool LevelManager::IsOnLastLevelsInSet() const
{
    NotYet();
    return {};
}
bool LevelManager::ShouldCelebrateArenaVictoryForCurrentLevel() const
{
    NotYet();
    return {};
}
bool LevelManager::ShouldReturnToElevatorAfterVictory() const
{
    NotYet();
    return {};
}
void LevelManager::ResetCurrentLevelToStart() { NotYet(); }
void LevelManager::PickNextLevel(LevelTags, LevelTags) { NotYet(); }
std::string LevelManager::GetRandomLevelID(LevelTags, LevelTags)
{
    NotYet();
    return {};
}
void LevelManager::SpawnCurrentLevelNow() { NotYet(); }
bool LevelManager::IsSpawningCurrentLevel() const
{
    NotYet();
    return {};
}
bool LevelManager::HasSpawnFailed() const
{
    NotYet();
    return {};
}
// HasAnyLevelLoaded is a null test of this pointer.
Object* LevelManager::GetCurrentLevelTransform() const
{
    NotYet();
    return {};
}
bool LevelManager::IsChildOfPrimaryLevelRoot(const Object&) const
{
    NotYet();
    return {};
}
bool LevelManager::IsWorkshopLevel() const
{
    NotYet();
    return {};
}
int LevelManager::GetWorkshopDifficultyIndex() const
{
    NotYet();
    return {};
}
bool LevelManager::IsCurrentLevelHidingTheArena() const
{
    NotYet();
    return {};
}
const std::string& LevelManager::GetCurrentLevelTitle() const
{
    NotYet();
    // The getter returns a reference, so it needs a string that outlives the call; with {} the
    // reference would be to a temporary that is already gone. The static is made on the first call
    // and stays until the program ends.
    static const std::string none;
    return none;
}
const std::string& LevelManager::GetCurrentLevelAuthorName() const
{
    NotYet();
    static const std::string none;
    return none;
}
const std::string& LevelManager::GetCurrentLevelIntroDialogueTag() const
{
    NotYet();
    static const std::string none;
    return none;
}
void LevelManager::CleanUpLevelThisFrame() { NotYet(); }
void LevelManager::CleanUpLevelRootsWaitingForDestruction() { NotYet(); }
void LevelManager::SwapInLevel(const std::string&, const std::string&, Callback<>) { NotYet(); }
void LevelManager::SwapInLevelWithoutCleaningUpOldOne(const std::string&, Callback<>) { NotYet(); }
void LevelManager::SwapInLevelAsNotCurrentLevelWithoutCleaningUpOldOne(const std::string&, Callback<>) { NotYet(); }
void LevelManager::SpawnLevelWithIDNextToMainLevel(const std::string&) { NotYet(); }
void LevelManager::MoveAdditionalLevelWorldRoot(const Vector3&) { NotYet(); }
void LevelManager::TrackJumpPad(JumpPad&) { NotYet(); }
void LevelManager::UnTrackJumpPad(JumpPad&) { NotYet(); }
void LevelManager::TrackLevelHazard(LevelHazard&) { NotYet(); }
void LevelManager::UnTrackLevelHazard(LevelHazard&) { NotYet(); }
void LevelManager::TrackAutomatedLaserBlastSource(AutomatedLaserBlastSource&) { NotYet(); }
void LevelManager::UnTrackAutomatedLaserBlastSource(AutomatedLaserBlastSource&) { NotYet(); }
Object* LevelManager::GetClosestJumppadTransformsBelowY(const Vector3&, float) const
{
    NotYet();
    return {};
}
LevelHazard* LevelManager::GetClosestLevelHazard(const Vector3&) const
{
    NotYet();
    return {};
}
AutomatedLaserBlastSource* LevelManager::GetClosestAutomatedLaserSource(const Vector3&) const
{
    NotYet();
    return {};
}
OutsideArenaSpawnPoint* LevelManager::GetOutsideArenaSpawnPointForInitialSpawn(bool) const
{
    NotYet();
    return {};
}
StoryCheckpoint* LevelManager::GetActiveStoryCheckPointInLevel(bool) const
{
    NotYet();
    return {};
}
MeleeImpactArea* LevelManager::GetNonMovingMeleeImpactAreaWithID(int) const
{
    NotYet();
    return {};
}
// Both methods of LevelHazard are defined here, not in a source file named after it; a second
// definition elsewhere would break the link.
void LevelHazard::OnStarted() { NotYet(); }
void LevelHazard::OnDestroyed() { NotYet(); }

} // namespace tarnwick
