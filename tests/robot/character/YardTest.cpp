#include "ai/CharacterTracker.h"
#include "engine/app/TestApp.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/yard/YardTypes.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The player's own robot in the yard that the game starts with.
class YardTest : public testing::Test
{
protected:
    TestApp app;
    FirstPersonMover* robot = nullptr;

    void SetUp() override
    {
        AddGameAndYard(app);
        app.World.LoadScene("Yard");
        ASSERT_TRUE(app.RunUntil(
            [&]
            {
                const CharacterTracker* tracker = CharacterTracker::Instance();
                robot = tracker ? tracker->GetPlayerRobot() : nullptr;
                return robot && robot->HasLocalControl() && robot->IsInitialized();
            }));
        app.Frames(30);
        robot->DisableInput(); // the test controls the robot
    }
    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }
    void place(const Vector3& position, float yaw)
    {
        robot->PauseRotationSmoothing();
        robot->Self().SetPose(position, Quaternion::FromEuler({0, yaw, 0}));
        robot->ResumeRotationSmoothing();
        app.Frames(2);
    }
};

TEST_F(YardTest, ItsRobotRunsUpStairsAndRampsButNotTheSteepOne)
{
    struct
    {
        const char* Way;
        Vector3 From;
        float Yaw, Seconds, Height;
    } cases[] = {
        {"stairs", {0, 0, -5}, 0, 2.3f, 5},
        {"ramp", {-30, 0, 22.5f}, 90, 1.75f, 5},
        {"steep ramp", {25, 0, -10}, 90, 3, 0},
    };
    for (const auto& one : cases)
    {
        place(one.From, one.Yaw);
        robot->SetUpKeyDown(true);
        app.RunFor(one.Seconds);
        robot->SetUpKeyDown(false);
        app.Frames(30);
        EXPECT_NEAR(robot->Position().Y, one.Height, 1.5f) << one.Way;
    }
}

TEST_F(YardTest, TheLiftCarriesIt)
{
    const Object& lift = *app.World.FindNamed("Yard/Lift");
    EXPECT_TRUE(app.RunUntil([&] { return lift.Position().Y < 0.65f; }));
    place({-30, 0.75f, 41}, 0);
    for (float height : {11.0f, 0.75f})
    {
        EXPECT_TRUE(app.RunUntil([&] { return std::abs(lift.Position().Y - height) < 0.25f; }));
        EXPECT_NEAR(robot->Position().Y, lift.Position().Y, 0.05f);
        EXPECT_TRUE(robot->WasOnGroundLastMove());
    }
}
} // namespace

} // namespace tarnwick
