#include "combat/AutomatedLaserBlastSource.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/effects/FireManager.h"
#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/BladeCutArea.h"
#include "combat/weapons/WeaponModel.h"
#include "engine/describe/EnumNames.h"
#include "engine/physics/Collider.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "level/hazards/FloorSpike.h"
#include "match/MultiplayerDamageManager.h"
#include "match/MultiplayerMatchManager.h"
#include "modes/ArenaCoopManager.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/FireSpreadToken.h"
#include "net/schema/LaserEvents.h"
#include "net/schema/MeleeEvents.h"
#include "net/schema/VoxelPositionsToken.h"
#include "robot/body/MechBodyPart.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/match/FightPeers.h"
#include "upgrades/ArmorManager.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// Tests what clients compute themselves and report to the others.
class ClaimsTest : public testing::Test
{
protected:
    FightPeers peers{3};
    FightPeer &server = peers.Server, &red = peers.Red, &blue = peers.Blue;
    const std::vector<UpgradeTypeAndLevel> sword{{UpgradeType::SwordUnlock}};
    NetworkId player, enemy;

    void TearDown() override { EXPECT_EQ(peers.Errors(), std::vector<std::string>()); }
    /// Red against a robot controlled by the server, as in a co-op run.
    void beginRun()
    {
        player = peers.Spawn(sword, {0, 0, 0}, 0, red);
        enemy = peers.Spawn(sword, {0, 0, 8}, 180, server);
        peers.SetMode(GameMode::EndlessCoop);
    }
    /// Players hurt each other in co-op, too.
    void allowFriendlyFire()
    {
        for (FightPeer* peer : peers.All)
            peer->Get<Session>().AddTemplate(EntityTemplateTable::ArenaCoopManager, "entities/ArenaCoopManager");
        server.In(
            []
            {
                Entity& run = TheSession().Instantiate(EntityTemplateTable::ArenaCoopManager);
                run.Find<ArenaCoopManager>()->State()->IsFriendlyFireOn = true;
            });
        const auto isOn = [] { return MultiplayerDamageManager::Instance()->IsFriendlyFireEnalbed(); };
        peers.SetMode(GameMode::EndlessCoop);
        ASSERT_TRUE(peers.Until([&] { return server.In(isOn) && red.In(isOn) && blue.In(isOn); }));
    }
    MechBodyPart& partOf(FightPeer& peer, NetworkId robot, MechBodyPartType type)
    {
        return *peer.Robot(robot)->GetBodyPart(type);
    }
    /// Lets red's robot cut a part, on that peer.
    void cut(FightPeer& peer, NetworkId robot, MechBodyPartType type)
    {
        peer.In(
            [&]
            {
                MechBodyPart& part = partOf(peer, robot, type);
                const Vector3 at = part.GetVolumeWorldCenterPosition(), way(0.3f, 0, 0), along(0, 0, 0.3f);
                part.TryCutVolume({at - way - along, at - way + along, at + way - along, at + way + along},
                                  blowOf(peer), false, nullptr, true);
            });
    }
    void crack(FightPeer& peer, NetworkId robot, MechBodyPartType type)
    {
        peer.In(
            [&]
            {
                MechBodyPart& part = partOf(peer, robot, type);
                part.CrackVolumeAround(part.GetVolumeWorldCenterPosition(), {0, 0, 1}, blowOf(peer), 4, nullptr);
            });
    }
    Blow blowOf(FightPeer& peer)
    {
        return {AttackManager::Instance()->GetNextAttackID(), peer.Robot(player), DamageSourceType::Sword};
    }
    /// Runs one tick. Red's robot begins to draw its bow in tick 0, and shoots in tick 30.
    void shootIn(int tick)
    {
        red.In(
            [&]
            {
                red.Robot(player)->SetAttackKeyDown(tick == 0);
                red.Robot(player)->SetAttackKeyHeld(tick < 30);
                red.Robot(player)->SetAttackKeyUp(tick == 30);
            });
        peers.Ticks(1);
    }
    int lostOfEnemy() { return peers.Compare(red, enemy) + peers.Compare(blue, enemy); }
    int armourOf(FightPeer& peer, NetworkId robot)
    {
        return static_cast<int>(std::ranges::count_if(peer.Robot(robot)->GetAllBodyParts(), [](const MechBodyPart* part)
                                                      { return part->IsProtectedByArmor(); }));
    }
    void putArmourOn(NetworkId robot)
    {
        server.In([&] { ArmorManager::Instance()->SendArmorAppliedInMultiplayerEvent(robot); });
        ASSERT_TRUE(peers.Until([&] { return armourOf(red, robot) > 2 && armourOf(blue, robot) > 2; }));
    }
    /// As if this damage volume of red's robot had entered a part of the enemy.
    void strike(MeleeImpactArea& area, MechBodyPartType type)
    {
        for (Collider* collider : partOf(red, enemy, type).Self().AllBelow<Collider>())
            area.OnTriggerEnter(*collider);
        area.OnPhysicsStep();
    }
    void strikeWithHammer(MechBodyPartType type)
    {
        red.In(
            [&]
            {
                WeaponModel& hammer = DuelGround::WeaponOf(*red.Robot(player), WeaponType::Hammer);
                hammer.SetWeaponDamageActive(true);
                strike(*hammer.MeleeImpactArea, type);
                hammer.SetWeaponDamageActive(false);
            });
    }
};

TEST_F(ClaimsTest, InARunOfSeveralTheClientOfWhoeverStrikesComputesIt)
{
    beginRun();
    cut(server, enemy, MechBodyPartType::LeftArm);
    cut(blue, enemy, MechBodyPartType::LeftArm);
    peers.Ticks(60);
    EXPECT_EQ(lostOfEnemy(), 0);
    cut(red, enemy, MechBodyPartType::LeftArm);
    crack(red, enemy, MechBodyPartType::RightLeg);
    peers.Ticks(90);
    EXPECT_GT(lostOfEnemy(), 0);
}

TEST_F(ClaimsTest, EachSeesTheOthersBlowThoughBothHaveDrawnTheSameId)
{
    beginRun();
    const NetworkId other = peers.Spawn(sword, {8, 0, 0}, 0, blue);
    peers.SetMode(GameMode::EndlessCoop);
    red.Chance = blue.Chance = Random(5);
    cut(red, enemy, MechBodyPartType::LeftArm);
    player = other;
    cut(blue, enemy, MechBodyPartType::RightLeg);
    peers.Ticks(90);
    EXPECT_GT(lostOfEnemy(), 0);
}

TEST_F(ClaimsTest, BetweenPlayersAStrokeIsHeardOnceOnEachRobotThoughTwoPeersReportIt)
{
    peers.Network->Loss = 0;
    player = peers.Spawn(sword, {0, 0, 0}, 0, red);
    const std::array struck{peers.Spawn(sword, {0, 0, 8}, 180, blue), peers.Spawn(sword, {4, 0, 8}, 180, blue)};
    Ears* ears = red.In([&] { return &red.AddManager<Ears>(); });
    int expected = 0;
    const auto strike = [&](MechBodyPartType part)
    {
        for (FightPeer* peer : {&server, &blue})
            for (const NetworkId robot : struck)
                cut(*peer, robot, part);
        peers.Ticks(45);
        EXPECT_EQ(red.In([&] { return ears->Heard("SwordImpacts"); }), expected += 2);
    };
    peers.SetMode(GameMode::MultiplayerDuel);
    strike(MechBodyPartType::LeftArm);
    strike(MechBodyPartType::RightLeg);
    allowFriendlyFire();
    server.In([] { AttackManager::Instance()->GetNextAttackID(); }); // so that their ids differ
    strike(MechBodyPartType::LeftLeg);
}

TEST_F(ClaimsTest, InARunOfSeveralQuickStrokesAreAllHeard)
{
    peers.Network->Loss = 0;
    beginRun();
    Ears* ears = blue.In([&] { return &blue.AddManager<Ears>(); });
    for (const MechBodyPartType part : {MechBodyPartType::LeftArm, MechBodyPartType::RightLeg})
    {
        cut(red, enemy, part);
        peers.Ticks(20);
    }
    EXPECT_EQ(blue.In([&] { return ears->Heard("SwordImpacts"); }), 2);
}

TEST_F(ClaimsTest, ABlowCountsForAllThoughItsPlayerHasFallenMeanwhile)
{
    beginRun();
    cut(red, enemy, MechBodyPartType::LeftArm);
    server.In([&] { server.Robot(player)->Kill(nullptr, DamageSourceType::ScriptedKill, -1); });
    peers.Ticks(90);
    EXPECT_GT(lostOfEnemy(), 0);
}

TEST_F(ClaimsTest, WhatWasLostComesAgainAndWhatWasOnlyLateCountsOnce)
{
    beginRun();
    server.In([] { MultiplayerDamageManager::Instance()->SetEnabled(false); }); // the server ignores damage
    cut(red, enemy, MechBodyPartType::LeftArm);
    peers.Ticks(60);
    server.In([] { MultiplayerDamageManager::Instance()->SetEnabled(true); });
    peers.Ticks(60 * 4);
    const int lost = lostOfEnemy();
    EXPECT_GT(lost, 0);

    peers.Network->Delay = 1.4;
    crack(red, enemy, MechBodyPartType::RightLeg);
    peers.Ticks(60 * 8);
    EXPECT_GT(lostOfEnemy(), lost);
}

TEST_F(ClaimsTest, InARunOfSeveralAnElectricHammerStunsForAllAndTakesAllArmour)
{
    player = peers.Spawn({{UpgradeType::Hammer}, {UpgradeType::EmpHammer}}, {0, 0, 0}, 0, red);
    enemy = peers.Spawn(sword, {0, 0, 8}, 180, server);
    putArmourOn(enemy);
    peers.SetMode(GameMode::EndlessCoop);
    const auto isStunned = [&] { return server.Robot(enemy)->GetState()->IsStunned.Get(); };
    strikeWithHammer(MechBodyPartType::Torso);
    EXPECT_TRUE(peers.Until([&] { return isStunned() && server.Robot(enemy)->HasFallenDown(); }, 60));
    peers.Ticks(60);
    EXPECT_EQ(armourOf(server, enemy) + armourOf(red, enemy) + armourOf(blue, enemy), 0);
    ASSERT_TRUE(peers.Until([&] { return !isStunned(); }));
    strikeWithHammer(MechBodyPartType::LeftArm);
    EXPECT_TRUE(peers.Until(isStunned, 60)) << "without armour, too";
}

TEST_F(ClaimsTest, InARunOfSeveralAllSeeTheFlashOfAHammersBlow)
{
    player = peers.Spawn({{UpgradeType::Hammer}}, {0, 0, 0}, 0, red);
    enemy = peers.Spawn(sword, {0, 0, 8}, 180, server);
    peers.SetMode(GameMode::EndlessCoop);
    strikeWithHammer(MechBodyPartType::Torso);
    for (FightPeer* peer : {&red, &blue})
        EXPECT_TRUE(peers.Until([&] { return peer->World.FindNamed("Chips"); }, 60));
}

TEST_F(ClaimsTest, InARunOfSeveralAnArrowBreaksArmourForAll)
{
    beginRun();
    putArmourOn(enemy);
    const int before = armourOf(server, enemy);
    red.In(
        [&]
        {
            ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
            const Vector3 at = partOf(red, enemy, MechBodyPartType::Torso).GetVolumeWorldCenterPosition();
            arrow.StartFlying(at - Vector3(0, 0, 3), {0, 0, 1}, false, red.Robot(player), false, Time().ServerFrame, 0);
            arrow.Self().SetPosition(at + Vector3(0, 0, 1));
            strike(*arrow.BladeCutArea, MechBodyPartType::Torso);
        });
    peers.Ticks(60);
    EXPECT_LT(armourOf(red, enemy), before);
    lostOfEnemy(); // all peers see the same armour
}

TEST_F(ClaimsTest, InARunOfSeveralAnArrowThatBreaksArmourEndsThereForAll)
{
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    enemy = peers.Spawn(sword, {0, 0, 30}, 180, server);
    putArmourOn(enemy);
    peers.SetMode(GameMode::EndlessCoop);
    const int before = armourOf(server, enemy);
    float farthest = 0;
    for (int tick = 0; tick < 240; ++tick)
    {
        shootIn(tick);
        if (const ArrowProjectile* arrow = blue.In([] { return ProjectileManager::Instance()->GetClosestArrow({}); }))
            farthest = std::max(farthest, arrow->Position().Z);
    }
    EXPECT_LT(armourOf(red, enemy), before);
    EXPECT_GT(farthest, 10) << "blue has seen it fly";
    EXPECT_LT(farthest, 60) << "and end, as late as the news comes over such a line";
}

/// The parameter is the enemy's position. The fire is 12 ahead of the archer.
class FireArrowTest : public ClaimsTest, public testing::WithParamInterface<Vector3>
{
};

TEST_P(FireArrowTest, AnArrowThatFliesThroughFireBurnsForAllButNotRobotsInFrontOfIt)
{
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    server.In([&] { server.Robot(player)->GetState()->IsAIControlled = true; }); // to shoot from the bow, as red does
    enemy = peers.Spawn(sword, GetParam(), 180, blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    for (FightPeer* peer : peers.All)
        peer->In(
            [&]
            {
                const Object& fire = *peer->Resources.Template("LevelObjects/Hazards/FireArea");
                peer->World.Instantiate(fire, Placement({0, 0, 12})).SetLocalScale({1, 3, 0.3f});
            });
    std::set<const FightPeer*> burnsFor;
    for (int tick = 0; tick < 90; ++tick)
    {
        shootIn(tick);
        for (FightPeer* peer : peers.All)
            peer->In(
                [&]
                {
                    const ArrowProjectile* arrow = ProjectileManager::Instance()->GetClosestArrow({});
                    if (arrow && arrow->FlamingVisuals->IsActive())
                        burnsFor.insert(peer);
                });
    }
    const bool isBehind = GetParam().Z > 12;
    EXPECT_TRUE(burnsFor.size() == 3 || !isBehind);
    EXPECT_EQ(
        std::ranges::any_of(server.Robot(enemy)->GetAllBodyParts(), &MechBodyPart::IsAnyVoxelWaitingtoBeDestroyed),
        isBehind);
    EXPECT_TRUE(server.Robot(enemy)->HasTakenDamage());
}

INSTANTIATE_TEST_SUITE_P(Places, FireArrowTest,
                         testing::Values(Vector3(0, 0, 18), Vector3(0, 0, 6),
                                         Vector3(-1.5f, 0, 6))); // only the edge of the blade hits this one

TEST_F(ClaimsTest, AWallNearTheArcherEndsAnArrowForAll)
{
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    server.In([&] { server.Robot(player)->GetState()->IsAIControlled = true; }); // to shoot from the bow, as red does
    enemy = peers.Spawn(sword, {0, 0, 12}, 180, blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    for (FightPeer* peer : peers.All)
        peer->In([&] { peer->Wall({0, 5, 8}, {20, 10, 1}); });
    float farthest = 0;
    for (int tick = 0; tick < 90; ++tick)
    {
        shootIn(tick);
        for (FightPeer* peer : peers.All)
            if (const auto* arrow = peer->In([] { return ProjectileManager::Instance()->GetClosestArrow({}); }))
                farthest = std::max(farthest, arrow->Position().Z);
    }
    EXPECT_GT(farthest, 2);
    EXPECT_LT(farthest, 8);
    EXPECT_EQ(lostOfEnemy(), 0);
}

TEST_F(ClaimsTest, BetweenPlayersAnArrowIsHeardOnceThoughTwoPeersReportItsHit)
{
    peers.Network->Delay = 0; // so that the victim's client computes the hit, too
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    server.In([&] { server.Robot(player)->GetState()->IsAIControlled = true; }); // to shoot from the bow, as red does
    enemy = peers.Spawn(sword, {0, 0, 6}, 180, blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    server.In([] { AttackManager::Instance()->GetNextAttackID(); }); // so that their ids differ
    for (FightPeer* peer : {&red, &blue})
        peer->In([&] { peer->AddManager<Ears>(); });
    for (int tick = 0; tick < 90; ++tick)
        shootIn(tick);
    for (FightPeer* peer : {&red, &blue})
        EXPECT_EQ(peer->In([&] { return peer->World.All<Ears>().front()->Heard("SwordImpacts"); }), 1);
}

TEST_F(ClaimsTest, WhoeverSendsALateArrowBackIsNotHitByItFromBehind)
{
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    server.In([&] { server.Robot(player)->GetState()->IsAIControlled = true; }); // to shoot from the bow, as red does
    enemy = peers.Spawn({{UpgradeType::SwordUnlock}, {UpgradeType::BlockArrows, 2}}, {0, 0, 9}, 180, blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    for (int tick = 0; tick < 90; ++tick)
        shootIn(tick);
    EXPECT_EQ(lostOfEnemy(), 0);
    EXPECT_TRUE(server.Robot(player)->HasTakenDamage());
}

TEST_F(ClaimsTest, WhoeverLosesArmourToAnArrowKeepsHisOwnInTheAir)
{
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    putArmourOn(player);
    for (const auto& [mode, struck] : {std::pair(GameMode::MultiplayerDuel, MechBodyPartType::Torso),
                                       std::pair(GameMode::EndlessCoop, MechBodyPartType::LeftArm)})
    {
        peers.SetMode(mode);
        const int before = armourOf(server, player);
        Ref<ArrowProjectile> own;
        server.In(
            [&]
            {
                own = ProjectileManager::Instance()->CreateInactiveArrow(false);
                own->StartFlying({0, 5, 2}, {0, 0, 1}, false, server.Robot(player), false, Time().ServerFrame, 0);
            });
        red.In(
            [&]
            {
                MechBodyPart& part = partOf(red, player, struck);
                part.DestroyArmor({0, 0, -1});
                MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(part, red.Robot(player),
                                                                                           {0, 0, -1}, nullptr, false);
            });
        EXPECT_TRUE(peers.Until([&] { return armourOf(server, player) < before; }, 30));
        EXPECT_TRUE(own->IsFlying()) << EnumName(mode);
    }
}

TEST_F(ClaimsTest, InARunOfSeveralShieldsAndBladesStopWeaponsAndAHammerFellsTheShieldsBearer)
{
    using enum UpgradeType;
    const std::vector<UpgradeTypeAndLevel> shield{{SpearUnlock}, {ShieldSize}, {BlockSwords}},
        blade{{SwordUnlock}, {BlockSwords}};
    const struct
    {
        UpgradeType Weapon;
        AttackDirection Direction;
        const std::vector<UpgradeTypeAndLevel>& Enemy;
        float Distance;
    } cases[] = {{SwordUnlock, AttackDirection::Forward, shield, 4.6f},
                 {SpearUnlock, AttackDirection::Forward, shield, 4.6f},
                 {Hammer, AttackDirection::Left, shield, 4.6f},
                 {SwordUnlock, AttackDirection::Right, blade, 3.6f}};
    float x = 0;
    for (const auto& one : cases)
    {
        SCOPED_TRACE(EnumName(one.Weapon) + (&one.Enemy == &shield ? " on a shield" : " on a blade"));
        const Vector3 place(x += 25, 0, 0);
        player = peers.Spawn({{one.Weapon}}, place, 0, red);
        enemy = peers.Spawn(one.Enemy, place + Vector3(0, 0, one.Distance), 180, server);
        peers.SetMode(GameMode::EndlessCoop);
        const Wounds wounds(*server.Robot(enemy));
        red.In([&] { red.Strike(*red.Robot(player), one.Direction); });
        EXPECT_TRUE(peers.Until([&] { return DuelGround::PoseOf(*red.Robot(player)) == "Bounce"; }, 90));
        EXPECT_EQ(peers.Until([&] { return server.Robot(enemy)->HasFallenDown(); }, 30), one.Weapon == Hammer);
        EXPECT_EQ(wounds.OfBody(), 0);
    }
}

TEST_F(ClaimsTest, AParryThatOnlyTheServerHasSeenSavesAPlayerButNoEnemy)
{
    const std::vector<UpgradeTypeAndLevel> parrying{{UpgradeType::SwordUnlock}, {UpgradeType::BlockSwords}},
        strong{{UpgradeType::SwordUnlock}, {UpgradeType::BlockSwords}, {UpgradeType::UnbalanceOpponentSword, 2}};
    const struct
    {
        const char* What;
        bool IsPlayerStruck, IsStrikerNamedFirst;
    } cases[] = {{"the player parries", true, false},
                 {"both strike, and the enemy counts as the bearer", true, true},
                 {"the enemy parries", false, false}};
    float x = 0;
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.What);
        const bool isPlayerStruck = one.IsPlayerStruck;
        const Vector3 place(x += 25, 0, 0);
        player = peers.Spawn(parrying, place, 0, red);
        enemy = peers.Spawn(strong, place + Vector3(0, 0, 3.6f), 180, server);
        peers.SetMode(GameMode::EndlessCoop);
        const NetworkId striker = isPlayerStruck ? enemy : player, struck = isPlayerStruck ? player : enemy;
        const Wounds wounds(*red.Robot(struck));
        FightPeer& attacker = isPlayerStruck ? server : red;
        attacker.In([&] { attacker.Strike(*attacker.Robot(striker)); });
        ASSERT_TRUE(peers.Until([&] { return DuelGround::PoseOf(*red.Robot(striker)) == "StrikeForward"; }, 60));
        server.In(
            [&]
            {
                const Hold<BlockSwordEvent> parry = BlockSwordEvent::Create(GlobalTargets::AllClients);
                parry->Player1ID = one.IsStrikerNamedFirst ? striker : struck;
                parry->Player2ID = one.IsStrikerNamedFirst ? struck : striker;
                parry->Player1BounceSword = one.IsStrikerNamedFirst;
                parry->Player2BounceSword = true;
                parry->Send();
            });
        EXPECT_EQ(peers.Until([&] { return red.Robot(player)->IsUnbalanced(); }, 60), isPlayerStruck);
        peers.Ticks(60);
        EXPECT_EQ(wounds.OfBody() == 0, isPlayerStruck);
    }
}

TEST_F(ClaimsTest, APlayerStrikesBackAlthoughTheServerStillTellsOfTheParry)
{
    const struct
    {
        const char* What;
        bool IsCutting, IsStoppedAtServer, GoesOn;
    } cases[] = {{"begins to strike back", false, false, true},
                 {"is striking back", true, false, true},
                 {"strikes again after both have struck", false, true, true},
                 {"both strike", true, true, false}};
    float x = 0;
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.What);
        const Vector3 place(x += 25, 0, 0);
        player = peers.Spawn({{UpgradeType::SwordUnlock}, {UpgradeType::BlockSwords}}, place, 0, red);
        enemy = peers.Spawn({{UpgradeType::SwordUnlock}, {UpgradeType::BlockSwords}}, place + Vector3(0, 0, 8), 0,
                            server); // out of reach
        peers.SetMode(GameMode::EndlessCoop);
        const FirstPersonMover &striker = *red.Robot(player), &other = *red.Robot(enemy);
        server.In([&] { server.Strike(*server.Robot(enemy)); });
        ASSERT_TRUE(peers.Until(
            [&] { return one.IsCutting ? DuelGround::PoseOf(other) == "StrikeForward" : other.IsWeaponDamageActive(); },
            60));
        red.In([&] { red.Strike(*red.Robot(player)); });
        ASSERT_TRUE(peers.Until(
            [&] { return other.IsWeaponDamageActive() && striker.IsWeaponDamageActive() == one.IsCutting; }, 60));
        const Hold<BlockSwordEvent> parry =
            server.In([] { return BlockSwordEvent::Create(GlobalTargets::AllClients); });
        parry->Player1ID = player;
        parry->Player2ID = enemy;
        parry->Player1BounceSword = one.IsStoppedAtServer;
        parry->Player2BounceSword = true;
        red.In([&] { MultiplayerMatchManager::Instance()->OnEvent(*parry); });
        EXPECT_FALSE(other.IsWeaponDamageActive());
        peers.Ticks(3);
        EXPECT_EQ(DuelGround::PoseOf(striker), one.GoesOn ? "StrikeForward" : "Bounce");
    }
}

TEST_F(ClaimsTest, AnEnemyThatDiedForAPlayerWhoHasHitItDiesForAll)
{
    const struct
    {
        const char* What;
        bool HasHit, DoesRoundRun, DiesForAll;
    } cases[] = {{"one word without a blow", false, true, false},
                 {"a round that is over", true, false, false},
                 {"another player's last blow", true, true, true}};
    beginRun();
    const NetworkId other = peers.Spawn(sword, {8, 0, 0}, 0, blue);
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.What);
        peers.Remove({enemy});
        enemy = peers.Spawn(sword, {0, 0, 8}, 180, server);
        peers.SetMode(GameMode::EndlessCoop);
        server.In([&] { GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(one.DoesRoundRun); });
        if (one.HasHit)
            cut(red, enemy, MechBodyPartType::LeftArm);
        peers.Ticks(60);
        red.In(
            [&]
            {
                if (one.HasHit)
                    red.Robot(enemy)->Kill(red.Robot(other), DamageSourceType::Sword, 5);
                else
                    ClientThinksEnemyDiedEvent::Post(GlobalTargets::OnlyServer, enemy);
            });
        EXPECT_EQ(peers.Until([&] { return !server.Robot(enemy)->IsAlive(); }, 60 * 2), one.DiesForAll);
        const auto hasFallenForBlue = [&] { return !blue.Robot(enemy) || !blue.Robot(enemy)->IsAlive(); };
        EXPECT_EQ(peers.Until(hasFallenForBlue, 60), one.DiesForAll);
    }
}

TEST_F(ClaimsTest, APlayerWhoHasDiedInHisOwnGameDiesForAllAndKeepsHisNextBody)
{
    player = peers.Spawn(sword, {}, 0, red);
    peers.SetMode(GameMode::MultiplayerDuel);
    const auto hasDied = [&] { return !server.Robot(player)->IsAlive(); };
    blue.In([&] { ClientThinksEnemyDiedEvent::Post(GlobalTargets::OnlyServer, player); });
    EXPECT_FALSE(peers.Until(hasDied, 60)) << "others cannot say so";
    red.In([&] { red.Robot(player)->Kill(nullptr, DamageSourceType::Sword, 1); });
    EXPECT_TRUE(peers.Until(hasDied, 60 * 2));
    player = peers.Spawn(sword, {8, 0, 0}, 0, red);
    EXPECT_FALSE(peers.Until(hasDied, 60 * 5)) << "the message is sent three times";
}

TEST_F(ClaimsTest, ABlowLandsOnceThoughItsAttackerHasFallenSince)
{
    beginRun();
    for (MechBodyPartType part : {MechBodyPartType::LeftArm, MechBodyPartType::RightLeg})
        crack(red, enemy, part);
    red.In([&] { red.Robot(player)->Kill(nullptr, DamageSourceType::Sword, 9); });
    peers.Ticks(60 * 3);
    EXPECT_GT(lostOfEnemy(), 0);
}

TEST_F(ClaimsTest, WhomTheServerKillsFallsForAllAtOnceAndALaserIsNamed)
{
    const struct
    {
        const char* What;
        DamageSourceType Source;
        std::function<void(FirstPersonMover&)> Kill;
    } cases[] = {
        {"a laser", DamageSourceType::AutoLaser,
         [](FirstPersonMover& robot)
         { App::Current().World.Create("Gun").Add<AutomatedLaserBlastSource>().CreateLaserBlast(robot, false); }},
        {"a level", DamageSourceType::None,
         [](FirstPersonMover& robot) { robot.Kill(nullptr, DamageSourceType::ScriptedKill, -1); }},
        {"a blade", DamageSourceType::SawBlade,
         [](FirstPersonMover& robot)
         {
             MechBodyPart& neck = *robot.GetBodyPart(MechBodyPartType::Head);
             const Vector3 at = neck.Position(), way(2, 0, 0), along(0, 0, 2);
             for (float height = -0.4f; height < 0.8f && robot.IsAlive(); height += 0.1f)
             {
                 const Vector3 up(0, height, 0);
                 neck.TryCutVolume(
                     {at - way - along + up, at - way + along + up, at + way - along + up, at + way + along + up},
                     {AttackManager::Instance()->GetNextAttackID(), nullptr, DamageSourceType::SawBlade}, false,
                     nullptr, true);
             }
         }}};
    float x = 0;
    for (GameMode mode : {GameMode::BattleRoyale, GameMode::EndlessCoop})
        for (const auto& one : cases)
        {
            SCOPED_TRACE(EnumName(mode) + std::string(", ") + one.What);
            // In a co-op run, the server cuts only its own robots.
            const bool isEnemy = mode == GameMode::EndlessCoop && one.Source == DamageSourceType::SawBlade;
            const NetworkId victim = peers.Spawn(sword, {x += 20, 0, 0}, 0, isEnemy ? server : red);
            peers.SetMode(mode);
            const std::array seen{Ref(*red.Robot(victim)), Ref(*blue.Robot(victim))};
            server.In([&] { one.Kill(*server.Robot(victim)); });
            ASSERT_TRUE(peers.Until([&] { return !server.Robot(victim)->IsAlive(); }, 60 * 10));
            EXPECT_TRUE(peers.Until([&] { return !seen[0]->IsAlive() && !seen[1]->IsAlive(); }, 60));
            for (const Ref<FirstPersonMover>& robot : seen)
                EXPECT_EQ(robot->GetKilledByDamageSourceType(), one.Source);
            peers.Remove({victim});
        }
}

TEST_F(ClaimsTest, OnlyTheServerSaysThatARobotHasHadItsLastWound)
{
    beginRun();
    red.In(
        [&]
        {
            auto claim = BodyPartDamageClientEvent::Create(GlobalTargets::OnlyServer); // refers to no part
            claim->OwnerID = enemy;
            claim->DamageOriginID = player;
            claim->IsCuttingDamage = true;
            claim->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>();
            claim->Send();
        });
    peers.Ticks(60);
    EXPECT_FALSE(blue.Robot(enemy)->IsLastWoundTold());
    server.In([&] { server.Robot(enemy)->Kill(nullptr, DamageSourceType::ScriptedKill, -1); });
    const Ref<FirstPersonMover> seen = *blue.Robot(enemy);
    EXPECT_TRUE(peers.Until([&] { return seen->IsLastWoundTold(); }, 60));
}

TEST_F(ClaimsTest, WhatBurnsFlamesForAllAlsoOnADeadRobot)
{
    beginRun();
    const ParticleSystem& flames = *red.In([] { return GlobalFireParticleSystem::Instance()->FireSystem.Get(); });
    MechBodyPart &torso = partOf(server, enemy, MechBodyPartType::Torso),
                 &seen = partOf(red, enemy, MechBodyPartType::Torso);
    const Ref<FirstPersonMover> robot = *red.Robot(enemy);
    for (const bool isDead : {false, true})
    {
        SCOPED_TRACE(isDead ? "dead" : "alive");
        if (isDead)
            server.In([&] { server.Robot(enemy)->Kill(nullptr, DamageSourceType::ScriptedKill, -1); });
        ASSERT_TRUE(peers.Until([&] { return robot->IsAlive() != isDead && flames.Count() == 0; }, 60 * 4));
        server.In(
            [&]
            {
                torso.TrySetOnFire(torso.GetVolumeWorldCenterPosition(),
                                   FireManager::Instance()->GetFireSpreadDefinition(FireType::Weapon1),
                                   DamageSourceType::FireTrap);
            });
        EXPECT_TRUE(peers.Until([&] { return seen.IsAnyVoxelWaitingtoBeDestroyed(); }, 60));
        EXPECT_TRUE(peers.Until([&] { return flames.Count() > 0; }, 30));
        peers.Until([&] { return !torso.IsAnyVoxelWaitingtoBeDestroyed(); }, 60 * 20);
    }
}

/// Each player's game clears away pieces on the floor by itself, and later uses them for other pieces.
TEST_F(ClaimsTest, ADeadRobotsLimbCanBeClearedAwayWhileItStillBurns)
{
    beginRun();
    const Ref<FirstPersonMover> robot = *red.Robot(enemy);
    const Ref<MechBodyPart> upper = robot->GetBodyPart({"UpperArmR", MechBodyPartType::RightArm}),
                            lower = robot->GetBodyPart({"LowerArmR", MechBodyPartType::RightArm});
    server.In([&] { server.Robot(enemy)->Kill(nullptr, DamageSourceType::ScriptedKill, -1); });
    ASSERT_TRUE(peers.Until([&] { return !robot->IsAlive(); }));
    red.In(
        [&]
        {
            upper->CrackVolumeAround(upper->GetVolumeWorldCenterPosition(), {0, 0, 1}, blowOf(red), 4, nullptr);
            lower->FindAbove<GarbageTarget>()->DestroyInstance();
        });
    const Frame& frame = *lower->GetCurrentFrame();
    std::vector<VoxelBeingDestroyed> acrossTheMiddle;
    for (int32_t index : lower->GetLivingVoxels())
        if (const CubelithPoint at = frame.GetVoxelArrayPosition(index); at.Y == frame.YSize / 2)
            acrossTheMiddle.push_back({.VoxelPoint = at});
    server.In(
        [&]
        {
            MultiplayerDamageManager::Instance()->ScheduleVoxelsToSetOnFireEvent(enemy, lower->GetBodyPartID(),
                                                                                 acrossTheMiddle);
            MultiplayerDamageManager::Instance()->SendFireNow();
        });
    peers.Ticks(60);
    EXPECT_TRUE(lower);
}

TEST_F(ClaimsTest, InARunOfSeveralAnArrowThatAForceFieldSendsBackHarmsItsArcher)
{
    player = peers.Spawn({{UpgradeType::BowUnlock}}, {0, 0, 0}, 0, red);
    peers.SetMode(GameMode::EndlessCoop);
    bool isSentBack = false;
    for (int tick = 0; tick < 240; ++tick)
    {
        shootIn(tick);
        server.In(
            [&]
            {
                ArrowProjectile* arrow = ProjectileManager::Instance()->GetClosestArrow({});
                if (arrow && !isSentBack && arrow->Position().Z > 12)
                    isSentBack = true, arrow->FlyBackFromNonCharacterDeflection(server.Robot(player), true);
            });
    }
    EXPECT_TRUE(isSentBack);
    EXPECT_TRUE(!server.Robot(player) || server.Robot(player)->HasTakenDamage());
}

/// Records which voxels are reported as burning.
struct FireEar : GlobalEventListener
{
    std::vector<std::string> Told;
    using GlobalEventListener::OnEvent;
    void OnEvent(FireSpreadEvent& event) override
    {
        for (const auto& [robot, parts] : event.FireSpreadToken->FireSpreadDictionary)
            for (const auto& [part, voxels] : parts)
                Told.push_back(part.Name + " " + std::to_string(voxels.size()));
    }
};

TEST_F(ClaimsTest, FireIsToldInTheOrderInWhichItBurnt)
{
    FireEar& ear = blue.AddManager<FireEar>();
    const NetworkId robot(0, 77); // belongs to nobody
    const auto burn = [&](const char* part, size_t voxels)
    {
        MultiplayerDamageManager::Instance()->ScheduleVoxelsToSetOnFireEvent(robot, {part, MechBodyPartType::RightLeg},
                                                                             std::vector<VoxelBeingDestroyed>(voxels));
    };
    server.In([&] { burn("Upper", 3), burn("Lower", 2), burn("Lower", 2), burn("Upper", 45); });
    peers.Ticks(20); // the messages take nine ticks
    EXPECT_EQ(ear.Told, (std::vector<std::string>{"Upper 3", "Lower 4", "Upper 13"})) << "twenty at once";
    peers.Ticks(40);
    EXPECT_EQ(ear.Told, (std::vector<std::string>{"Upper 3", "Lower 4", "Upper 13", "Upper 20", "Upper 12"}));
}

/// Otherwise players with a modified client could push others about.
TEST_F(ClaimsTest, OnlyArmourThrowsBackAndOnlyWhoeverIsNear)
{
    player = peers.Spawn(sword, {0, 0, 0}, 0, red);
    const NetworkId near = peers.Spawn(sword, {0, 0, 7}, 180, blue), far = peers.Spawn(sword, {0, 0, 25}, 180, blue);
    peers.SetMode(GameMode::MultiplayerDuel);
    const auto isThrown = [&](NetworkId striker, MechBodyPartType struck, bool isHammer = false)
    {
        const std::array<Vector3, 2> places{server.Robot(striker)->Position(), blue.Robot(striker)->Position()};
        red.In(
            [&]
            {
                MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(
                    partOf(red, player, struck), red.Robot(player), {0, 0, -1}, red.Robot(striker), isHammer);
            });
        peers.Ticks(60);
        return Distance(server.Robot(striker)->Position(), places[0]) +
                   Distance(blue.Robot(striker)->Position(), places[1]) >
               0.5f;
    };
    EXPECT_FALSE(isThrown(near, MechBodyPartType::Torso, true)) << "there is no armour";
    EXPECT_FALSE(server.Robot(player)->HasFallenDown()) << "nor is there a reason to fall";
    putArmourOn(player);
    EXPECT_TRUE(isThrown(near, MechBodyPartType::Torso));
    EXPECT_FALSE(isThrown(far, MechBodyPartType::LeftArm));
}

TEST_F(ClaimsTest, WithoutFriendlyFireNothingFellsOrWoundsATeamMate)
{
    const struct
    {
        UpgradeType Weapon;
        float Step, Distance = 4.6f;
        bool Kicks = false;
    } cases[] = {{UpgradeType::SwordUnlock, 0},
                 {UpgradeType::SpearUnlock, 0},
                 {UpgradeType::Hammer, 1},
                 {UpgradeType::Hammer, 0, 9}, // its wave of spikes reaches farther
                 {UpgradeType::SwordUnlock, 0, 3.5f, true}};
    float x = 0;
    for (const auto& one : cases)
        for (const bool hasShield : {false, true})
        {
            SCOPED_TRACE(EnumName(one.Weapon) + (one.Kicks ? ", kick" : "") + (hasShield ? ", at a shield" : ""));
            const Vector3 place(x += 25, 0, 0);
            player =
                peers.Spawn({{one.Weapon}, {UpgradeType::KickUnlock}, {UpgradeType::HammerSpikeWave}}, place, 0, red);
            enemy = peers.Spawn(hasShield ? std::vector<UpgradeTypeAndLevel>{{UpgradeType::SpearUnlock},
                                                                             {UpgradeType::ShieldSize},
                                                                             {UpgradeType::BlockSwords}}
                                          : sword,
                                place + Vector3(0, 0, one.Distance), 180, blue);
            peers.SetMode(GameMode::EndlessCoop);
            const auto voxels = [&]
            {
                size_t all = 0;
                for (const MechBodyPart* part : server.Robot(enemy)->GetAllBodyParts())
                    all += part->GetLivingVoxels().size();
                return all;
            };
            const size_t before = voxels();
            for (const bool strikes : {true, false})
            {
                red.In(
                    [&]
                    {
                        FirstPersonMover& striker = *red.Robot(player);
                        striker.SetHorizontalMovement(strikes ? one.Step : 0);
                        one.Kicks ? striker.SetSecondAttackKeyDown(strikes) : striker.SetAttackKeyDown(strikes);
                    });
                peers.Ticks(1);
            }
            EXPECT_FALSE(peers.Until([&] { return server.Robot(enemy)->HasFallenDown(); }, 90));
            EXPECT_EQ(voxels(), before);
        }
}

TEST_F(ClaimsTest, WithoutFriendlyFireTheSpikesOfADeadStrikerHurtEnemiesButNoTeamMates)
{
    float x = 0;
    for (const bool isFriend : {true, false})
    {
        SCOPED_TRACE(isFriend ? "a friend" : "an enemy");
        const Vector3 place(x += 25, 0, 0);
        player = peers.Spawn({{UpgradeType::Hammer}, {UpgradeType::HammerSpikeWave}}, place, 0, red);
        const NetworkId victim = peers.Spawn(sword, place + Vector3(0, 0, 13), 180, isFriend ? blue : server);
        peers.SetMode(GameMode::EndlessCoop);
        const Wounds wounds(*blue.Robot(victim));
        red.In([&] { red.Strike(*red.Robot(player)); });
        for (FightPeer* peer : {&red, &server, &blue}) // the later ones are behind in time
        {
            ASSERT_TRUE(peers.Until([&] { return !peer->World.All<FloorSpike>().empty(); }, 120));
            peer->In([&] { peer->Robot(player)->Kill(nullptr, DamageSourceType::ScriptedKill, -1); });
        }
        peers.Ticks(90);
        EXPECT_EQ(wounds.OfBody() > 0, !isFriend);
    }
}

TEST_F(ClaimsTest, AHammerThatStrikesNothingMovesNobody)
{
    player = peers.Spawn(sword, {0, 0, 0}, 0, red);
    peers.SetMode(GameMode::MultiplayerDuel);
    const Frame& frame = *partOf(server, player, MechBodyPartType::Torso).GetCurrentFrame();
    const auto empty = std::ranges::find_if(frame.Voxels, [](const Voxel& voxel) { return !voxel.Active(); });
    const CubelithPoint point = frame.GetVoxelArrayPosition(static_cast<int>(empty - frame.Voxels.begin()));
    for (int tick = 0; tick < 60; ++tick)
    {
        red.In(
            [&]
            {
                auto claim = HammerImpactClientEvent::Create(GlobalTargets::OnlyServer);
                claim->OwnerID = player;
                claim->BodyPartName = partOf(red, player, MechBodyPartType::Torso).GetBodyPartID().Name;
                claim->BodyPartType = MechBodyPartType::Torso;
                claim->ClientEventID = tick + 1;
                claim->EnvironmentMeleeAreaID = -1;
                claim->ImpactDirection = Vector3(0, 0, 1);
                claim->ImpactPointX = point.X, claim->ImpactPointY = point.Y, claim->ImpactPointZ = point.Z;
                claim->Send();
            });
        peers.Ticks(1);
    }
    EXPECT_NEAR(server.Robot(player)->Position().Z, 0, 0.5f);
}

TEST_F(ClaimsTest, OfPartsWithEndlessNamesAreNeitherKeptNorAnswered)
{
    player = peers.Spawn(sword, {0, 0, 0}, 0, red);
    peers.SetMode(GameMode::MultiplayerDuel);
    const auto written = [&]
    {
        const App::Entered here(server);
        return TheSession().Written.Bytes;
    };
    const auto claimWith = [&](const std::string& name)
    {
        const auto before = written();
        red.In(
            [&]
            {
                auto claim = BodyPartDamageClientEvent::Create(GlobalTargets::OnlyServer);
                claim->OwnerID = player;
                claim->BodyPartName = name;
                claim->ClientEventID = static_cast<int>(name.size());
                claim->IsCuttingDamage = true;
                claim->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>();
                claim->Send();
            });
        peers.Ticks(60);
        return written() - before;
    };
    const auto usual = claimWith("gone");
    EXPECT_LT(claimWith(std::string(60000, 'x')), usual + 10000);
}

TEST_F(ClaimsTest, ArmourBreaksWhereItWasStruckAndNowhereElse)
{
    player = peers.Spawn(sword, {0, 0, 0}, 0, red);
    const NetworkId other = peers.Spawn(sword, {0, 0, 8}, 180, blue);
    putArmourOn(player);
    peers.SetMode(GameMode::MultiplayerDuel);
    const auto armoured = [&](FightPeer& peer) { return armourOf(peer, player); };
    const int before = armoured(server);

    // The client of the armour's wearer has seen a hammer strike it.
    red.In(
        [&]
        {
            MechBodyPart& torso = partOf(red, player, MechBodyPartType::Torso);
            torso.DestroyArmor({0, 0, -1});
            MultiplayerDamageManager::Instance()->DispatchMultiplayerDestroyArmorEvent(
                torso, red.Robot(player), {0, 0, -1}, red.Robot(other), true);
        });
    EXPECT_TRUE(peers.Until([&] { return server.Robot(player)->HasFallenDown(); }, 60));
    peers.Ticks(60);
    peers.Compare(red, player), peers.Compare(blue, player);
    EXPECT_FALSE(partOf(blue, player, MechBodyPartType::Torso).IsProtectedByArmor());
    EXPECT_LT(armoured(server), before);
    EXPECT_GT(armoured(server), 0);

    // An electric blow removes the rest.
    server.In(
        [&]
        {
            FirstPersonMover& victim = *server.Robot(player);
            victim.DestroyAllArmor({0, 0, -1});
            ArmorManager::Instance()->DispatchMultiplayerDestroyAllArmorFromEMPEvent(
                partOf(server, player, MechBodyPartType::Torso), victim, {0, 0, -1}, server.Robot(other));
        });
    peers.Ticks(60);
    EXPECT_EQ(armoured(red) + armoured(blue), 0);
}
} // namespace

} // namespace tarnwick
