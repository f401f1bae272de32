#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/GameModeManager.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "tests/match/FightPeers.h"
#include "tests/runner/Apart.h"
#include "upgrades/ArmorManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
using U = UpgradeType;
using Upgrades = std::vector<UpgradeTypeAndLevel>;

struct Style
{
    const char* Name;
    Upgrades Has;
    bool Shoots = false;
};
const Style styles[] = {
    {"sword", {{U::SwordUnlock}}},
    {"burning sword", {{U::SwordUnlock}, {U::FireSword}}},
    {"hammer", {{U::Hammer}}},
    {"burning hammer", {{U::Hammer}, {U::FireHammer}}},
    {"spear", {{U::SpearUnlock}}},
    {"burning spear", {{U::SpearUnlock}, {U::FireSpear}}},
    {"sword and hammer", {{U::DualWieldingSwordHammer}}},
    {"electric hammer", {{U::Hammer}, {U::EmpHammer}}},
    {"bow", {{U::BowUnlock}, {U::EnergyCapacity, 3}}, true},
    {"burning bow", {{U::BowUnlock}, {U::FireArrow}, {U::EnergyCapacity, 3}}, true},
};

/// Applies some damage that this peer is allowed to compute, somewhere on the robot's limbs.
void hurt(const FirstPersonMover& robot, FirstPersonMover* attacker, Random& chance)
{
    std::vector<MechBodyPart*> limbs;
    for (MechBodyPart* part : robot.GetAllBodyParts())
        if (part->PartType >= MechBodyPartType::RightArm && part->PartType <= MechBodyPartType::LeftLeg)
            limbs.push_back(part);
    if (limbs.empty())
        return;
    MechBodyPart& part = *chance.Pick(limbs);
    const Vector3 at = part.GetVolumeWorldCenterPosition() + chance.InUnitSphere() * 0.3f,
                  way = chance.InUnitSphere() * 0.4f, along = chance.InUnitSphere() * 0.4f;
    const Blow blow{AttackManager::Instance()->GetNextAttackID(), attacker, DamageSourceType::Sword};
    const FireType kind = chance.Int(0, 4) == 0 ? FireType::Weapon1 : FireType::None;
    const FireSpreadDefinition* fire = FireManager::Instance()->GetFireSpreadDefinition(kind);
    const int what = TheSession().IsServer() ? chance.Int(0, 4) : GameModeManager::IsCoop() ? 3 * chance.Int(0, 2) : 0;
    if (what == 3)
        part.CrackVolumeAround(at, way.Unit(), blow, 4, fire);
    else if (what == 2)
        part.TryStabVolume(at - way, at + way, blow, 1, kind, false);
    else
        part.TryCutVolume({at - way - along, at - way + along, at + way - along, at + way + along}, blow, false, fire,
                          true);
}

class FightTest : public testing::TestWithParam<int>
{
protected:
    FightPeers peers{static_cast<uint64_t>(GetParam())};
    FightPeer &server = peers.Server, &red = peers.Red, &blue = peers.Blue;
    Random chance{static_cast<uint64_t>(GetParam())};
    int beat = 0;

    void TearDown() override { EXPECT_EQ(peers.Errors(), std::vector<std::string>()); }

    /// Faces the other robot. With a blade it approaches and strikes when it can, from above or from a side. With a bow
    /// it draws and shoots.
    void fight(FightPeer& peer, const Style& style, NetworkId own, NetworkId other)
    {
        peer.In(
            [&]
            {
                FirstPersonMover *robot = peer.Robot(own), *enemy = peer.Robot(other);
                if (!robot || !enemy)
                    return;
                const Vector3 way = enemy->Position() - robot->Position();
                robot->SetHorizontalCursorMovement(DeltaAngle(YawOf(robot->Forward()), YawOf(way)) * 0.3f);
                if (style.Shoots)
                {
                    const int draws = beat % 50;
                    robot->SetAttackKeyDown(draws == 0);
                    robot->SetAttackKeyHeld(draws < 30);
                    robot->SetAttackKeyUp(draws == 30);
                    robot->SetHorizontalMovement(beat / 100 % 2 == 0 ? 0.4f : -0.4f);
                    return;
                }
                const bool strikes = way.Length() < 4.6f && !robot->IsSwingingMeleeWeapon() && chance.Int(0, 8) == 0;
                robot->SetVerticalMovement(way.Length() > 3.6f || robot->HasFallenDown());
                robot->SetHorizontalMovement(strikes ? static_cast<float>(chance.Int(-1, 2)) : 0);
                robot->SetAttackKeyDown(strikes);
            });
    }
    /// Compares a robot that is still standing, as both players see it.
    int compare(NetworkId id)
    {
        int lost = 0;
        if (const FirstPersonMover* robot = server.Robot(id); robot && robot->IsAlive())
            for (FightPeer* peer : {&red, &blue})
            {
                SCOPED_TRACE(peer == &red ? "as red sees it" : "as blue sees it");
                const FirstPersonMover* seen = peer->Robot(id);
                EXPECT_TRUE(seen && seen->IsAlive());
                if (seen)
                    lost += peers.Compare(*peer, id);
            }
        return lost;
    }
};

TEST_P(FightTest, WhoeverLivesHasTheSameVoxelsForAll)
{
    const size_t count = std::size(styles);
    int fallen = 0;
    for (size_t i = 0; i < count; ++i)
    {
        const Style &one = styles[i], &other = styles[(i + static_cast<size_t>(GetParam())) % count];
        SCOPED_TRACE(std::string(one.Name) + " against " + other.Name);
        const Vector3 place(static_cast<float>(i) * 36 - 180, 0, 0);
        const NetworkId reds = peers.Spawn(one.Has, place, 0, red),
                        blues = peers.Spawn(other.Has, place + Vector3(1, 0, 8), 180, blue);
        if (i % 3 == 0)
            server.In([&] { ArmorManager::Instance()->SendArmorAppliedInMultiplayerEvent(reds); });
        peers.SetMode(GameMode::MultiplayerDuel);
        const auto isOver = [&]
        {
            ++beat;
            fight(red, one, reds, blues), fight(blue, other, blues, reds);
            return std::ranges::any_of(std::array{reds, blues},
                                       [&](NetworkId id) { return !server.Robot(id) || !server.Robot(id)->IsAlive(); });
        };
        fallen += peers.Until(isOver, 60 * 20);
        peers.Ticks(60 * 8); // until the fire is out
        for (NetworkId id : {reds, blues})
        {
            SCOPED_TRACE(id == reds ? "red" : "blue");
            compare(id);
        }
        peers.Remove({reds, blues});
    }
    EXPECT_GT(fallen, 0);
}

TEST_P(FightTest, APlayerSeesHisRobotFlyWhenItIsThrown)
{
    const NetworkId id = peers.Spawn(styles[0].Has, {}, 0, red);
    const auto placeOf = [&](auto&& what) { return red.In([&] { return what(*red.Robot(id)).Position(); }); };
    const auto root = [](FirstPersonMover& robot) -> Object& { return robot.Self(); };
    const auto body = [](FirstPersonMover& robot) -> Object& { return robot.GetCharacterModel()->Self(); };
    peers.Ticks(60);
    const Vector3 stood = placeOf(body) - placeOf(root);
    server.In([&] { server.Robot(id)->AddVelocity({0, 8, 20}); });
    float leap = 0, farthest = 0;
    for (int i = 0; i < 60; ++i)
    {
        const Vector3 rootBefore = placeOf(root), bodyBefore = placeOf(body);
        peers.Ticks(1);
        leap = std::max(leap, Distance(rootBefore, placeOf(root)));
        farthest = std::max(farthest, Distance(bodyBefore, placeOf(body)));
    }
    EXPECT_GT(leap, 3) << "what is simulated is where the server says, at once";
    EXPECT_LT(farthest, 1.5);
    peers.Ticks(60);
    EXPECT_LT(Distance(stood, placeOf(body) - placeOf(root)), 0.05);
}

TEST(HangingLineTest, AStrokeFromAJumpEndsIfItIsOnlyHeardOfAfterTheLanding)
{
    FightPeers peers(1);
    const NetworkId enemy = peers.Spawn({{U::DualWieldingSwordHammer}}, {}, 0, peers.Server);
    peers.SetMode(GameMode::EndlessCoop);
    for (int tick = 0; tick < 60; ++tick)
    {
        peers.Network->Loss = tick < 40 ? 0 : 1;
        peers.Server.In(
            [&]
            {
                FirstPersonMover& robot = *peers.Server.Robot(enemy);
                robot.SetJumpKeyDown(tick == 0);
                robot.SetAttackKeyDown(tick == 40);
            });
        peers.Ticks(1);
    }
    peers.Network->Loss = 0;
    const FirstPersonMover& seen = *peers.Blue.Robot(enemy);
    EXPECT_TRUE(peers.Until([&] { return seen.IsWeaponDamageActive(); }, 60));
    peers.Ticks(60);
    EXPECT_FALSE(seen.IsWeaponDamageActive());
}

TEST_P(FightTest, WhatTwoPeersComputeAtOnceEndsTheSame)
{
    int lost = 0;
    constexpr int rounds = 4, most = 30; // the first few may leave no wounded survivor
    for (int round = 0; round < rounds || (lost == 0 && round < most); ++round)
    {
        SCOPED_TRACE(round);
        const Vector3 place(static_cast<float>(round % rounds) * 60 - 120, 0, 0);
        const NetworkId victim = peers.Spawn(styles[0].Has, place, 0, red),
                        attacker = peers.Spawn(styles[0].Has, place + Vector3(0, 0, 12), 180, blue);
        peers.SetMode(GameMode::MultiplayerDuel);
        for (int i = 0; i < 4; ++i)
        {
            // Damage is dealt by the server or by the owner of the robot, each according to the limbs it sees at that
            // moment.
            FightPeer& peer = chance.Int(0, 2) == 0 ? server : red;
            if (FirstPersonMover* robot = peer.Robot(victim); robot && robot->IsAlive())
                peer.In([&] { hurt(*robot, peer.Robot(attacker), chance); });
            peers.Ticks(chance.Int(0, 12));
        }
        peers.Ticks(60 * 8); // until the fire is out
        lost += compare(victim);
        peers.Remove({victim, attacker});
    }
    EXPECT_GT(lost, 0);
}

TEST_P(FightTest, InARunTwoPlayersBreakTheSameEnemyForAll)
{
    int lost = 0;
    const NetworkId reds = peers.Spawn(styles[2].Has, {-4, 0, 0}, 0, red),
                    blues = peers.Spawn(styles[2].Has, {4, 0, 0}, 0, blue);
    server.In([] { GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(true); });
    constexpr int rounds = 4, most = 30;
    for (int round = 0; round < rounds || (lost == 0 && round < most); ++round)
    {
        SCOPED_TRACE(round);
        const NetworkId enemy = peers.Spawn(styles[0].Has, {0, 0, 20}, 180, server);
        peers.SetMode(GameMode::EndlessCoop);
        for (int i = 0; i < 5; ++i)
        {
            FightPeer& peer = chance.Int(0, 2) == 0 ? red : blue;
            if (FirstPersonMover* robot = peer.Robot(enemy); robot && robot->IsAlive())
                peer.In([&] { hurt(*robot, peer.Robot(&peer == &red ? reds : blues), chance); });
            peers.Ticks(chance.Int(0, 12));
        }
        peers.Ticks(60 * 8);
        lost += compare(enemy);
        peers.Remove({enemy});
    }
    EXPECT_GT(lost, 0);
}

/// The server hears of a blow when its weapon or foot should already be hitting.
TEST(SlowLineTest, StrokesAndKicksHit)
{
    FightPeers peers(1);
    peers.Network->Loss = 0;
    for (const bool isKick : {false, true})
        for (const float side : {-1.0f, 0.0f, 1.0f})
        {
            SCOPED_TRACE(std::string(isKick ? "kick" : "stroke") + ", walking to the side by " + std::to_string(side));
            const Vector3 place = !isKick     ? Vector3(0, 0, 3.4f)
                                  : side == 0 ? Vector3(0, 0, 2.6f)
                                              : Vector3(2.6f * side, 0, 0);
            const NetworkId attacker = peers.Spawn({{U::SwordUnlock}, {U::KickUnlock}}, {}, 0, peers.Red),
                            victim = peers.Spawn(styles[0].Has, place, 90, peers.Blue);
            peers.SetMode(GameMode::MultiplayerDuel);
            const FirstPersonMover& struck = *peers.Server.Robot(victim);
            const Wounds wounds(struck);
            for (const bool isPressed : {true, false})
            {
                peers.Red.In(
                    [&]
                    {
                        FirstPersonMover& robot = *peers.Red.Robot(attacker);
                        robot.SetHorizontalMovement(isPressed ? side : 0);
                        robot.SetAttackKeyDown(isPressed && !isKick);
                        robot.SetSecondAttackKeyDown(isPressed && isKick);
                    });
                peers.Ticks(1);
            }
            EXPECT_TRUE(peers.Until([&] { return isKick ? struck.HasFallenDown() : wounds.OfBody() > 0; }, 60));
            peers.Remove({attacker, victim});
        }
}

TEST(SlowLineTest, ASpearKillsAlthoughItIsAimedPastTheMiddle)
{
    FightPeers peers(1);
    const NetworkId spearman = peers.Spawn({{U::SpearUnlock}}, {}, 0, peers.Red),
                    victim = peers.Spawn(styles[0].Has, {0.4f, 0, 4.2f}, 180, peers.Blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    peers.Red.In([&] { peers.Red.Strike(*peers.Red.Robot(spearman)); });
    EXPECT_TRUE(peers.Until([&] { return !peers.Server.Robot(victim)->IsAlive(); }, 90));
}

TEST(SlowLineTest, NobodyIsHurtByABladeThatBouncesOffHisOwn)
{
    FightPeers peers(1);
    const NetworkId attacker = peers.Spawn({{U::SwordUnlock}}, {}, 0, peers.Red),
                    parrier = peers.Spawn({{U::SwordUnlock}, {U::BlockSwords}}, {0, 0, 3.6f}, 180, peers.Blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    const FirstPersonMover &striker = *peers.Server.Robot(attacker), &struck = *peers.Server.Robot(parrier);
    const Wounds wounds(struck);
    peers.Red.In([&] { peers.Red.Strike(*peers.Red.Robot(attacker), AttackDirection::Right); });
    ASSERT_TRUE(peers.Until([&] { return FightPeer::PoseOf(striker).starts_with("Bounce"); }, 60));
    peers.Blue.In([&] { peers.Blue.Robot(parrier)->SetVerticalMovement(1); });
    peers.Ticks(90);
    EXPECT_EQ(wounds.OfBody(), 0);
}

TEST(SlowLineTest, FlamesBurnWhomTheirPlayerSeesThemReach)
{
    FightPeers peers(1);
    const NetworkId breather =
                        peers.Spawn({{U::SwordUnlock}, {U::FlameBreath}, {U::EnergyCapacity, 3}}, {}, 0, peers.Red),
                    victim = peers.Spawn(styles[0].Has, {0, 0, 12}, 180, peers.Blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    peers.Red.In(
        [&]
        {
            peers.Red.Robot(breather)->SetUseAbilityButtonDown(true);
            peers.Red.Robot(breather)->SetUseAbilityButtonHeld(true);
        });
    EXPECT_TRUE(peers.Until([&] { return !peers.Server.Robot(victim)->IsAlive(); }, 240));
}

/// With these seeds, fire and falling pieces coincide with damage reported by two other peers. When a fire spreads also
/// depends on the random numbers of each game.
TEST(FightOfThreeTest, AllSeeTheSameEnemyBreak)
{
    for (uint64_t seed : {415, 421})
    {
        SCOPED_TRACE(seed);
        FightPeers peers(seed, 3);
        Random chance(seed);
        const std::array<FightPeer*, 3> players{&peers.Red, &peers.Blue, peers.Green.get()};
        for (size_t i = 0; i < peers.All.size(); ++i)
            peers.All[i]->Chance = Random(10 + i);
        std::array<NetworkId, 3> robots;
        for (size_t i = 0; i < players.size(); ++i)
            robots[i] = peers.Spawn(styles[2].Has, {static_cast<float>(i) * 4 - 4, 0, 0}, 0, *players[i]);
        peers.Server.In([] { GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(true); });
        for (int round = 0; round < 5; ++round)
        {
            const NetworkId enemy = peers.Spawn(styles[0].Has, {0, 0, 20}, 180, peers.Server);
            peers.SetMode(GameMode::EndlessCoop);
            for (int blow = 0; blow < 6; ++blow)
            {
                const auto who = static_cast<size_t>(chance.Int(0, 3));
                FightPeer& peer = *players[who];
                if (FirstPersonMover* robot = peer.Robot(enemy); robot && robot->IsAlive())
                    peer.In([&] { hurt(*robot, peer.Robot(robots[who]), chance); });
                peers.Ticks(chance.Int(0, 12));
            }
            peers.Ticks(60 * 8);
            if (const FirstPersonMover* robot = peers.Server.Robot(enemy); robot && robot->IsAlive())
                for (FightPeer* peer : players)
                {
                    ASSERT_TRUE(peer->Robot(enemy) && peer->Robot(enemy)->IsAlive());
                    peers.Compare(*peer, enemy);
                }
            peers.Remove({enemy});
        }
        EXPECT_EQ(peers.Errors(), std::vector<std::string>());
    }
}

/// Otherwise the players see him dead, and the server waits for his end for ever.
TEST(HammeredPlayerTest, IsDeadForAllOrForNobody)
{
    FightPeers peers(1);
    const NetworkId enemy = peers.Spawn(styles[2].Has, {}, 0, peers.Server),
                    player = peers.Spawn(styles[0].Has, {-0.2f, 0, 3.5f}, 90, peers.Blue);
    peers.SetMode(GameMode::EndlessCoop);
    peers.Server.In([&] { peers.Server.Robot(enemy)->SetAttackKeyDown(true); });
    peers.Ticks(90);
    ASSERT_TRUE(peers.Server.Robot(player)->IsAlive());
    ASSERT_TRUE(peers.Blue.Robot(player) && peers.Blue.Robot(player)->IsAlive());
    EXPECT_GT(peers.Compare(peers.Blue, player), 0);
}

/// The player's cut leaves a loose half of the spine on. Another search for loose pieces would drop it.
TEST(CutSpineTest, HoldsForAllWhenTheServerCutsTheHips)
{
    FightPeers peers(1);
    const NetworkId player = peers.Spawn(styles[0].Has, {}, 0, peers.Red);
    peers.SetMode(GameMode::MultiplayerDuel);
    const auto cut = [&](FightPeer& peer, const char* name, const Vector3& way, const Vector3& along)
    {
        peer.In(
            [&]
            {
                for (MechBodyPart* part : peer.Robot(player)->GetAllBodyParts())
                    if (const Vector3 at = part->GetVolumeWorldCenterPosition(); part->GetBodyPartID().Name == name)
                        part->TryCutVolume(
                            {at - way - along, at - way + along, at + way - along, at + way + along},
                            {AttackManager::Instance()->GetNextAttackID(), nullptr, DamageSourceType::Sword}, false,
                            nullptr, true);
            });
    };
    cut(peers.Red, "Spine", {1, -0.25f, 0}, {0, 0.4f, 1});
    cut(peers.Server, "Hips", {0.3f, 0, 0}, {0, 0, 0.3f});
    peers.Ticks(60);
    ASSERT_TRUE(peers.Server.Robot(player)->IsAlive());
    ASSERT_TRUE(peers.Red.Robot(player) && peers.Red.Robot(player)->IsAlive());
    EXPECT_GT(peers.Compare(peers.Red, player), 0);
}

INSTANTIATE_TEST_SUITE_P(Seeds, FightTest,
                         // with each of these, two peers strike the same limb at once
                         testing::Values(2, 6, 7, 11, 102, 111, 223));
} // namespace

} // namespace tarnwick
