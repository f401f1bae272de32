/*
 * Answers questions about levels by combining three sources: the level lists, the saved run in
 * GameDataManager and the spawner's record of the last spawn. The run's current level and the last
 * spawned level are separate ids and can differ, so each method picks the one that fits its
 * question. Choosing a level only changes the run; the level appears once SpawnCurrentLevel is
 * carried out. Initialize has to fill the lists before levels are looked up or chosen.
 */
#include "flow/LevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Files.h"
#include "engine/ui/Sprite.h"
#include "flow/GameModeManager.h"
#include "flow/levels/LevelChoice.h"
#include "flow/levels/LevelLists.h"
#include "flow/levels/LevelSpawner.h"
#include "flow/levels/TrackedLevelObjects.h"
#include "flow/records/GameDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "modes/ArenaCoopManager.h"

namespace tarnwick
{

// The choice keeps working on the lists, and the spawner on both, so they must be created in this
// order. The order of the members in the class decides that, not the order written here; moving
// them there would pass on pointers that are not set yet.
LevelManager::LevelManager()
    : _lists(std::make_unique<LevelLists>()), _choice(std::make_unique<LevelChoice>(*_lists)),
      _spawner(std::make_unique<LevelSpawner>(*_lists, *_choice)), _tracked(std::make_unique<TrackedLevelObjects>())
{
}

// Defined here because the header only declares the member classes, and unique_ptr needs their
// full definitions to delete them.
LevelManager::~LevelManager() = default;

void LevelManager::Describe(TypeOf<LevelManager>& type)
{
    type.Field("PathUnderAssets", &LevelManager::PathUnderAssets);
    type.Field("EndlessPathUnderAssets", &LevelManager::EndlessPathUnderAssets);
    type.Field("ChallengePathUnderAssets", &LevelManager::ChallengePathUnderAssets);
    type.Field("Multiplayer1v1PathUnderAssets", &LevelManager::Multiplayer1v1PathUnderAssets);
    type.Field("BattleRoyalePathUnderAssets", &LevelManager::BattleRoyalePathUnderAssets);
}

// The lists get this manager because it holds their paths, so the path members must be set by now.
void LevelManager::Initialize() { _lists->Read(*this); }

// --- The levels of the mode ---

const LevelDescription* LevelManager::GetLevelWithID(const std::string& levelID) const
{
    // The plain pointer does not keep the description alive. Don't hold on to it longer than the
    // lists hold the level.
    return _lists->Find(levelID, GetLastSpawnedLevelID()).get();
}

std::string LevelManager::GetCurrentLevelID() const { return GameDataManager::Instance()->GetCurrentLevelID(); }
const LevelDescription* LevelManager::GetCurrentLevelDescription() const { return GetLevelWithID(GetCurrentLevelID()); }
// Refers to text inside the spawner's record. Copy it if it is needed after another level is
// spawned.
const std::string& LevelManager::GetLastSpawnedLevelID() const { return _spawner->Last().LevelID; }
const LevelDescription* LevelManager::GetLastSpawnedLevelDescription() const
{
    return GetLevelWithID(GetLastSpawnedLevelID());
}

bool LevelManager::LastSpawnedLevelHasTag(LevelTags tag) const
{
    const LevelDescription* level = GetLastSpawnedLevelDescription();
    // An unknown level counts as having no tags.
    return level && level->HasTag(tag);
}

bool LevelManager::IsCurrentLevelPlayfabHosted() const
{
    const LevelDescription* level = GetCurrentLevelDescription();
    if (!level)
        level = GetLastSpawnedLevelDescription(); // multiplayer matches have no saved run
    return level && level->IsPlayfabHostedLevel;
}

// Does not look for duplicates; HasBattleRoyaleLevelWithID can be asked first. The pointer must
// not be null, because that method reads the id of each entry.
void LevelManager::AddLevelToBattleRoyaleLevels(std::shared_ptr<LevelDescription> levelDescription)
{
    _lists->BattleRoyale().push_back(std::move(levelDescription));
}

bool LevelManager::HasBattleRoyaleLevelWithID(const std::string& levelID) const
{
    return std::ranges::count(_lists->BattleRoyale(), levelID, &LevelDescription::LevelID) > 0;
}

std::shared_ptr<Sprite> LevelManager::GetPreviewSpriteForCurrentLevel() const
{
    const LevelDescription* level = GetCurrentLevelDescription();
    if (!level)
        level = GetLastSpawnedLevelDescription(); // multiplayer matches have no saved run
    // Without a template name, the path would consist of the folder and the suffix alone.
    if (!level || level->TemplateName.empty())
        return nullptr;
    // No separator is added, so BuiltInFolder has to end with one. A template named "Yard" leads
    // to "Yard_thumbnail" in that folder.
    return App::Current().Resources.Load<Sprite>(std::string(LevelEditorLevelData::BuiltInFolder) +
                                                 level->TemplateName + "_thumbnail");
}

// --- Progress of the run ---

int LevelManager::GetNumberOfLevelsWon() const
{
    // In co-op, the wins are counted by the match and not by the saved run. Without a co-op
    // manager there are none.
    if (!GameModeManager::IsCoop())
        return GameDataManager::Instance()->GetNumberOfLevelsWon();
    const ArenaCoopManager* coop = ArenaCoopManager::Instance();
    return coop ? coop->GetNumberOfLevelsWon() : 0;
}

void LevelManager::MarkCurrentLevelAsWon() { GameDataManager::Instance()->MarkCurrentLevelAsWon(); }
int LevelManager::CountOfLevelsInSet() const { return static_cast<int>(_lists->OfMode().size()); }

bool LevelManager::IsOnLastLevelsInSet() const
{
    const LevelList& levels = _lists->OfMode();
    // Compares with the level that was spawned, because the run's current level may already be the
    // next one. The check for an empty list must come first, since back() needs an element.
    return !levels.empty() && levels.back()->LevelID == GetLastSpawnedLevelID();
}

// Escape levels and levels without a visible arena end without the celebration, and so also
// without the return to the elevator.
bool LevelManager::ShouldCelebrateArenaVictoryForCurrentLevel() const
{
    return !LastSpawnedLevelHasTag(LevelTags::GarbageEscape) && !LastSpawnedLevelHasTag(LevelTags::GarbageBotEscape) &&
           !IsCurrentLevelHidingTheArena();
}

bool LevelManager::ShouldReturnToElevatorAfterVictory() const
{
    // ChallengeManager is asked only if the first condition holds, and has to exist then.
    return ShouldCelebrateArenaVictoryForCurrentLevel() && !ChallengeManager::Instance()->IsOnLastLevelOfChallenge();
}

// --- Choosing levels ---

void LevelManager::ResetCurrentLevelToStart()
{
    GameDataManager& run = *GameDataManager::Instance();
    run.ClearLevelsWon();
    run.ResetSectionsVisible();
    // Must come before a level is chosen, or it would wipe out the choice.
    run.ResetCurrentLevelID();
    if (!GameModeManager::UsesStoryModeLevels())
        PickNextLevel();
    else if (const std::string first = _choice->GetStoryStartLevelID(); !first.empty())
        run.SetCurrentLevelID(first);
}

bool LevelManager::IsRunBehindStory() const { return _choice->IsRunBehindStory(); }
bool LevelManager::IsRunOutsideStory() const { return _choice->IsRunOutsideStory(); }

void LevelManager::PickNextLevel(LevelTags onlyIncludeLevelsWithTags, LevelTags excludeLevelsWithTags)
{
    // Included tags come first, excluded ones second. Both have the same type, so swapping them
    // would compile and reverse the filter.
    _choice->PickNext({onlyIncludeLevelsWithTags, excludeLevelsWithTags});
}

std::string LevelManager::GetRandomLevelID(LevelTags onlyIncludeLevelsWithTags, LevelTags excludeLevelsWithTags)
{
    return _choice->GetRandomLevelID({onlyIncludeLevelsWithTags, excludeLevelsWithTags});
}

// --- Spawning levels ---

std::string LevelManager::LoadLevelJSONFromPath(const std::string& levelJSONPath)
{
    return Files::ReadText(levelJSONPath);
}

std::shared_ptr<LevelEditorLevelData> LevelManager::LoadLevelEditorLevelData(const std::string& levelJSONPath)
{
    return LevelEditorLevelData::FromJson(LoadLevelJSONFromPath(levelJSONPath), levelJSONPath);
}

// The id and the callback are taken by value and moved on, because the routine can run over many
// frames, long after the caller's own variables are gone.
Routine LevelManager::SpawnCurrentLevel(bool isAsync, std::string overrideLevelID, Callback<> completeCallback)
{
    return _spawner->Spawn(isAsync, std::move(overrideLevelID), std::move(completeCallback));
}

// The routine is a temporary that ends with this statement, so a spawn that is not async has to
// finish within this single step.
void LevelManager::SpawnCurrentLevelNow() { SpawnCurrentLevel(false).Advance(); }
bool LevelManager::IsSpawningCurrentLevel() const { return _spawner->IsSpawning(); }
bool LevelManager::HasSpawnFailed() const { return _spawner->HasFailed(); }
// This and the following getters read the record of the last spawn. They describe the level that
// was built, even when the run has moved on to the next one.
Object* LevelManager::GetCurrentLevelTransform() const { return _spawner->Last().Root; }
bool LevelManager::IsWorkshopLevel() const { return _spawner->Last().IsWorkshop; }
int LevelManager::GetWorkshopDifficultyIndex() const { return _spawner->Last().DifficultyIndex; }
bool LevelManager::IsCurrentLevelHidingTheArena() const { return _spawner->Last().HidesTheArena; }
const std::string& LevelManager::GetCurrentLevelTitle() const { return _spawner->Last().Title; }
const std::string& LevelManager::GetCurrentLevelAuthorName() const { return _spawner->Last().AuthorName; }
const std::string& LevelManager::GetCurrentLevelIntroDialogueTag() const { return _spawner->Last().IntroDialogueTag; }

bool LevelManager::IsChildOfPrimaryLevelRoot(const Object& potentialTransform) const
{
    const Object* root = GetCurrentLevelTransform();
    // The root does not count as its own child, and without a level nothing does.
    return root && root != &potentialTransform && potentialTransform.IsBelow(*root);
}

} // namespace tarnwick
