#pragma once
#include "flow/LevelDescription.h"
#include <map>

namespace tarnwick
{

class LevelManager;

/// The levels of every mode, and the look-ups in those of the present one.
///
/// A list is a text with a heading, and then a line of cells parted by tabs for each level: id, tier, template, enemy
/// type, count, progress trigger, tags, and where they are wanted the progress at which a chapter begins with it and
/// the index of its difficulty. A line without an id adds to the level above.
class LevelLists
{
public:
    /// Ends the id of a level that only the demo has: there it stands for the one of the same id without it.
    static constexpr const char* DemoEnding = "_Demo";

    /// Throws std::runtime_error, which names the line, for a faulty one.
    static LevelList Parse(std::string_view text, const std::string& name);
    /// Those that have the challenge's id in their own, whatever the letter case.
    static LevelList FilterChallengeLevels(const LevelList& challengeLevels, const std::string& challengeID);

    void Read(const LevelManager& paths);
    /// Empty in the level editor. Throws for a challenge that has none.
    const LevelList& OfMode() const;
    /// Levels of players are found as well where the mode plays them, or has just played one.
    std::shared_ptr<LevelDescription> Find(const std::string& levelID, const std::string& lastSpawnedLevelID) const;
    LevelList& BattleRoyale() { return _battleRoyaleLevels; }

private:
    LevelList _storyModeLevels, _endlessLevels, _twitchLevels, _multiplayer1v1Levels, _battleRoyaleLevels;
    std::map<std::string, LevelList> _challengeLevels;
};

/// The level in which the players of a co-op run wait for one another. It stands in the endless list.
inline constexpr std::string_view CoopWaitingRoomID = "CoopWaitingRoom";
/// Stands beside every level of last bot standing.
inline constexpr std::string_view WaitingRoomID = "WaitingRoom";

} // namespace tarnwick
