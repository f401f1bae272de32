#include "combat/ProjectileManager.h"
#include "combat/effects/SwordCutVisualizationManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "combat/weapons/ArrowCutArea.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "net/schema/ArrowEvents.h"
#include "net/schema/MeleeEvents.h"
#include "net/schema/SchemaTypes.h"
#include "robot/body/MechBodyPart.h"
#include "tests/support/game/DuelGround.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct BlockNews : GlobalEventListener
{
    struct Parry
    {
        NetworkId Bearer, Striker;
        bool StrikerBounces;
        int BearersDirection;
    };
    std::vector<Parry> Parries;
    std::vector<NetworkId> StoppedHammers;
    std::vector<int> StoppedArrows;

    void OnSessionBegins() override { RegisterTokens(TheSession().Tokens); }
    using GlobalEventListener::OnEvent;
    void OnEvent(BlockSwordEvent& event) override
    {
        Parries.push_back({event.Player1ID, event.Player2ID, event.Player2BounceSword, event.Player1BlockDirection});
    }
    void OnEvent(HammerHitShieldEvent& event) override { StoppedHammers.push_back(event.HammerOwnerID); }
    void OnEvent(DestroyArrowEvent& event) override { StoppedArrows.push_back(event.ArrowID); }
};

/// A server on which robots fight, and a client that only watches.
class SharedFightTest : public testing::Test
{
protected:
    std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    DuelGround client{false};
    BlockNews& news = client.AddManager<BlockNews>();
    SwordCutVisualizationManager& clientsLines = *SwordCutVisualizationManager::Instance();
    DuelGround server{false};

    void SetUp() override
    {
        server.AddManager<BlockNews>();
        server.Get<Session>().StartServer(network->Server(), "here");
        ticks(1);
        Session& session = client.Get<Session>();
        atClient([&] { session.StartClient(network->Client()); });
        ticks(10);
        ASSERT_FALSE(session.Offers().empty());
        atClient([&] { session.Join(session.Offers()[0].Id); });
        ticks(10);
        ASSERT_TRUE(session.IsConnected());
    }
    void TearDown() override
    {
        for (const DuelGround* peer : {&server, &client})
            EXPECT_EQ(peer->Errors, std::vector<std::string>());
    }
    void atClient(const std::function<void()>& call)
    {
        App::Entered here(client);
        call();
    }
    void ticks(int count)
    {
        for (int i = 0; i < count; ++i)
        {
            network->Pass(1.0 / 60);
            server.Frames();
            atClient([&] { client.Frames(); });
        }
    }
};

TEST_F(SharedFightTest, TheServerDecidesBlocksAndTellsOfThem)
{
    const std::vector<UpgradeTypeAndLevel> sword{{UpgradeType::SwordUnlock}, {UpgradeType::BlockSwords}};
    FirstPersonMover& swordsman = server.Place({}, 0, sword);
    const FirstPersonMover& parrier = server.Place({0, 0, 3.6f}, 180, sword);
    FirstPersonMover& smith = server.Place({30, 0, 0}, 0, {{UpgradeType::Hammer}});
    const FirstPersonMover& bearer =
        server.Place({30, 0, 4.6f}, 180, {{UpgradeType::SpearUnlock}, {UpgradeType::ShieldSize}});
    ticks(30);
    server.Strike(swordsman, AttackDirection::Right);
    server.Strike(smith, AttackDirection::Left);
    ticks(50);
    ASSERT_EQ(news.Parries.size(), 1u);
    EXPECT_EQ(news.Parries[0].Bearer, parrier.GetNetworkID());
    EXPECT_EQ(news.Parries[0].Striker, swordsman.GetNetworkID());
    EXPECT_TRUE(news.Parries[0].StrikerBounces);
    EXPECT_NE(news.Parries[0].BearersDirection, 0);
    ASSERT_FALSE(news.StoppedHammers.empty());
    EXPECT_EQ(news.StoppedHammers[0], smith.GetNetworkID());
    EXPECT_TRUE(bearer.HasFallenDown());
}

TEST_F(SharedFightTest, AParryIsHeardOnlyIfItStopsTheStroke)
{
    Ears* ears = nullptr;
    atClient([&] { ears = &client.AddManager<Ears>(); });
    for (const bool canParry : {true, false})
    {
        SCOPED_TRACE(canParry);
        const Vector3 place(canParry ? 0.0f : 30.0f, 0, 0);
        const FirstPersonMover& struck =
            server.Place(place + Vector3(0, 0, 3.6f), canParry ? 180 : 90,
                         {{UpgradeType::SwordUnlock}, {canParry ? UpgradeType::BlockSwords : UpgradeType::KickUnlock}});
        FirstPersonMover& swordsman = server.Place(place, 0, {{UpgradeType::SwordUnlock}});
        const size_t contacts = news.Parries.size();
        ticks(40);
        const Wounds wounds(struck);
        server.Strike(swordsman, canParry ? AttackDirection::Right : AttackDirection::Forward);
        ticks(40);
        EXPECT_EQ(wounds.OfBody() == 0, canParry);
        EXPECT_GT(news.Parries.size(), contacts) << "the blades have touched";
        // This client does not know which weapons met, so it hears the sound for shields.
        atClient([&] { EXPECT_EQ(ears->Heard("SwordHitShield"), 1); });
    }
}

TEST_F(SharedFightTest, ClientsHearOfAnArrowThatAShieldHasStopped)
{
    const FirstPersonMover& bearer =
        server.Place({0, 0, 20}, 180, {{UpgradeType::SpearUnlock}, {UpgradeType::ShieldSize}});
    ticks(40);
    const Vector3 plate = bearer.GetBodyPart(MechBodyPartType::Shield)->GetVolumeWorldCenterPosition();
    ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
    arrow.StartFlying(plate - Vector3(0, 0, 14), {0, 0, 1}, false, nullptr, false, server.Time.ServerFrame, 0);
    ticks(40);
    EXPECT_EQ(news.StoppedArrows, std::vector{arrow.GetProjectileID()});
}

TEST_F(SharedFightTest, AnArrowsFirstLeapOnTheServerMissesNobody)
{
    const FirstPersonMover& victim = server.Place({}, 0, {});
    ticks(20);
    const Wounds wounds(victim);
    Object& object = server.World.Create("Arrow");
    auto& arrow = object.Add<ArrowCutArea>();
    arrow.EdgePoint1 = object;
    arrow.EdgePoint2 = server.World.Create("Barb", &object);
    arrow.EdgePoint2->SetLocalPosition({0.2f, 0, 0});
    object.SetPosition({0, 3, -6});
    arrow.SetDamageActive(true);
    object.SetPosition({0, 3, 6});
    ticks(2);
    EXPECT_GT(wounds.OfBody(), 0);
}

TEST_F(SharedFightTest, TheServersCutsAreDrawnAtTheClientInTens)
{
    SwordCutVisualizationManager& lines = *SwordCutVisualizationManager::Instance();
    lines.TurnOn();
    clientsLines.TurnOn();
    for (int i = 0; i < 25; ++i)
        lines.RegisterSwordCut({static_cast<float>(i), 0, 0}, {static_cast<float>(i), 2, 0});
    const PooledTemplate& drawn = clientsLines.RemoteSwordCutVisualizationPool;
    ticks(10);
    for (int expected : {0, 10, 20, 25})
    {
        ASSERT_EQ(drawn.GetNumActiveObjects(), expected);
        ticks(41);
    }
    EXPECT_EQ(lines.LocalSwordCutVisualizationPool.GetNumActiveObjects(), 0);
    EXPECT_NEAR(Distance(drawn.GetAllActiveObjects().back()->PointToWorld({0, 0, 1}), {24, 2, 0}), 0, 0.01f);
    client.Press(Key::Backspace);
    ticks(1);
    EXPECT_EQ(drawn.GetNumActiveObjects(), 0);
    EXPECT_TRUE(clientsLines.IsSwordCutVisualizationEnabled());
}
} // namespace

} // namespace tarnwick
