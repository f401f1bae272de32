#include "ai/walkers/AIMortarWalkerController.h"
#include "combat/projectiles/Grenade.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/GlobalListener.h"
#include "engine/session/LocalNetwork.h"
#include "net/schema/EntityTemplateTable.h"
#include "net/schema/SchemaTypes.h"
#include "robot/body/MechBodyPart.h"
#include "robot/walkers/MortarWalker.h"
#include "robot/walkers/SpiderBodyBalancer.h"
#include "robot/walkers/SpiderLegIKController.h"
#include "robot/walkers/SummonWalker.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct WalkersTest : RingTest
{
    template <class T = MortarWalker>
    T& spawnWalker(const std::string& kind, const Vector3& position = {}, float yaw = 0)
    {
        Entity& entity = App.Get<Session>().Instantiate(*App.Resources.Template("entities/" + kind),
                                                        Placement(position, Quaternion::FromEuler({0, yaw, 0})));
        entity.TakeControl();
        if (AIController* ai = entity.Find<AIController>())
            ai->SetEnabled(false);
        return *entity.Find<T>();
    }
    static SpiderBodyBalancer& bodyOf(const Character& walker) { return *walker.Find<SpiderBodyBalancer>(); }
    static int standingLegs(const Character& walker)
    {
        const SpiderBodyBalancer& body = bodyOf(walker);
        return static_cast<int>(std::ranges::count_if(std::array{body.FrontRightLeg.Get(), body.FrontLeftLeg.Get(),
                                                                 body.BackRightLeg.Get(), body.BackLeftLeg.Get()},
                                                      [](const SpiderLegIKController* leg)
                                                      { return leg->IsGrounded(0.6f); }));
    }
    std::vector<Grenade*> bombs() { return App.World.All<Grenade>(); }
};

TEST_F(WalkersTest, LavaIsTheEndOfThem)
{
    for (const char* kind : {"Vozadizara5000", "Vozadizara6000"})
    {
        const Ref<MortarWalker> walker = spawnWalker(kind);
        App.RunFor(2);
        ASSERT_TRUE(walker->IsAlive()) << kind;
        Object& lava = App.World.Instantiate(*App.Resources.Template("LevelObjects/Hazards/Lava"));
        lava.SetPosition(walker->Position() - Vector3(6.4f, 1.28f, 6.4f));
        EXPECT_TRUE(App.RunUntil([&] { return !walker || !walker->IsAlive(); }, 1)) << kind;
        lava.DestroyNow();
    }
}

TEST_F(WalkersTest, EachStandsStillOnFourFeetAndWalksWithoutLosingThem)
{
    for (const char* kind : {"Vozadizara5000", "Vozadizara6000", "MindSpaceVozadizara"})
    {
        SCOPED_TRACE(kind);
        MortarWalker& walker = spawnWalker(kind);
        const float height = bodyOf(walker).HeadDistanceToStopPushingUp;
        App.RunFor(3);
        EXPECT_EQ(standingLegs(walker), 4);
        EXPECT_NEAR(walker.GetHeadDistanceToGround(), height, 0.5f);
        const Vector3 rest = walker.Position();
        float trembling = 0;
        App.RunUntil([&] { return trembling = std::max(trembling, Distance(walker.Position(), rest)), false; }, 1);
        EXPECT_LT(trembling, 0.03f);

        walker.SetVerticalMovement(1);
        int fewest = 4;
        App.RunUntil([&] { return fewest = std::min(fewest, standingLegs(walker)), false; }, 4);
        EXPECT_GT(walker.Position().Z, walker.MaxSpeed * 3);
        EXPECT_NEAR(walker.Position().X, 0, 0.5f);
        EXPECT_GE(fewest, 3);
        EXPECT_NEAR(walker.GetHeadDistanceToGround(), height, 0.7f);
        walker.Self().Destroy();
        App.Frames();
    }
}

TEST_F(WalkersTest, ItLobsBombsAtARunningPlayerLosesTwoLegsAndDragsItselfOn)
{
    MortarWalker& walker = spawnWalker("Vozadizara5000", {0, 0, 30}, 180);
    FirstPersonMover& player = SpawnPlayer({{U::SwordUnlock}});
    player.MakeImmuneToDamage();
    walker.Find<AIController>()->SetEnabled(true);
    size_t thrown = 0;
    EXPECT_TRUE(App.RunUntil(
        [&]
        {
            player.SetVerticalMovement(1);
            player.SetHorizontalCursorMovement(0.4f); // in a wide circle
            thrown = std::max(thrown, bombs().size());
            return player.HasFallenDown();
        },
        20));
    EXPECT_GE(thrown, 3u);

    player.ResetInputKeys();
    const float height = walker.GetHeadDistanceToGround();
    Cut(walker, "FrontLowerR", &player);
    Cut(walker, "FrontLowerL", &player);
    App.RunFor(2);
    EXPECT_TRUE(walker.IsAlive());
    EXPECT_LT(walker.GetHeadDistanceToGround(), height - 1);
    EXPECT_GT(DeltaAngle(0, walker.Self().LocalEuler().X), 5); // it has fallen on its face
    const Vector3 start = walker.Position();
    player.Self().SetPosition(start + Vector3(0, 0, -50));
    App.RunFor(5);
    EXPECT_LT(walker.Position().Z, start.Z - 4);
    EXPECT_GT(walker.Position().Y, -4);
    EXPECT_TRUE(App.RunUntil([&] { return bombs().size() > 2; }, 8));
}

TEST_F(WalkersTest, ACutLegStandsOnItsStumpOrNotAtAll)
{
    MortarWalker& walker = spawnWalker("Vozadizara5000");
    App.RunFor(2);
    const SpiderLegIKController& leg = *bodyOf(walker).FrontRightLeg;
    Cut(walker, "FrontFootR");
    App.RunFor(1);
    EXPECT_TRUE(leg.HasTakenDamage() && leg.IsGrounded(0.6f)); // the rest of the leg is long enough
    EXPECT_TRUE(bodyOf(walker).GetLegPositionForAIToAimAt());
    Cut(walker, "FrontLowerR");
    App.RunFor(1);
    EXPECT_FALSE(leg.IsGrounded(0.6f));
}

TEST_F(WalkersTest, ItsCrystalsAreWhereItDies)
{
    for (const auto& [kind, crystals] :
         {std::pair<const char*, std::vector<const char*>>{"Vozadizara5000", {"Crystal"}},
          {"Vozadizara6000", {"CrystalR", "CrystalL"}},
          {"MindSpaceVozadizara", {"CrystalL", "CrystalR"}},
          {"SummonWalker", {"Crystal"}}})
    {
        SCOPED_TRACE(kind);
        Character& walker = spawnWalker<Character>(kind);
        FirstPersonMover& killer = Spawn({{U::SwordUnlock}}, {0, 0, 20});
        App.RunFor(0.5);
        for (const char* crystal : crystals)
        {
            EXPECT_TRUE(walker.IsAlive());
            Cut(walker, crystal, &killer);
            App.RunFor(0.3);
        }
        EXPECT_FALSE(walker.IsAlive());
        EXPECT_EQ(walker.GetKiller(), &killer);
        App.RunFor(2);
        walker.Self().Destroy();
        killer.Self().Destroy();
    }
}

TEST_F(WalkersTest, WithoutLegsItFightsOnForAWhileAndThenDies)
{
    for (const char* kind : {"Vozadizara5000", "Vozadizara6000", "MindSpaceVozadizara"})
    {
        SCOPED_TRACE(kind);
        MortarWalker& walker = spawnWalker(kind);
        FirstPersonMover& killer = Spawn({{U::SwordUnlock}}, {0, 0, 30});
        App.RunFor(1);
        for (const char* leg : {"FrontLowerR", "FrontLowerL", "BackLowerR"})
            Cut(walker, leg, &killer);
        App.RunFor(30);
        EXPECT_TRUE(walker.IsAlive());
        Cut(walker, "BackLowerL", &killer);
        App.RunFor(15);
        EXPECT_TRUE(walker.IsAlive());
        EXPECT_TRUE(App.RunUntil([&] { return !walker.IsAlive(); }, 10));
        EXPECT_EQ(walker.GetKiller(), &killer);
        App.RunFor(2);
        walker.Self().Destroy();
        killer.Self().Destroy();
    }
}

TEST_F(WalkersTest, TubesTakeTurnsAndLostOnesArePassedOver)
{
    MortarWalker& walker = spawnWalker("Vozadizara6000");
    App.RunFor(1);
    const std::vector<Ref<MechBodyPart>> tubes = walker.BodyPartsToFireGrenadesFrom;
    auto volley = [&]
    {
        std::string from;
        const std::vector<Grenade*> old = bombs();
        std::set<const Grenade*> seen(old.begin(), old.end());
        walker.SetAttackKeyDown(true);
        App.RunUntil(
            [&]
            {
                for (const Grenade* bomb : bombs())
                    if (seen.insert(bomb).second)
                        from += !tubes[1] || Distance(bomb->Position(), tubes[0]->Position()) <
                                                 Distance(bomb->Position(), tubes[1]->Position())
                                    ? 'A'
                                    : 'B';
                return false;
            },
            1.5);
        return from;
    };
    EXPECT_EQ(volley(), "BAAB");
    Cut(walker, "TubeL", nullptr, 0);
    EXPECT_EQ(volley(), "AAAA");
}

TEST_F(WalkersTest, APodStandsForASecondAndThenRolls)
{
    SummonWalker& pod = spawnWalker<SummonWalker>("SummonWalker");
    RigidBody& body = *pod.Find<RigidBody>();
    EXPECT_GT(pod.GetPositionForAIToAimAt(false).Y, 1.8f) << "who strikes at its feet never ends it";
    EXPECT_GT(Found(pod.GetNameTagAttachOverride())->Position().Y, 1.8f) << "its viewer's name would cover it";
    App.RunFor(0.8);
    body.SetAngularVelocity({4, 0, 0});
    App.RunFor(0.1);
    EXPECT_GT(pod.Up().Y, 0.999f);
    App.RunFor(0.5);
    body.SetAngularVelocity({6, 0, 0}), body.SetVelocity({0, 2, 8});
    App.RunFor(0.3);
    EXPECT_LT(pod.Up().Y, 0.95f);
}

struct SharedGame : GlobalListener
{
    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
};

TEST(WalkerOfAnotherPeer, StandsWalksFiresAndDiesWhereTheServerSaysSo)
{
    const auto network = LocalNetwork::Make();
    network->Delay = 0.05;
    Stage server, client;
    const auto run = [&](int frames)
    {
        for (int i = 0; i < frames; ++i)
        {
            network->Pass(step);
            server.In([&] { server.Own.Frames(); });
            client.In([&] { client.Own.Frames(); });
        }
    };
    for (Stage* stage : {&server, &client})
        stage->In(
            [&]
            {
                stage->Own.AddManager<SharedGame>();
                UseRealRobots(*stage);
                TheSession().AddTemplate(EntityTemplateTable::Vozadizara5000,
                                         *stage->Own.Resources.Template("entities/Vozadizara5000"));
            });
    server.In([&] { TheSession().StartServer(network->Server(), "here"); });
    run(2);
    client.In([&] { TheSession().StartClient(network->Client()); });
    run(20);
    client.In([] { TheSession().Join(TheSession().Offers().at(0).Id); });
    run(20);
    MortarWalker& real = *server.In(
        []
        {
            Entity& entity = TheSession().Instantiate(EntityTemplateTable::Vozadizara5000);
            entity.TakeControl();
            entity.Find<AIController>()->SetEnabled(false);
            return static_cast<MortarWalker*>(entity.Find<MortarWalker>());
        });
    run(60);
    const auto* seen = client.In(
        [&] {
            return static_cast<MortarWalker*>(
                CharacterTracker::Instance()->GetCharacterWithNetworkID(real.GetNetworkID()));
        });
    ASSERT_TRUE(seen);
    server.In([&] { real.SetVerticalMovement(1), real.SetAttackKeyDown(true); });
    size_t bombs = 0;
    for (int i = 0; i < 120; ++i)
    {
        server.In([&] { real.RotateHeadTowards(45, 60); });
        run(1);
        bombs = std::max(bombs, client.Own.World.All<Grenade>().size());
    }
    EXPECT_GT(bombs, 0u);
    EXPECT_GT(real.Position().Z, 2);
    EXPECT_LT(Distance(seen->Position(), real.Position()), 1);
    EXPECT_LT(std::abs(DeltaAngle(seen->Self().Euler().Y, real.Self().Euler().Y)), 10);
    EXPECT_GT(std::abs(DeltaAngle(0, seen->Head->LocalEuler().X)), 20);
    EXPECT_FALSE(seen->Find<SpiderBodyBalancer>()->IsEnabled());
    client.In(
        [&]
        {
            const SpiderBodyBalancer& body = *seen->Find<SpiderBodyBalancer>();
            for (const SpiderLegIKController* leg : {body.FrontLeftLeg.Get(), body.BackRightLeg.Get()})
                EXPECT_TRUE(leg->IsGrounded(0.8f));
        });
    server.In([&] { real.Kill(nullptr, DamageSourceType::Sword, -1); });
    run(150); // a peer that has not seen the blow waits for it for a while
    EXPECT_FALSE(seen->IsAlive());
    for (const Stage* stage : {&server, &client})
        EXPECT_EQ(stage->Own.Errors, std::vector<std::string>());
}
} // namespace

} // namespace tarnwick
