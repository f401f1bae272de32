/*
 * Builds the run's level and its enemies, either over several frames or in one go. Spawn looks the
 * level up with findLevel and hands it to tryToBuild, which reads it, checks whether this run can
 * use it and creates its objects. If a level is turned down, _choice moves the run on to another
 * one and Spawn goes round again. Once a level stands, spawnEnemyCounts fills its spawn points,
 * and then the events and the callback go out. What is known about the level is kept in _last,
 * which later steps and lookups read.
 */
#include "flow/levels/LevelSpawner.h"
#include "ai/AIManager.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/session/Session.h"
#include "engine/world/FrameShare.h"
#include "flow/ArenaLiftManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/LevelSpecificWorldRoot.h"
#include "flow/SpawnPoint.h"
#include "flow/levels/ExcludedEnemies.h"
#include "flow/levels/LevelChoice.h"
#include "flow/levels/LevelLists.h"
#include "flow/levels/LevelSource.h"
#include "flow/records/GameDataManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "twitch/VersionNumberManager.h"
#include "ui/GameUIRoot.h"
#include "ui/hud/ChapterLoadingScreen.h"

namespace tarnwick
{

namespace
{
// Lets the routines share one code path for both ways of spawning: if isAsync is false, awaiting
// this does not wait for a frame.
Routine frameEndIf(bool isAsync)
{
    if (isAsync)
        co_await EndOfFrame();
}

/// Returns the enemy type whose spawn points this type can also use; None if there is none.
EnemyType baseTypeOf(EnemyType type)
{
    using enum EnemyType;
    const auto isAmong = [type](std::initializer_list<EnemyType> types) { return std::ranges::count(types, type) > 0; };
    if (isAmong({Swordsman2, Swordsman3, Swordsman4, Swordsman5, Sprinter1, Sprinter2, Hammer1, Hammer2, Hammer3,
                 JetpackHammer, KickBot, FireRaptor}))
        return Swordsman1;
    if (isAmong({Bowman2, Bowman3, Bowman4, Bowman5, SprinterBowman, Bowman2_Stationary, Bowman4_Stationary}))
        return Bowman1;
    return isAmong({Vozadizara5000, Vozadizara6000}) ? SummonWalker : None;
}

std::vector<Ref<SpawnPoint>> getActiveSpawnPointsOfType(const std::vector<Ref<SpawnPoint>>& allSpawnPoints,
                                                        EnemyType enemyType, bool tryMapEnemyTypesToBaseType)
{
    std::vector<Ref<SpawnPoint>> points = allSpawnPoints;
    std::erase_if(points, [&](const SpawnPoint* point)
                  { return !point || point->EnemyType != enemyType || !point->Self().IsActive(); });
    // Falls back by one step only, since the second call passes false. For example, Swordsman3
    // uses the points of Swordsman1 if it has no active point of its own.
    if (points.empty() && tryMapEnemyTypesToBaseType && baseTypeOf(enemyType) != EnemyType::None)
        return getActiveSpawnPointsOfType(allSpawnPoints, baseTypeOf(enemyType), false);
    return points;
}

/// Returns a random difficulty of this tier, or else of the nearest lower tier. If there is none, returns the first
/// difficulty.
int difficultyIndexForTier(const std::vector<LevelEditorDifficultyData>& difficulties, DifficultyTier tier)
{
    // The map is sorted by tier, so its last entry is the highest tier that is not above the
    // wanted one. With difficulties ranked 1, 3, 3 and 5 and a wanted rank of 4, it holds index 0
    // for rank 1 and indices 1 and 2 for rank 3, and one of the latter two is picked.
    std::map<DifficultyTier, std::vector<int>> indicesByTier;
    for (size_t i = 0; i < difficulties.size(); ++i)
        if (difficulties[i].DifficultyTier <= tier)
            indicesByTier[difficulties[i].DifficultyTier].push_back(static_cast<int>(i));
    return indicesByTier.empty() ? 0 : Chance().Pick(indicesByTier.rbegin()->second);
}

// The rules are tried from the strongest to the weakest: the playtest's setting, the player's
// story setting, the index from the level list, and last a random pick by tier.
int chooseDifficultyIndex(const LevelDescription& level, const LevelEditorLevelData& document)
{
    const std::vector<LevelEditorDifficultyData>& difficulties = document.DifficultyConfigurations;
    if (GameModeManager::IsLevelPlaytest())
        return WorkshopLevelManager::Instance()->GetPlaytestDifficultyIndex();
    if (GameModeManager::UsesStoryModeDifficultySettings())
    {
        const int chosen = SettingsManager::Instance()->GetStoryDifficultyIndex();
        // A level may offer fewer difficulties than the settings do. With 3 difficulties and a
        // chosen index of 4, the first one is played.
        return chosen < std::ssize(difficulties) ? chosen : 0;
    }
    if (!level.IsLevelEditorLevel() && level.LevelEditorDifficultyIndex >= 0)
        return level.LevelEditorDifficultyIndex;
    // The pick by tier would also give 0 here, but would use up a random number.
    if (difficulties.size() == 1)
        return 0;
    // In modes with tiers, the run's progress decides. In the others, it is the tier of the level
    // itself.
    return difficultyIndexForTier(difficulties, GameModeManager::HasDifficultyTiers()
                                                    ? EndlessModeManager::Instance()->GetCurrentDifficultyTier()
                                                    : level.DifficultyTier);
}

/// True if the level is a file on disk that was neither downloaded for a match nor belongs to a challenge.
bool isSingleLevelOfAPlayer(const LevelDescription& level)
{
    return level.IsLevelEditorLevel() && !level.IsStreamedMultiplayerLevel && !level.IsPlayfabHostedLevel &&
           !GameModeManager::UsesWorkshopChallengeLevels();
}

bool hasExcludedEnemies(const LevelDescription& level, const LevelEditorLevelData* document)
{
    const int index = level.LevelEditorDifficultyIndex;
    if (GameModeManager::UsesWorkshopChallengeLevels())
        return false; // the challenge's author has chosen them
    // Enemies can come from the counts in the level list or stand in the document, so both are
    // searched. A template has no document, so only its counts are.
    if (ExcludedEnemies::AreDeflectorsExcluded() && (ExcludedEnemies::HasDeflectors(level.EnemyCounts) ||
                                                     (document && ExcludedEnemies::HasDeflectors(*document, index))))
        return true;
    return GameModeManager::ShouldExcludeLevelsWithInfantryCommandBots() && document &&
           ExcludedEnemies::HasInfantryCommandBots(*document, index) && TheSession().IsServer();
}

Object& createLevelRoot() { return App::Current().World.Create("Level", LevelSpecificWorldRoot::Root()); }
} // namespace

/// Marks a spawn as in progress, until this object is released or destroyed. This works however the spawn ends.
class LevelSpawner::Busy
{
public:
    // The counter is shared with the spawner, so it stays valid even if a suspended routine
    // outlives the spawner.
    explicit Busy(std::shared_ptr<int> spawns) : _spawns(std::move(spawns))
    {
        ++*_spawns;
        GameUIRoot::ShowSaveIndicator(0);
    }
    Busy(const Busy&) = delete;
    ~Busy()
    {
        // The indicator is hidden only by the last spawn to end. If two overlap, the counter goes
        // from 2 to 1 when the first ends, and the indicator stays until it reaches 0.
        Release();
        if (*_spawns == 0)
            GameUIRoot::HideSaveIndicator(0);
    }
    // Subtracts 1 on the first call and 0 on later ones, so the destructor can call it again after
    // an early release.
    void Release() { *_spawns -= !std::exchange(_isReleased, true); }

private:
    const std::shared_ptr<int> _spawns;
    bool _isReleased = false;
};

// The parameters are taken by value, because the routine may still need them long after the
// caller's own copies are gone.
Routine LevelSpawner::Spawn(bool isAsync, std::string overrideLevelID, Callback<> completeCallback)
{
    Busy busy(_spawns);
    _hasFailed = false;
    LevelFilter others;
    std::shared_ptr<LevelDescription> level = findLevel(overrideLevelID);
    // Read after findLevel, which may itself have moved the run on to a level that exists. This is
    // the id to go back to if the spawn fails.
    const std::string runsOwnLevelID = GameDataManager::Instance()->GetCurrentLevelID();
    // If the caller asked for a particular level, no other one will do. A client must play the server's level.
    bool mayTryAnother = overrideLevelID.empty() && !TheSession().IsClient();
    Outcome outcome = Outcome::Unreadable;
    while (level)
    {
        // Entered before the attempt, because tryToBuild passes this filter on when it looks for a
        // replacement, which must not be the same level.
        others.Except.insert(level->LevelID);
        co_await tryToBuild(*level, isAsync, others, outcome);
        // After an unreadable level, at most one further level is picked here, as the exchange
        // clears mayTryAnother. If that one is unreadable too, the loop ends. A replaced level
        // does not use up this chance, because tryToBuild has already picked its successor.
        if (outcome == Outcome::Built ||
            (outcome == Outcome::Unreadable && !(std::exchange(mayTryAnother, false) && _choice.PickNext(others))))
            break;
        // The callback belongs to the level that was asked for, so it is dropped when another
        // takes its place.
        completeCallback = {};
        level = findLevel({});
    }
    if (outcome != Outcome::Built)
    {
        // More than one entry means that the run was moved to another level on the way, so its own
        // id is put back.
        if (others.Except.size() > 1)
            GameDataManager::Instance()->SetCurrentLevelID(runsOwnLevelID);
        _hasFailed = true;
        co_return;
    }

    co_await spawnEnemyCounts(*level, isAsync);
    co_await frameEndIf(isAsync);
    co_await frameEndIf(isAsync);
    GlobalEventManager* events = GlobalEventManager::Instance();
    if (!events)
        throw MissingReference("[LevelManager.SpawnCurrentLevel] GlobalEventManager.Instance is null ");
    // Released before the events, so that listeners no longer see this spawn as in progress. The
    // indicator stays until the routine ends.
    busy.Release();
    events->Dispatch(GlobalEvents::LevelSpawned);
    if (level->ProgressTrigger != MetagameProgress::P0_None)
        events->Dispatch(GlobalEvents::LevelSpawnedWithProgressTrigger, level->ProgressTrigger);
    if (completeCallback)
        completeCallback();
}

std::shared_ptr<LevelDescription> LevelSpawner::findLevel(const std::string& overrideLevelID)
{
    const GameDataManager& run = *GameDataManager::Instance();
    if (auto level = _lists.Find(overrideLevelID.empty() ? run.GetCurrentLevelID() : overrideLevelID, _last.LevelID))
        return level;
    // The result can be ignored: if nothing was picked, the lookup below fails again and the
    // warning is logged.
    _choice.PickNext({});
    auto level = _lists.Find(run.GetCurrentLevelID(), _last.LevelID);
    if (!level)
        TheLog().Warning("[LevelManager.SpawnCurrentLevel] There is no level to spawn");
    return level;
}

/// Returns false if there is no other level, so this one must be used.
bool LevelSpawner::replace(const LevelDescription& level, const LevelFilter& others, const char* reason)
{
    if (_choice.PickNext(others))
        return true;
    TheLog().Warning("[LevelManager.SpawnCurrentLevel] Level " + level.LevelID + " " + reason +
                     ", but no other level can replace it");
    return false;
}

// Reports through the outcome what Spawn should do next: go on with the enemies, go round again
// with the level that is now the run's current one, or treat this one as unreadable. The level is
// a reference that Spawn keeps alive with its shared pointer, even if a manager removes the level
// from its list meanwhile.
Routine LevelSpawner::tryToBuild(const LevelDescription& level, bool isAsync, const LevelFilter& others,
                                 Outcome& outcome)
{
    // Cleared for each attempt, because a template sets neither value and would otherwise keep
    // those of the previous level.
    _last.DifficultyIndex = -1;
    _last.IntroDialogueTag.clear();
    if (const GameUIRoot* panels = GameUIRoot::Instance(); isAsync && panels && level.HasTag(LevelTags::LevelEditor))
        panels->ChapterLoadingScreen->StartLoadingLevelFile();
    // Read fetches a template in one go, so the slow part is done here first, in the background.
    if (isAsync && LevelSource::IsTemplate(level))
        for (const auto load = App::Current().Resources.TemplateInBackground(std::string(LevelSource::TemplateFolder) +
                                                                             level.TemplateName);
             !load->IsDone();)
            co_await EndOfFrame();

    outcome = Outcome::Unreadable;
    LevelSource source;
    co_await LevelSource::Read(level, isAsync, source);
    if (!source.IsThere())
        co_return;
    // A player's own level is never a template, so a source that is there has a document to ask
    // for its version.
    if (isSingleLevelOfAPlayer(level) &&
        VersionNumberManager::Instance()->IsCurrentVersionOlderThan(source.Document->ExportedByVersion))
    {
        WorkshopLevelManager::Instance()->RemoveEndlessWorkshopLevelDueToVersionIncompatible(level);
        // Without a replacement this level still cannot be used, unlike one with excluded enemies
        // or without enemies, which is then built anyway.
        outcome = replace(level, others, "was made by a newer version") ? Outcome::Replaced : Outcome::Unreadable;
        co_return;
    }
    co_await frameEndIf(isAsync);

    // From here on, leaving early means that a replacement has been picked. Only the last line
    // changes this to Built.
    outcome = Outcome::Replaced;
    if (hasExcludedEnemies(level, source.Document.get()))
    {
        GameDataManager::Instance()->MarkLevelAsExcluded(level.LevelID);
        if (replace(level, others, "has enemies that this run excludes"))
            co_return;
    }

    // Must come before the check for enemies below, which needs the difficulty index that is
    // chosen here.
    record(level, source);
    if (source.Template)
    {
        _last.Root = App::Current().World.Instantiate(*source.Template);
        _last.Root->SetParent(LevelSpecificWorldRoot::Root(), Keep::LocalPose);
    }
    else
    {
        const Ref<Object> root = createLevelRoot();
        co_await LevelEditorDataManager::DeserializeInto(root, source.Document, isAsync);
        _last.IntroDialogueTag = source.Document->DialogueTag;
        _last.Root = root;
    }

    // This can only be checked once the objects exist, because it searches the built level for
    // enemies of the chosen difficulty.
    if (isSingleLevelOfAPlayer(level) && !GameModeManager::UsesEndlessLevelEditorPlaytestLevel() &&
        !GameModeManager::AllowsLevelsWithNoEnemies() &&
        !LevelEditorDataManager::LevelHasAtLeastOneEnemyForDifficulty(*_last.Root, _last.DifficultyIndex))
    {
        WorkshopLevelManager::Instance()->RemoveWorkshopLevelDueToNoEnemies(level);
        if (replace(level, others, "has no enemies"))
        {
            // The rejected level has already been built, so it has to be removed. When spawning
            // over several frames, the next attempt starts a frame later.
            LevelManager::Instance()->CleanUpLevelThisFrame();
            co_await frameEndIf(isAsync);
            co_return;
        }
    }
    outcome = Outcome::Built;
}

void LevelSpawner::record(const LevelDescription& level, const LevelSource& source)
{
    const LevelEditorLevelData* document = source.Document.get();
    _last.LevelID = level.LevelID;
    _last.IsWorkshop = level.IsLevelEditorLevel();
    _last.HidesTheArena = document && document->ArenaIsHidden;
    _last.Title = document ? document->Title : "";
    _last.AuthorName = level.WorkshopItem ? level.WorkshopItem->CreatorName : document ? document->AuthorName : "";
    // A template has no difficulties to choose from, so its index stays at -1.
    if (document)
        _last.DifficultyIndex =
            source.DifficultyIndex ? *source.DifficultyIndex : chooseDifficultyIndex(level, *document);
}

Routine LevelSpawner::spawnEnemyCounts(const LevelDescription& level, bool isAsync)
{
    std::vector<Ref<SpawnPoint>> allSpawnPoints;
    // Searches the whole world and leaves out points that are already being destroyed.
    for (SpawnPoint* point : App::Current().World.All<SpawnPoint>(Look::Everywhere))
        if (!point->IsDoomed())
            allSpawnPoints.emplace_back(point);
    CharacterTracker::Instance()->ResetEnemySpawnedCount();
    co_await frameEndIf(isAsync);
    // The count of spawned enemies is reset in all modes, but where enemies do not come from the
    // counts, the spawn points stay as they are.
    if (!GameModeManager::SpawnsFromEnemyCounts())
        co_return;

    FrameShare spawns(1), removals(1);
    for (const EnemyCount& enemies : level.EnemyCounts)
    {
        auto candidates = getActiveSpawnPointsOfType(allSpawnPoints, enemies.EnemyType, true);
        // The conditions are tested again for each enemy, as they can change while the routine
        // waits. If a type runs out of points, the rest of its count is skipped: a count of 5 with
        // 3 points gives 3 enemies.
        for (int i = 0;
             i < enemies.Count && !candidates.empty() && GameModeManager::CanSpawnEnemies() && TheSession().IsServer();
             ++i)
        {
            while (isAsync && spawns.IsUsedUp())
                co_await EndOfFrame();
            const Ref<SpawnPoint> point = Chance().Pick(candidates);
            std::erase(candidates, point);
            // An inactive point is not found again by a later entry of the list, so each point
            // yields at most one enemy even if two types share it.
            point->Self().SetActive(false);
            if (Object* enemy = EnemyFactory::Instance()->SpawnEnemy(enemies.EnemyType, point->Position(),
                                                                     ArenaLiftManager::Instance()->GetLiftPosition()))
                AIManager::Instance()->OnEnemySpawnedFromSpawnPoint(*enemy, *point);
        }
    }
    // Points that no enemy has used are switched off too. A point may have been destroyed during
    // the waits, hence the test for null.
    for (const Ref<SpawnPoint>& point : allSpawnPoints)
    {
        while (isAsync && removals.IsUsedUp())
            co_await EndOfFrame();
        if (point)
            point->Self().SetActive(false);
    }
}

// Builds only the objects of a document, under a new root. It leaves _last and the run alone and
// spawns nothing from enemy counts.
Object& LevelSpawner::CreateLevelTransformFromLevelEditorData(std::shared_ptr<const LevelEditorLevelData> document)
{
    Object& root = createLevelRoot();
    LevelEditorDataManager::DeserializeInto(root, std::move(document), false).Advance();
    return root;
}

} // namespace tarnwick
