#pragma once
#include "ai/HumanFactSet.h"
#include <memory>
#include <vector>

namespace tarnwick
{

/// A finished run in the list of high scores.
class HighScoreData
{
public:
    /// The number of levels won, including the one where the run ended.
    int LevelReached = 0;
    HumanFactSet HumanFacts;

    static void Describe(TypeOf<HighScoreData>& type)
    {
        type.Field("LevelReached", &HighScoreData::LevelReached);
        type.Field("HumanFacts", &HighScoreData::HumanFacts);
    }
    /// Returns -1 if the first run is better, and 1 if it is worse.
    static int CompareByHighScoreDesc(const HighScoreData& highScore1, const HighScoreData& highScore2)
    {
        return highScore1.LevelReached > highScore2.LevelReached   ? -1
               : highScore1.LevelReached < highScore2.LevelReached ? 1
                                                                   : 0;
    }
};

/// Entries are identified by address, because two runs can have identical data.
using HighScoreList = std::vector<std::shared_ptr<HighScoreData>>;

} // namespace tarnwick
