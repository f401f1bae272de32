#include "combat/effects/AttackManager.h"
#include "level/hazards/FloorSpike.h"
#include "level/hazards/FloorSpikeManager.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
struct SpikeWaveTest : RingTest
{
    /// Returns where the wave has raised spikes, and the greatest height of their feet.
    std::vector<Vector3> runWave(const Vector3& from)
    {
        FloorSpikeManager::Instance()->CreateSpikeWave(from, Vector3::Forward(), Vector3::Right(),
                                                       Spawn({}, {80, 0, 0}));
        std::map<const FloorSpike*, Vector3> highest;
        for (int i = 0; i < 120; ++i, App.Frames())
            for (const FloorSpike* spike : App.World.All<FloorSpike>())
                if (const auto known = highest.find(spike);
                    known == highest.end() || spike->Position().Y > known->second.Y)
                    highest[spike] = spike->Position();
        EXPECT_EQ(AttackManager::Instance()->EnergySpikeTravelVFXPool.GetNumActiveObjects(), 0);
        std::vector<Vector3> places;
        for (const auto& [spike, place] : highest)
            places.push_back(place);
        return places;
    }
};
} // namespace

TEST_F(SpikeWaveTest, ClimbsWithTheGround)
{
    Ring.Ramp(20);
    const std::vector<Vector3> spikes = runWave({0, 0, -6});
    EXPECT_EQ(static_cast<int>(spikes.size()), FloorSpikeManager::Instance()->MaxSpikesPerWave);
    for (const Vector3& place : spikes)
        EXPECT_NEAR(place.Y, std::max(0.0f, place.Z * std::tan(20 * DegreesToRadians)), 0.7f) << place.Z;
}

TEST_F(SpikeWaveTest, EndsBeforeAWall)
{
    Ring.Block({0, 5, 12}, {10, 10, 1});
    const std::vector<Vector3> spikes = runWave({});
    EXPECT_GE(spikes.size(), 3u);
    for (const Vector3& place : spikes)
        EXPECT_LT(place.Z, 11);
    EXPECT_TRUE(runWave({0, 0, 8.5f}).empty());
}

TEST_F(SpikeWaveTest, KillsForTheRobotWhoseHammerSendsItButLaterSpikesBelongToTheLevel)
{
    FirstPersonMover& striker = SpawnPlayer({{UpgradeType::Hammer}, {UpgradeType::HammerSpikeWave}});
    FirstPersonMover& victim = Spawn({{UpgradeType::SwordUnlock}}, {0, 0, 12});
    striker.SetAttackKeyDown(true);
    EXPECT_TRUE(App.RunUntil([&] { return !victim.IsAlive(); }));
    EXPECT_EQ(victim.GetKiller(), &striker);

    // The level takes its spikes from the same pool.
    App.RunFor(2);
    FirstPersonMover& next = Spawn({{UpgradeType::SwordUnlock}}, {20, 0, 0});
    for (const float side : {-0.4f, 0.4f})
        FloorSpikeManager::Instance()->CreateFloorSpikeAt(next.Position() + Vector3(side, 0, 0), Vector3::Forward(),
                                                          nullptr);
    EXPECT_TRUE(App.RunUntil([&] { return !next.IsAlive(); }));
    EXPECT_EQ(next.GetKiller(), nullptr);
}

} // namespace tarnwick
