#include "editor/challenges/ChallengeManager.h"
#include "presentation/arena/ArenaArrowManager.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "upgrades/UpgradeDescription.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
std::string litArrows()
{
    const ArenaArrowManager& arrows = *ArenaArrowManager::Instance();
    auto word = [](const ArenaArrowManager::Group& group, const char* name)
    { return std::string(group.front()->IsActive() ? name : ""); };
    return word(arrows.TopGotoArenaArrows, "arena ") + word(arrows.TopGotoElevatorArrows, "lift ") +
           word(arrows.UpgradeRoomGoToArenaArrows, "up ") + word(arrows.UpgradeRoomGoToUpgradeArrows, "station ");
}
} // namespace

TEST(GuideArrowsTest, LeadThroughARound)
{
    Gameplay game;
    UseLevelList({"A|Bronze|Posts|Swordsman1|1", "B|Bronze|Posts|Swordsman1|1"});
    game.StartEndless();
    game.WaitForControl();
    EXPECT_EQ(litArrows(), "arena ");
    game.RideUp();
    EXPECT_EQ(litArrows(), "arena up ");
    game.Hold(Key::W);
    game.RunFor(1.2);
    game.Release(Key::W);
    EXPECT_EQ(litArrows(), "up ");
    game.Win();
    EXPECT_EQ(litArrows(), "lift station ");
    game.RideDown();
    EXPECT_EQ(litArrows(), "lift station ");
    UpgradeManager::Instance()->SetAvailableSkillPoints(0);
    EXPECT_EQ(litArrows(), "lift up ");
}

TEST(GuideArrowsTest, LeadOutOfTheLiftAndBackWhereNothingIsOnSale)
{
    Gameplay game;
    ChallengeManager& challenges = *ChallengeManager::Instance();
    ChallengeDefinition withoutUpgrades = *challenges.GetChallengeDefinition("Sumo");
    for (const UpgradeDescription* upgrade : UpgradeManager::Instance()->UpgradeDescriptions)
        withoutUpgrades.DisabledUpgrades.push_back({upgrade->UpgradeType, upgrade->Level});
    for (const ChallengeDefinition& challenge : {*challenges.GetChallengeDefinition("Bodysnatcher"), withoutUpgrades})
    {
        ChallengeManager::Instance()->StartChallenge(challenge, false);
        game.WaitForControl();
        game.PlayLevel();
        EXPECT_EQ(litArrows(), "lift station ");
        game.Hold(Key::S);
        game.RunFor(1.2);
        game.Release(Key::S);
        EXPECT_EQ(litArrows(), "up ");
        game.LeaveForTitleScreen();
    }
}

} // namespace tarnwick
