#include "engine/base/ThreadTime.h"
#include "net/schema/FPMoveCommand.h"
#include "net/schema/FireSpreadToken.h"
#include "net/schema/LaserEvents.h"
#include "net/schema/MatchEvents.h"
#include "net/schema/MoveCommand.h"
#include "net/schema/PlayerEvents.h"
#include "net/schema/TestStates.h"
#include "tests/net/schema/Peers.h"
#include "tests/net/schema/Rogue.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;
using Bytes = std::vector<uint8_t>;

using Fields = Rogue::Fields;
Bytes event(uint32_t type, GlobalTargets targets, Fields fields = {})
{
    fields.insert(fields.begin(), {{8, 8}, {type, 8}, {static_cast<uint32_t>(targets), 2}});
    return Rogue::BytesOf(fields);
}
Bytes emote(uint32_t index) { return event(ClientEmoteEvent::TypeId, GlobalTargets::Everyone, {{index, 32}}); }
const Bytes asksToJoin = Rogue::AsksToJoin();

class AttackedBall : public EntityBehaviourOf<TestBallState>
{
public:
    int Moves = 0;
    void Attached() override { State()->Transform.Bind(&Self()); }
    void ExecuteCommand(Command& command, bool) override { command.As<MoveCommand>(), ++Moves; }
};
void withAttackedBalls(Peer& peer)
{
    peer.AddTemplate<AttackedBall>(83, "TestBallState");
    HearEverything(peer);
}

/// A server, an honest client, and a hostile client that has also been accepted.
class HostileClient : public testing::Test
{
protected:
    HostileClient()
    {
        rogue.Say(emote(1)); // ignored, since it has not joined yet
        rogue.Say(asksToJoin);
        game.Ticks(2);
        connection = game[0].Net.Connections().at(1);
        game[0].Warnings.clear();
    }
    void TearDown() override
    {
        EXPECT_EQ(game[0].Own.Errors, Texts());
        EXPECT_TRUE(game[1].Net.IsConnected());
    }
    Game game{withAttackedBalls, 1};
    Rogue rogue{game.Network->Client()};
    Connection* connection = nullptr;
};
} // namespace

TEST_F(HostileClient, WhatIsForbiddenOrUnreadableCostsOnlyItself)
{
    game[0].In([] { TheSession().Instantiate(83); });
    const auto all = GlobalTargets::Everyone;
    const std::pair<const char*, Bytes> cases[] = {
        {"an event of the server", event(49, all, {{1, 1}})},
        {"an event of an entity", Rogue::BytesOf({{8, 8}, {27, 8}, {1, 8}, {0, 8}, {0, 2}})},
        {"a state as an event", event(84, all)},
        {"no type at all", event(200, all)},
        {"cut short", event(56, all)},
        {"no number", event(57, all, {{0, 32}, {0x7FC00000, 32}, {0, 32}, {0, 32}})},
        {"an endless number", event(57, all, {{0, 32}, {0x7F800000, 32}, {0, 32}, {0, 32}})},
        {"a token of another class", event(52, all, {{1, 1}, {7, 8}, {0, 32}})},
        {"a token of no class", event(52, all, {{1, 1}, {9, 8}, {0, 32}})},
        {"a list longer than its message", event(52, all, {{1, 1}, {6, 8}, {0x7FFFFFFF, 32}})},
        {"a text longer than its message", event(47, all, {{500, 16}})},
        {"the end of an entity", Rogue::BytesOf({{5, 8}, {1, 8}})},
        {"joining twice", asksToJoin},
        {"nothing", {}}};
    for (const auto& [name, message] : cases)
    {
        rogue.Say(message);
        rogue.Say(emote(7));
        game.Ticks(2);
        for (int peer : {0, 1})
            EXPECT_EQ(HeardBy(game[peer]), Texts{"[ClientEmoteEvent EmoteIndex=7]"}) << name;
        EXPECT_EQ(std::exchange(game[0].Warnings, {}).size(), 1u) << name;
    }
    EXPECT_EQ(game[0].Net.Entities().size(), 1u);
}

TEST_F(HostileClient, AFloodOfNonsenseFillsNeitherLogNorMemory)
{
    for (int i = 0; i < 2000; ++i)
        rogue.Say({}), rogue.Say(event(200, GlobalTargets::Everyone));
    rogue.Say(emote(7));
    game.Ticks(1);
    EXPECT_EQ(HeardBy(game[0]), Texts()); // one tick processes only a limited amount
    EXPECT_TRUE(game.Until([&] { return game[0].Own.Kept<Heard>().Texts.size() == 1; }));
    EXPECT_LE(game[0].Warnings.size(), 20u);

    for (int i = 0; i < 1000; ++i)
        rogue.Say({});
    for (int i = 0; i < 45; ++i)
        rogue.Say(Bytes(100000));
    game.Ticks(2);
    EXPECT_TRUE(connection->HasDisconnected());
}

/// Each emote costs the server a quarter of a second of the sender's share.
TEST_F(HostileClient, WhoeverCostsTooMuchWaitsAndNobodyElseDoes)
{
    const std::pair<const char*, void (*)()> costs[] = {
        {"time",
         []
         {
             for (const double end = SecondsOfThread() + Share::Processor / 4; SecondsOfThread() < end;)
                 continue;
         }},
        {"the others' lines",
         [] { GenericStringForModdingEvent::Post(GlobalTargets::AllClients, std::string(8 << 10, 'x')); }},
        {"the log", [] { TheLog().Warning("What was that?"); }}};
    static void (*cost)();
    game[0].Net.Schema.Of<ClientEmoteEvent>().Dispatch = [](NetworkEvent& event, Component&)
    {
        if (const int number = static_cast<ClientEmoteEvent&>(event).EmoteIndex; number > 0)
            App::Current().Kept<Heard>().Texts.push_back(std::to_string(number)), cost();
    };
    for (const auto& [name, each] : costs)
    {
        SCOPED_TRACE(name);
        cost = each;
        std::vector<std::string> said, heard;
        const auto hear = [&](int ticks)
        {
            game.Ticks(ticks);
            std::ranges::copy(HeardBy(game[0]), std::back_inserter(heard));
        };
        for (uint32_t i = 1; i <= 40; ++i)
            rogue.Say(emote(i)), said.push_back(std::to_string(i));
        hear(1);
        EXPECT_LE(heard.size(), 4u) << "no tick becomes long";
        hear(59);
        EXPECT_LE(heard.size(), 26u) << "five seconds' worth in advance, and one that has passed";
        game[1].In([] { ClientWantsToPlayAgainEvent::Post(GlobalTargets::OnlyServer); });
        hear(2);
        EXPECT_EQ(std::erase(heard, "[ClientWantsToPlayAgainEvent]"), 1u) << "an honest player does not wait";
        hear(60 * 20);
        EXPECT_EQ(heard, said) << "nothing is lost";
    }
}

TEST_F(HostileClient, DoesNotPayForTheFireThatABlowMakesTheServerSend)
{
    static int blows;
    blows = 0;
    game[0].Net.Schema.Of<ClientEmoteEvent>().Dispatch = [](NetworkEvent&, Component&)
    {
        ++blows;
        auto fire = std::make_shared<FireSpreadToken>();
        fire->FireSpreadDictionary[NetworkId(0, 1)][{}].resize(1000);
        FireSpreadEvent::Post(GlobalTargets::Everyone, std::move(fire));
    };
    for (uint32_t i = 1; i <= 40; ++i)
        rogue.Say(emote(i));
    game.Ticks(10);
    EXPECT_EQ(blows, 40);
}

TEST_F(HostileClient, NeverHoldsUpWhatTheServerSaysHoweverManyJoinIn)
{
    std::vector<std::unique_ptr<Rogue>> gang;
    for (int i = 0; i < 12; ++i)
        gang.emplace_back(std::make_unique<Rogue>(game.Network->Client()))->Say(asksToJoin);
    game.Ticks(2);
    const auto speech = [](uint32_t length)
    {
        Bytes said = event(GenericStringForModdingEvent::TypeId, GlobalTargets::AllClients, {{length, 16}});
        said.resize(said.size() + length);
        return said;
    };
    const std::pair<Bytes, int> attacks[] = {
        {event(ClientWantsToPlayAgainEvent::TypeId, GlobalTargets::AllClients), 40},
        {speech(500), 5},
        {speech(2000), 1}};
    for (const auto& [message, times] : attacks)
        for (int second = 0; second < 5; ++second)
        {
            SCOPED_TRACE(std::to_string(message.size()) + " bytes, second " + std::to_string(second));
            game[0].In([] { ArenaLiftStartedEvent::Post(GlobalTargets::AllClients, true); });
            std::optional<int> heardAfter;
            for (int tick = 0; tick < 60; ++tick)
            {
                for (const auto& member : gang)
                    for (int i = 0; i < times; ++i)
                        member->Say(message);
                game.Ticks(1);
                if (std::ranges::count(HeardBy(game[1]), "[ArenaLiftStartedEvent TargetIsArena=True]") > 0)
                    heardAfter = tick;
            }
            EXPECT_LT(heardAfter.value_or(60), 30);
        }
}

TEST_F(HostileClient, MovesOnlyItsOwnAndNoFasterThanOthers)
{
    auto make = [&] { return game[0].In([] { return &*TheSession().Instantiate(83).Find<AttackedBall>(); }); };
    AttackedBall *own = make(), *others = make();
    game[0].In([&] { own->Net().AssignControl(*connection); });
    game.Ticks(2000);
    const int& now = game[0].Own.Time.ServerFrame;
    constexpr int moveBits = 5 + 2 * 32, robotBits = 25 + 5 * 32;

    rogue.Command(others->Net().Id(), MoveCommand::TypeId, moveBits, {now});
    rogue.Command(own->Net().Id(), MoveCommand::TypeId, moveBits, {now + 100});
    for (int frame = 1; frame < 200; frame += 2) // all the frames that it has not used yet
    {
        rogue.Command(own->Net().Id(), MoveCommand::TypeId, moveBits, {frame, frame + 1});
        game.Ticks(1);
    }
    EXPECT_EQ(own->Moves + others->Moves, 0);

    rogue.Command(own->Net().Id(), FPMoveCommand::TypeId, robotBits, {now - 1});
    rogue.Command(own->Net().Id(), MoveCommand::TypeId, moveBits, {now, now, now});
    game.Ticks(5);
    EXPECT_EQ(own->Moves, 1);
    EXPECT_EQ(game[0].Warnings, Texts{"A message was dropped: an entity received a command of the wrong type"});
}

TEST(HostileServer, CreatesNothingThatMakesNoSense)
{
    auto network = LocalNetwork::Make();
    Rogue server(network->Server());
    Peer client(withAttackedBalls);
    client.Net.StartClient(network->Client());
    client.Own.Frames();
    server.Say(Rogue::BytesOf({{0, 8}, {9, 32}, {0, 32}, {0, 16}}));
    client.Own.Frames();
    client.Net.Join(9);
    server.Say(Rogue::BytesOf({{2, 8}, {120, 32}}));
    client.Own.Frames();
    ASSERT_TRUE(client.Net.IsConnected());

    auto create = [&](uint32_t number, uint32_t templateId, uint32_t state)
    {
        Bytes message = Rogue::BytesOf({{4, 8}, {number, 8}, {templateId, 8}, {state, 8}});
        message.resize(64); // at the origin, with an all-zero rotation and no values set
        server.Say(message);
    };
    create(1, 83, 73);
    create(2, 120, TestBallState::TypeId);
    create(3, 83, 3);
    create(4, 83, TestBallState::TypeId);
    create(4, 83, TestBallState::TypeId);
    client.Own.Frames();
    EXPECT_EQ(client.Warnings.size(), 4u);
    ASSERT_EQ(client.Own.World.All<AttackedBall>().size(), 1u);
    EXPECT_EQ(client.Own.World.First<AttackedBall>()->Forward(), Vector3(0, 0, 1));
    EXPECT_EQ(client.Own.Errors, Texts());
}

} // namespace tarnwick
