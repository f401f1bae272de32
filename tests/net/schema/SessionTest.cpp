#include "engine/session/EnetTransport.h"
#include "net/schema/ConnectProtocolToken.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/LevelObjectEvents.h"
#include "net/schema/MeleeEvents.h"
#include "net/schema/RobotStates.h"
#include "tests/net/schema/Peers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;

std::shared_ptr<ConnectProtocolToken> ticket(std::string text)
{
    auto token = std::make_shared<ConnectProtocolToken>();
    token->MatchMakingTicket = std::move(text);
    return token;
}

class Robot : public EntityEventListener<FirstPersonMoverState>
{
public:
    Texts Diary;
    void Attached() override
    {
        Diary.push_back("attached");
        State()->IsJumping.AddCallback(this, &Robot::jumped);
    }
    void Detached() override { Diary.push_back(State()->IsJumping ? "detached jumping" : "detached"); }
    void ControlGained() override { Diary.push_back("control"); }
    void ControlLost() override { Diary.push_back("no control"); }
    void jumped() { Diary.push_back("jumped"); }
    void OnEvent(DashEvent& event) override { Diary.push_back(event.Printed()); }
};

class Hub : public GlobalEventListener
{
public:
    Texts Diary;
    void OnEvent(ForcefieldRepulsionEvent&) override
    {
        Diary.push_back("repulsion");
        throw std::runtime_error("one failing listener stops nobody");
    }
    void OnEvent(TriggerActivatedEvent&) override { Diary.push_back("trigger"); }
};
} // namespace

/// Every game starts like this, even without other peers.
TEST(Session, SinglePlayer)
{
    Peer peer([](Peer& p) { p.AddTemplate<Robot>(59, "FirstPersonMoverState"); });
    auto& hub = (peer.Own.Types.Add<Hub>(), peer.Own.World.Create("Hub").Add<Hub>());
    auto& second = peer.Own.World.Create("Hub").Add<Hub>();
    auto& off = peer.Own.World.Create("Hub").Add<Hub>();
    off.Self().SetActive(false);
    Object& local = peer.Own.World.Instantiate(*peer.Own.World.All<Ear>()[0]).Self();
    local.Destroy();

    EXPECT_FALSE(peer.Net.IsRunning() || peer.Net.IsServer() || peer.Net.IsClient() || peer.Net.IsConnected());
    peer.Net.StartSinglePlayer();
    EXPECT_THROW(peer.Net.StartSinglePlayer(), SessionError);
    EXPECT_FALSE(peer.Net.IsRunning());
    peer.Own.Time.Scale = 0; // as in a menu that pauses the game
    peer.Own.Frames(2);
    EXPECT_EQ(peer.Hears.Life, (Texts{"begins", "started"}));
    EXPECT_TRUE(peer.Net.IsRunning() && peer.Net.IsServer() && peer.Net.IsConnected() && peer.Net.IsSinglePlayer() &&
                !peer.Net.IsClient());
    EXPECT_THROW(peer.Net.StartSinglePlayer(), SessionError);
    EXPECT_FLOAT_EQ(peer.Own.Time.ServerTime(), 2);
    peer.Own.Time.Scale = 1;

    Entity& made = peer.Net.Instantiate(59, Vector3(1, 2, 3));
    auto& robot = *made.Find<Robot>();
    EXPECT_EQ(robot.Diary, Texts{"attached"});
    made.TakeControl();
    robot.State()->IsJumping = true;
    made.TakeControl(); // has no effect, since it already has control
    EXPECT_TRUE(DashEvent::Post(&made, true));
    ForcefieldRepulsionEvent::Create(Reliability::Unreliable)->Send();
    TriggerActivatedEvent::Create(GlobalTargets::AllClients)->Send();
    EXPECT_EQ(robot.Diary.size(), 2u);
    peer.Own.Frames();
    EXPECT_EQ(robot.Diary, (Texts{"attached", "control", "jumped", "[DashEvent IsShieldBash=True]"}));
    EXPECT_EQ(hub.Diary, Texts{"repulsion"});
    EXPECT_EQ(second.Diary, Texts{"repulsion"});
    EXPECT_EQ(off.Diary, Texts());
    EXPECT_EQ(peer.Own.Errors.size(), 2u);

    // A detached object continues to exist. When it is attached again, it starts from the beginning.
    made.Detach();
    EXPECT_TRUE(robot.IsDetached());
    EXPECT_FALSE(robot.State());
    made.Attach();
    EXPECT_FALSE(robot.IsDetached());
    EXPECT_FALSE(robot.State()->IsJumping);
    robot.State()->IsJumping = true;
    Ref<Robot> gone = robot;
    robot.Diary.clear();
    Texts* diary = &robot.Diary;
    made.Self().DestroyNow();
    EXPECT_EQ(*diary, Texts{"detached jumping"}); // its memory is kept until the end of the frame
    EXPECT_TRUE(peer.Net.Entities().empty());

    peer.Net.Leave("enough");
    peer.Net.Leave("again");
    EXPECT_TRUE(peer.Net.IsRunning() && peer.Net.IsLeaving());
    peer.Own.Frames();
    EXPECT_FALSE(peer.Net.IsRunning() || peer.Net.IsLeaving());
    EXPECT_EQ(peer.Hears.Life, (Texts{"begins", "started", "shutdown: enough", "done"}));
    peer.Net.Leave();
    peer.Net.StartSinglePlayer();
    peer.Own.Frames();
    EXPECT_TRUE(peer.Net.IsRunning());
}

TEST(Session, WhoeverGuessesTicketsIsDropped)
{
    Game game({}, 1);
    game[0].Hears.RefusedTicket = "guessed";
    Peer& stranger = *game.Clients.emplace_back(std::make_unique<Peer>());
    stranger.In([&] { stranger.Net.StartClient(game.Network->Client()); });
    ASSERT_TRUE(game.Until([&] { return !stranger.Net.Offers().empty(); }));
    int tries = 0;
    for (; tries < 20 && !stranger.Net.Offers().empty(); ++tries)
    {
        stranger.In([&] { stranger.Net.Join(stranger.Net.Offers()[0].Id, ticket("guessed")); });
        game.Ticks(20);
    }
    EXPECT_LE(tries, 5);
    EXPECT_TRUE(game[0].Warnings.empty()) << "nor does he fill the log";
}

TEST(Session, JoiningAndLosing)
{
    Game game([](Peer& p) { p.AddTemplate<Robot>(59, "FirstPersonMoverState"); }, 1, 0.05);
    game[0].Hears.RefusedTicket = "forged";
    Peer& late = *game.Clients.emplace_back(
        std::make_unique<Peer>([](Peer& p) { p.AddTemplate<Robot>(59, "FirstPersonMoverState"); }));
    late.In([&] { late.Net.StartClient(game.Network->Client()); });
    ASSERT_TRUE(game.Until([&] { return !late.Net.Offers().empty(); }));
    EXPECT_EQ(late.Net.Offers()[0].HostName, "here");
    EXPECT_TRUE(late.Net.IsRunning() && late.Net.IsClient() && !late.Net.IsConnected());
    uint64_t offer = late.Net.Offers()[0].Id;
    late.In(
        [&]
        {
            EXPECT_THROW(late.Net.Join(offer, ticket(std::string(2000, 'x'))), SessionError);
            late.Net.Join(offer, ticket("forged"));
        });
    game.Ticks(20);
    EXPECT_EQ(late.Hears.Life, (Texts{"begins", "started", "list 1", "refused"}));
    late.In([&] { late.Net.Join(offer, ticket("true")); });
    game.Ticks(20);
    EXPECT_TRUE(late.Net.IsConnected());
    EXPECT_EQ(game[0].Hears.Life,
              (Texts{"begins", "started", "asked", "connected", "asked: forged", "asked: true", "connected"}));
    Connection* peer = game[0].Net.Connections()[1];
    EXPECT_EQ(dynamic_cast<const ConnectProtocolToken&>(*peer->JoinToken()).MatchMakingTicket, "true");
    EXPECT_EQ(peer->Ping(), 100);
    EXPECT_LE(std::abs(game[0].Own.Time.ServerFrame - late.Own.Time.ServerFrame), 5);

    Entity* robot = game[0].In(
        [&]
        {
            Entity& made = game[0].Net.Instantiate(59);
            made.AssignControl(*peer);
            return &made;
        });
    game.Ticks(20);
    EXPECT_EQ(late.Own.World.First<Robot>()->Diary, (Texts{"attached", "control"}));

    // When a client leaves, nobody controls its robot. When the server leaves, everybody is disconnected.
    late.In([&] { late.Net.Leave(); });
    game.Ticks(20);
    EXPECT_TRUE(peer->HasDisconnected());
    EXPECT_EQ(robot->Controller(), nullptr);
    EXPECT_EQ(late.Own.World.First<Robot>()->Diary.back(), "detached");
    game[0].In([&] { game[0].Net.Leave(); });
    game.Ticks(20);
    EXPECT_FALSE(game[1].Net.IsRunning());
    EXPECT_EQ(game[1].Hears.Life, (Texts{"begins", "started", "list 1", "connected", "disconnected",
                                         "shutdown: the connection to the server was lost", "done"}));
}

TEST(Session, AServerMayTakeItsTimeToLetSomebodyIn)
{
    Game game({}, 1);
    Peer &first = *game.Clients.emplace_back(std::make_unique<Peer>()),
         &second = *game.Clients.emplace_back(std::make_unique<Peer>());
    const auto answer = [&](bool isWelcome) { game[0].In([&] { game[0].Hears.AnswerJoin(isWelcome); }); };
    const auto ask = [&](Peer& peer)
    {
        ASSERT_TRUE(game.Until([&] { return !peer.Net.Offers().empty(); }));
        peer.In([&] { peer.Net.Join(peer.Net.Offers()[0].Id, ticket("later")); });
        game.Ticks(20);
    };
    for (Peer* peer : {&first, &second})
        peer->In([&] { peer->Net.StartClient(game.Network->Client()); });
    ask(first);
    EXPECT_FALSE(first.Net.IsConnected());
    answer(false);
    game.Ticks(20);
    EXPECT_EQ(first.Hears.Life.back(), "refused");
    ask(first);
    answer(true);
    answer(true);
    game.Ticks(20);
    EXPECT_TRUE(first.Net.IsConnected());

    ask(second);
    second.In([&] { second.Net.Leave(); });
    game.Ticks(20);
    answer(true);
    EXPECT_EQ(game[0].Net.Connections().size(), 2u);
}

TEST(Session, AStartMayFail)
{
    Peer first, second;
    auto transport = EnetTransport::Server("127.0.0.1:0");
    const EnetTransport& taken = *transport;
    first.In([&] { first.Net.StartServer(std::move(transport)); });
    first.Own.Frames(2);
    const std::string address = "127.0.0.1:" + std::to_string(taken.Port());
    second.Net.StartServer(EnetTransport::Server(address));
    second.Own.Frames(2);
    second.Net.StartClient(EnetTransport::Client({"nowhere"}));
    second.Own.Frames(2);
    second.Net.StartSinglePlayer();
    second.Net.Leave("no, thanks");
    second.Own.Frames(2);
    EXPECT_EQ(second.Hears.Life, (Texts{"begins", "failed: the address '" + address + "' cannot be used", "begins",
                                        "failed: there is no address 'nowhere'", "failed: no, thanks"}));
    EXPECT_FALSE(second.Net.IsRunning());
    second.In([&] { second.Net.StartSinglePlayer(); });
    second.Own.Frames(2);
    EXPECT_TRUE(second.Net.IsRunning());
}

} // namespace tarnwick
