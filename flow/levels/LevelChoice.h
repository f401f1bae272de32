#pragma once
#include "flow/LevelDescription.h"
#include <set>

namespace tarnwick
{

class LevelLists;

/// Which levels may be chosen. The tag None filters nothing.
struct LevelFilter
{
    LevelTags With = LevelTags::None, Without = LevelTags::None;
    /// The ids of levels that have turned out not to be playable.
    std::set<std::string> Except;

    bool Admits(const LevelDescription& level) const;
};

/// Chooses a run's next level by the rule of its mode: by chance, in the order of the list, or among those of its tier
/// that were won least often. The answers are ids, and empty for none.
class LevelChoice
{
public:
    explicit LevelChoice(const LevelLists& lists) : _lists(lists) {}

    /// Makes the next one the run's current level. False, and nothing changes, when there is none.
    bool PickNext(const LevelFilter& filter);
    std::string GetRandomLevelID(const LevelFilter& filter);
    /// That of the latest chapter which the story has reached.
    std::string GetStoryStartLevelID() const;
    /// Whether the run's level comes before that one: its chapter is over.
    bool IsRunBehindStory() const;

private:
    std::string getAnyLevelID(const LevelFilter& filter) const;
    std::string getLevelIDAfterCurrentLevel() const;
    std::string getRandomLeastPlayedLevelIDInTier(const LevelFilter& filter);
    LevelList getAllLevelsFilteredByDifficulty(DifficultyTier difficultyTier) const;
    LevelList getLeastPlayed(const LevelList& candidates);

    const LevelLists& _lists;
    /// Levels of players and built-in ones take turns where both are due.
    bool _tieBreakToWorkshopLevel = true;
};

} // namespace tarnwick
