#pragma once
#include "flow/LevelDescription.h"
#include <map>

namespace tarnwick
{

class LevelManager;

/// The levels of all modes, and lookups in those of the current mode.
///
/// A list is a text with a header line, followed by one line per level. Its tab-separated cells are: id, tier,
/// template, enemy type, count, progress trigger and tags, and optionally the progress at which a chapter starts with
/// this level and the index of its difficulty. A line without an id belongs to the level above it.
class LevelLists
{
public:
    /// Suffix in the ids of levels that only exist in the demo. There, such a level replaces the one with the same id
    /// without the suffix.
    static constexpr const char* DemoEnding = "_Demo";

    /// Throws std::runtime_error with the line number if a line is invalid.
    static LevelList Parse(std::string_view text, const std::string& name);
    /// Returns the levels whose id contains the challenge's id, ignoring case.
    static LevelList FilterChallengeLevels(const LevelList& challengeLevels, const std::string& challengeID);

    void Read(const LevelManager& paths);
    /// Empty in the level editor. Throws for a challenge without levels.
    const LevelList& OfMode() const;
    /// Also finds levels made by players if the mode plays them, or has just played one.
    std::shared_ptr<LevelDescription> Find(const std::string& levelID, const std::string& lastSpawnedLevelID) const;
    LevelList& BattleRoyale() { return _battleRoyaleLevels; }

private:
    LevelList _storyModeLevels, _endlessLevels, _twitchLevels, _multiplayer1v1Levels, _battleRoyaleLevels;
    std::map<std::string, LevelList> _challengeLevels;
};

/// The level where the players of a co-op run wait for each other. It is in the endless list.
inline constexpr std::string_view CoopWaitingRoomID = "CoopWaitingRoom";
/// Spawned next to every level of Last Bot Standing.
inline constexpr std::string_view WaitingRoomID = "WaitingRoom";

} // namespace tarnwick
