#pragma once
#include "flow/LevelDescription.h"
#include <set>

namespace tarnwick
{

class LevelLists;

/// Which levels can be chosen. The tag None means no filter.
struct LevelFilter
{
    LevelTags With = LevelTags::None, Without = LevelTags::None;
    /// The ids of levels that could not be played.
    std::set<std::string> Except;

    bool Admits(const LevelDescription& level) const;
};

/// Chooses a run's next level by the rule of the game mode: at random, in the order of the list, or from the levels of
/// the current tier that have been won least often. Functions return level ids, and an empty text if there is none.
class LevelChoice
{
public:
    explicit LevelChoice(const LevelLists& lists) : _lists(lists) {}

    /// Makes the next level the run's current one. If there is none, returns false and changes nothing.
    bool PickNext(const LevelFilter& filter);
    std::string GetRandomLevelID(const LevelFilter& filter);
    /// Returns the first level of the latest chapter that the story has reached.
    std::string GetStoryStartLevelID() const;
    /// True if the run's current level comes before that one, so its chapter is over.
    bool IsRunBehindStory() const;
    /// True if the run's current level is not in the list, for example because its save could not be read.
    bool IsRunOutsideStory() const;

private:
    std::string getAnyLevelID(const LevelFilter& filter) const;
    std::string getLevelIDAfterCurrentLevel() const;
    std::string getRandomLeastPlayedLevelIDInTier(const LevelFilter& filter);
    LevelList getAllLevelsFilteredByDifficulty(DifficultyTier difficultyTier) const;
    LevelList getLeastPlayed(const LevelList& candidates);

    const LevelLists& _lists;
    /// If levels made by players and built-in levels are equally due, they alternate.
    bool _tieBreakToWorkshopLevel = true;
};

} // namespace tarnwick
