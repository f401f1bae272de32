#include "ai/CharacterTracker.h"
#include "engine/app/TestApp.h"
#include "game/Game.h"
#include "robot/character/FirstPersonMover.h"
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
        AddGame(app);
        app.World.LoadScene("Yard");
        ASSERT_TRUE(app.RunUntil(
            [&]
            {
                const CharacterTracker* tracker = CharacterTracker::Instance();
                robot = tracker ? tracker->GetPlayerRobot() : nullptr;
                return robot && robot->HasLocalControl() && robot->IsInitialized();
            }));
        app.Frames(30);
        robot->DisableInput(); // the keys are ours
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
        {"stairs", {0, 0, -2}, 0, 1.6f, 2},
        {"ramp", {-12, 0, 9}, 90, 1.2f, 2},
        {"steep ramp", {10, 0, -4}, 90, 2, 0},
    };
    for (const auto& one : cases)
    {
        place(one.From, one.Yaw);
        robot->SetUpKeyDown(true);
        app.RunFor(one.Seconds);
        robot->SetUpKeyDown(false);
        app.Frames(30);
        EXPECT_NEAR(robot->Position().Y, one.Height, 0.6f) << one.Way;
    }
}

TEST_F(YardTest, TheLiftCarriesIt)
{
    const Object& lift = *app.World.FindNamed("Yard/Lift");
    EXPECT_TRUE(app.RunUntil([&] { return lift.Position().Y < 0.26f; }));
    place({-12, 0.3f, 16.4f}, 0);
    for (float height : {4.4f, 0.3f})
    {
        EXPECT_TRUE(app.RunUntil([&] { return std::abs(lift.Position().Y - height) < 0.1f; }));
        EXPECT_NEAR(robot->Position().Y, lift.Position().Y, 0.05f);
        EXPECT_TRUE(robot->WasOnGroundLastMove());
    }
}
} // namespace

} // namespace tarnwick
