#include "combat/AutomatedLaserBlast.h"
#include "combat/AutomatedLaserBlastSource.h"
#include "combat/ProjectileManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/BladeCutArea.h"
#include "engine/base/Text.h"
#include "level/hazards/MovingPlatform.h"
#include "level/movers/LevelEditorElevator.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "match/EmoteManager.h"
#include "net/schema/ArrowEvents.h"
#include "net/schema/LevelObjectEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/RidableCharacter.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "tests/runner/Apart.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{

void shift(Object& object, const Vector3& way) { object.SetPosition(object.Position() + way); }

/// Counts how often the server has corrected the robot on its object.
class Corrections : public EntityBehaviour
{
public:
    int Count = 0;
    void ExecuteCommand(Command&, bool resetState) override { Count += resetState; }
};

/// A server far away, the player who owns the robot, and an observer.
class PredictionTest : public testing::Test
{
protected:
    std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    Stage server, player, observer;
    Ref<FirstPersonMover> atServer, atPlayer, atObserver;

    virtual void prepare(Stage& stage)
    {
        stage.Template().Self().Add<Corrections>();
        stage.Template().Self().Add<EnergySource>();
        stage.AddWeapons({WeaponType::Sword});
        stage.GiveUpgrades({{UpgradeType::SwordUnlock}});
    }
    void SetUp() override
    {
        network->Delay = 0.15;
        everywhere(
            [this](Stage& stage)
            {
                stage.Own.Types.Add<Corrections>();
                prepare(stage);
            });
        server.In([&] { server.Own.Get<Session>().StartServer(network->Server(), "here"); });
        tick();
        Connection* connection = nullptr;
        for (Stage* client : {&player, &observer})
        {
            auto& session = client->Own.Get<Session>();
            client->In([&] { session.StartClient(network->Client()); });
            ASSERT_TRUE(until([&] { return !session.Offers().empty(); }));
            client->In([&] { session.Join(session.Offers()[0].Id); });
            ASSERT_TRUE(until([&] { return session.IsConnected(); }));
            if (!connection)
                connection = server.Own.Get<Session>().Connections()[0];
        }
        server.In(
            [&]
            {
                atServer = server.Spawn({2, 0, 3});
                atServer->Net().AssignControl(*connection);
            });
        const NetworkId id = server.In([&] { return atServer->GetNetworkID(); });
        ASSERT_TRUE(until(
            [&]
            {
                atPlayer = player.In([&] { return player.Seen(id); });
                atObserver = observer.In([&] { return observer.Seen(id); });
                return atObserver && atObserver->HasCharacterModel() && atPlayer && atPlayer->HasLocalControl();
            }));
        ticks(30);
    }
    void TearDown() override
    {
        for (Stage* stage : {&server, &player, &observer})
            EXPECT_TRUE(stage->Own.Errors.empty()) << stage->Own.Errors[0];
    }

    void tick()
    {
        network->Pass(step);
        for (Stage* stage : {&server, &player, &observer})
            stage->Own.Frames();
    }
    void everywhere(const std::function<void(Stage&)>& build)
    {
        for (Stage* stage : {&server, &player, &observer})
            stage->In([&] { build(*stage); });
    }
    /// Starts counting from here.
    void forgetCorrections() { atPlayer->Find<Corrections>()->Count = 0; }
    int corrections() const { return atPlayer->Find<Corrections>()->Count; }
    void place(const Vector3& position)
    {
        server.In([&] { atServer->Self().SetPosition(position); });
        ticks(90);
        forgetCorrections();
    }
    /// Creates a platform on each peer, in the order of `everywhere`. `start` is on its upper side.
    std::vector<Ref<Object>> platformsAtRest(const Vector3& start, const Vector3& travel, float width)
    {
        std::vector<Ref<Object>> made;
        everywhere(
            [&](Stage& stage)
            {
                Object& platform = stage.Own.World.Create("Platform");
                platform.SetPosition(start);
                stage.Block(start - Vector3(0, 0.625f, 0), {width, 1.25f, width}).SetParent(&platform);
                auto& track = platform.Add<MovingPlatform>();
                track.TravelX = travel.X, track.TravelY = travel.Y, track.TravelZ = travel.Z;
                track.EaseInOut = true;
                platform.Add<ObjectPlacedInLevel>().UniqueIndex = RoundToInt(start.X);
                made.emplace_back(platform);
            });
        ticks(30);
        return made;
    }
    std::vector<Ref<Object>> platforms(const Vector3& start, const Vector3& travel)
    {
        const std::vector<Ref<Object>> made = platformsAtRest(start, travel, 20);
        server.In([&] { made[0]->Find<MovingPlatform>()->OverrideTimeAndStartMoving(3); });
        ticks(180); // where it moves slowly
        return made;
    }
    /// Only the player's game stands still. Its next frame is as long as that.
    void freezePlayer(
        int count, const std::function<void(int tick)>& look = [](int) {})
    {
        for (int i = 0; i < count; ++i)
        {
            network->Pass(step), server.Own.Frames(), observer.Own.Frames();
            look(i);
        }
        player.Own.Time.FixedFrame = static_cast<float>(count) * step;
        player.Own.Frames();
        player.Own.Time.FixedFrame = step;
    }
    void ticks(int count)
    {
        for (; count > 0; --count)
            tick();
    }
    bool until(const std::function<bool()>& condition)
    {
        for (int left = 600; left > 0 && !condition(); --left)
            tick();
        return condition();
    }
};

TEST_F(PredictionTest, ThePlayersRobotAnswersAtOnceAndIsNeverCorrected)
{
    Vector3 before = atPlayer->Position();
    EXPECT_NEAR(Distance(before, {2, 0, 3}), 0, 0.05f);
    forgetCorrections();
    atPlayer->SetUpKeyDown(true);
    for (int i = 0; i < 120; ++i)
    {
        if (i == 40)
            atPlayer->SetJumpKeyDown(true);
        if (i > 60 && i < 90)
            atPlayer->SetHorizontalCursorMovement(3);
        tick();
        EXPECT_NEAR(Distance(atPlayer->Position().Flat(), before.Flat()), Stage::Speed * step, 0.002f) << i;
        before = atPlayer->Position();
    }
    atPlayer->SetUpKeyDown(false);
    ticks(60);
    EXPECT_EQ(corrections(), 0);
    for (const FirstPersonMover* other : {atServer.Get(), atObserver.Get()})
    {
        EXPECT_NEAR(Distance(other->Position(), atPlayer->Position()), 0, 0.01f);
        EXPECT_NEAR(other->Self().LocalEuler().Y, atPlayer->Self().LocalEuler().Y, 0.02f);
    }
}

TEST_F(PredictionTest, NoKeyWritesToTheServersLog)
{
    int lines = 0;
    server.Own.Log.Subscribe([&](const LogEntry&) { ++lines; });
    for (int i = 0; i < 120; ++i)
    {
        for (void (FirstPersonMover::*const press)(bool) :
             {&FirstPersonMover::SetResetLookButtonDown, &FirstPersonMover::SetJumpKeyDown})
            (*atPlayer.*press)(i % 2 == 0);
        tick();
    }
    EXPECT_EQ(lines, 0);
}

TEST_F(PredictionTest, NorOnStairsAndSlopesOrWhereItFalls)
{
    everywhere(
        [](Stage& stage)
        {
            for (int i = 0; i < 8; ++i)
                stage.Block({50, 0.25f + i * 0.25f, 7.5f + i * 0.625f}, {15, 0.5f + i * 0.5f, 15 - i * 1.25f});
            shift(stage.Ramp(30), {100, 0, 0});
            shift(stage.Ramp(46), {150, 0, 0});
        });
    for (float x : {50, 100, 150})
    {
        place({x, 0, -3});
        float highest = 0;
        for (int i = 0; i < 300; ++i)
        {
            atPlayer->SetVerticalMovement(i < 120 || i >= 200 ? 1 : -1);
            atPlayer->SetJumpKeyDown(i % 70 == 65);
            tick();
            highest = std::max(highest, atPlayer->Position().Y);
        }
        atPlayer->SetVerticalMovement(0);
        ticks(30);
        EXPECT_GT(highest, 3.5f) << x;
        EXPECT_EQ(corrections(), 0) << x;
    }
}

TEST_F(PredictionTest, NorWhenItsViewTurnsBetweenTicks)
{
    player.In([&] { atPlayer->SetToBeMainPlayer(); });
    player.Own.Hold(Key::W);
    ticks(60);
    forgetCorrections();
    const Vector3 start = atPlayer->Position();
    player.Own.Time.FixedFrame = step / 3;
    auto turnForASecond = [&]
    {
        for (int i = 0; i < 60; ++i)
        {
            network->Pass(step);
            server.Own.Frames();
            for (int frame = 0; frame < 3; ++frame)
            {
                atPlayer->SetHorizontalCursorMovement(1);
                player.Own.Frame(step / 3);
            }
        }
    };
    turnForASecond();
    EXPECT_GT(atPlayer->Position().X, start.X + 6);
    EXPECT_EQ(corrections(), 0);

    // A correction also resets the view, so a single one is enough.
    server.In([&] { shift(atServer->Self(), {0.01f, 0, 0}); });
    turnForASecond();
    EXPECT_EQ(corrections(), 1);
}

TEST_F(PredictionTest, WhoeverDrawsSlowlyRunsAsFastAndAsEvenlyAsTheOthers)
{
    constexpr int seconds = 3;
    atPlayer->SetVerticalMovement(1);
    for (const int ticksAFrame : {1, 3, 5, 7})
    {
        SCOPED_TRACE(std::to_string(ticksAFrame) + " ticks a frame");
        player.Own.Time.FixedFrame = static_cast<float>(ticksAFrame) * step;
        Vector3 start, startAtServer;
        float least = 1, most = 0;
        for (int i = -60; i < seconds * 60; ++i)
        {
            const Vector3 before = atObserver->Position();
            network->Pass(step);
            server.Own.Frames();
            observer.Own.Frames();
            if ((i + 60) % ticksAFrame == 0)
                player.Own.Frames();
            if (i == 0)
                forgetCorrections(), start = atPlayer->Position(), startAtServer = atServer->Position();
            if (i > 0)
                least = std::min(least, Distance(atObserver->Position(), before) / (Stage::Speed * step)),
                most = std::max(most, Distance(atObserver->Position(), before) / (Stage::Speed * step));
        }
        const float way = Stage::Speed * seconds;
        EXPECT_NEAR(Distance(atPlayer->Position(), start), way, way / 20);
        EXPECT_NEAR(Distance(atServer->Position(), startAtServer), way, way / 20);
        EXPECT_EQ(corrections(), 0);
        EXPECT_NEAR(least, 1, 0.1f);
        EXPECT_NEAR(most, 1, 0.1f);
    }
}

TEST_F(PredictionTest, NorOnPlatformsWhereEverybodySeesItStand)
{
    float x = 0;
    for (const Vector3& travel : {Vector3(0, 15, 0), Vector3(0, 0, 15), Vector3(10, -10, 0)})
    {
        const std::vector<Ref<Object>> ground = platforms({x += 50, 15, 0}, travel);
        place(ground[0]->Position() + Vector3(0, 5, 0));
        const Vector3 spot = atPlayer->Position() - ground[1]->Position();
        for (int i = 0; i < 360; ++i) // there and back
        {
            tick();
            ASSERT_LT(Distance(atPlayer->Position() - ground[1]->Position(), spot), 0.03f) << x << " tick " << i;
            ASSERT_NEAR(atServer->Position().Y, ground[0]->Position().Y, 0.03f) << x << " tick " << i;
            ASSERT_NEAR(atObserver->Position().Y, ground[2]->Position().Y, 0.625f) << x << " tick " << i;
        }
        for (int i = 0; i < 300; ++i) // walks around on it, and off it
        {
            atPlayer->SetHorizontalMovement(i > 200 ? 1 : i % 20 < 10 ? 1 : -1);
            atPlayer->SetJumpKeyDown(i % 90 == 10);
            tick();
        }
        atPlayer->SetHorizontalMovement(0);
        ticks(90);
        EXPECT_EQ(corrections(), 0) << x;
        EXPECT_NEAR(atPlayer->Position().Y, 0, 0.01f);
        EXPECT_EQ(atServer->Position(), atPlayer->Position());
    }
}

TEST_F(PredictionTest, WhoeverFreezesOnAPlatformStaysOnItForAll)
{
    float x = 0;
    for (const Vector3& travel : {Vector3(0, 30, 0), Vector3(0, -30, 0), Vector3(0, 0, 30)})
    {
        const std::vector<Ref<Object>> ground = platforms({x += 50, 40, 0}, travel);
        place(ground[0]->Position() + Vector3(0, 5, 0));
        const Vector3 spot = atPlayer->Position() - ground[1]->Position();
        const auto look = [&](float tolerance, const std::string& when)
        {
            ASSERT_LT(Distance(atPlayer->Position() - ground[1]->Position(), spot), tolerance) << when;
            ASSERT_LT(Distance(atServer->Position() - ground[0]->Position(), spot), 0.8f) << when;
        };
        for (const int frozen : {20, 50, 75, 200})
        {
            freezePlayer(frozen, [&](int i) { look(0.1f, Format("{0}: {1} of {2}", x, i, frozen)); });
            for (int i = 0; i < 150; ++i)
            {
                look(0.1f, Format("{0}: {1} after {2}", x, i, frozen));
                ASSERT_LT(Distance(atObserver->Position() - ground[2]->Position(), spot), 1.5f) << x << " " << frozen;
                tick();
            }
        }
        // The same if only the line hangs. The player's robot may then be a tick behind.
        for (int i = 0; i < 400; ++i)
        {
            network->Loss = i < 200 ? 1 : 0;
            tick();
            look(0.6f, Format("{0}: {1} without a line", x, i));
        }
    }
}

TEST_F(PredictionTest, WhoeverFreezesBelowAPlatformGetsOutFromUnderItInTime)
{
    float x = 0;
    for (const auto& [start, frozen] : {std::pair(20, 100), {60, 50}, {60, 100}, {80, 100}})
    {
        const std::vector<Ref<Object>> above = platformsAtRest({x += 50, 20, 0}, {0, -18.7f, 0}, 10);
        place({x + 1, 0, 1});
        server.In([&] { above[0]->Find<MovingPlatform>()->OverrideTimeAndMoveStartToEndAndStop(2); });
        ticks(start);
        freezePlayer(frozen);
        ticks(120);
        EXPECT_NEAR(Distance(atPlayer->Position(), {x + 6, 0, 1}), 0, 0.2f) << start << " " << frozen;
        EXPECT_EQ(corrections(), 0) << start << " " << frozen;
    }
}

TEST_F(PredictionTest, NorInAnElevatorWhoseDoorsCloseAndOpenOnce)
{
    std::vector<Ref<LevelEditorElevator>> cabins;
    everywhere(
        [&](Stage& stage)
        {
            const Object& elevator = *stage.Own.Resources.Template("LevelObjects/Moving/Elevator");
            cabins.emplace_back(stage.Own.World.Instantiate(elevator, Vector3(2, 0, 15)).Find<LevelEditorElevator>());
            cabins.back()->Self().Add<ObjectPlacedInLevel>().UniqueIndex = 1;
        });
    ticks(90);
    forgetCorrections();
    atPlayer->SetUpKeyDown(true);
    int changes = 0;
    for (int i = 0; i < 480; ++i)
    {
        const bool wereOpen = cabins[1]->AreDoorsOpen();
        atPlayer->SetUpKeyDown(atPlayer->Position().Z < 14);
        tick();
        if (wereOpen && !cabins[1]->AreDoorsOpen()) // the news that a zone has opened them arrives late
            server.In([] { LevelObjectStateEvent::Post(GlobalTargets::AllClients, 1, true); });
        changes += cabins[1]->AreDoorsOpen() != wereOpen;
        const float height = cabins[1]->Position().Y;
        ASSERT_FALSE(cabins[1]->AreDoorsOpen() && height > 0.1f && height < 19.1f) << i;
        ASSERT_NEAR(atPlayer->Position().Y, cabins[1]->Position().Y, 0.05f) << i;
    }
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(corrections(), 0);
    for (const LevelEditorElevator* cabin : cabins)
    {
        EXPECT_NEAR(cabin->Position().Y, 19.2f, 0.001f);
        EXPECT_TRUE(cabin->AreDoorsOpen());
    }
}

TEST_F(PredictionTest, NorWhenItBumpsIntoOthers)
{
    Ref<FirstPersonMover> other;
    const NetworkId id = server.In(
        [&]
        {
            other = server.Spawn({2, 0, 30});
            other->Net().AssignControl(*server.Own.Get<Session>().Connections()[1]);
            return other->GetNetworkID();
        });
    ASSERT_TRUE(until([&] { return observer.Seen(id) && observer.Seen(id)->HasLocalControl(); }));
    FirstPersonMover& others = *observer.Seen(id);
    // One robot that stands still, one that approaches, and one that crosses its path.
    for (const Vector3& course : {Vector3(), Vector3(0, 0, -1), Vector3(1, 0, 0)})
    {
        server.In([&] { other->Self().SetPosition(Vector3(2, 0, 20) - course * 16.5f); });
        place({2.3f, 0, 0});
        others.SetHorizontalMovement(course.X), others.SetVerticalMovement(course.Z);
        atPlayer->SetVerticalMovement(1);
        float nearest = 100, jump = 0;
        Vector3 before = atPlayer->Position(), way;
        for (int i = 0; i < 240; ++i)
        {
            const int corrected = corrections();
            tick();
            const Vector3 now = atPlayer->Position();
            if (corrections() > corrected)
                jump = std::max(jump, Distance(now - before, way));
            way = now - before, before = now;
            nearest = std::min(nearest, Distance(now, player.Seen(id)->Position()));
        }
        atPlayer->SetVerticalMovement(0), others.SetHorizontalMovement(0), others.SetVerticalMovement(0);
        ticks(60);
        EXPECT_LT(nearest, 2.3f) << course.X << " " << course.Z;
        EXPECT_LT(jump, 0.05f) << course.X << " " << course.Z;
    }
}

TEST_F(PredictionTest, OneCorrectionIsEnoughWhateverItDidSince)
{
    everywhere([](Stage& stage) { stage.Block({5, 1.5f, 0}, {50, 3, 25}); });
    const Object& model = atPlayer->GetCharacterModel()->Self();
    // The correction arrives after the landing. It goes back to before a jump that was pressed too late.
    for (int nudgedAt : {10, 16, 22})
    {
        place({5, 3, 10});
        atPlayer->SetVerticalMovement(1), atPlayer->SetHorizontalMovement(1);
        ASSERT_TRUE(until([&] { return !atPlayer->WasOnGroundLastMove(); }));
        for (int i = 0; i < 80; ++i)
        {
            if (i == nudgedAt)
                server.In([&] { shift(atServer->Self(), {0.01f, 0, 0}); });
            atPlayer->SetJumpKeyDown(i == 14);
            const float legs = model.LocalEuler().Y;
            tick();
            ASSERT_FALSE(atPlayer->IsJumping()) << nudgedAt << " tick " << i;
            ASSERT_LT(std::abs(DeltaAngle(legs, model.LocalEuler().Y)), 2) << nudgedAt << " tick " << i;
        }
        atPlayer->SetVerticalMovement(0), atPlayer->SetHorizontalMovement(0);
        EXPECT_EQ(corrections(), 1) << nudgedAt;
    }
}

TEST_F(PredictionTest, WhicheverCommandIsCorrectedTheLaterOnesComeOutAsBefore)
{
    everywhere(
        [](Stage& stage)
        {
            shift(stage.Ramp(60), {50, 0, 0});
            stage.Block({100, 7.5f, -5}, {40, 2.5f, 15}, {60, 0, 0});
            stage.Block({100, 7.5f, 5}, {40, 2.5f, 15}, {-60, 0, 0});
        });
    struct Moment
    {
        Vector3 Position;
        float Yaw, Tilt, Legs;
    };
    // Stops and walks, jumps and looks around. At the end it faces the same direction as at the start.
    auto play = [&](const Vector3& start, bool isCorrected)
    {
        place(start);
        ticks(60);
        std::vector<Moment> moments;
        for (int i = 0; i < 200; ++i)
        {
            if (isCorrected)
                server.In([&] { shift(atServer->Self(), {i % 2 ? -0.01f : 0.01f, 0, 0}); });
            atPlayer->SetVerticalMovement(i < 180 && i % 30 < 25);
            atPlayer->SetHorizontalMovement(i < 30);
            atPlayer->SetJumpKeyDown(i % 70 == 20);
            atPlayer->SetHorizontalCursorMovement(i % 40 < 20 ? 0.25f : -0.25f);
            atPlayer->SetVerticalCursorMovement(i % 40 < 20 ? 1 : -1);
            tick();
            moments.push_back({atPlayer->Position(), atPlayer->Self().LocalEuler().Y, atPlayer->GetVerticalCameraTilt(),
                               atPlayer->GetCharacterModel()->Self().LocalEuler().Y});
        }
        ticks(60);
        return moments;
    };
    // In the open, sliding down a steep slope, and stuck between walls.
    for (const Vector3& start : {Vector3(-50, 0, 0), Vector3(45, 0, -3), Vector3(100, 12.5f, 0)})
    {
        const std::vector<Moment> left = play(start, false), corrected = play(start, true);
        EXPECT_GT(corrections(), 20) << start.X;
        for (size_t i = 0; i < left.size(); ++i)
        {
            SCOPED_TRACE(testing::Message() << start.X << " tick " << i);
            ASSERT_LT(Distance(left[i].Position, corrected[i].Position), 0.03f);
            ASSERT_NEAR(DeltaAngle(left[i].Yaw, corrected[i].Yaw), 0, 0.1f);
            ASSERT_NEAR(DeltaAngle(left[i].Tilt, corrected[i].Tilt), 0, 0.1f);
            ASSERT_NEAR(DeltaAngle(left[i].Legs, corrected[i].Legs), 0, 0.1f);
        }
    }
}

TEST_F(PredictionTest, ACleaveIsSeenOnceByAllAndNoCorrectionTakesBackTheTurnBeforeIt)
{
    atPlayer->SetJumpKeyDown(true);
    ticks(10);
    server.In([&] { shift(atServer->Self(), {0.01f, 0, 0}); });
    for (int i = 0; i < 6; ++i)
        atPlayer->SetHorizontalCursorMovement(5), tick();
    atPlayer->SetAttackKeyDown(true);
    forgetCorrections();
    for (int i = 0; i < 90; ++i)
    {
        tick();
        ASSERT_NEAR(atPlayer->Self().Euler().Y, 30, 0.01f) << i;
    }
    EXPECT_EQ(corrections(), 1);
    for (const FirstPersonMover* robot : {atServer.Get(), atPlayer.Get(), atObserver.Get()})
        EXPECT_EQ(robot->GetAttackCount(), 1);
}

TEST_F(PredictionTest, ThePlayersLegsRunBackAtOnce)
{
    const CharacterModel& model = *atPlayer->GetCharacterModel();
    for (int i = 0; i < 80; ++i)
    {
        const bool back = i % 20 < 10; // the server's result for the last turn always arrives late
        atPlayer->SetVerticalMovement(back ? -1 : 1);
        tick();
        ASSERT_EQ(model.GetLegsBool("IsMovingBack"), back) << i;
    }
}

TEST_F(PredictionTest, ObserversSeeItsChestAheadWhileItsLegsGoAside)
{
    atPlayer->SetHorizontalMovement(1);
    ticks(120);
    const CharacterModel& model = *atObserver->GetCharacterModel();
    EXPECT_NEAR(model.Self().Euler().Y, 60, 1);
    EXPECT_NEAR(DeltaAngle(model.TorsoTransform->Euler().Y, 0), 0, 0.1f);
}

TEST_F(PredictionTest, AModelThatIsMadeLateShowsWhatItsRobotIsDoing)
{
    observer.Own.SetMode(GameMode::BattleRoyale); // its level has not arrived yet
    Ref<FirstPersonMover> runner, seen;
    NetworkId id;
    server.In(
        [&]
        {
            runner = server.Spawn({-20, 0, 0});
            runner->SetDownKeyDown(true);
            runner->SetVerticalCursorMovement(30);
            id = runner->GetNetworkID();
        });
    ticks(60);
    seen = observer.In([&] { return observer.Seen(id); });
    ASSERT_FALSE(seen->HasCharacterModel());
    observer.Own.SetMode(GameMode::Endless);
    ticks(2);
    const CharacterModel& model = *seen->GetCharacterModel();
    EXPECT_TRUE(model.GetLegsBool("IsMoving") && model.GetLegsBool("IsMovingBack"));
    EXPECT_NEAR(model.TorsoTransform->LocalEuler().X, 30, 0.1f);
}

TEST_F(PredictionTest, WhatOnlyTheServerKnowsCorrectsThePlayer)
{
    atPlayer->SetUpKeyDown(true);
    ticks(20);
    server.In([&] { atServer->AddVelocity({0, 0, -30}); }); // as if something had hit it there
    atServer->GetEnergySource()->Consume(0.25f);
    ticks(60);
    atPlayer->SetUpKeyDown(false);
    ticks(60);
    EXPECT_NEAR(Distance(atPlayer->Position(), atServer->Position()), 0, 0.01f);
    EXPECT_LT(atPlayer->Position().Z, 3 + 80 * step * Stage::Speed - 1.5f);
    EXPECT_EQ(atPlayer->GetEnergySource()->GetCurrentEnergy(), 0.75f);
}

TEST_F(PredictionTest, WhoeverIsPutDownDoesNotTurnBackForAMoment)
{
    const auto turn = [](FirstPersonMover* robot, Object* hand, float yaw)
    {
        robot->PauseRotationSmoothing();
        robot->Self().SetParent(hand);
        robot->Self().SetEuler({0, yaw, 0});
        robot->SetMovementSimulationDisabled(hand);
        robot->ResumeRotationSmoothing();
    };
    // The hand can let go earlier or later there than here.
    for (const int ahead : {0, 5, 20, 50, -5, -20, -50})
    {
        server.In([&] { turn(atServer, &server.Own.World.Create("Hand"), 0); });
        player.In([&] { turn(atPlayer, &player.Own.World.Create("Hand"), 0); });
        for (int i = 0; i < 200; ++i)
        {
            if (i < 60 + std::max(0, -ahead)) // the hand sways differently there, so the server corrects the player
                shift(atServer->Self(), {0, 0.05f, 0});
            if (i == 60 + std::max(0, -ahead))
                server.In([&] { turn(atServer, nullptr, 180); });
            const bool isHeld = i < 60 + std::max(0, ahead);
            if (isHeld)
                atPlayer->SetHorizontalCursorMovement(5); // in vain
            else if (i == 60 + std::max(0, ahead))
                player.In([&] { turn(atPlayer, nullptr, 180); });
            tick();
            ASSERT_NEAR(std::abs(DeltaAngle(atPlayer->Self().Euler().Y, isHeld ? 0 : 180)), 0, 1) << ahead << ": " << i;
        }
        atPlayer->SetHorizontalCursorMovement(30);
        ticks(60);
        EXPECT_NEAR(atServer->Self().Euler().Y, atPlayer->Self().Euler().Y, 0.1f);
        EXPECT_GT(std::abs(DeltaAngle(atPlayer->Self().Euler().Y, 180)), 5);
    }
}

TEST_F(PredictionTest, ADyingRobotDoesNotCallItsPlayerToTheMiddleOfTheWorld)
{
    atPlayer->SetUpKeyDown(true);
    ticks(30);
    server.In([&] { atServer->Kill(nullptr, DamageSourceType::None, -1); });
    for (int i = 0; i < 60; ++i)
    {
        tick();
        EXPECT_GT(atPlayer->Position().Z, 3);
    }
}

TEST_F(PredictionTest, ObserversHoldTheModelWhereItsSwingWasStopped)
{
    const Object& model = atObserver->GetCharacterModel()->Self();
    server.In(
        [&]
        {
            atServer->Self().SetLocalEuler({0, 50, 0});
            atServer->SetMovementSimulationDisabled(true); // keeps commands from ending the lock
        });
    ticks(30);
    server.In([&] { atServer->GetState()->HasRestrictedYRotationForMeleeAttack = true; });
    ticks(30);
    server.In([&] { atServer->Self().SetLocalEuler({0, 120, 0}); });
    ticks(30);
    EXPECT_NEAR(atObserver->Self().Euler().Y, 120, 0.1f);
    EXPECT_NEAR(model.Euler().Y, 50, 0.1f);
}

/// The same with a real robot, with its clips, its weapons and the game's upgrades.
class FarFightTest : public PredictionTest
{
protected:
    using U = UpgradeType;

    void prepare(Stage& stage) override
    {
        FirstPersonMover& robot = UseRealRobots(stage);
        robot.Self().Add<Corrections>();
        robot.Find<PreconfiguredUpgradeCollection>()->Upgrades = {
            {U::SwordUnlock}, {U::Hammer}, {U::KickUnlock}, {U::EnergyCapacity, 3}};
    }
    void give(U upgrade, int level = 1)
    {
        for (FirstPersonMover* robot : {atServer.Get(), atPlayer.Get(), atObserver.Get()})
            robot->Find<UpgradeCollection>()->AddUpgradeIfMissing(upgrade, level);
    }
    std::string legsOf(Stage& stage, const FirstPersonMover& robot)
    {
        return stage.In([&] { return RingTest::Legs(robot); });
    }
    /// Turns, strikes, kicks, and presses the key for dash and jetpack, both briefly and longer.
    void playAround(int tick)
    {
        atPlayer->SetHorizontalCursorMovement(tick % 50 < 25 ? 1.7f : -1.7f);
        atPlayer->SetJetPackKeyHeld(tick < 3 || (tick > 20 && tick < 24) || (tick > 110 && tick < 150));
        atPlayer->SetAttackKeyDown(tick == 10 || tick == 190);
        atPlayer->SetSecondAttackKeyDown(tick == 30 || tick == 90 || tick == 130);
        atPlayer->SetHorizontalMovement(tick > 85 && tick < 100);
    }
};

TEST_F(FarFightTest, DashJetpackKickAndSwingAnswerAtOnceAndNeedNoCorrection)
{
    const struct
    {
        U Upgrade;
        int Level;
        const char* Legs;
    } cases[] = {{U::Dash, 1, "Dash"}, {U::Dash, 2, "SpinKickForward"}, {U::Jetpack, 1, "Jetpack_Idle"}};
    forgetCorrections();
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Legs);
        give(one.Upgrade, one.Level);
        const int swings = atPlayer->GetAttackCount();
        std::set<std::string> seen;
        for (int i = 0; i < 260; ++i)
        {
            const Vector3 before = atPlayer->Position();
            playAround(i);
            tick();
            seen.insert(legsOf(observer, *atObserver));
            if (i == 0)
            {
                EXPECT_GT(Distance(before, atPlayer->Position()), 0.3f);
                EXPECT_EQ(legsOf(player, *atPlayer), one.Legs);
            }
            if (i == 10)
            {
                EXPECT_EQ(atPlayer->GetAttackCount(), swings + 1);
            }
        }
        EXPECT_EQ(corrections(), 0);
        EXPECT_EQ(atServer->Position(), atPlayer->Position());
        EXPECT_TRUE(seen.contains(one.Legs) && seen.contains("KickSideRight"));
        EXPECT_EQ(atObserver->GetAttackCount(), swings + 2);
        EXPECT_FALSE(atObserver->IsKicking() || atObserver->IsJetpackEngaged());
        ticks(120); // until its energy is back
    }
}

TEST_F(FarFightTest, WhicheverCommandIsCorrectedDashesFlightsAndKicksComeOutAsBefore)
{
    for (const auto& [upgrade, level] : {std::pair{U::Dash, 2}, {U::Jetpack, 1}})
    {
        give(upgrade, level);
        std::vector<Vector3> ways[2];
        for (const bool isCorrected : {false, true})
        {
            server.In([&] { atServer->MaxOutCurrentEnergy(), atServer->Self().SetLocalEuler({}); });
            place({});
            for (int i = 0; i < 200; ++i)
            {
                if (isCorrected)
                    server.In([&] { shift(atServer->Self(), {i % 2 ? -0.01f : 0.01f, 0, 0}); });
                playAround(i);
                tick();
                ways[isCorrected].push_back(atPlayer->Position());
            }
            EXPECT_EQ(corrections() > 20, isCorrected);
            ticks(30);
        }
        for (size_t i = 0; i < ways[0].size(); ++i)
            ASSERT_LT(Distance(ways[0][i], ways[1][i]), 0.03f) << level << " tick " << i;
    }
}

TEST_F(FarFightTest, EveryPeerSeesItRideWhatItsPlayerSteers)
{
    everywhere([](Stage& stage) { stage.Own.Resources.Template("robots/Fighter")->Add<RidableCharacter>(); });
    const Ref<FirstPersonMover> mount = server.In([&] { return &server.Spawn({2, 0, 6}); });
    const NetworkId id = server.In([&] { return mount->GetNetworkID(); });
    ASSERT_TRUE(until(
        [&]
        {
            return std::ranges::all_of(std::array{&player, &observer},
                                       [&](Stage* stage)
                                       {
                                           FirstPersonMover* seen = stage->In([&] { return stage->Seen(id); });
                                           return seen && seen->HasCharacterModel();
                                       });
        }));
    everywhere([](Stage& stage) { stage.Own.SetMode(GameMode::BattleRoyale); });
    server.In([&] { atServer->StartRiding(*mount->Find<RidableCharacter>()); });
    ticks(60);
    EXPECT_TRUE(atPlayer->IsRidingOtherCharacter() && atObserver->IsRidingOtherCharacter());
    atPlayer->SetVerticalMovement(1);
    ticks(120);
    EXPECT_GT(mount->Position().Z, 12);
    EXPECT_LT(Distance(atObserver->Position(), atServer->Position()), 6); // behind by the network's delay
    atPlayer->SetVerticalMovement(0);
    atPlayer->SetUseKeyDown(true);
    ticks(90);
    for (const FirstPersonMover* robot : {atServer.Get(), atPlayer.Get(), atObserver.Get()})
    {
        EXPECT_FALSE(robot->IsRidingOtherCharacter());
        EXPECT_NEAR(robot->Position().Y, 0, 0.1f);
        EXPECT_LT(Distance(robot->Position(), atServer->Position()), 0.1f);
    }
}

TEST_F(FarFightTest, WhoeverIsFelledJustAfterAFlightLiesThereWithoutFlames)
{
    give(U::Jetpack);
    atPlayer->SetJetPackKeyHeld(true);
    ticks(30);
    atPlayer->SetJetPackKeyHeld(false);
    ASSERT_TRUE(until([&] { return !atPlayer->IsJetpackEngaged(); }));
    server.In([&] { atServer->SendFalling({1, 0, 0}, 1, 0.5f, 0.5f, nullptr); });
    ticks(60);
    EXPECT_FALSE(atPlayer->IsJetpackEngaged());
}

TEST_F(FarFightTest, AllSeeItFallOutOfItsFlightGetUpAndChangeItsWeapon)
{
    give(U::Jetpack);
    atPlayer->SetJetPackKeyHeld(true);
    ticks(30);
    server.In([&] { atServer->SendFalling({1, 0, 0}, 1, 0.5f, 0.5f, nullptr); });
    ticks(30);
    EXPECT_FALSE(atPlayer->IsJetpackEngaged() || atObserver->IsJetpackEngaged());
    atPlayer->SetJetPackKeyHeld(false);
    ticks(80);
    EXPECT_EQ(legsOf(player, *atPlayer) + legsOf(observer, *atObserver), "FallenFallen");
    atPlayer->SetVerticalMovement(-1);
    ASSERT_TRUE(until([&] { return legsOf(observer, *atObserver) == "Fallen_RollBack"; }));
    atPlayer->SetVerticalMovement(0);
    observer.In([&] { atObserver->PlayImpactReactAnimation({1, 0, 0}); }); // this must not make it lie down again
    ticks(90);
    atPlayer->GoToNextWeapon();
    tick();
    EXPECT_EQ(atPlayer->GetEquippedWeaponType(), WeaponType::Hammer);
    ticks(40);
    for (const auto& [stage, robot] :
         {std::pair{&server, atServer.Get()}, {&player, atPlayer.Get()}, {&observer, atObserver.Get()}})
    {
        EXPECT_FALSE(robot->HasFallenDown());
        EXPECT_EQ(legsOf(*stage, *robot), "Idle");
        EXPECT_EQ(robot->GetEquippedWeaponType(), WeaponType::Hammer);
        EXPECT_LT(Distance(robot->Position(), atServer->Position()), 0.01f);
    }

    // If the server does not follow a change of weapons, it is reverted after a second.
    player.In([&] { atPlayer->SetEquippedWeaponType(WeaponType::Sword, false); });
    ticks(55);
    EXPECT_EQ(atPlayer->GetEquippedWeaponType(), WeaponType::Sword);
    ticks(10);
    EXPECT_EQ(atPlayer->GetEquippedWeaponType(), WeaponType::Hammer);
}

TEST_F(FarFightTest, TheServerStartsNoAbilityThatItsPlayerIsRefused)
{
    give(U::EnergyLaser);
    everywhere(
        [](Stage& stage)
        {
            FirstPersonMover& robot = *stage.Own.World.First<FirstPersonMover>();
            robot.RefreshUpgrades();
            robot.GetEnergySource()->HasInfiniteEnergy = true;
        });
    // The server hears of the last presses when the robot is free there. The player's own game hears of that later.
    const auto startsWhilePressedUntil = [&](const std::function<bool()>& isFreeAtServer)
    {
        const auto press = [&]
        {
            atPlayer->SetUseAbilityButtonDown(true);
            return server.In(isFreeAtServer);
        };
        EXPECT_TRUE(until(press));
        atPlayer->SetUseAbilityButtonDown(false);
        ticks(30);
        return atPlayer->IsUsingAnyAbility() || atServer->IsUsingAnyAbility();
    };
    server.In([&] { atServer->SendFalling({1, 0, 0}, 1, 0, 0.5f, nullptr); });
    ticks(20);
    atPlayer->SetVerticalMovement(1); // gets up as soon as it can
    EXPECT_FALSE(startsWhilePressedUntil([&] { return !atServer->HasFallenDown(); }));
    atPlayer->SetVerticalMovement(0);
    server.In([&] { atServer->SetStunned(1); });
    ticks(20);
    EXPECT_FALSE(startsWhilePressedUntil([&] { return !atServer->GetState()->IsStunned; }));
    atPlayer->SetUseAbilityButtonDown(true);
    ticks(20);
    ASSERT_TRUE(atPlayer->IsUsingAnyAbility() && atServer->IsUsingAnyAbility());
    EXPECT_FALSE(startsWhilePressedUntil([&] { return !atServer->IsUsingAnyAbility(); })) << "it fires only once";
}

TEST_F(FarFightTest, AllSeeTheSameArrowAndItsShooterAtOnce)
{
    const auto arrowOf = [](Stage& stage)
    { return stage.In([] { return ProjectileManager::Instance()->GetClosestArrow({}); }); };
    give(U::BowUnlock);
    for (const auto& [stage, robot] :
         {std::pair{&server, atServer.Get()}, {&player, atPlayer.Get()}, {&observer, atObserver.Get()}})
        stage->In([robot = robot] { robot->RefreshUpgrades(); });
    atPlayer->SetWeapon2ButtonDown(true);
    ticks(60);
    ASSERT_EQ(atObserver->GetEquippedWeaponType(), WeaponType::Bow);
    atPlayer->SetAttackKeyHeld(true);
    tick();
    EXPECT_TRUE(atPlayer->IsAimingBow());
    EXPECT_FALSE(atObserver->IsAimingBow());
    ticks(40);
    EXPECT_TRUE(atObserver->IsAimingBow());
    atPlayer->SetAttackKeyHeld(false);
    ticks(2);
    ASSERT_TRUE(arrowOf(player));
    ticks(30);
    const ArrowProjectile *own = arrowOf(player), *servers = arrowOf(server), *seen = arrowOf(observer);
    ASSERT_TRUE(own && servers && seen);
    EXPECT_EQ(own->GetProjectileID(), servers->GetProjectileID());
    EXPECT_EQ(seen->GetProjectileID(), servers->GetProjectileID());
    EXPECT_EQ(own->GetStartServerFrame(), servers->GetStartServerFrame());
    EXPECT_EQ(seen->GetStartServerFrame(), servers->GetStartServerFrame());
    EXPECT_LT(Distance(own->GetVelocity(), servers->GetVelocity()), 0.5f);
    server.In([&] { arrowOf(server)->OnArrowCollidedWithArmor(); });
    ticks(20);
    EXPECT_FALSE(arrowOf(player) || arrowOf(observer));

    // If the archer has died since, the others still show the arrow and its end.
    const NetworkId id = server.In([&] { return atServer->GetNetworkID(); });
    server.In(
        [&]
        {
            auto event = FireArrowEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
            event->ArrowID = 40;
            event->OwnerID = id;
            event->StartPosition = Vector3(0, 20, 0);
            event->StartFlyDirection = Vector3(0, 0, 1);
            event->StartServerFrame = App::Current().Time.ServerFrame;
            event->Send();
        });
    ticks(20);
    ASSERT_TRUE(arrowOf(observer));
    EXPECT_FALSE(arrowOf(player)) << "who controls it has shot by himself";
    EXPECT_EQ(arrowOf(observer)->GetProjectileID(), 40);
    EXPECT_FALSE(observer.In([&] { return arrowOf(observer)->BladeCutArea->IsDamageActive(); }));
    server.In(
        []
        {
            auto event = DestroyArrowEvent::Create(GlobalTargets::AllClients, Reliability::ReliableOrdered);
            event->ArrowID = 40;
            event->Send();
        });
    ticks(20);
    EXPECT_FALSE(arrowOf(observer));
}

TEST_F(FarFightTest, TheOthersSeeItsArmAimAndThrowEachGrenade)
{
    give(U::FireGrenade);
    everywhere([](Stage& stage) { stage.Own.World.First<FirstPersonMover>()->RefreshUpgrades(); });
    const auto arm = [&] { return observer.In([&] { return RingTest::Upper(*atObserver); }); };
    // A blast from above throws it onto the floor at once. Observers only hear of the fall, and not of its end.
    server.In([&] { atServer->SendFalling({0, -1, 0}, 1, 0, 0, nullptr); });
    atPlayer->SetVerticalMovement(1);
    ticks(150);
    atPlayer->SetVerticalMovement(0);
    atPlayer->SetAttackKeyHeld(true); // before the grenade is in its hand
    atPlayer->SetWeapon5ButtonDown(true);
    ticks(60);
    EXPECT_EQ(arm(), "AimGrenade");
    atPlayer->SetAttackKeyHeld(false);
    atPlayer->SetWeapon1ButtonDown(true);
    ticks(60);
    EXPECT_EQ(arm(), "Idle_Sword") << "it has put the grenade away";
    atPlayer->SetWeapon5ButtonDown(true);
    ticks(60);
    for (int i = 0; i < 2; ++i)
    {
        atPlayer->SetAttackKeyDown(true), atPlayer->SetAttackKeyUp(true); // a click that is over in one command
        ticks(30);
        EXPECT_EQ(arm(), "ThrowGrenade") << i;
        ticks(30);
        EXPECT_EQ(arm(), "Idle_NoWeapons") << i;
    }
}

TEST_F(FarFightTest, AJumpOntoSomebodyEndsEverywhereAndCanBeRepeated)
{
    give(U::SmashJump);
    // The first one will hardly survive it.
    const NetworkId near = server.In(
                        [&] {
                            return server.Spawn({2, 0, 28}).GetNetworkID();
                        }),
                    far = server.In(
                        [&] {
                            return server.Spawn({2, 0, 60}).GetNetworkID();
                        });
    ticks(30);
    everywhere(
        [&](Stage& stage)
        {
            stage.Seen(near)->IsPlayerTeam = stage.Seen(far)->IsPlayerTeam = true;
            for (FirstPersonMover* robot : stage.Own.World.All<FirstPersonMover>())
                robot->RefreshUpgrades();
        });
    ticks(30);
    for (int round = 0; round < 2; ++round)
    {
        atPlayer->SetUseAbilityButtonDown(true);
        tick();
        EXPECT_TRUE(atPlayer->IsUsingAnyAbility());
        ticks(40);
        EXPECT_TRUE(atServer->IsUsingAnyAbility() && atObserver->IsUsingAnyAbility());
        EXPECT_GT(atObserver->Position().Y, 2);
        ASSERT_TRUE(until([&] { return !atPlayer->IsUsingAnyAbility() && !atServer->IsUsingAnyAbility(); }));
        ticks(60);
        EXPECT_FALSE(atObserver->IsUsingAnyAbility());
    }
}

TEST_F(FarFightTest, AClientSeesHisAllyBuiltAndIsThenFreeAgain)
{
    give(U::SummonAlly);
    everywhere(
        [&](Stage& stage)
        {
            for (FirstPersonMover* robot : stage.Own.World.All<FirstPersonMover>())
                robot->RefreshUpgrades();
        });
    server.In([&] { atServer->SetStunned(1); });
    ticks(20);
    // The player's game hears later that the robot is free again, but then follows the server.
    ASSERT_TRUE(until([&] { return server.In([&] { return !atServer->GetState()->IsStunned; }); }));
    atPlayer->SetUseAbilityButtonDown(true);
    ticks(30);
    EXPECT_TRUE(atPlayer->IsUsingAnyAbility() && atServer->IsUsingAnyAbility());
    const auto allyAt = [](Stage& stage)
    {
        const auto robots = stage.Own.World.All<FirstPersonMover>();
        return robots.size() == 2 ? robots[1] : nullptr;
    };
    ASSERT_TRUE(until([&] { return allyAt(player); }));
    for (int i = 0; i < 30; ++i) // one game stops for half a second, and is behind from then on
        network->Pass(step), server.Own.Frames(), player.Own.Frames();
    ASSERT_TRUE(until([&] { return !atServer->IsUsingAnyAbility(); }));
    ticks(60);
    EXPECT_FALSE(atPlayer->IsUsingAnyAbility() || atObserver->IsUsingAnyAbility());
    const auto voxelsAt = [&](Stage& stage)
    {
        int voxels = 0;
        for (const MechBodyPart* part : allyAt(stage)->Self().AllBelow<MechBodyPart>())
            for (const Voxel& voxel : part->GetMyVolume().GetCurrentFrame().Voxels)
                voxels += voxel.Active();
        return voxels;
    };
    EXPECT_GT(voxelsAt(server), 1000);
    EXPECT_EQ(voxelsAt(player), voxelsAt(server));
    EXPECT_EQ(voxelsAt(observer), voxelsAt(server));
    EXPECT_LT(Distance(allyAt(player)->Position(), allyAt(server)->Position()), 1);
}

TEST_F(FarFightTest, ALaserOfTheLevelIsSeenByAllAndKillsOnTheServer)
{
    auto& gun = server.Own.World.Create("Gun");
    server.In([&] { gun.Add<AutomatedLaserBlastSource>(), gun.SetPosition({0, 20, 0}); });
    const auto beamsAt = [](Stage& stage) { return stage.Own.World.All<AutomatedLaserBlast>().size(); };
    server.In([&] { gun.Find<AutomatedLaserBlastSource>()->CreateLaserBlast(*atServer, true); }); // outside all zones
    ticks(30);
    EXPECT_EQ(beamsAt(server) + beamsAt(player) + beamsAt(observer), 0u);
    server.In([&] { gun.Find<AutomatedLaserBlastSource>()->CreateLaserBlast(*atServer, false); });
    ticks(40);
    EXPECT_EQ(beamsAt(player) * beamsAt(observer), 1u);
    EXPECT_EQ(observer.Own.World.All<AutomatedLaserBlast>()[0]->GetLaserBlastServerID(), 2);
    ASSERT_TRUE(until([&] { return !atServer->IsAlive(); }));
    ticks(120);
    EXPECT_EQ(beamsAt(server) + beamsAt(player) + beamsAt(observer), 0u);
}

TEST_F(FarFightTest, ClientsBelieveInADeathAsSoonAsTheyHearOfItAndTheServerEndsTheRobotAfterFiveSeconds)
{
    server.In([&] { atServer->Kill(nullptr, DamageSourceType::Lava, 3); });
    ticks(40);
    EXPECT_FALSE(atObserver->IsAlive() || atPlayer->IsAlive());
    EXPECT_EQ(atObserver->GetKilledByAttackID(), -1);
    ticks(180);
    EXPECT_TRUE(server.In([&] { return !atServer->IsDetached(); }));
    ticks(150);
    EXPECT_FALSE(atServer);
}
TEST_F(PredictionTest, AnEmoteIsSeenByAllOnceTheServerAgrees)
{
    auto playing = [](const FirstPersonMover& robot)
    { return robot.GetEmotePlaying() ? robot.GetEmotePlaying()->EmoteID : std::string(); };
    player.In([&] { atPlayer->SetActiveEmoteIndex(1); });
    ticks(60);
    EXPECT_EQ(server.In([&] { return playing(*atServer); }), ""); // this player is not logged in
    server.In([&] { atServer->GetState()->PlayFabID = "Ida"; });
    ticks(30);
    server.Own.SetMode(GameMode::MultiplayerDuel);
    int lines = 0;
    server.Own.Log.Subscribe([&](const LogEntry&) { ++lines; });
    player.In([&] { atPlayer->SetActiveEmoteIndex(1); });
    EXPECT_EQ(player.In([&] { return playing(*atPlayer); }), "");
    EXPECT_TRUE(until([&] { return observer.In([&] { return playing(*atObserver); }) == "Wave"; }));
    EXPECT_EQ(player.In([&] { return playing(*atPlayer); }), "Wave");
    player.In([&] { atPlayer->SetActiveEmoteIndex(99); }); // there is no emote with such a number
    ticks(30);
    EXPECT_NE(server.In([&] { return atServer->GetState()->ActiveEmoteIndex.Get(); }), 99);
    EXPECT_EQ(lines, 0) << "players must not fill a server's log";
}

} // namespace

} // namespace tarnwick
