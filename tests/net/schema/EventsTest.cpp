#include "net/schema/CustomGameEvents.h"
#include "net/schema/DamageEvents.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/LevelStreamingEvents.h"
#include "net/schema/MatchEvents.h"
#include "net/schema/MeleeEvents.h"
#include "net/schema/RobotStates.h"
#include "tests/net/schema/Peers.h"
#include "tests/net/schema/Samples.h"
#include <gtest/gtest.h>
#include <numeric>

namespace tarnwick
{

namespace
{
class Body : public EntityBehaviourOf<CharacterState>
{
};
void withRobots(Peer& peer)
{
    peer.AddTemplate<Body>(59, "CharacterState");
    HearEverything(peer);
}
} // namespace

TEST(Events, WhoMayRaiseWhat)
{
    Game game({}, 1);
    Peer local;
    local.In([&] { local.Net.StartSinglePlayer(); });
    local.Own.Frames(2);
    const auto refusal = [](Peer& peer, int type)
    {
        return peer.In(
            [&]
            {
                try
                {
                    AnyEvent::Create(type, Route());
                }
                catch (const MayNotRaise& error)
                {
                    return std::string(error.what());
                }
                return std::string();
            });
    };
    const std::string notAClient = "You are not a client, you can not raise this event";
    EXPECT_EQ(refusal(game[1], HammerImpactEvent::TypeId), "You are not the server, you can not raise this event");
    EXPECT_EQ(refusal(game[0], ClientPicksChallengeEvent::TypeId), notAClient);
    EXPECT_EQ(refusal(local, ClientPicksChallengeEvent::TypeId), notAClient);
    EXPECT_FALSE(local.In([] { return ClientPicksChallengeEvent::Post({}, "any", ""); }));
}

/// Sends every type of event, from every peer that may send it, to every kind of target, over a bad network.
TEST(Events, EveryTypeReachesWhomItShould)
{
    Game game(HearEverything, 2, 0.15, 0.05f);
    Random chance(7);
    for (GlobalTargets targets :
         {GlobalTargets::Everyone, GlobalTargets::AllClients, GlobalTargets::OnlyServer, GlobalTargets::OneConnection})
        for (int raiser : {0, 1})
        {
            std::vector<std::string> sent, passedOn;
            game[raiser].In(
                [&]
                {
                    for (const auto& type : TheSession().Schema.All())
                    {
                        bool may = type && type->Kind == SchemaKind::GlobalEvent &&
                                   (type->MayRaise == RaisedBy::Anyone ||
                                    (type->MayRaise == RaisedBy::Server) == (raiser == 0));
                        if (!may)
                            continue;
                        auto event = AnyEvent::Create(
                            type->Id, Route(targets, TheSession().Connections()[0], Reliability::ReliableOrdered));
                        Fill(*event, chance);
                        sent.push_back(event->Printed());
                        if (raiser == 0 || type->GoesOnToOthers)
                            passedOn.push_back(sent.back());
                        event->Send();
                    }
                });
            game.Ticks(150);
            bool one = targets == GlobalTargets::OneConnection;
            for (int peer : {0, 1, 2})
            {
                bool reached = targets == GlobalTargets::Everyone ||
                               (targets == GlobalTargets::AllClients && peer != 0) ||
                               (targets == GlobalTargets::OnlyServer && peer == 0) || (one && peer == 1 - raiser);
                EXPECT_EQ(HeardBy(game[peer]), !reached    ? std::vector<std::string>()
                                               : peer == 2 ? passedOn
                                                           : sent)
                    << "targets " << static_cast<int>(targets) << " raised by " << raiser << " at " << peer;
            }
        }
}

TEST(Events, OfEntities)
{
    Game game(withRobots, 2, 0.05);
    Entity* robot = game[0].In(
        [&]
        {
            Entity& made = TheSession().Instantiate(59);
            made.AssignControl(*TheSession().Connections()[0]);
            return &made;
        });
    game.Ticks(20);
    Random chance(1);
    for (EntityTargets targets : {EntityTargets::Everyone, EntityTargets::EveryoneExceptController})
    {
        std::vector<std::string> sent;
        game[0].In(
            [&]
            {
                for (int type : {6, 7, 9, 27})
                {
                    auto event = AnyEvent::Create(type, robot, targets);
                    Fill(*event, chance);
                    sent.push_back(event->Printed());
                    event->Send();
                }
            });
        game.Ticks(20);
        EXPECT_EQ(HeardBy(game[0]), sent);
        EXPECT_EQ(HeardBy(game[1]), targets == EntityTargets::Everyone ? sent : std::vector<std::string>());
        EXPECT_EQ(HeardBy(game[2]), sent);
    }
    auto refusal = [](Entity* entity) -> std::string
    {
        try
        {
            DashEvent::Create(entity);
        }
        catch (const MayNotRaise& error)
        {
            return error.what();
        }
        return {};
    };
    Entity* copy = game[1].Net.Entities()[0];
    EXPECT_EQ(game[1].In([&] { return refusal(copy); }),
              "You are not the owner of [CharacterState 0:1], you can not raise this event");
    game[1].In([&] { copy->Detach(); });
    EXPECT_EQ(game[1].In([&] { return refusal(copy); }), "You can not raise events on entities which are not attached");
    EXPECT_NE(refusal(nullptr).find("entity"), std::string::npos);
}

/// Sends a cut of ten thousand voxels, and then uploads a level while the game continues.
TEST(Events, LongOnesArriveWholeAndStarveNobody)
{
    Game game(withRobots, 1, 0.1, 0.05f);
    std::vector<int32_t> voxels(10000);
    std::iota(voxels.begin(), voxels.end(), -500);
    CharacterState* state = game[0].In(
        [&]
        {
            auto event = BodyPartDamageEvent::Create(GlobalTargets::AllClients);
            event->VoxelPositionsToken = std::make_shared<VoxelPositionsToken>(voxels);
            event->Send();
            return static_cast<CharacterState*>(TheSession().Instantiate(59).State());
        });
    game.Ticks(60);
    ASSERT_EQ(HeardBy(game[1]).size(), 1u);
    auto& cut = dynamic_cast<BodyPartDamageEvent&>(*game[1].Own.Kept<Heard>().Last);
    EXPECT_EQ(cut.VoxelPositionsToken->VoxelPositions, voxels);
    ASSERT_EQ(game[1].Net.Entities().size(), 1u);
    game[0].In(
        [&]
        {
            for (int i = 0; i < 1000; ++i)
            {
                auto piece = SendLevelDataEvent::Create(GlobalTargets::AllClients);
                piece->ChunkIndex = i;
                piece->BinaryLevelData = std::make_shared<ByteArrayProtocolToken>(std::vector<uint8_t>(600));
                piece->Send();
            }
            state->PlayFabID = "late";
        });
    game.Ticks(30);
    EXPECT_EQ(static_cast<CharacterState*>(game[1].Net.Entities()[0]->State())->PlayFabID, "late");
    size_t early = HeardBy(game[1]).size();
    EXPECT_LT(early, 500u);
    game.Ticks(300);
    EXPECT_EQ(early + HeardBy(game[1]).size(), 1000u);
}

TEST(Events, ValuesAreKeptInRangeWithAWarning)
{
    Peer peer;
    peer.In(
        [&]
        {
            peer.Net.StartSinglePlayer();
            peer.Own.Frames(2);
            auto event = BodyPartDamageEvent::Create(GlobalTargets::AllClients);
            event->FireType = 11;
            EXPECT_EQ(event->FireType, 10);
            event->FireType = -1;
            EXPECT_EQ(event->FireType, 0);
            event->ImpactDirection = {25, -30, 0.5f};
            EXPECT_EQ(event->ImpactDirection.Get(), Vector3(20, -20, 0.5f));
            event->ImpactDirection = {0, std::nanf(""), 0};
            EXPECT_EQ(event->ImpactDirection.Get(), Vector3(0, -20, 0));
        });
    std::string fire = "Property 'FireType' is being set to a value larger than the compression settings, it will be "
                       "clamped to [+0, +10]";
    auto axis = [](std::string name)
    {
        return "Axis '" + name +
               "' of property 'ImpactDirection' is being set to a value larger than the compression settings, it will "
               "be clamped to [-20f, +20f]";
    };
    EXPECT_EQ(peer.Warnings, (std::vector<std::string>{fire, fire, axis("x"), axis("y"), axis("y")}));
}

/// An event from the pool contains nothing of an earlier one. An event that somebody keeps does not change.
TEST(Events, PoolAndKeeping)
{
    Peer peer;
    peer.In(
        [&]
        {
            peer.Net.StartSinglePlayer();
            peer.Own.Frames(2);
            auto kept = TriggerActivatedEvent::Create();
            kept->TriggerZoneID = "a";
            kept->Send();
            peer.Own.Frames(3);
            const NetworkEvent* address;
            {
                auto gone = TriggerActivatedEvent::Create(GlobalTargets::AllClients);
                gone->TriggerZoneID = "b";
                address = gone.Get();
            }
            auto next = TriggerActivatedEvent::Create();
            EXPECT_EQ(address, next.Get());
            EXPECT_EQ(next->Printed(), "[TriggerActivatedEvent TriggerZoneID=]");
            EXPECT_EQ(kept->Printed(), "[TriggerActivatedEvent TriggerZoneID=a]");
        });
}

} // namespace tarnwick
