#include "core/util/CacheManager.h"
#include "engine/app/TestApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// Stands in for the robots, which core/ does not know.
class Character : public Component
{
};

TEST(CacheManager, RemembersWhatStandsOnAnObject)
{
    TestApp app;
    app.Types.Add<CacheManager, Character>();
    CacheManager::CreateOrClearInstance();
    EXPECT_EQ(app.Errors,
              std::vector<std::string>{"Instance of CacheManager is null, are you sure that it is on the scene?"});
    app.Errors.clear();

    app.World.Create("Managers").Add<CacheManager>();
    Object& robot = app.World.Create("Robot");
    Object& arm = app.World.Create("Arm", &robot);
    EXPECT_EQ(CacheManager::GetCharacter(robot), nullptr);
    auto& character = robot.Add<Character>();
    EXPECT_EQ(CacheManager::GetCharacter(robot), nullptr); // remembered
    CacheManager::CreateOrClearInstance();
    EXPECT_EQ(CacheManager::GetCharacter(robot), &character);
    EXPECT_EQ(CacheManager::GetCharacter(arm), nullptr);
    character.DestroyNow();
    EXPECT_EQ(CacheManager::GetCharacter(robot), nullptr);
}

} // namespace tarnwick
