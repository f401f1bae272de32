#include "engine/session/EnetTransport.h"
#include "tests/support/Await.h"
#include <array>
#include <deque>
#include <enet/enet.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <optional>
#include <set>
#include <sys/socket.h>
#include <unistd.h>

namespace tarnwick
{

namespace
{
/// Stands between one client and a server. It can fail, and be slow.
class BreakableLine
{
public:
    explicit BreakableLine(int serverPort) : _socket(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0))
    {
        _server.sin_family = AF_INET;
        _server.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        sockaddr_in here = _server;
        socklen_t size = sizeof here;
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&here), size), 0);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&here), &size);
        Address = "127.0.0.1:" + std::to_string(ntohs(here.sin_port));
        _server.sin_port = htons(static_cast<uint16_t>(serverPort));
    }
    ~BreakableLine() { close(_socket); }
    std::string Address;
    bool IsBroken = false;
    enet_uint32 Delay = 0;     // in ms, each way
    int LongPacketsPassed = 0; // to the server

    void Pass()
    {
        std::array<char, 2000> bytes{};
        sockaddr_in from{};
        socklen_t size = sizeof from;
        while (true)
        {
            const ssize_t count =
                recvfrom(_socket, bytes.data(), bytes.size(), 0, reinterpret_cast<sockaddr*>(&from), &size);
            if (count < 0)
                break;
            const bool isFromServer = from.sin_port == _server.sin_port;
            if (!isFromServer)
                _client = from;
            if (!IsBroken)
                _onTheWay.push_back({enet_time_get() + Delay, !isFromServer, {bytes.data(), bytes.data() + count}});
        }
        for (; !_onTheWay.empty() && enet_time_get() >= _onTheWay.front().Arrives; _onTheWay.pop_front())
        {
            const Packet& packet = _onTheWay.front();
            LongPacketsPassed += packet.IsForServer && packet.Bytes.size() > 1000;
            sendto(_socket, packet.Bytes.data(), packet.Bytes.size(), 0,
                   reinterpret_cast<const sockaddr*>(packet.IsForServer ? &_server : &_client), sizeof _server);
        }
    }

private:
    struct Packet
    {
        enet_uint32 Arrives;
        bool IsForServer;
        std::string Bytes;
    };
    int _socket;
    sockaddr_in _server{}, _client{};
    std::deque<Packet> _onTheWay;
};

/// A server and a client that are playing over such a line.
class EnetLineTest : public testing::Test
{
protected:
    struct End
    {
        std::unique_ptr<EnetTransport> Transport;
        int Peer = -1, Heard = 0;
        bool IsLost = false;
    };
    End server{EnetTransport::Server("127.0.0.1:0")}, client;
    std::optional<BreakableLine> line;

    void SetUp() override
    {
        server.Transport->Open();
        line.emplace(server.Transport->Port());
        client.Transport = EnetTransport::Client({line->Address});
        client.Transport->Open();
        ASSERT_TRUE(Await([&] { return server.Peer >= 0 && client.Peer >= 0; }, [&] { serve(); }));
    }
    void serve()
    {
        Transport::Notice notice;
        for (End* end : {&server, &client})
        {
            while (end->Transport->Next(notice))
            {
                if (notice.What == Transport::Notice::Kind::Reached)
                    end->Peer = notice.Peer;
                end->Heard += notice.What == Transport::Notice::Kind::ReliablePacket;
                end->IsLost |= notice.What == Transport::Notice::Kind::Lost;
            }
            if (end->Peer >= 0)
                end->Transport->Send(end->Peer, std::vector<uint8_t>{1}, false); // both are playing
            line->Pass();
        }
    }
    void play(int milliseconds)
    {
        constexpr int step = 50;
        for (; milliseconds > 0; milliseconds -= step)
        {
            enet_time_set(enet_time_get() + step);
            serve();
        }
    }
};
} // namespace

TEST_F(EnetLineTest, OnAVerySlowLinePacketsAreNotSentTwice)
{
    line->Delay = 700;
    play(30'000);
    EXPECT_GT(server.Transport->Ping(server.Peer), 1200);
    constexpr int count = 50;
    for (int i = 0; i < count; ++i)
    {
        client.Transport->Send(client.Peer, std::vector<uint8_t>(1200), true);
        play(50);
    }
    play(5000);
    EXPECT_EQ(server.Heard, count);
    EXPECT_LT(line->LongPacketsPassed, count * 3 / 2) << "the odd answer may come late if this machine is busy";
}

TEST_F(EnetLineTest, ALineThatFailsForTenSecondsIsKeptAndSoonGoesOn)
{
    play(3000); // the library learns how short the ping is
    line->IsBroken = true;
    for (End* end : {&server, &client})
        end->Transport->Send(end->Peer, std::vector<uint8_t>{2}, true);
    play(10'500);
    EXPECT_EQ(server.Heard + client.Heard, 0);
    EXPECT_GT(server.Transport->Ping(server.Peer), 9000) << "the other players see that the line hangs";
    line->IsBroken = false;
    play(1500);
    for (const End* end : {&server, &client})
        EXPECT_TRUE(end->Heard == 1 && !end->IsLost) << (end == &server ? "the server" : "the client");
    for (const int hours : {1, -2}) // somebody sets the clock
    {
        for (End* end : {&server, &client})
            end->Transport->Send(end->Peer, std::vector<uint8_t>{3}, true);
        line->IsBroken = true;
        play(100); // while something is on its way
        line->IsBroken = false;
        enet_time_set(enet_time_get() + static_cast<enet_uint32>(hours * 3'600'000));
        play(3000);
        EXPECT_FALSE(server.IsLost || client.IsLost) << hours;
    }

    line->IsBroken = true;
    play(17'000);
    EXPECT_TRUE(server.IsLost && client.IsLost);
}

TEST(EnetTransport, WhoeverOnlyStandsInTheDoorMakesRoomForLaterOnes)
{
    const std::unique_ptr<EnetTransport> server = EnetTransport::Server("127.0.0.1:0", 2);
    server->Open();
    std::vector<std::unique_ptr<EnetTransport>> clients;
    std::vector<int> there, lost;
    Transport::Notice notice;
    const auto comeIn = [&]
    {
        clients.push_back(EnetTransport::Client({"127.0.0.1:" + std::to_string(server->Port())}));
        clients.back()->Open();
        const size_t before = there.size();
        Await([&] { return there.size() > before; },
              [&]
              {
                  for (const auto& client : clients)
                      client->Next(notice);
                  while (server->Next(notice))
                      if (notice.What != Transport::Notice::Kind::Packet)
                          (notice.What == Transport::Notice::Kind::Reached ? there : lost).push_back(notice.Peer);
              });
    };
    comeIn();
    server->Send(there[0], std::vector<uint8_t>{1}, false); // the first client is now playing
    comeIn();
    enet_time_set(enet_time_get() - 1000); // somebody sets the clock
    comeIn();
    EXPECT_TRUE(lost.empty());
    comeIn();
    while (server->Next(notice))
        if (notice.What == Transport::Notice::Kind::Lost)
            lost.push_back(notice.Peer);
    ASSERT_EQ(there.size(), 4u);
    EXPECT_EQ(lost, std::vector<int>{there[1]});
}

TEST(EnetTransport, UnfinishedHandshakesKeepNobodyOut)
{
    const std::unique_ptr<EnetTransport> server = EnetTransport::Server("127.0.0.1:0");
    server->Open();
    const std::string address = "127.0.0.1:" + std::to_string(server->Port());
    const std::unique_ptr<EnetTransport> player = EnetTransport::Client({address}),
                                         late = EnetTransport::Client({address});
    Transport::Notice notice;
    int there = 0, lost = 0;
    const auto serve = [&]
    {
        player->Next(notice);
        while (server->Next(notice))
            (notice.What == Transport::Notice::Kind::Reached ? there : lost) += 1;
    };
    player->Open();
    Await([&] { return there == 1; }, serve);

    // The first packet of a handshake. Each number stands for another peer.
    std::array<uint8_t, 52> hello{0x8F, 0xFF, 0, 0, 0x82, 0xFF, 0, 1, 0, 0, 0xFF, 0xFF, 0, 0, 5, 0x78, 0, 1};
    hello[23] = 2; // channels
    sockaddr_in here{};
    here.sin_family = AF_INET;
    here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    here.sin_port = htons(static_cast<uint16_t>(server->Port()));
    const int stranger = socket(AF_INET, SOCK_DGRAM, 0);
    for (uint16_t i = 1; i <= 5000; ++i)
    {
        hello[44] = static_cast<uint8_t>(i >> 8);
        hello[45] = static_cast<uint8_t>(i);
        sendto(stranger, hello.data(), hello.size(), 0, reinterpret_cast<sockaddr*>(&here), sizeof here);
        if (i % 100 == 0)
            serve();
    }
    // Under a false address, they do not see the server's answers, but may guess them.
    for (uint16_t place = 1; place < 4095; ++place)
        for (int session = 0; session < 4; ++session)
        {
            const std::array<uint8_t, 10> answer{
                static_cast<uint8_t>(session << 4 | place >> 8), static_cast<uint8_t>(place), 1, 0xFF, 0, 1, 0, 1};
            sendto(stranger, answer.data(), answer.size(), 0, reinterpret_cast<sockaddr*>(&here), sizeof here);
            if (place % 25 == 0)
                serve();
        }
    constexpr int luckyGuesses = 5; // each guess has a chance of 1 in 65,536
    EXPECT_LE(there, 1 + luckyGuesses);
    close(stranger);
    late->Open();
    const int before = there;
    EXPECT_TRUE(Await([&] { return there == before + 1; }, [&] { late->Next(notice), serve(); }));
    EXPECT_EQ(lost, 0);
}

TEST(EnetTransport, AClientTriesAgainAfterAnAnswerThatWasMeantForAnother)
{
    const int server = socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0);
    sockaddr_in here{}, there{};
    here.sin_family = AF_INET;
    here.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof here;
    ASSERT_EQ(bind(server, reinterpret_cast<sockaddr*>(&here), size), 0);
    getsockname(server, reinterpret_cast<sockaddr*>(&here), &size);
    const std::unique_ptr<EnetTransport> client =
        EnetTransport::Client({"127.0.0.1:" + std::to_string(ntohs(here.sin_port))});
    client->Open();
    Transport::Notice notice;
    std::set<std::string> attempts;
    const auto serve = [&]
    {
        client->Next(notice);
        std::array<char, 52> hello{};
        if (recvfrom(server, hello.data(), hello.size(), 0, reinterpret_cast<sockaddr*>(&there), &size) < 52)
            return;
        attempts.emplace(&hello[44], 4); // the number that the client has given to this attempt
        const std::array<uint8_t, 46> answer{0, 0, 0x83, 0xFF, 0, 1};
        sendto(server, answer.data(), answer.size(), 0, reinterpret_cast<sockaddr*>(&there), size);
    };
    EXPECT_TRUE(Await([&] { return attempts.size() == 2; }, serve));
    close(server);
}

} // namespace tarnwick
