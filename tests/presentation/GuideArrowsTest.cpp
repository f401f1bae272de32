#include "presentation/arena/ArenaArrowManager.h"
#include "tests/support/game/Gameplay.h"
#include "tests/support/game/LevelListOfTest.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(GuideArrowsTest, LeadThroughARound)
{
    Gameplay game;
    UseLevelList({"A|Bronze|Posts|Swordsman1|1", "B|Bronze|Posts|Swordsman1|1"});
    auto lit = []
    {
        const ArenaArrowManager& arrows = *ArenaArrowManager::Instance();
        auto word = [](const ArenaArrowManager::Group& group, const char* name)
        { return std::string(group.front()->IsActive() ? name : ""); };
        return word(arrows.TopGotoArenaArrows, "arena ") + word(arrows.TopGotoElevatorArrows, "lift ") +
               word(arrows.UpgradeRoomGoToArenaArrows, "up ") + word(arrows.UpgradeRoomGoToUpgradeArrows, "station ");
    };
    game.StartEndless();
    game.WaitForControl();
    EXPECT_EQ(lit(), "arena ");
    game.RideUp();
    EXPECT_EQ(lit(), "arena up ");
    game.Hold(Key::W);
    game.RunFor(1.2);
    game.Release(Key::W);
    EXPECT_EQ(lit(), "up ");
    game.Win();
    EXPECT_EQ(lit(), "lift station ");
    game.RideDown();
    EXPECT_EQ(lit(), "lift station ");
    UpgradeManager::Instance()->SetAvailableSkillPoints(0);
    EXPECT_EQ(lit(), "lift up ");
}

} // namespace tarnwick
