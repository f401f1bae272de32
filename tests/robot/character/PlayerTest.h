#pragma once
#include "ai/CharacterTracker.h"
#include "engine/app/TestApp.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/yard/YardTypes.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// The player's robot in the yard, ready for input.
struct PlayerTest : testing::Test
{
    TestApp App;
    FirstPersonMover* Robot = nullptr;

    void SetUp() override
    {
        AddGameAndYard(App);
        App.World.LoadScene("Yard");
        ASSERT_TRUE(App.RunUntil(
            [&]
            {
                const CharacterTracker* tracker = CharacterTracker::Instance();
                Robot = tracker ? tracker->GetPlayerRobot() : nullptr;
                return Robot && Robot->HasLocalControl() && Robot->IsInitialized();
            }));
        App.RunFor(0.6);
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
    void Place(const Vector3& position, float yaw)
    {
        Robot->PauseRotationSmoothing();
        Robot->Self().SetPose(position, Quaternion::FromEuler({0, yaw, 0}));
        Robot->ResumeRotationSmoothing();
        App.Frames(2);
    }
    /// In units per second, relative to the robot.
    Vector3 Velocity()
    {
        const Vector3 before = Robot->Position();
        App.RunFor(0.1);
        return Robot->Self().DirectionToLocal(Robot->Position() - before) * 10;
    }
    float Yaw() const { return Robot->Self().Euler().Y; }
};

} // namespace tarnwick
