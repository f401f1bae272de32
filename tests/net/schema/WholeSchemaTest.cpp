#include "engine/base/Text.h"
#include "engine/session/EnetTransport.h"
#include "net/schema/PlayerEvents.h"
#include "tests/net/schema/Peers.h"
#include "tests/net/schema/Samples.h"
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <set>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

// A server and two clients, one of which joins late, send everything in the schema over a bad network: once within one
// process, and once in three.

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;

constexpr double lineDelay = 0.15;
constexpr float lineLoss = 0.05f;
constexpr int mostFrames = 60 * 120;

/// Sets random values, and then values above the limit for every property with a range.
void fillAndOverfill(Peer& peer, SchemaObject& object, Random& chance)
{
    Fill(object, chance);
    for (int i = 0; const PropertyInfo& info : object.Type().Properties)
    {
        if (info.How.IsRanged)
        {
            peer.Warnings.clear();
            Overfill(object, i);
            EXPECT_EQ(peer.Warnings.size(), 1u) << info.Name;
            EXPECT_TRUE(object.Type().Print(object, i).find(ToText(info.How.Highest)) <= 1) << info.Name;
        }
        ++i;
    }
    peer.Warnings.clear();
}

/// What one peer does and checks. Seat 0 is the server.
class Seat
{
public:
    Seat(int number, std::unique_ptr<Transport> transport) : _number(number)
    {
        HearEverything(_peer);
        _peer.Hears.Start(number == 0 ? serve(std::move(transport)) : join(std::move(transport)));
    }
    void Frame() { _peer.Own.Frames(); }
    bool IsDone = false;
    /// Set when both clients have told the server that they are done.
    bool IsClosing = false;

private:
    /// Returns every type of event that a seat may send. Every peer can generate the same values.
    Texts speech(int seat, SchemaKind kind, bool raises)
    {
        Texts texts;
        Random chance(static_cast<uint64_t>(seat));
        for (const auto& type : _peer.Net.Schema.All())
        {
            if (!type || type->Kind != kind)
                continue;
            auto create = [&]
            {
                return kind == SchemaKind::GlobalEvent
                           ? AnyEvent::Create(type->Id, Route())
                           : AnyEvent::Create(type->Id, _peer.Net.Entities().at(0), EntityTargets::Everyone);
            };
            if (type->MayRaise != RaisedBy::Anyone && (type->MayRaise == RaisedBy::Client) == (seat == 0))
            {
                if (raises)
                {
                    EXPECT_THROW(create(), MayNotRaise) << type->Name;
                }
                continue;
            }
            Hold<NetworkEvent> event = raises ? create() : static_cast<NetworkEvent&>(type->Take());
            fillAndOverfill(_peer, *event, chance);
            const bool isBetweenClients = !raises && seat != 0 && _number != 0 && seat != _number;
            if (type->GoesOnToOthers || !isBetweenClients)
                texts.push_back(event->Printed());
            if (raises)
                event->Send();
        }
        return texts;
    }

    /// Waits for the events of every seat. Reliable events must arrive once, in the order in which each seat sent them.
    Routine hearAll()
    {
        Texts ofEntities = speech(0, SchemaKind::EntityEvent, false);
        std::set<std::string> missing(ofEntities.begin(), ofEntities.end());
        Texts expected;
        for (int seat : {0, 1, 2})
            for (const std::string& text : speech(seat, SchemaKind::GlobalEvent, false))
                expected.push_back(text);
        while (_heard.size() < expected.size() || !missing.empty())
        {
            co_await NextFrame();
            for (const std::string& text : HeardBy(_peer))
                if (std::find(ofEntities.begin(), ofEntities.end(), text) != ofEntities.end())
                    missing.erase(text);
                else
                    _heard.push_back(text);
        }
        EXPECT_TRUE(std::equal(expected.begin(), expected.begin() + 35, _heard.begin()));
        EXPECT_TRUE(std::is_permutation(expected.begin(), expected.end(), _heard.begin())) << _number;
        _heard.erase(_heard.begin(), _heard.begin() + static_cast<ptrdiff_t>(expected.size()));
    }

    /// Waits until that word has been received this many times.
    Routine hearWord(std::string word, int times)
    {
        while (std::count(_heard.begin(), _heard.end(), "[GenericStringForModdingEvent EventData=" + word + "]") <
               times)
        {
            co_await NextFrame();
            for (const std::string& text : HeardBy(_peer))
                _heard.push_back(text);
        }
    }
    std::string sumOfStates() { return std::to_string(std::hash<std::string>()(Join(Known(_peer), ";"))); }

    Routine dashOn()
    {
        for (;; co_await Seconds(0.2f)) // repeated, since these can be lost
            speech(0, SchemaKind::EntityEvent, true);
    }

    Routine serve(std::unique_ptr<Transport> transport)
    {
        Session& net = _peer.Net;
        net.StartServer(std::move(transport));
        co_await Until([&] { return !net.Connections().empty(); });
        Random chance(3);
        for (int id = 1; id <= 23; ++id)
            fillAndOverfill(_peer, *net.Instantiate(id).State(), chance);
        // Properties with odd indices keep their initial values.
        for (int left = 60; left > 0; left -= net.Connections().size() == 2)
        {
            for (Entity* entity : net.Entities())
                if (int count = static_cast<int>(entity->State()->Type().Properties.size()))
                    Fill(*entity->State(), chance.Int(0, count) / 2 * 2, chance);
            co_await NextFrame();
        }
        speech(0, SchemaKind::GlobalEvent, true);
        co_await Seconds(0.1f);
        _peer.Hears.Start(dashOn());
        co_await hearAll();
        GenericStringForModdingEvent::Post(GlobalTargets::AllClients, sumOfStates());
        co_await hearWord("content", 2);
        IsClosing = true;
        co_await NextFrame();
        EXPECT_EQ(_peer.Own.Errors, Texts());
        EXPECT_EQ(_peer.Warnings, Texts());
        net.Leave();
        co_await Until([&] { return !net.IsRunning(); });
        IsDone = true;
    }

    Routine join(std::unique_ptr<Transport> transport)
    {
        Session& net = _peer.Net;
        co_await Seconds(_number == 1 ? 0.1f : 2);
        net.StartClient(std::move(transport));
        co_await Until([&] { return !net.Offers().empty(); });
        net.Join(net.Offers()[0].Id);
        const Texts& heard = _peer.Own.Kept<Heard>().Texts;
        const std::string last = speech(0, SchemaKind::GlobalEvent, false).back();
        co_await Until([&] { return std::find(heard.begin(), heard.end(), last) != heard.end(); });
        speech(_number, SchemaKind::GlobalEvent, true);
        speech(_number, SchemaKind::EntityEvent, true);
        co_await hearAll();
        for (bool isEqual = false; !isEqual; co_await NextFrame())
        {
            for (const std::string& text : HeardBy(_peer))
                _heard.push_back(text);
            isEqual = Join(_heard, "").find("=" + sumOfStates() + "]") != std::string::npos;
        }
        EXPECT_EQ(_peer.Own.Errors, Texts());
        EXPECT_EQ(_peer.Warnings, Texts());
        for (Entity* entity : net.Entities())
            checkState(*entity);
        GenericStringForModdingEvent::Post(GlobalTargets::OnlyServer, "content");
        co_await Until([&] { return !net.IsRunning(); });
        IsDone = true;
    }

    /// Every property with a value must have caused a callback, and clients must not be able to write.
    void checkState(Entity& entity)
    {
        State& state = *entity.State();
        const std::string before = state.Printed();
        Random chance(4);
        for (int i = 0; const PropertyInfo& info : state.Type().Properties)
        {
            const std::string name(info.Name);
            EXPECT_TRUE(state.Type().IsReset(state, i) || entity.Find<Watcher>()->Changes[name] > 0) << name;
            if (info.Kind != PropertyKind::Place)
            {
                Fill(state, i, chance);
                const std::string errors = Join(std::exchange(_peer.Own.Errors, {}), "");
                EXPECT_TRUE(errors.starts_with("Only the owner can modify: '" + name + "'")) << name;
            }
            ++i;
        }
        EXPECT_EQ(state.Printed(), before);
    }

    int _number;
    Texts _heard;
    Peer _peer{AddAllStates<Watcher>};
};

/// Forwards packets between a client and the server on the loopback address, and is as unreliable as the other network.
class Relay
{
public:
    explicit Relay(uint64_t seed) : _chance(seed), _socket(socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK, 0))
    {
        socklen_t size = sizeof(_own);
        EXPECT_EQ(bind(_socket, reinterpret_cast<sockaddr*>(&_own), size), 0);
        getsockname(_socket, reinterpret_cast<sockaddr*>(&_own), &size);
    }
    ~Relay() { close(_socket); }
    std::string Address() const { return "127.0.0.1:" + std::to_string(ntohs(_own.sin_port)); }

    void Pass(int serverPort, float loss)
    {
        auto now = std::chrono::steady_clock::now();
        sockaddr_in server = loopback(serverPort), from{};
        socklen_t size = sizeof(from);
        char bytes[4096];
        for (ssize_t count;
             (count = recvfrom(_socket, bytes, sizeof(bytes), 0, reinterpret_cast<sockaddr*>(&from), &size)) >= 0;)
        {
            bool isUp = from.sin_port != server.sin_port;
            if (isUp)
                _client = from;
            if (_chance.Value() >= loss)
                _underWay.push_back({now, isUp ? server : _client, {bytes, bytes + count}});
        }
        for (; !_underWay.empty() && now - _underWay.front().Since >= std::chrono::duration<double>(lineDelay);
             _underWay.pop_front())
        {
            Datagram& due = _underWay.front();
            sendto(_socket, due.Bytes.data(), due.Bytes.size(), 0, reinterpret_cast<sockaddr*>(&due.To),
                   sizeof(due.To));
        }
    }

private:
    struct Datagram
    {
        std::chrono::steady_clock::time_point Since;
        sockaddr_in To;
        std::vector<char> Bytes;
    };
    static sockaddr_in loopback(int port)
    {
        return {AF_INET, htons(static_cast<uint16_t>(port)), {htonl(INADDR_LOOPBACK)}};
    }
    Random _chance;
    int _socket;
    sockaddr_in _own = loopback(0), _client{};
    std::deque<Datagram> _underWay;
};

void waitAFrame() { std::this_thread::sleep_for(std::chrono::milliseconds(16)); }

pid_t forkClient(int number, const std::string& address)
{
    std::fflush(stdout);
    if (pid_t child = fork())
        return child;
    {
        Seat seat(number, EnetTransport::Client({address}));
        for (int left = mostFrames; left > 0 && !seat.IsDone; --left)
            seat.Frame(), waitAFrame();
        EXPECT_TRUE(seat.IsDone);
    }
    std::fflush(stdout);
    _exit(testing::Test::HasFailure());
}
} // namespace

TEST(WholeSchema, InOneProcess)
{
    auto network = LocalNetwork::Make();
    network->Delay = lineDelay;
    network->Loss = lineLoss;
    Seat server(0, network->Server()), early(1, network->Client()), late(2, network->Client());
    for (int left = mostFrames; left > 0 && !(early.IsDone && late.IsDone); --left)
        network->Pass(1.0 / 60), server.Frame(), early.Frame(), late.Frame();
    EXPECT_TRUE(server.IsDone && early.IsDone && late.IsDone);
}

TEST(WholeSchema, BetweenProcesses)
{
    Relay relays[] = {Relay(1), Relay(2)};
    std::vector<pid_t> clients = {forkClient(1, relays[0].Address()), forkClient(2, relays[1].Address())};
    auto transport = EnetTransport::Server("127.0.0.1:0");
    const EnetTransport& enet = *transport;
    Seat server(0, std::move(transport));
    server.Frame();
    for (int port = enet.Port(); !clients.empty(); waitAFrame())
    {
        server.Frame();
        for (Relay& relay : relays)
            // the server says goodbye only once, so this must not get lost
            relay.Pass(port, server.IsClosing ? 0 : lineLoss);
        if (int status = 0; waitpid(clients.back(), &status, WNOHANG) != 0)
        {
            EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0) << "client " << clients.size();
            clients.pop_back();
        }
    }
    EXPECT_TRUE(server.IsDone);
}

} // namespace tarnwick
