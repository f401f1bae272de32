#pragma once
#include "core/foundation/GlobalEvents.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

/// From now on the stage's robots are real ones, of voxels, with clips and weapons.
FirstPersonMover& UseRealRobots(Stage& stage);

/// A local game with a bare floor, in which tests press the keys of real robots.
struct RingTest : testing::Test
{
    using Upgrades = std::vector<UpgradeTypeAndLevel>;

    SoloStage Ring;
    GameApp& App = Ring.Own;
    FirstPersonMover& Template = UseRealRobots(Ring);
    Ears& Sounds = App.AddManager<Ears>();

    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }

    /// An enemy that stands at rest.
    FirstPersonMover& Spawn(Upgrades upgrades, const Vector3& position = {}, float yaw = 0);
    FirstPersonMover& SpawnPlayer(Upgrades upgrades, const Vector3& position = {}, float yaw = 0);
    /// A blade goes right through the part of that name, at that share of its height. Each is an attack of its own.
    void Cut(Character& robot, const std::string& part, Character* attacker = nullptr, float height = 0.5f);
    /// How often the event is dispatched from now on.
    const int& Count(Event<> event);

    // The states that play, in short.
    static std::string Upper(const FirstPersonMover& robot);
    static std::string Legs(const FirstPersonMover& robot);

private:
    std::map<std::string_view, int> _counts;
};

} // namespace tarnwick
