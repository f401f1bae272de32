/*
 * Follows debris through the GarbageManager: thinning by setting, removal out of sight or far
 * below the world, the purge when the chute opens, the garbage room, clean areas and collection by
 * robots. In the fixture, piece() makes debris that is ready to collect and lyingAbout() counts
 * what the manager still lists. The last test joins a server and a client through a LocalNetwork.
 * Each has its own Stage, and code for one side must run inside its In(), because the singletons
 * differ between them.
 */
#include "story/garbage/GarbageManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/PooledTemplateReference.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/RigidBody.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "net/schema/PlayerEvents.h"
#include "robot/character/Character.h"
#include "story/garbage/GarbageCleanArea.h"
#include "story/garbage/GarbageTarget.h"
#include "story/garbage/GarbageWorldRoot.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class GarbageManagerTest : public testing::Test
{
protected:
    SoloStage stage;
    GameApp& app = stage.Own;
    GarbageManager& manager = *GarbageManager::Instance();

    void TearDown() override { EXPECT_EQ(app.Errors, std::vector<std::string>()); }

    GarbageTarget& piece(const Vector3& position = {}, bool isInteresting = false)
    {
        Object& object = app.World.Create("Piece");
        object.SetPosition(position);
        // A kinematic body does not fall, so a piece stays at the position that the tests compare.
        object.Add<RigidBody>().SetKinematic(true);
        GarbageTarget& piece = object.Add<GarbageTarget>();
        piece.IsInterestingGarbage = isInteresting;
        piece.MarkReadyToCollect();
        return piece;
    }
    Ref<Object> place(const Vector3& position)
    {
        Object& object = app.World.Create("Place");
        object.SetPosition(position);
        return object;
    }
    int lyingAbout() const { return static_cast<int>(manager.GetAllGarbageReadyForCollection().size()); }
};

TEST_F(GarbageManagerTest, ThinsOutTheOldestTwoSecondsAfterTheLastPiece)
{
    manager.RemoveSomeGarbageMaxGarbage = 1;
    for (const auto& [setting, left] :
         {std::pair(GarbageSettings::KeepAllGarbage, 3), std::pair(GarbageSettings::RemoveSomeGarbage, 1),
          std::pair(GarbageSettings::RemoveAllGarbage, 0)})
    {
        SettingsManager::Instance()->SetGarbageSettings(setting);
        Ref<GarbageTarget> youngest;
        for (int i = 0; i < 3; ++i)
        {
            // The pieces come at 0, 1 and 2 seconds, and the loop ends at 3. By then the first is
            // three seconds old and still there, so a new piece starts the wait again. The 1.1
            // seconds below bring the time since the last piece to 2.1, past the two seconds.
            youngest = piece();
            app.RunFor(1);
        }
        EXPECT_EQ(lyingAbout(), 3);
        app.RunFor(1.1);
        EXPECT_EQ(lyingAbout(), left);
        // Where one piece is left, it must be the youngest, so the two older ones were removed.
        EXPECT_EQ(youngest != nullptr, left > 0);
        manager.DestroyAllGarbage();
        app.Frames();
        EXPECT_EQ(lyingAbout(), 0);
    }
}

TEST_F(GarbageManagerTest, RemovesWhatNobodySeesAndWhatHasFallenOffTheWorld)
{
    // The limit itself still counts as inside the world: the piece at -2000.1 goes and the one at
    // exactly -2000 stays.
    const Ref<GarbageTarget> fallen = piece({0, -2000.1f, 0}), low = piece({0, -2000, 0}), hidden = piece();
    hidden->DestroyWhenOutOfSight(); // there is no camera
    app.RunFor(6);
    EXPECT_FALSE(fallen || hidden);
    EXPECT_TRUE(low);
}

TEST_F(GarbageManagerTest, TheChutesOpeningPurgesPooledPiecesWithoutSkippingAny)
{
    PooledTemplate pool;
    Object& form = app.World.CreateTemplate("Pooled");
    form.Add<GarbageTarget>();
    pool.Template = form;
    pool.AddPoolReference = true;
    for (int i = 0; i < 6; ++i)
        pool.InstantiateNewObject()->Find<GarbageTarget>()->State = GarbageState::DestroyOnCollectStart;
    EXPECT_EQ(lyingAbout(), 6);
    // No frame runs before the counts are read, so the six pieces must leave the list and return
    // to the pool within this call. A loop that stepped on by index after a removal would miss the
    // piece that moved into the gap.
    manager.OpenGarbageShute();
    EXPECT_EQ(lyingAbout(), 0);
    EXPECT_EQ(pool.GetNumActiveObjects(), 0);
}

TEST_F(GarbageManagerTest, TheGarbageRoomTakesWhatNobodyHasCollectedAndSparesTheInteresting)
{
    app.World.Create("Garbage world").Add<GarbageWorldRoot>();
    // The pieces start at x = 0, so one that was left behind fails the check for at least 100 at
    // the end.
    manager.DoorClosedDropPoints = {place({100, 0, 0}), place({110, 0, 0})};
    manager.MaxAmountOfGarbageToAutoMoveToGarbageRoom = 3;
    // The first two of the six are interesting. The limit is 3, so at least three pieces must
    // remain but not all six, and both interesting ones must be among them.
    for (int i = 0; i < 6; ++i)
        piece({}, i < 2);
    manager.MoveUnclaimedGarbageToGarbageRoom();
    app.Frames();
    const std::vector<GarbageTarget*> left = manager.GetAllGarbageReadyForCollection();
    EXPECT_EQ(std::ranges::count_if(left, &GarbageTarget::IsInterestingGarbage), 2);
    EXPECT_GE(left.size(), 3u);
    EXPECT_LT(left.size(), 6u);
    for (const GarbageTarget* piece : left)
        EXPECT_GE(piece->Position().X, 100);
}

TEST_F(GarbageManagerTest, HandsOutDropPointsInTurn)
{
    // An empty list of drop points gives null, so a caller has to check the result.
    EXPECT_FALSE(manager.GetTargetGarbageDropTransform());
    manager.GarbageDropPoints = {place({0, 0, 0}), place({1, 0, 0}), place({2, 0, 0})};
    // The turn begins with the second point: 1, then 2, then around the end of the list to 0 and
    // on to 1.
    for (const float next : {1.0f, 2.0f, 0.0f, 1.0f})
        EXPECT_EQ(manager.GetTargetGarbageDropTransform()->Position().X, next);
}

TEST_F(GarbageManagerTest, SendsNoMoreRobotsThanThereArePlacesForThem)
{
    // Four robots are asked for, but the spawn locations set the bound: without one nobody comes,
    // and two of them give two robots.
    manager.MinNumGarbageRobots = manager.MaxNumGarbageRobots = 4;
    const auto robots = [&]
    {
        manager.StartGarbageCollection();
        app.Frames(3);
        return CharacterTracker::Instance()->GetAllLivingCharactersOfType(EnemyType::HappyGarbageRobot);
    };
    EXPECT_TRUE(robots().empty());
    manager.GarbageRobotSpawnLocations = {place({0, 9, 0}), place({20, 9, 0})};
    const std::vector<Character*> sent = robots();
    ASSERT_EQ(sent.size(), 2u);
    // True when exactly one robot is beyond x = 10, so the two did not share a location.
    EXPECT_NE(sent[0]->Position().X > 10, sent[1]->Position().X > 10);
}

TEST_F(GarbageManagerTest, ACleanAreaCanKeepToItsBox)
{
    Object& object = app.World.Create("Area");
    GarbageCleanArea& area = object.Add<GarbageCleanArea>();
    area.BoxCollider = object.Add<BoxCollider>();
    area.BoxCollider->SetSize({2, 2, 2});
    area.OnlyInsideBox = true;
    // The box reaches to x = 1, yet the piece at 1.4 is cleaned up and the one at 1.6 is not. The
    // border for a piece therefore lies between these two, a little outside the box.
    const Ref<GarbageTarget> inside = piece({1.4f, 0, 0}), outside = piece({1.6f, 0, 0});
    // Efficiency 0 leaves both pieces alone, which shows that the later removal depends on this
    // value and not just on the box.
    area.CleanupEfficiency = 0;
    area.CleanUpGarbage();
    EXPECT_EQ(lyingAbout(), 2);
    area.CleanupEfficiency = 1;
    area.CleanUpGarbage();
    app.Frames();
    EXPECT_FALSE(inside);
    EXPECT_TRUE(outside);
    // Without the box limit the piece at 1.6 is reached too. It is marked to go once out of sight
    // and is not destroyed at once, so its state can still be read.
    area.OnlyInsideBox = false;
    area.DestroyWhenOutOfSight = true;
    area.CleanUpGarbage();
    EXPECT_EQ(outside->State, GarbageState::DestroyWhenOutOfSight);
}

// --- What a server knows of its clients' debris ---

TEST(GarbageOfClients, IsKeptByPlayerUntilHeLeaves)
{
    const auto network = LocalNetwork::Make();
    Stage server, client;
    // Instance() is asked inside In() to get the manager of the server and not that of the client.
    GarbageManager& onServer = *server.In([] { return static_cast<GarbageManager*>(GarbageManager::Instance()); });
    // Messages pass at the start of a round, before either side runs its frame. What a side sends
    // during its frame therefore waits for a later round, and the test runs 10 or 20 rounds after
    // each exchange.
    const auto run = [&](int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            network->Pass(step);
            server.In([&] { server.Own.Frames(); });
            client.In([&] { client.Own.Frames(); });
        }
    };
    const auto reported = [&] { return server.In([&] { return onServer.GetAllValidGarbageBotPositions(); }); };
    server.In(
        [&]
        {
            server.Own.SetMode(GameMode::EndlessCoop);
            TheSession().StartServer(network->Server(), "here");
            server.Own.Frames(2);
        });
    client.In([&] { TheSession().StartClient(network->Client()); });
    run(20);
    client.In(
        [&]
        {
            ASSERT_FALSE(TheSession().Offers().empty());
            TheSession().Join(TheSession().Offers()[0].Id);
            for (int i = 0; i < 12; ++i)
                client.Own.World.Create("Piece").Add<GarbageTarget>().MarkReadyToCollect();
        });
    run(20);
    server.In(
        [&]
        {
            // The ID given here is the one that PlayerDisconnected names at the end, and by it the
            // server finds the debris to forget.
            MultiplayerPlayerInfoManager::Instance()->AddPlayer(*TheSession().Connections().at(0), {"ada", "Ada"});
            // The client has marked its debris, but the server has no report yet. The answer turns
            // true in the rounds after StartGarbageCollection.
            EXPECT_FALSE(onServer.HasServerCollectedGarbageInfoFromAllClients());
            Object& berth = server.Own.World.Create("Berth");
            berth.SetPosition({-20, 6, 0});
            onServer.GarbageRobotSpawnLocations = {berth};
            onServer.MinNumGarbageRobots = 1;
            onServer.StartGarbageCollection();
        });
    run(20);
    // The client has 12 pieces, but the server keeps 10 positions for him.
    EXPECT_EQ(reported().size(), 10u);
    EXPECT_TRUE(server.In([&] { return onServer.HasServerCollectedGarbageInfoFromAllClients(); }));

    // The server's robot flies to debris that the server has never seen, and grabs it where it is.
    const auto carried = [&]
    {
        return client.In(
            []
            {
                return std::ranges::count_if(GarbageManager::Instance()->GetAllGarbageReadyForCollection(),
                                             &GarbageTarget::HasCarrier);
            });
    };
    // Waits up to 40 times 15 = 600 rounds and stops as soon as a piece is carried. There is one
    // berth and so one robot, which means that the more than five pieces expected below hang on
    // the same robot.
    for (int i = 0; i < 40 && carried() == 0; ++i)
        run(15);
    EXPECT_GT(carried(), 5);
    client.In([&] { EXPECT_EQ(client.Own.Errors, std::vector<std::string>()); });
    server.In([&] { EXPECT_EQ(server.Own.Errors, std::vector<std::string>()); });

    // A client that does not follow the rules.
    client.In(
        []
        {
            std::vector<Vector3> many(40, Vector3(1, 2, 3));
            ClientGarbageInfoEvent::Post(GlobalTargets::OnlyServer, std::make_shared<Vector3ListToken>(many));
        });
    run(10);
    // Of the 40 positions sent, 10 are kept. They are all the new one, so a report replaces the
    // earlier report of that player and does not add to it.
    EXPECT_EQ(reported(), std::vector<Vector3>(10, Vector3(1, 2, 3)));

    server.In([] { GlobalEventManager::Instance()->Dispatch(GlobalEvents::PlayerDisconnected, "ada"); });
    EXPECT_TRUE(reported().empty());
}

} // namespace
} // namespace tarnwick
