#include "engine/session/Session.h"
#include "flow/EndlessModeManager.h"
#include "presentation/city/SpeedingBuildings.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include <gtest/gtest.h>
#include <malloc.h>
#include <numeric>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// Set by ./test --long.
bool mayTakeLong() { return std::getenv("TARNWICK_LONG"); }

/// Counts the objects of each name. The city does not count, since its number of towers changes randomly.
void count(std::span<Object* const> objects, std::map<std::string, int>& counts, int each)
{
    for (const Object* object : objects)
    {
        counts[object->Name] += each;
        if (!object->Find<SpeedingBuildingContainer>())
            count(object->Children(), counts, each);
    }
}

int sum(const std::map<std::string, int>& counts)
{
    return std::accumulate(counts.begin(), counts.end(), 0, [](int all, const auto& one) { return all + one.second; });
}

/// Runs `round` twice to fill pools and caches, and then `times` more. Nothing may accumulate in the meantime.
void expectLevel(Gameplay& game, int times, const std::function<void()>& round)
{
    round(), round();
    const size_t entities = game.Get<Session>().Entities().size(), routines = game.Routines.Count(),
                 bytes = mallinfo2().uordblks;
    std::map<std::string, int> more;
    count(game.World.Roots(), more, -1);
    for (int i = 0; i < times; ++i)
        round();
    count(game.World.Roots(), more, 1);
    std::erase_if(more, [](const auto& entry) { return entry.second == 0; });
    constexpr int soundsThatStillRing = 3;
    constexpr size_t mouthsThatStillMove = 3;
    EXPECT_LE(sum(more), soundsThatStillRing) << testing::PrintToString(more);
    EXPECT_LE(game.Get<Session>().Entities().size(), entities);
    EXPECT_LE(game.Routines.Count(), routines + mouthsThatStillMove);
    EXPECT_LE(mallinfo2().uordblks, bytes + (2 << 20));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

/// Plays the same arena every time, so that the counts can be compared. It has moving platforms, which are entities.
void playOneArena()
{
    UseLevelList({"Arena|Bronze|endless/Pistons||||LevelEditor||3"});
    EndlessModeManager::Instance()->TierDescriptions.front().NumRounds = -1;
}
} // namespace

TEST(LongRun, LevelsLeaveNothingBehind)
{
    Gameplay game;
    playOneArena();
    game.StartEndless();
    game.World.FindNamed("Stadium/City")->Destroy(); // its pools fill randomly for minutes
    expectLevel(game, mayTakeLong() ? 50 : 4, [&] { game.PlayLevel(), game.RunFor(1); });
}

TEST(LongRun, ReturnsToTheTitleScreenLeaveNothingBehind)
{
    Gameplay game;
    expectLevel(game, mayTakeLong() ? 20 : 4,
                [&]
                {
                    game.LeaveForTitleScreen();
                    playOneArena();
                    game.StartEndless();
                    game.RunFor(1);
                });
}

} // namespace tarnwick
