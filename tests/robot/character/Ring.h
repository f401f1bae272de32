#pragma once
#include "core/foundation/GlobalEvents.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// Makes all later robots of the stage real ones, made of voxels, with clips and weapons.
FirstPersonMover& UseRealRobots(Stage& stage);

/// A local game with a bare floor, in which tests control real robots.
struct RingTest : testing::Test
{
    using Upgrades = std::vector<UpgradeTypeAndLevel>;

    SoloStage Ring;
    GameApp& App = Ring.Own;
    FirstPersonMover& Template = UseRealRobots(Ring);
    Ears& Sounds = App.AddManager<Ears>();

    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }

    /// Spawns an enemy that does nothing.
    FirstPersonMover& Spawn(Upgrades upgrades, const Vector3& position = {}, float yaw = 0);
    FirstPersonMover& SpawnPlayer(Upgrades upgrades, const Vector3& position = {}, float yaw = 0);
    /// Cuts through the part with that name, at this fraction of its height. Each cut is a separate attack.
    void Cut(Character& robot, const std::string& part, Character* attacker = nullptr, float height = 0.5f);
    /// Returns a count of how often the event is dispatched from now on.
    const int& Count(Event<> event);

    // Short names of the states that are playing.
    static std::string Upper(const FirstPersonMover& robot);
    static std::string Legs(const FirstPersonMover& robot);

private:
    std::map<std::string_view, int> _counts;
};

} // namespace tarnwick
