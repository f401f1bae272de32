#include "core/util/CacheManager.h"
#include "engine/app/TestApp.h"
#include "engine/render/ParticleSystem.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(CacheManager, RemembersWhatStandsOnAnObject)
{
    TestApp app;
    app.Types.Add<CacheManager>();
    CacheManager::CreateOrClearInstance();
    EXPECT_EQ(app.Errors,
              std::vector<std::string>{"Instance of CacheManager is null, are you sure that it is on the scene?"});
    app.Errors.clear();

    app.World.Create("Managers").Add<CacheManager>();
    Object& robot = app.World.Create("Robot");
    Object& arm = app.World.Create("Arm", &robot);
    EXPECT_EQ(CacheManager::GetParticleSystem(robot), nullptr);
    auto& sparks = robot.Add<ParticleSystem>();
    EXPECT_EQ(CacheManager::GetParticleSystem(robot), nullptr); // the earlier result is cached
    CacheManager::CreateOrClearInstance();
    EXPECT_EQ(CacheManager::GetParticleSystem(robot), &sparks);
    EXPECT_EQ(CacheManager::GetParticleSystem(arm), nullptr);
    sparks.DestroyNow();
    EXPECT_EQ(CacheManager::GetParticleSystem(robot), nullptr);
}

} // namespace tarnwick
