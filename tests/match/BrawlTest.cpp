#include "tests/support/game/Brawl.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace tarnwick
{

/// Fights for half a minute, or for three minutes with TARNWICK_LONG, and longer if nobody has fallen by then. Each
/// value of --gtest_random_seed gives a different fight.
TEST(BrawlTest, WhoeverLivesHasTheSameVoxelsForAll)
{
    const int rounds = std::getenv("TARNWICK_LONG") ? 12 : 2, roundsAtMost = 12;
    Brawl match(3, 1 + static_cast<uint64_t>(GTEST_FLAG_GET(random_seed)));
    match.Network->Delay = 0.15, match.Network->Loss = 0.05f;
    int lost = 0;
    for (int round = 0; round < rounds || (match.Deaths() == 0 && round < roundsAtMost); ++round)
    {
        SCOPED_TRACE("round " + std::to_string(round));
        match.Fight(15);
        match.Settle();
        lost += match.VoxelsLost();
        EXPECT_EQ(match.Differences(), std::vector<std::string>());
    }
    EXPECT_GT(lost, 0);
    EXPECT_GT(match.Deaths(), 0);
    EXPECT_EQ(match.Errors(), std::vector<std::string>());
}

} // namespace tarnwick
