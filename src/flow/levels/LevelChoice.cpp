/*
 * Chooses the level to play next and records it in the run. `PickNext` asks `GetRandomLevelID`,
 * which uses one of three strategies depending on the game mode: least played within a difficulty
 * tier, next in order, or a random draw. The candidates come from the mode's list, and the play
 * history comes from GameDataManager and LevelManager. An empty id means that no level was found.
 * The story functions at the end compare the run's level with the place where the player's overall
 * progress lets a story begin.
 */
#include "flow/levels/LevelChoice.h"
#include "core/foundation/GameVersionManager.h"
#include "core/settings/SettingsManager.h"
#include "editor/WorkshopLevelManager.h"
#include "engine/session/Session.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "flow/levels/ExcludedEnemies.h"
#include "flow/levels/LevelLists.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "online/PlayfabLevelDownloadManager.h"

namespace tarnwick
{

namespace
{
// Keeps the order of the list and leaves the original unchanged.
template <class Wanted>
LevelList levelsThat(const LevelList& levels, Wanted isWanted)
{
    LevelList kept;
    std::ranges::copy_if(levels, std::back_inserter(kept), [&](const auto& level) { return isWanted(*level); });
    return kept;
}

/// Having played the same level weighs a lot, and having played the same arena in another tier weighs a little.
int playedScore(const LevelDescription& level)
{
    // A level played 2 times whose template was played 5 times scores 205; without a template it
    // scores 202. A level that was never played stays below any played one until its template
    // reaches 100 plays.
    const GameDataManager& run = *GameDataManager::Instance();
    const int played = run.GetNumTimesPlayedLevel(level.LevelID);
    return 100 * played +
           (level.TemplateName.empty() ? played : run.GetNumTimesPlayedLevelTemplate(level.TemplateName));
}
} // namespace

bool LevelFilter::Admits(const LevelDescription& level) const
{
    // A tag of None switches that test off. The excepted ids apply regardless of tags.
    return (With == LevelTags::None || level.HasTag(With)) && (Without == LevelTags::None || !level.HasTag(Without)) &&
           !Except.contains(level.LevelID);
}

bool LevelChoice::PickNext(const LevelFilter& filter)
{
    using Mode = GameModeManager;
    std::string levelID;
    // Playtests take the first level of the list. Inside the level editor neither branch runs, so
    // the id stays empty and nothing is picked.
    if (Mode::UsesEndlessLevelEditorPlaytestLevel())
        levelID = _lists.OfMode().empty() ? "" : _lists.OfMode().front()->LevelID;
    else if (!Mode::IsInLevelEditor())
        levelID = GetRandomLevelID(filter);
    // The exceptions are tested again because the playtest level and the sequential order do not
    // consult the filter.
    if (levelID.empty() || filter.Except.contains(levelID))
        return false;
    GameDataManager& run = *GameDataManager::Instance();
    // Must run before the new id is stored, since it compares against the old one. Picking the
    // same level again keeps its visible sections unless the mode always resets them.
    if (levelID != run.GetCurrentLevelID() || Mode::AlwaysResetSectionsOnPickNewLevel())
        run.ResetSectionsVisible();
    run.SetCurrentLevelID(levelID);
    return true;
}

std::string LevelChoice::GetRandomLevelID(const LevelFilter& filter)
{
    // The tier is tested first, so it wins if a mode also asks for sequential levels. The
    // sequential branch ignores the filter.
    if (GameModeManager::PicksRandomEndlessLevelsBasedOnDifficultyTier())
        return getRandomLeastPlayedLevelIDInTier(filter);
    return GameModeManager::GetsNextLevelBasedOnSequentialLevelID() ? getLevelIDAfterCurrentLevel()
                                                                    : getAnyLevelID(filter);
}

std::string LevelChoice::getAnyLevelID(const LevelFilter& filter) const
{
    LevelList candidates =
        levelsThat(_lists.OfMode(), [&](const LevelDescription& level) { return filter.Admits(level); });
    // Prefers hosted levels in battle royale, except when the waiting room is wanted or standard
    // levels are allowed too.
    if (GameModeManager::IsBattleRoyale() && filter.With != LevelTags::WaitingRoom &&
        !PlayfabLevelDownloadManager::Instance()->ShouldIncludeStandardLBSLevels())
        // If the backend hosts no levels, the built-in ones remain.
        if (LevelList hosted =
                levelsThat(candidates, [](const LevelDescription& level) { return level.IsPlayfabHostedLevel; });
            !hosted.empty())
            candidates = std::move(hosted);
    // Avoids the same level twice in a row. If it is the only candidate, it is drawn again, as a
    // repeat is better than no level.
    const std::string last = LevelManager::Instance()->GetLastSpawnedLevelID();
    const LevelList others =
        levelsThat(candidates, [&](const LevelDescription& level) { return level.LevelID != last; });
    const LevelList& drawnFrom = others.empty() ? candidates : others;
    return drawnFrom.empty() ? "" : Chance().Pick(drawnFrom)->LevelID;
}

std::string LevelChoice::getLevelIDAfterCurrentLevel() const
{
    const LevelManager& manager = *LevelManager::Instance();
    // The server of a multiplayer match goes on from the level it last spawned; everyone else uses
    // the current level id.
    const bool leadsAMatch = GameModeManager::IsMultiplayer() && TheSession().IsServer();
    const std::string current = leadsAMatch ? manager.GetLastSpawnedLevelID() : manager.GetCurrentLevelID();
    const LevelList& levels = _lists.OfMode();
    // Nothing played yet, or only the waiting room, means that the order begins at its first
    // level.
    if (current.empty() || current == CoopWaitingRoomID)
        return levels.empty() ? "" : levels.front()->LevelID;
    // The increment happens only if the level was found, so the end is never passed. Both an
    // unknown level and the last one give an empty id.
    auto next = std::ranges::find(levels, current, &LevelDescription::LevelID);
    if (next == levels.end() || ++next == levels.end())
        return {};
    // The tag is read from the next level, not the current one. In the demo, the suffix turns that
    // level's id into the one for its ending.
    const bool isSwapped = GameVersionManager::IsDemoVersion() && (*next)->HasTag(LevelTags::SwapOutForDemo);
    return (*next)->LevelID + (isSwapped ? LevelLists::DemoEnding : "");
}

LevelList LevelChoice::getAllLevelsFilteredByDifficulty(DifficultyTier difficultyTier) const
{
    const auto isOfTier = [&](const LevelDescription& level) { return level.DifficultyTier == difficultyTier; };
    LevelList levels;
    // Workshop levels come first. Those of the mode are added unless the policy allows only
    // workshop levels, and even then if the workshop has none of this tier, so that policy alone
    // cannot leave a tier empty.
    if (GameModeManager::UseWorkshopLevelsInEndless())
        levels = levelsThat(WorkshopLevelManager::Instance()->GetAllWorkShopEndlessLevels(), isOfTier);
    if (levels.empty() ||
        SettingsManager::Instance()->GetWorkshopInEndlessPolicy() != WorkshopinEndlessPolicy::OnlyWorkshop)
        std::ranges::copy(levelsThat(_lists.OfMode(), isOfTier), std::back_inserter(levels));
    return levels;
}

LevelList LevelChoice::getLeastPlayed(const LevelList& candidates)
{
    // Finds the lowest score first, then collects every level that has it. With scores 0, 101 and
    // 0, the first and third remain.
    int lowest = std::numeric_limits<int>::max();
    for (const auto& level : candidates)
        lowest = std::min(lowest, playedScore(*level));
    LevelList ofPlayers, builtIn;
    for (const auto& level : candidates)
        if (playedScore(*level) == lowest)
            (level->IsLevelEditorLevel() ? ofPlayers : builtIn).push_back(level);
    // With only one kind among the least played, there is no tie to break and the switch below
    // keeps its value.
    if (ofPlayers.empty() || builtIn.empty())
        return ofPlayers.empty() ? builtIn : ofPlayers;
    // Returns the old value while flipping it, so successive ties alternate between the two kinds,
    // however many levels each has.
    return std::exchange(_tieBreakToWorkshopLevel, !_tieBreakToWorkshopLevel) ? ofPlayers : builtIn;
}

std::string LevelChoice::getRandomLeastPlayedLevelIDInTier(const LevelFilter& filter)
{
    GameDataManager& run = *GameDataManager::Instance();
    // The tier follows from the number of levels won so far.
    const DifficultyTier tier =
        EndlessModeManager::Instance()->GetNextLevelDifficultyTier(LevelManager::Instance()->GetNumberOfLevelsWon());
    const LevelList ofTier = getAllLevelsFilteredByDifficulty(tier);
    const auto isCandidate = [&](const LevelDescription& level)
    { return filter.Admits(level) && !run.IsLevelExcluded(level.LevelID); };
    // Each failed round marks the drawn level as excluded, and `isCandidate` reads those marks
    // anew, so the candidates shrink until one fits or none remain. Documents are checked only for
    // levels that were drawn, which avoids loading the whole tier. The marks stay in the run, so
    // later picks skip these levels at once.
    for (LevelList candidates; !(candidates = levelsThat(ofTier, isCandidate)).empty();)
    {
        const LevelList due = getLeastPlayed(candidates);
        // `due` is never empty here, because the loop runs only with candidates and at least one
        // of them has the lowest score.
        const LevelDescription& drawn = *Chance().Pick(due);
        if (!ExcludedEnemies::AreInBuiltInDocumentOf(drawn))
            return drawn.LevelID;
        run.MarkLevelAsExcluded(drawn.LevelID);
    }
    // A tier without levels is an error in the list. If the run has only excluded all of them, a warning is enough.
    const std::string message = "Not enough levels set up for Difficulty Tier: " + EnumName(tier);
    if (ofTier.empty() && filter.Except.empty())
        TheLog().Error(message);
    else
        TheLog().Warning(message);
    return {};
}

std::string LevelChoice::GetStoryStartLevelID() const
{
    const LevelList& levels = _lists.OfMode();
    if (levels.empty())
        return {};
    // The first level is the fallback if no progress mark has been reached.
    const LevelDescription* start = levels.front().get();
    MetagameProgress highest = MetagameProgress::P0_None;
    // Strictly greater, so of two levels with the same mark the earlier one wins. If marks 1, 3
    // and 5 exist and progress has reached 3, the story starts at the level marked 3.
    for (const auto& level : levels)
        if (level->FirstLevelIfProgressReached > highest &&
            MetagameProgressManager::Instance()->CurrentProgressHasReached(level->FirstLevelIfProgressReached))
        {
            start = level.get();
            highest = level->FirstLevelIfProgressReached;
        }
    return start->LevelID;
}

bool LevelChoice::IsRunBehindStory() const
{
    const LevelList& levels = _lists.OfMode();
    const auto placeOf = [&](const std::string& levelID)
    { return std::ranges::find_if(levels, [&](const auto& level) { return level->LevelID == levelID; }); };
    // Compares positions in the same list. A run level that is not in the list is placed at its
    // end, so it never counts as behind; `IsRunOutsideStory` covers that case.
    return placeOf(GameDataManager::Instance()->GetCurrentLevelID()) < placeOf(GetStoryStartLevelID());
}

bool LevelChoice::IsRunOutsideStory() const
{
    // Also true for an empty list, or if the run has no current level and no listed id is empty.
    return std::ranges::none_of(_lists.OfMode(), [run = GameDataManager::Instance()->GetCurrentLevelID()](
                                                     const auto& level) { return level->LevelID == run; });
}

} // namespace tarnwick
