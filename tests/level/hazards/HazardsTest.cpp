#include "combat/AutomatedLaserManager.h"
#include "combat/weapons/BladeCutArea.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/ParticleSystem.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelHazard.h"
#include "level/hazards/AutomatedLaserTrigger.h"
#include "level/hazards/ConveyorBelt.h"
#include "level/hazards/JumpPad.h"
#include "level/hazards/Magnet.h"
#include "level/hazards/SawBlade.h"
#include "level/hazards/fire/FireTrap.h"
#include "level/hazards/fire/SetFireOnTrigger.h"
#include "level/hazards/spikes/FloorSpikePanel.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/props/LevelGravity.h"
#include "level/props/Pushers.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "net/schema/LevelStreamingEvents.h"
#include "net/schema/SchemaTypes.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/MindSpaceBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/support/game/DuelGround.h"
#include "tests/support/game/ZoneCounter.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class HazardsTest : public testing::Test
{
protected:
    DuelGround ground;

    void TearDown() override { EXPECT_EQ(ground.Errors, std::vector<std::string>()); }

    Object& place(const std::string& name, const Vector3& position, const Vector3& euler = {})
    {
        Object& object = ground.World.Instantiate(*ground.Resources.Template("LevelObjects/Hazards/" + name));
        object.SetPose(position, Quaternion::FromEuler(euler));
        return object;
    }
    /// Returns the only one in the world.
    template <class T>
    T& the()
    {
        const std::vector<T*> all = ground.World.All<T>();
        EXPECT_EQ(all.size(), 1u);
        return *all.at(0);
    }
    Object& debris(const Vector3& position, GarbageState state = GarbageState::ReadyToCollect)
    {
        Object& piece = ground.World.Create("Piece");
        piece.SetPosition(position);
        piece.SetLayer(ground.Layers.Of("BodyPart"));
        piece.Add<GarbageTarget>().State = state;
        piece.Add<RigidBody>();
        piece.Add<BoxCollider>().SetSize({0.6f, 0.6f, 0.6f});
        return piece;
    }
    /// Returns how often a robot that stands there is hit in that time.
    int hitsAt(const Vector3& position, double seconds)
    {
        FirstPersonMover& robot = ground.Spawn(position, 0, {});
        const Wounds wounds(robot);
        ground.RunFor(seconds);
        robot.Self().DestroyNow();
        return wounds.OfBody();
    }
};

TEST_F(HazardsTest, WhateverBurnsCutsOrStabsHurtsThoseInItAndNobodyBesideIt)
{
    const struct
    {
        const char* Name;
        Vector3 Inside, Beside;
    } cases[] = {
        {"SawBlade", {0.3f, 0, 12}, {3, 0, 12}}, {"SpikeTrap", {0, 0, 1.5f}, {5, 0, 0}},
        {"FireJet", {0, 0, 0}, {3.2f, 0, 0}},    {"FireArea", {0, 0, 0}, {6, 0, 0}},
        {"Lava", {6, 1.3f, 6}, {-3, 0, 6}},      {"Shredder", {0, 1.4f, 0}, {6, 0, 0}},
        {"GangSaw", {5.1f, 0, 0}, {0, 0, 0}},
    };
    for (const auto& [name, inside, beside] : cases)
    {
        const Ref<Object> hazard = place(name, {});
        ground.Frames(2);
        DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
        EXPECT_EQ(hitsAt(beside, 4.5), 0) << name;
        EXPECT_GT(hitsAt(inside, 4.5), 0) << name;
        if (hazard)
            hazard->Destroy();
        for (Entity* entity : TheSession().Entities())
            entity->Self().Destroy();
        ground.Frames(2);
    }
}

TEST_F(HazardsTest, SawsDoNotCutWhatIsProofAgainstThem)
{
    int failures = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::EnvironmentBladeFailedToCut,
                                                     Callback<>([&] { ++failures; }));
    FirstPersonMover& robot = ground.Spawn({0.3f, 0, 12}, 0, {});
    for (MechBodyPart* part : robot.Self().AllBelow<MechBodyPart>())
        part->CanBeDamagedByEnvironment = false;
    const Wounds wounds(robot);
    place("SawBlade", {});
    ground.RunFor(4.5);
    EXPECT_EQ(wounds.OfBody(), 0);
    EXPECT_GT(failures, 0);
}

TEST_F(HazardsTest, InColdMistLavaSetsNoPlayerOnFire)
{
    place("ColdMist", {});
    for (bool isPlayer : {true, false})
    {
        FirstPersonMover& robot = ground.Spawn({}, 0, {});
        robot.IsPlayerTeam = isPlayer;
        const Wounds wounds(robot);
        Object& lava = place("Lava", {-6.4f, -1.2f, -6.4f});
        ground.RunFor(3);
        EXPECT_EQ(wounds.OfBody() == 0, isPlayer);
        lava.DestroyNow();
        robot.Self().DestroyNow();
    }
}

TEST_F(HazardsTest, AnEnergyBeamBreaksWhoeverComesIntoItAndNobodyBesideIt)
{
    const FirstPersonMover &inside = ground.Spawn({}, 0, {}), &beside = ground.Spawn({3, 0, 0}, 0, {});
    const Wounds his(inside), none(beside);
    place("EnergyBeam", {0.5f, 0, 0});
    EXPECT_TRUE(ground.RunUntil([&] { return !inside.IsAlive(); }, 2));
    EXPECT_GT(his.OfBody(), 0);
    EXPECT_EQ(none.OfBody(), 0);
}

TEST_F(HazardsTest, LaserGatesCanSpareEnemiesAndNothingHurtsAfterTheVictory)
{
    const Ref<Object> gate = place("LaserGate", {});
    EXPECT_GT(hitsAt({}, 2), 0);
    gate->Find<SetFireOnTrigger>()->OnlyDamagePlayers = true;
    EXPECT_EQ(hitsAt({}, 2), 0) << "who is no player";
    place("GangSaw", {20, 0, 0});
    ground.Frames(2);
    DispatchEvent(GlobalEvents::LevelDefeated);
    ground.Frames(2);
    EXPECT_FALSE(gate);
    EXPECT_EQ(hitsAt({25.1f, 0, 0}, 2), 0);
}

TEST_F(HazardsTest, ATrainCutsDownWhoStandsOnItsTrackAndPushesNobody)
{
    Object& train = place("Train", {-70, 0, 0});
    ground.Frames(2);
    std::vector<Ref<FirstPersonMover>> onTrack;
    for (float z : {-2.0f, 0.0f, 2.0f})
        onTrack.emplace_back(ground.Spawn({z * 6, 0, z}, 0, {}));
    const Ref<FirstPersonMover> beside = ground.Spawn({0, 0, 5.5f}, 0, {});
    const Wounds wounds(*beside);
    for (float x = -70; x < 70; x += 1.25f)
    {
        train.SetPosition({x, 0, 0});
        ground.Frames(1);
    }
    ground.RunFor(1);
    for (const Ref<FirstPersonMover>& robot : onTrack)
        EXPECT_TRUE(!robot || !robot->IsAlive()) << robot->Position().X << " " << robot->Position().Z;
    ASSERT_TRUE(beside && beside->IsAlive());
    EXPECT_EQ(wounds.OfBody(), 0);
    EXPECT_LT(std::abs(beside->Position().X), 1);
}

TEST_F(HazardsTest, AJetThatComesInTheMiddleOfAFightBurns)
{
    GameFlowManager::Instance()->SetHasRoundStartedFromNetworkUpdate(true);
    place("FireJet", {});
    EXPECT_GT(hitsAt({}, 4.5), 0);
}

TEST_F(HazardsTest, WhoIsKickedIntoOneIsHurt)
{
    for (const char* name : {"SawBlade", "SpikeTrap", "Lava", "FireArea"})
    {
        const bool isCorner = std::string_view(name) == "Lava";
        const Ref<Object> hazard = place(name, isCorner ? Vector3(-6.4f, -0.9f, 4) : Vector3(0, 0, 7));
        FirstPersonMover& robot = ground.Spawn({}, 180, {});
        const Wounds wounds(robot);
        ground.RunFor(0.5);
        EXPECT_EQ(wounds.OfBody(), 0) << name;
        robot.SendFalling(Vector3::Forward(), 1, 1, 0, nullptr);
        ground.RunFor(4.5);
        EXPECT_GT(wounds.OfBody(), 0) << name << " " << robot.Position().Z;
        for (Entity* entity : TheSession().Entities())
            entity->Self().Destroy();
        if (hazard)
            hazard->Destroy();
        ground.Frames(2);
    }
}

TEST_F(HazardsTest, ASawTravelsByTheServersClockMarksItsWayAndRestsAfterTheVictory)
{
    auto& spawner = *place("SawBlade", {5, 0, 0}, {0, 90, 0}).Find<SawBladeSpawner>();
    spawner.TravelDistance = 25, spawner.MoveTime = 2, spawner.OffsetFraction = 0.5f;
    ground.Frames(2);
    SawBlade& blade = the<SawBlade>();
    EXPECT_TRUE(ground.World.All<SawBladeSpawner>().empty());
    std::vector<float> marks;
    for (const LevelHazard* mark : ground.World.All<LevelHazard>())
        marks.push_back(mark->Position().X);
    EXPECT_EQ(marks.size(), 2u);
    EXPECT_NEAR(marks.front(), 17.5f, 0.01f);
    EXPECT_NEAR(marks.back(), 30, 0.01f);

    const SawBladeState& state = *blade.State();
    for (int i = 0; i < 250; ++i)
    {
        ground.Frames();
        const double leg = std::fmod(Time().ServerTime() - state.StartServerTime + 1, 4.0);
        ASSERT_NEAR(blade.Position().X, 5 + 12.5 * (leg < 2 ? leg : 4 - leg), 0.25) << i;
        const bool isTurning = std::abs(std::remainder(leg, 2.0)) < 0.05;
        ASSERT_TRUE(isTurning || blade.Self().ChildNamed("Front")->IsActive() == (leg < 2)) << i;
    }
    GameFlowManager::Instance()->StopAllSawblades();
    ground.RunFor(5);
    EXPECT_NEAR(blade.Position().X, 5, 0.3f);
    EXPECT_FALSE(blade.FrontBladeArea->IsDamageActive() || blade.BackBladeArea->IsDamageActive());
    Object& piece = debris({6, 1, 0}); // the blade throws off anything that falls onto it
    ground.Frames(2);
    EXPECT_GT(piece.Find<RigidBody>()->Velocity().X, 10);
}

TEST_F(HazardsTest, SpikesLeaveTimeToGetAwayAndRestBetweenTwoStabs)
{
    place("SpikeTrap", {});
    ground.Frames(2);
    const FloorSpikePanel& panel = the<FloorSpikePanel>();
    EXPECT_EQ(panel.State()->SpikeUpStartTime, 0);
    debris({1, 0.5f, 1});
    ground.RunFor(0.5);
    EXPECT_EQ(panel.State()->SpikeUpStartTime, 0); // only robots trigger it

    FirstPersonMover& runner = ground.Spawn({0, 0, -9}, 0, {});
    const Wounds wounds(runner);
    runner.SetUpKeyDown(true);
    ASSERT_TRUE(ground.RunUntil([&] { return panel.State()->SpikeUpStartTime > 0; }, 3));
    runner.SetUpKeyDown(false), runner.SetDownKeyDown(true); // when the trap clicks, the runner turns back
    const float first = panel.State()->SpikeUpStartTime;
    ground.RunFor(1);
    EXPECT_EQ(wounds.OfBody(), 0);
    runner.SetDownKeyDown(false), runner.SetUpKeyDown(true);
    ground.RunUntil([&] { return panel.State()->SpikeUpStartTime > first; }, 5);
    EXPECT_GT(panel.State()->SpikeUpStartTime, first + panel.WaitBeforeNextActivation);
}

TEST_F(HazardsTest, ABladeSetsNothingOffBeforeItsBearerComes)
{
    place("SpikeTrap", {});
    place("JumpPad", {20, 0, 0});
    ZoneCounter zone(ground.World, {40, 0, 0});
    ground.Frames(2);
    const std::function<bool(const Object&)> isSetOff[] = {
        [&](const Object&) { return the<FloorSpikePanel>().State()->SpikeUpStartTime > 0; },
        [](const Object& robot) { return robot.Position().Y > 1; }, [&](const Object&) { return zone.Calls() > 0; }};
    for (int i = 0; i < 3; ++i)
    {
        SCOPED_TRACE(i);
        FirstPersonMover& robot =
            ground.Spawn({20 * static_cast<float>(i), 0, -5.8f}, 0, {{UpgradeType::SwordUnlock, 1}});
        ground.Strike(robot);
        EXPECT_FALSE(ground.RunUntil([&] { return isSetOff[i](robot.Self()); }, 1.5));
        robot.SetUpKeyDown(true);
        EXPECT_TRUE(ground.RunUntil([&] { return isSetOff[i](robot.Self()); }, 0.7));
        robot.SetUpKeyDown(false);
    }
}

TEST_F(HazardsTest, WhoWalksIntoAZoneWithAllHisPartsFiresItOnce)
{
    ZoneCounter zone(ground.World, {});
    FirstPersonMover& robot = ground.Spawn({0, 0, -15}, 0, {{UpgradeType::SwordUnlock, 1}});
    for (int times = 1; times <= 2; ++times)
    {
        robot.Self().SetPosition({0, 0, -15});
        ground.RunFor(0.3);
        robot.SetUpKeyDown(true);
        ground.RunFor(1.1);
        robot.SetUpKeyDown(false);
        ground.Strike(robot);
        ground.RunFor(1);
        EXPECT_EQ(zone.Calls(), times);
    }
}

TEST_F(HazardsTest, AJetBurnsAtItsTimesWarnsBeforeAndStartsAnewWithEachFight)
{
    FireTrap& trap = *place("FireJet", {}).Find<FireTrap>();
    trap.TimeBetweenJets = 4, trap.InitialTimeOffset = 1;
    ground.Frames(2);
    const auto burnsFrom = [&](double most)
    {
        const float before = Time().ServerTime();
        ground.RunUntil([&] { return trap.FireTrigger->IsActive(); }, most);
        return Time().ServerTime() - before;
    };
    EXPECT_GT(burnsFrom(6), 5.9f); // there is no fire without a fight
    for (int fight = 0; fight < 2; ++fight)
    {
        DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
        EXPECT_NEAR(burnsFrom(6), 1 + trap.DelayBeforeTrigger, 0.1f) << fight;
        ground.RunUntil([&] { return !trap.FireTrigger->IsActive(); }, 3);
        EXPECT_NEAR(burnsFrom(6), 4 + trap.DelayBeforeTrigger - trap.FireTriggerDuration, 0.1f) << fight;
        DispatchEvent(GlobalEvents::LevelDefeated);
        EXPECT_FALSE(trap.FireTrigger->IsActive());
        EXPECT_GT(burnsFrom(5), 4.9f);
    }
    trap.TimeBetweenJets = 0;
    DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena);
    EXPECT_GT(burnsFrom(3), 2.9f);
}

TEST_F(HazardsTest, WhoBurnsBurnsOnAsHeBeganWhenTheFireIsGone)
{
    Object& area = place("FireArea", {});
    const FirstPersonMover& robot = ground.Spawn({}, 0, {});
    const auto burning = [&]
    {
        int voxels = 0;
        for (const MechBodyPart* part : robot.Self().AllBelow<MechBodyPart>())
            voxels += part->GetNumVoxelsWaitingToBeDestroyed();
        return voxels;
    };
    for (int i = 0; i < 60 && burning() == 0; ++i)
        ground.Frames();
    EXPECT_GT(burning(), 0);
    area.Find<SetFireOnTrigger>()->FireSpread.WaitBeforeDestroy = 1000; // must have no effect any more
    area.DestroyNow();
    ground.RunFor(6);
    EXPECT_EQ(burning(), 0);
}

TEST_F(HazardsTest, APadThrowsRobotsAndLoosePiecesAlongItsAxis)
{
    JumpPad& pad = *place("JumpPad", {0, 0, 0}).Find<JumpPad>();
    ground.Frames(2);
    FirstPersonMover& robot = ground.Place({0, 1, 0}, 0, {});
    float highest = 0;
    for (int i = 0; i < 60; ++i)
        ground.Frames(), highest = std::max(highest, robot.Position().Y);
    EXPECT_NEAR(highest, 11.5f, 1);
    robot.Self().DestroyNow();
    pad.SpawnTestBall();
    const Object& ball = *ground.World.FindNamed("TestBall");
    float highestOfBall = 0;
    for (int i = 0; i < 60; ++i)
        ground.Frames(), highestOfBall = std::max(highestOfBall, ball.Position().Y);
    EXPECT_NEAR(highestOfBall, highest, 1.5f) << "authors see by it where robots land";

    pad.Self().SetEuler({0, 0, -30});
    Object &loose = debris({1, 2.2f, 0}), &held = debris({0, 2.2f, 1}, GarbageState::InGarbageShute);
    ground.RunUntil([&] { return loose.Find<RigidBody>()->Velocity().Y > 10; }, 1);
    const Vector3 thrown = loose.Find<RigidBody>()->Velocity();
    EXPECT_NEAR(thrown.X, 15, 7);
    EXPECT_NEAR(thrown.Y, 26, 7);
    EXPECT_LT(held.Find<RigidBody>()->Velocity().Y, 10);
}

TEST_F(HazardsTest, InAFightAMagnetMovesRobotsWithinItsRangeUntilItsLevelGoes)
{
    GameFlowManager& round = *GameFlowManager::Instance();
    for (const float strength : {14.0f, -14.0f})
    {
        auto& spawner = *place("Magnet", {}).Find<MagnetSpawner>();
        spawner.Range = 12, spawner.AccelerationPerPulse = strength;
        ground.Frames(2);
        const Magnet& magnet = the<Magnet>();
        EXPECT_EQ(magnet.AttractionParticleSystem->Self().IsActive(), strength > 0);
        EXPECT_EQ(magnet.RepulsionParticleSystem->Self().IsActive(), strength < 0);
        FirstPersonMover &near = ground.Spawn({0, 0, 9}, 0, {}), &far = ground.Spawn({0, 0, 16}, 0, {});
        round.SetRoundNotStarted();
        ground.RunFor(2.5);
        EXPECT_NEAR(near.Position().Z, 9, 0.1f);
        round.StartCombat();
        ground.RunFor(2.5);
        EXPECT_GT((9 - near.Position().Z) * strength, 8);
        EXPECT_NEAR(far.Position().Z, 16, 0.1f);
        near.Self().DestroyNow(), far.Self().DestroyNow();
        DispatchEvent(GlobalEvents::LevelCleanupStarted);
        ground.Frames(2);
        EXPECT_TRUE(ground.World.All<Magnet>().empty());
    }
}

TEST_F(HazardsTest, AMagnetDoesNotFlingRobotsThatWaitUnseenForALaterAct)
{
    place("Magnet", {}).Find<MagnetSpawner>()->AccelerationPerPulse = 14;
    FirstPersonMover& unseen = ground.Spawn({0, 0, 9}, 0, {});
    ground.Frames(2);
    unseen.Self().SetActive(false);
    GameFlowManager::Instance()->StartCombat();
    ground.RunFor(2.5);
    DispatchEvent(GlobalEvents::LevelCleanupStarted);
    unseen.Self().SetActive(true);
    ground.RunFor(1);
    EXPECT_NEAR(unseen.Position().Z, 9, 0.1f);
}

TEST_F(HazardsTest, AMagnetAppearsWhenItsSectionIsShown)
{
    place("Magnet", {}).Add<SectionMember>().Sections = "later";
    ground.RunFor(1);
    EXPECT_TRUE(ground.World.All<Magnet>().empty());
    LevelSectionManager::Instance()->SetShowing("later", true);
    ground.RunFor(1);
    the<Magnet>();
}

TEST_F(HazardsTest, ABeltCarriesRobotsAndLoosePiecesAndNothingThatIsSorted)
{
    ConveyorBelt& belt = *place("Conveyor", {}).Find<ConveyorBelt>();
    belt.DefaultSpeedMultiplier = 0.5f;
    FirstPersonMover &robot = ground.Spawn({3, 1.3f, 1}, 0, {}), &victim = ground.Spawn({5.5f, 1.3f, 1}, 0, {});
    const Object& wreck = victim.GetCharacterModel()->Self();
    Object &piece = debris({8, 1.7f, 1}), &sorted = debris({10, 1.7f, 1}, GarbageState::BeingSorted);
    ground.RunFor(0.3);
    victim.Kill(nullptr, DamageSourceType::ScriptedKill, -1);
    const float robotStart = robot.Position().Z, pieceStart = piece.Position().Z, wreckStart = wreck.Position().Z;
    ground.RunFor(2);
    EXPECT_NEAR(robot.Position().Z - robotStart, 6, 0.3f);
    EXPECT_NEAR(piece.Position().Z - pieceStart, 6, 0.3f);
    EXPECT_NEAR(wreck.Position().Z - wreckStart, 6, 1.5f);
    EXPECT_NEAR(sorted.Position().Z, 1, 0.1f);

    belt.ReverseDirectionWhileCombatNotActive = true;
    ground.Frames(2);
    EXPECT_EQ(belt.GetCurrentMoveSpeed().Z, -3);
}

TEST_F(HazardsTest, WhereBeltsMeetAPieceMovesByTheirAverage)
{
    place("Conveyor", {}), place("Conveyor", {12.8f, 0, 0});
    const Object& between = debris({12.8f, 1.7f, 1});
    ground.RunFor(0.3);
    const float start = between.Position().Z;
    ground.RunFor(1);
    EXPECT_NEAR(between.Position().Z - start, 6, 0.3f);

    place("Conveyor", {12.8f, 0, 25.6f}, {0, 180, 0}); // runs towards the first one
    const Object& piece = debris({6, 1.7f, 11});
    ground.RunFor(1);
    const Vector3 before = piece.Position();
    ground.Frames(1);
    EXPECT_LT((piece.Position() - before).Length(), 0.01f) << "it trembles";
}

TEST_F(HazardsTest, NoLevelThrowsARobotOutOfAllNumbers)
{
    const auto endsSomewhere = [&](const std::string& hazard, const Vector3& position, auto strengthOf)
    {
        Object& object = place(hazard, position);
        strengthOf(object) = 1e30f;
        FirstPersonMover& robot = ground.Spawn({0, 1.4f, 0}, 0, {});
        ground.RunFor(1);
        EXPECT_NE(robot.Position(), Vector3(0, 0, 0)) << hazard;
        EXPECT_LT(robot.Position().Length(), 1e5f) << hazard;
        robot.Self().DestroyNow();
        object.DestroyNow();
    };
    endsSomewhere("JumpPad", {}, [](Object& pad) -> float& { return pad.Find<JumpPad>()->VelocityMagnitude; });
    endsSomewhere("Conveyor", {-6, 0, -6},
                  [](Object& belt) -> float& { return belt.Find<ConveyorBelt>()->DefaultSpeedMultiplier; });
}

TEST_F(HazardsTest, ACarouselCarriesEverythingRoundItsPillarAndAPinballThrowsRobotsOff)
{
    place("Carousel", {});
    FirstPersonMover &nearRim = ground.Spawn({0, 0.3f, 12}, 0, {}), &nearPillar = ground.Spawn({6, 0.3f, 0}, 0, {});
    const Vector3 outer(-3.7f, 0.6f, -13.8f), inner(-2, 0.6f, -7.7f); // where two of its belts meet
    const Object &outerPiece = debris(outer), &innerPiece = debris(inner);
    GameFlowManager::Instance()->SetHasWonLevelFromNetworkUpdate(true); // it does not stop then
    ground.RunFor(2);                                                   // it makes a fifth of a turn
    EXPECT_GT(Distance(outerPiece.Position(), outer), 10);
    EXPECT_GT(Distance(innerPiece.Position(), inner), 5);
    for (const auto& [robot, yaw, distance] : {std::tuple{&nearRim, 68, 12}, {&nearPillar, 158, 6}})
    {
        EXPECT_NEAR(YawOf(robot->Position()), yaw, 25);
        EXPECT_NEAR(robot->Position().Flat().Length(), distance, 2.5f);
        EXPECT_NEAR(robot->Position().Y, 0.3f, 0.1f);
    }

    place("Pinball", {50, 0, 0});
    FirstPersonMover& robot = ground.Spawn({50, 0, -8}, 0, {});
    robot.SetUpKeyDown(true);
    EXPECT_TRUE(ground.RunUntil([&] { return robot.Position().Y > 2; }, 2));
    EXPECT_GT(Dot(robot.GetVelocity(), (robot.Position() - Vector3(50, 0, 0)).Flat().Unit()), 8);
}

TEST_F(HazardsTest, GravityFollowsItsObjectAndComesBack)
{
    const PhysicsManager& physics = *PhysicsManager::Instance();
    const float usual = physics.GetDefaultGravity().Y;
    const auto gravity = [&] { return ground.Get<Physics>().Gravity; };
    Object& object = ground.World.Create("Gravity");
    auto& change = object.Add<SetGarbageGravity>();
    change.GarbageGravityY = 0.5f;
    ground.Frames(2);
    EXPECT_FALSE(physics.HasGravityOverride());
    change.OverrideGravity = true;
    object.SetActive(false), object.SetActive(true);
    ground.Frames(2);
    EXPECT_NEAR(gravity().Y, -usual / 2, 0.01f); // upwards
    object.Destroy();
    ground.Frames(2);
    EXPECT_EQ(gravity().Y, usual);

    FirstPersonMover& robot = ground.Spawn({}, 0, {});
    const auto highestJump = [&]
    {
        float highest = 0;
        robot.TriggerJump({0, 18, 0});
        for (int i = 0; i < 150; ++i, ground.Frames())
            highest = std::max(highest, robot.Position().Y);
        return highest;
    };
    const float usualJump = highestJump();
    Object& water = ground.World.Create("Water");
    water.Add<SetRobotWeight>().Weight = 0.5f;
    ground.Frames(2);
    EXPECT_NEAR(highestJump(), usualJump * 2, usualJump * 0.1f);
    water.Destroy();
    ground.Frames(2);
    EXPECT_NEAR(highestJump(), usualJump, 0.1f);

    ground.SetMode(GameMode::Story);
    auto& walk = ground.World.Create("SpaceWalk").Add<SpacewalkActivator>();
    walk.Activate();
    EXPECT_TRUE(robot.IsUsingMagBoots() && gravity() == Vector3());
    EXPECT_NEAR(robot.GetBaseMoveSpeed(), 0.7f * robot.MaxSpeed, 0.01f);
    walk.Self().Destroy();
    ground.Frames(2);
    EXPECT_FALSE(robot.IsUsingMagBoots());
    EXPECT_EQ(gravity().Y, usual);
    EXPECT_EQ(robot.GetBaseMoveSpeed(), robot.MaxSpeed);
}

TEST_F(HazardsTest, WhatThrowsThrowsOnlyWhatIsLoose)
{
    Object &bumper = place("Bumper", {}), &beside = debris({1.6f, 1, 0});
    ground.Frames(2);
    const Vector3 away = beside.Find<RigidBody>()->Velocity();
    EXPECT_GT(away.X, 9);
    EXPECT_GT(away.Y, 5);
    bumper.Destroy(), beside.Destroy();

    place("DisposalArea", {});
    const Ref<Object> fromChute = debris({0, 3, 0}, GarbageState::InGarbageShute), loose = debris({1, 3, 0});
    ground.Frames(3);
    EXPECT_TRUE(!fromChute && loose);

    FirstPersonMover& robot = ground.Spawn({10, 0, 0}, 90, {});
    auto& impact = ground.World.Create("Impact").Add<WorldImpactCharacterPusher>();
    impact.VelocityToAdd = 20;
    impact.ActivateFromTrigger("any");
    ground.Frames(10);
    EXPECT_GT(robot.Position().Z, 1);
}

TEST_F(HazardsTest, ABlockFliesApartAtTheFirstHitOfAnyPieceAndTheBladeBounces)
{
    int reports = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::DestructibleBlockDestroyed,
                                                     Callback<>([&reports] { ++reports; }));
    for (const char* name : {"BreakableBlock", "BreakableCube"})
    {
        auto& block = *place(name, {0, 0, 0}).Find<LevelEditorDestructibleBlock>();
        EXPECT_EQ(block.ShouldHideField("ExplosionForce"), block.BodyParts.size() == 1);
        reports = 0;
        const float reach = block.BodyParts.size() == 1 ? 4.5f : 6;
        FirstPersonMover& robot = ground.Spawn({0, 0, -reach}, 0, {{UpgradeType::SwordUnlock, 1}});
        ground.RunFor(0.5);
        EXPECT_FALSE(block.IsDestroyed());
        ground.Strike(robot);
        ground.RunFor(1);
        EXPECT_TRUE(block.IsDestroyed()) << name;
        EXPECT_EQ(reports, 1) << name;
        EXPECT_FALSE(block.ColliderCube->IsActive());
        for (const MindSpaceBodyPart* piece : block.BodyParts)
            EXPECT_TRUE(!piece || piece->HasLostAllConnectionPointsToParent()) << name;
        ground.RunFor(4);
        EXPECT_TRUE(std::ranges::all_of(block.BodyParts, [](const MindSpaceBodyPart* piece) { return !piece; }));
        block.Self().DestroyNow(), robot.Self().DestroyNow();
    }
}

TEST_F(HazardsTest, LasersFireAtThoseWhomTheZoneIsMeantFor)
{
    place("LaserTurret", {0, 0, 30});
    const AutomatedLaserManager& lasers = *AutomatedLaserManager::Instance();
    GameFlowManager& game = *GameFlowManager::Instance();
    const struct
    {
        const char* Name;
        Vector3 Struck, Spared;
        bool OnlyPlayers;
    } cases[] = {{"LaserZone", {0, 0, 0}, {9, 0, 0}, false},
                 {"LaserFence", {9, 0, 0}, {0, 0, 0}, false},
                 {"LaserPit", {0, 0, 0}, {0, 8, 0}, false},
                 {"LaserZone", {9, 0, 0}, {0, 0, 0}, true}};
    for (const auto& [name, struck, spared, onlyPlayers] : cases)
    {
        Object& zone = place(name, {0, 3, 0});
        zone.SetLocalScale({10, 6, 10});
        zone.Find<AutomatedLaserTrigger>()->OnlyDamagePlayers = onlyPlayers;
        Object& ledge = ground.Wall({0, 7.5f, 0}, {4, 0.9f, 4});
        ledge.SetActive(spared.Y > 0);
        ground.RunFor(1.2);
        FirstPersonMover &target = ground.Spawn({20, 0, 0}, 0, {}), &other = ground.Spawn({-20, 0, 0}, 0, {});
        target.Self().SetPosition(struck), other.Self().SetPosition(spared);
        const bool sparesRooms = std::string(name) != "LaserZone";
        game.SetHasRoundStartedFromNetworkUpdate(!sparesRooms);
        ground.RunFor(1.3);
        EXPECT_EQ(lasers.IsTargetedByLaser(target), !sparesRooms && !onlyPlayers) << name;
        game.SetHasRoundStartedFromNetworkUpdate(true);
        ground.RunFor(1.3);
        EXPECT_EQ(lasers.IsTargetedByLaser(target), !onlyPlayers) << name;
        EXPECT_FALSE(lasers.IsTargetedByLaser(other)) << name;
        for (Object* object : {&zone, &ledge, &target.Self(), &other.Self()})
            object->DestroyNow();
        ground.RunFor(3);
    }
}

TEST_F(HazardsTest, InTheEditorTheyOnlyShowWhatTheyWillDo)
{
    ground.SetMode(GameMode::LevelEditor);
    auto& saw = *place("SawBlade", {0, 0, 0}).Find<SawBladeSpawner>();
    auto& magnet = *place("Magnet", {10, 0, 0}).Find<MagnetSpawner>();
    place("SpikeTrap", {20, 0, 0});
    saw.TravelDistance = 12, magnet.Range = 7;
    ground.Frames(3);
    EXPECT_TRUE(TheSession().Entities().empty() && ground.World.All<LevelHazard>().empty());
    EXPECT_NEAR(saw.MoveToTransform->Position().Z, 12, 0.01f);
    EXPECT_NEAR(saw.PathCube->LocalScale().Z, 12, 0.01f);
    EXPECT_NEAR(magnet.PreviewRangeSphere->LocalScale().X, 14, 0.01f);
    place("FireArea", {0, 0, 20}), place("Lava", {20, 0, 20});
    EXPECT_EQ(hitsAt({0, 0, 20}, 2) + hitsAt({26, 1.3f, 26}, 2), 0);
}

struct TokensOfFights : GlobalEventListener
{
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
};

TEST(HazardsOnlineTest, WhoJoinsLateSeesSawsSpikesAndJetsInStep)
{
    const auto network = LocalNetwork::Make();
    network->Delay = 0.04;
    DuelGround server(false);
    server.AddManager<TokensOfFights>();
    DuelGround client(false);
    client.AddManager<TokensOfFights>();
    const auto runFor = [&](double seconds, const std::function<void()>& each = {})
    {
        for (int i = 0; i < seconds * 60; ++i)
        {
            network->Pass(1.0 / 60);
            server.Frames(), client.Frames();
            if (each)
                each();
        }
    };
    const auto buildLevel = [](GameApp& peer)
    {
        App::Entered here(peer);
        int index = 1;
        for (const char* name : {"SawBlade", "SpikeTrap", "FireJet"})
        {
            Object& object =
                peer.World.Instantiate(*peer.Resources.Template(std::string("LevelObjects/Hazards/") + name));
            object.SetPosition({10.0f * static_cast<float>(index), 0, 0});
            object.Add<ObjectPlacedInLevel>().UniqueIndex = index++;
        }
    };
    const auto on = [](GameApp& peer, const std::function<void()>& call)
    {
        App::Entered here(peer);
        call();
    };
    on(server, [&] { TheSession().StartServer(network->Server(), "here"); });
    runFor(0.1);
    buildLevel(server);
    runFor(1);
    on(server, [] { DispatchEvent(GlobalEvents::ArenaLiftArrivedAtArena); });
    runFor(5);

    on(client, [&] { TheSession().StartClient(network->Client()); });
    runFor(0.3);
    on(client, [] { TheSession().Join(TheSession().Offers().at(0).Id); });
    runFor(0.3);
    buildLevel(client);
    runFor(0.1);
    on(client, [] { ClientLoadedLevelEvent::Post(GlobalTargets::OnlyServer); });
    runFor(0.5);

    const std::array peers{&server, &client};
    std::array<float, 2> jetAt{}, spikeAt{};
    const auto note = [&]
    {
        std::array<Vector3, 2> saws;
        for (size_t i = 0; i < peers.size(); ++i)
        {
            GameApp& peer = *peers[i];
            const std::vector<SawBlade*> blades = peer.World.All<SawBlade>();
            ASSERT_EQ(blades.size(), 1u) << i;
            saws[i] = blades[0]->Position();
            if (jetAt[i] == 0 && peer.World.All<FireTrap>().at(0)->FireTrigger->IsActive())
                jetAt[i] = server.Time.ServerTime();
            const Object& row = *peer.World.All<FloorSpikePanel>().at(0)->Self().ChildNamed("Row 2");
            if (spikeAt[i] == 0 && row.IsActive() && row.Position().Y > -2)
                spikeAt[i] = server.Time.ServerTime();
        }
        ASSERT_LT(Distance(saws[0], saws[1]), 1.5f);
    };
    on(server, [&] { server.Place({20, 0, 0}, 0, {}); });
    runFor(5, note);
    EXPECT_TRUE(jetAt[0] > 0 && spikeAt[0] > 0);
    EXPECT_NEAR(jetAt[0], jetAt[1], 0.15f);
    EXPECT_NEAR(spikeAt[0], spikeAt[1], 0.15f);
    EXPECT_EQ(server.Errors, std::vector<std::string>());
    EXPECT_EQ(client.Errors, std::vector<std::string>());
}

} // namespace

} // namespace tarnwick
