#include "ai/CharacterTracker.h"
#include "engine/base/Text.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/runner/Apart.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
GameFlowManager& theRound() { return *GameFlowManager::Instance(); }

/// Kills all enemies in the frame in which they appear, or one frame later.
class Reaper
{
public:
    explicit Reaper(bool isLater) : _isLater(isLater) {}

    void operator()()
    {
        if (!theRound().HasRoundStarted())
            return;
        for (Character* enemy : CharacterTracker::Instance()->GetEnemyCharacters())
            if (enemy->Self().IsActive() && !(_seen.insert(enemy).second && _isLater))
                enemy->Kill(CharacterTracker::Instance()->GetPlayer(), DamageSourceType::Sword, 1);
    }

private:
    bool _isLater;
    std::set<const Character*> _seen;
};
} // namespace

/// The number of a chapter's first arena, and whether its enemies get a frame to live.
class AwkwardDeaths : public testing::TestWithParam<std::tuple<int, bool>>
{
};

TEST_P(AwkwardDeaths, NoActOfTheStoryWaitsForEnemiesThatHaveDiedAtOnce)
{
    const auto [first, isLater] = GetParam();
    Gameplay game;
    std::vector<std::string> arenas;
    for (int i = first; i < first + 10; ++i)
        arenas.push_back(Format("Story{0}|Bronze|story/Story{0}||||LevelEditor||0", i));
    UseLevelList(arenas);
    EndlessModeManager::Instance()->TierDescriptions.front().NumRounds = -1;
    game.StartEndless();
    game.EachFrame = Reaper(isLater);
    for (size_t won = 0; won < arenas.size(); ++won) // in any order, but each of them once
    {
        game.RideUp();
        game.WaitFor("the end of " + LevelManager::Instance()->GetLastSpawnedLevelID(),
                     [] { return theRound().HasWonRound(); });
        game.RideDown();
    }
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

INSTANTIATE_TEST_SUITE_P(Story, AwkwardDeaths, testing::Combine(testing::Values(1, 11), testing::Bool()));

} // namespace tarnwick
