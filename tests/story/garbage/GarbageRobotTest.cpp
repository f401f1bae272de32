#include "story/garbage/GarbageRobot.h"
#include "ai/EnemyFactory.h"
#include "core/audio/AudioManager.h"
#include "core/util/Tags.h"
#include "engine/animation/Animator.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "robot/body/MechBodyPart.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class GarbageRobotTest : public testing::Test
{
protected:
    SoloStage stage;
    GameApp& app = stage.Own;
    Object& garbageWorld = app.World.Create("Garbage world");

    void SetUp() override
    {
        garbageWorld.Add<GarbageWorldRoot>();
        GarbageManager& manager = *GarbageManager::Instance();
        manager.GarbageDropPoints = {place({-60, 2, 0})};
        manager.GarbageRobotSpawnLocations = {place({-70, 5, 0})};
    }
    void TearDown() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }

    Ref<Object> place(const Vector3& position)
    {
        Object& object = app.World.Create("Place");
        object.SetPosition(position);
        return object;
    }
    GarbageTarget& piece(const Vector3& position)
    {
        Object& object = app.World.Create("Piece");
        object.SetPosition(position);
        object.SetLayer(app.Layers.Of("BodyPart"));
        object.Add<RigidBody>();
        object.Add<BoxCollider>().SetSize({0.5f, 0.5f, 0.5f});
        GarbageTarget& piece = object.Add<GarbageTarget>();
        piece.MarkReadyToCollect();
        return piece;
    }
    GarbageRobot& robot(const Vector3& position)
    {
        GarbageRobot& robot =
            *EnemyFactory::Instance()->SpawnEnemy(EnemyType::HappyGarbageRobot, position, {})->Find<GarbageRobot>();
        app.Frames(2);
        return robot;
    }
};

TEST_F(GarbageRobotTest, CarriesEverythingToTheChuteAndFliesHome)
{
    std::vector<Ref<GarbageTarget>> pieces;
    for (int i = 0; i < 20; ++i)
        pieces.emplace_back(piece({10 + i * 0.55f, 0.3f, 5}));
    const Ref<GarbageRobot> worker = robot({-60, 6, 0});
    EXPECT_TRUE(app.RunUntil([&] { return worker->IsHoldingGarbage(); }, 15));
    app.Frames(3);
    EXPECT_TRUE(worker->Self().FindBelow<Animator>()->IsIn("Carry")) << "its claws are open";
    const auto isCarried = [](const GarbageTarget* piece) { return piece->HasCarrier(); };
    EXPECT_EQ(std::ranges::count_if(pieces, isCarried), worker->MaxPiecesToPickUp);
    EXPECT_TRUE(app.RunUntil([&] { return !worker; }, 60)) << "it has not gone home";
    for (const GarbageTarget* piece : pieces)
    {
        EXPECT_EQ(piece->State, GarbageState::InGarbageShute);
        EXPECT_EQ(piece->Self().Parent(), &garbageWorld);
        EXPECT_LT(piece->Position().X, -50);
    }
}

TEST_F(GarbageRobotTest, TakesNothingThatLiesFarAwayNorWhatAnotherCarries)
{
    const Ref<GarbageTarget> atOrigin = piece({0, 0.3f, 0}), near = piece({40, 0.3f, 0});
    GarbageRobot &first = robot({40, 5, 0}), &second = robot({40, 5, 3});
    first.DisableAI(), second.DisableAI();
    first.SetGarbageTargetLocation(near->Position());
    first.SetAttackKeyDown(true);
    app.Frames(3);
    second.SetGarbageTargetLocation(near->Position());
    second.SetAttackKeyDown(true);
    app.Frames(3);
    EXPECT_TRUE(near->IsCarriedBy(first));
    EXPECT_FALSE(atOrigin->HasCarrier());
}

TEST_F(GarbageRobotTest, DiesWhenAnythingButItsBodyComesOffAndDropsItsLoad)
{
    GarbageTarget& load = piece({20, 0.3f, 0});
    GarbageRobot& worker = robot({20, 5, 0});
    worker.DisableAI();
    worker.SetAttackKeyDown(true);
    app.Frames(3);
    ASSERT_TRUE(load.HasCarrier());
    MechBodyPart& body = *worker.GetBodyPart(MechBodyPartType::Torso);
    const auto lose = [&](MechBodyPart& part, int attack)
    {
        const std::vector<Ref<BaseBodyPart>> lost{part};
        worker.OnBodyPartsDamaged(body, lost, {}, attack, false, nullptr, DamageSourceType::Sword);
    };
    lose(body, 1);
    EXPECT_TRUE(worker.IsAlive());
    const SoundSource& hum = *worker.FindBelow<SoundSource>();
    EXPECT_TRUE(hum.IsPlaying());
    lose(*worker.GetBodyPart(MechBodyPartType::RightArm), 2);
    EXPECT_FALSE(worker.IsAlive());
    EXPECT_FALSE(load.HasCarrier());
    EXPECT_EQ(load.State, GarbageState::ReadyToCollect);
    app.RunFor(3);
    EXPECT_GT(worker.Position().Y, 0) << "it has fallen through the floor";
    EXPECT_LT(worker.Position().Y, 4);
    EXPECT_FALSE(hum.IsPlaying());
}

TEST_F(GarbageRobotTest, SteersAroundWhatItRunsIntoInAnotherWayEachTime)
{
    GarbageRobot& worker = robot({0, 50, 0});
    worker.DisableAI();
    worker.Self().SetEuler({});
    Object& wall = stage.Block({0, 300, 0}, {1, 1, 1});
    wall.Tag = Tags::Environment;
    Collider& side = *wall.Find<Collider>();
    app.RunFor(2);
    const Vector3 up(0, 1, -0.2f), right(1, 0, -0.2f), left(-1, 0, -0.2f), ahead(0, 0, 1);
    for (const Vector3& way : {up, up, right, up, left, up, ahead, ahead, up, up, up, right})
    {
        worker.SetTargetMovePosition(worker.Position() + Vector3(0, 0, 900));
        const Vector3 before = worker.Position();
        worker.OnTriggerEnter(side);
        app.Frames();
        EXPECT_LT(Distance((worker.Position() - before).Unit(), way.Unit()), 0.01f);
        app.RunFor(worker.TimeToNavigateAroundObstacle);
        worker.Self().SetEuler({});
    }
}

} // namespace
} // namespace tarnwick
