#pragma once
#include "ai/HumanFactSet.h"
#include <memory>
#include <vector>

namespace tarnwick
{

/// A run that has ended, in the list of the best.
class HighScoreData
{
public:
    /// Levels won, and the one at which it ended.
    int LevelReached = 0;
    HumanFactSet HumanFacts;

    static void Describe(TypeOf<HighScoreData>& type)
    {
        type.Field("LevelReached", &HighScoreData::LevelReached);
        type.Field("HumanFacts", &HighScoreData::HumanFacts);
    }
    /// -1 when the first is the better one, 1 when it is the worse.
    static int CompareByHighScoreDesc(const HighScoreData& highScore1, const HighScoreData& highScore2)
    {
        return highScore1.LevelReached > highScore2.LevelReached   ? -1
               : highScore1.LevelReached < highScore2.LevelReached ? 1
                                                                   : 0;
    }
};

/// An entry is known by its address, for two runs may be alike in everything.
using HighScoreList = std::vector<std::shared_ptr<HighScoreData>>;

} // namespace tarnwick
