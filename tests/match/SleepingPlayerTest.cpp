/*
 * Tests what becomes of a robot whose player falls silent in mid-jump. SetUp lets Red's robot run
 * and jump, and goes on once the server sees it in the air. A test then stops Red's game or lets
 * Red leave, while the server and Blue carry on. Afterwards it compares where the peers place the
 * robot.
 */
#include "engine/session/Session.h"
#include "tests/match/FightPeers.h"
#include "tests/runner/Apart.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// A player runs and jumps, and nothing more is heard from that player while the robot is in the air.
struct SleepingPlayerTest : testing::Test
{
    FightPeers Peers{1};
    NetworkId Id;

    void SetUp() override
    {
        // Without lost packets, the silence of Red is the one disturbance.
        Peers.Network->Loss = 0;
        Id = Peers.Spawn({{UpgradeType::SwordUnlock}}, {}, 0, Peers.Red);
        move(1);
        Peers.Ticks(60);
        Peers.Red.In([this] { Peers.Red.Robot(Id)->SetJumpKeyDown(true); });
        ASSERT_TRUE(Peers.Until([this] { return placeAt(Peers.Server).Y > 1; }));
    }
    void TearDown() override { EXPECT_EQ(Peers.Errors(), std::vector<std::string>()); }
    void move(float forward)
    {
        Peers.Red.In([&] { Peers.Red.Robot(Id)->SetVerticalMovement(forward); });
    }
    Vector3 placeAt(FightPeer& peer) { return peer.Robot(Id)->Position(); }
    /// Red's game stands still.
    void sleep(int seconds)
    {
        // Ticks advances the peers in this list. Red is left out of it and put back afterwards,
        // still holding the forward key.
        Peers.All = {&Peers.Server, &Peers.Blue};
        Peers.Ticks(60 * seconds);
        Peers.All.push_back(&Peers.Red);
    }
};
} // namespace

TEST_F(SleepingPlayerTest, TheRobotLandsAndStandsUntilItsPlayerIsBack)
{
    sleep(2);
    const Vector3 landed = placeAt(Peers.Server);
    EXPECT_NEAR(landed.Y, 0, 0.1f);
    EXPECT_LT(Distance(placeAt(Peers.Blue), landed), 0.1f);
    // That makes ten seconds of silence, and the robot must not have crept on with Red's last
    // input.
    sleep(8);
    EXPECT_LT(Distance(placeAt(Peers.Server), landed), 0.1f);

    // Releases the key held since SetUp, so that the robot comes to rest before the places are
    // compared.
    move(0);
    Peers.Ticks(60);
    EXPECT_LT(Distance(placeAt(Peers.Red), placeAt(Peers.Server)), 0.1f);
    const Vector3 before = placeAt(Peers.Server);
    move(1);
    Peers.Ticks(60);
    move(0);
    Peers.Ticks(60);
    EXPECT_GT(Distance(placeAt(Peers.Server), before), 4);
    EXPECT_LT(Distance(placeAt(Peers.Red), placeAt(Peers.Server)), 0.1f);
}

TEST_F(SleepingPlayerTest, TheRobotOfSomebodyWhoHasLeftLandsToo)
{
    Peers.Red.In([] { TheSession().Leave(); });
    Peers.Ticks(120);
    EXPECT_NEAR(placeAt(Peers.Server).Y, 0, 0.1f);
}

} // namespace tarnwick
