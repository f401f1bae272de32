#include "engine/session/EnetTransport.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <ctime>
#include <enet/enet.h>
#include <enet/time.h>
#include <map>
#include <optional>
#include <random>
#include <ranges>
#include <utility>

namespace tarnwick
{

namespace
{
constexpr int mostPeers = ENET_PROTOCOL_MAXIMUM_PEER_ID;
constexpr size_t mostNewcomersInAll = 1024;
constexpr int mostStrangersAtOnce = 256;   // more would slow the match down
constexpr enet_uint32 timeToJoin = 20'000; // ms; a server asks the backend who the peer is, which may take a while

// In ms. The line of a phone fails in lifts, and while the phone sleeps.
constexpr enet_uint32 longestSilence = 15'000;
constexpr enet_uint32 longestWaitToRepeat = 1000; // after the time that an answer usually takes

constexpr enet_uint8 reliableChannel = 0, looseChannel = 1, channels = 2;

ENetAddress addressOf(const std::string& text)
{
    size_t colon = text.rfind(':');
    std::optional<int> port = colon == std::string::npos ? std::nullopt : ToInt(text.substr(colon + 1));
    ENetAddress address{};
    if (!port || *port < 0 || *port > 0xFFFF || enet_address_set_host(&address, text.substr(0, colon).c_str()) != 0)
        throw std::runtime_error("there is no address '" + text + "'");
    address.port = static_cast<enet_uint16>(*port);
    return address;
}

/// Keeps the connection when the line fails for some seconds. By default, the library counts repetitions, so it would
/// give up the sooner, the shorter the ping is. It also waits twice as long before each repetition. After a pause,
/// everything that follows a lost packet would then be held up for as long as the pause had lasted.
void bridgePauses(ENetPeer& peer)
{
    enet_peer_timeout(&peer, 0, longestSilence, longestSilence);
    const enet_uint32 longestWait = peer.roundTripTime + longestWaitToRepeat;
    for (ENetListNode* each = enet_list_begin(&peer.sentReliableCommands);
         each != enet_list_end(&peer.sentReliableCommands); each = enet_list_next(each))
    {
        ENetOutgoingCommand& command = *reinterpret_cast<ENetOutgoingCommand*>(each);
        command.roundTripTimeout = std::min(command.roundTripTimeout, longestWait);
        if (const enet_uint32 next = command.sentTime + command.roundTripTimeout;
            ENET_TIME_LESS(next, peer.nextTimeout))
            peer.nextTimeout = next;
    }
}
} // namespace

struct EnetTransport::Inside
{
    /// A peer that has reached this server but has not joined yet.
    struct Newcomer
    {
        int Peer;
        enet_uint32 Host, Since;
    };
    std::vector<Newcomer> Newcomers; // oldest first
    /// The number of newcomers from each address.
    std::map<enet_uint32, int> Crowds;
    int MostNewcomers = 0;
    /// For each peer, the number of the packet that began its handshake with this server.
    std::vector<enet_uint32> Began;
    int StrangersLeft = mostStrangersAtOnce;

    std::optional<std::string> ListensAt; // null on a client
    int MostPeers = 1;
    std::vector<std::string> Servers;
    ENetHost* Host = nullptr;
    bool IsLibraryOpen = false;

    void Reach(const ENetAddress& server)
    {
        if (ENetPeer* peer = enet_host_connect(Host, &server, channels, 0))
            peer->data = this; // marks a connection that we have asked for
    }

    /// The library reads the clock that people and time servers set. If that jumped by more than `longestSilence`, all
    /// connections would end.
    void IgnoreSettingOfClock()
    {
        constexpr enet_uint32 jump = 5000; // ms
        timespec now{};
        clock_gettime(CLOCK_BOOTTIME, &now); // also counts while a phone sleeps
        const auto uptime = static_cast<enet_uint32>(now.tv_sec * 1000 + now.tv_nsec / 1'000'000);
        const enet_uint32 time = LibraryTime + (uptime - Uptime);
        if (Uptime != 0 && ENET_TIME_DIFFERENCE(enet_time_get(), time) > jump)
            enet_time_set(time);
        Uptime = uptime;
        LibraryTime = enet_time_get();
    }
    enet_uint32 Uptime = 0, LibraryTime = 0; // when it was last checked

    /// Gets the next event. Returns false if there is none.
    bool Next(ENetEvent& event)
    {
        IgnoreSettingOfClock();
        // The library stops after 256 packets, and whenever it cannot send one. Peers with an address that cannot be
        // reached must not hold up the others.
        constexpr enet_uint32 mostPackets = 256;
        for (int left = 64; Host && left > 0; --left)
        {
            const enet_uint32 before = Host->totalReceivedPackets;
            const int result = enet_host_service(Host, &event, 0);
            if (result > 0)
                return true;
            if (result == 0 && Host->totalReceivedPackets - before < mostPackets)
                break;
        }
        StrangersLeft = mostStrangersAtOnce;
        return false;
    }

    ENetPeer* Peer(int number) const
    {
        bool exists = Host && number >= 0 && static_cast<size_t>(number) < Host->peerCount;
        ENetPeer* peer = exists ? &Host->peers[number] : nullptr;
        return peer && peer->state == ENET_PEER_STATE_CONNECTED ? peer : nullptr;
    }

    /// Called for each packet that a server receives, before the library processes it. Anyone can begin a handshake
    /// under a false address and never finish it. So if there is no place for another peer, the oldest unfinished
    /// handshake makes room. Returns false if the packet must be ignored.
    bool Admits()
    {
        if (Host->receivedAddress.port == 0)
            return false; // nobody can be answered there
        const bool isStranger = Host->receivedDataLength >= 2 && (Host->receivedData[0] & 0xF) == 0xF &&
                                Host->receivedData[1] == 0xFF; // the peer number that stands for none
        if (!isStranger)
            return true;
        if (--StrangersLeft < 0)
            return false;
        const auto age = [this](size_t peer) { return Host->totalReceivedPackets - Began[peer]; };
        std::optional<size_t> place;
        for (size_t i = 0; i < Host->peerCount; ++i)
        {
            const ENetPeerState state = Host->peers[i].state;
            if (state == ENET_PEER_STATE_DISCONNECTED)
            {
                place = i; // the library will choose the same one
                break;
            }
            if (state == ENET_PEER_STATE_ACKNOWLEDGING_CONNECT && (!place || age(i) > age(*place)))
                place = i;
        }
        if (place)
        {
            ENetPeer& peer = Host->peers[*place];
            enet_peer_reset(&peer);
            // Only someone who receives the answer knows its number, so nobody can finish a handshake under a false
            // address.
            peer.outgoingReliableSequenceNumber = static_cast<enet_uint16>(std::random_device()());
            Began[*place] = Host->totalReceivedPackets;
        }
        return true;
    }
    void Welcome(const ENetPeer& peer)
    {
        const Newcomer one{static_cast<int>(&peer - Host->peers), peer.address.host, Uptime};
        Newcomers.push_back(one);
        int most = ++Crowds[one.Host];
        if (most <= MostNewcomers && Newcomers.size() <= mostNewcomersInAll)
            return;
        if (most <= MostNewcomers)
            most = std::ranges::max_element(Crowds, {}, &decltype(Crowds)::value_type::second)->second;
        const auto oldest =
            std::ranges::find(Newcomers, most, [this](const Newcomer& each) { return Crowds[each.Host]; });
        oldest->Since = one.Since - timeToJoin;
        std::rotate(Newcomers.begin(), oldest, oldest + 1);
    }
    void Forget(int peer)
    {
        if (const auto found = std::ranges::find(Newcomers, peer, &Newcomer::Peer); found != Newcomers.end())
            forget(found);
    }
    /// Disconnects the next newcomer whose time is up, or who has to make room for later ones. Returns its number, or
    /// null if there is none.
    std::optional<int> SendOneAway()
    {
        if (Newcomers.empty() || Uptime - Newcomers.front().Since < timeToJoin)
            return {};
        const int peer = Newcomers.front().Peer;
        forget(Newcomers.begin());
        enet_peer_disconnect_now(&Host->peers[peer], 0);
        return peer;
    }

private:
    void forget(std::vector<Newcomer>::iterator one)
    {
        if (const auto crowd = Crowds.find(one->Host); --crowd->second == 0)
            Crowds.erase(crowd);
        Newcomers.erase(one);
    }
};

EnetTransport::EnetTransport() : _inside(std::make_unique<Inside>()) {}

EnetTransport::~EnetTransport()
{
    if (_inside->Host)
    {
        for (size_t i = 0; i < _inside->Host->peerCount; ++i)
            if (ENetPeer* peer = _inside->Peer(static_cast<int>(i)))
                enet_peer_disconnect_now(peer, 0);
        enet_host_destroy(_inside->Host);
    }
    if (_inside->IsLibraryOpen)
        enet_deinitialize();
}

std::unique_ptr<EnetTransport> EnetTransport::Server(std::string address, int mostNewcomers)
{
    std::unique_ptr<EnetTransport> made(new EnetTransport());
    made->_inside->ListensAt = std::move(address);
    made->_inside->MostPeers = mostPeers;
    made->_inside->MostNewcomers = mostNewcomers;
    return made;
}

std::unique_ptr<EnetTransport> EnetTransport::Client(std::vector<std::string> servers)
{
    std::unique_ptr<EnetTransport> made(new EnetTransport());
    made->_inside->MostPeers = std::max(1, static_cast<int>(servers.size()));
    made->_inside->Servers = std::move(servers);
    return made;
}

int EnetTransport::Port() const { return _inside->Host ? _inside->Host->address.port : 0; }

void EnetTransport::Open()
{
    if (enet_initialize() != 0)
        throw std::runtime_error("the network cannot be used");
    _inside->IsLibraryOpen = true;
    const std::optional<std::string>& here = _inside->ListensAt;
    ENetAddress address = here ? addressOf(*here) : ENetAddress{};
    _inside->Host =
        enet_host_create(here ? &address : nullptr, static_cast<size_t>(_inside->MostPeers), channels, 0, 0);
    if (!_inside->Host)
        throw std::runtime_error(here ? "the address '" + *here + "' cannot be used" : "the network cannot be used");
    _inside->Host->maximumPacketSize = 1 << 17; // the longest text and the data around it
    _inside->Host->maximumWaitingData = 1 << 22;
    if (here)
    {
        // Holds what a flood of packets brings between two frames, so that players' packets are not lost in it.
        enet_socket_set_option(_inside->Host->socket, ENET_SOCKOPT_RCVBUF, 1 << 22);
        _inside->Began.resize(_inside->Host->peerCount);
        _inside->Host->peers->data = _inside.get();
        _inside->Host->intercept = [](ENetHost* host, ENetEvent*)
        { return static_cast<Inside*>(host->peers->data)->Admits() ? 0 : 1; };
    }
    for (const std::string& server : _inside->Servers)
        _inside->Reach(addressOf(server));
}

bool EnetTransport::Next(Notice& notice)
{
    if (const std::optional<int> sentAway = _inside->SendOneAway())
    {
        notice = {.What = Notice::Kind::Lost, .Peer = *sentAway};
        return true;
    }
    ENetEvent event;
    while (_inside->Next(event))
    {
        notice.Peer = static_cast<int>(event.peer - _inside->Host->peers);
        notice.Bytes.clear();
        switch (event.type)
        {
        case ENET_EVENT_TYPE_CONNECT:
            // The library accepts any peer into a free slot, even on a client.
            if (!_inside->ListensAt && !std::exchange(event.peer->data, nullptr))
            {
                enet_peer_reset(event.peer);
                break;
            }
            if (_inside->ListensAt)
                _inside->Welcome(*event.peer);
            notice.What = Notice::Kind::Reached;
            return true;
        case ENET_EVENT_TYPE_DISCONNECT:
            // Answers to others who use this client's address can end the attempt to reach the server.
            if (!_inside->ListensAt && std::exchange(event.peer->data, nullptr))
            {
                _inside->Reach(event.peer->address);
                break;
            }
            _inside->Forget(notice.Peer);
            notice.What = Notice::Kind::Lost;
            return true;
        case ENET_EVENT_TYPE_RECEIVE:
            notice.What = event.channelID == reliableChannel ? Notice::Kind::ReliablePacket : Notice::Kind::Packet;
            notice.Bytes.assign(event.packet->data, event.packet->data + event.packet->dataLength);
            enet_packet_destroy(event.packet);
            return true;
        case ENET_EVENT_TYPE_NONE:
            break;
        }
    }
    return false;
}

void EnetTransport::Send(int peer, std::span<const uint8_t> bytes, bool reliable)
{
    ENetPeer* to = _inside->Peer(peer);
    if (!to)
        return;
    if (!reliable) // only peers that have joined get these
    {
        _inside->Forget(peer);
        bridgePauses(*to);
    }
    enet_uint32 flags = reliable ? ENET_PACKET_FLAG_RELIABLE : ENET_PACKET_FLAG_UNRELIABLE_FRAGMENT;
    ENetPacket* packet = enet_packet_create(bytes.data(), bytes.size(), flags);
    if (enet_peer_send(to, reliable ? reliableChannel : looseChannel, packet) != 0)
        enet_packet_destroy(packet);
}

void EnetTransport::Drop(int peer)
{
    if (ENetPeer* from = _inside->Peer(peer))
        enet_peer_disconnect_later(from, 0);
}

int EnetTransport::Ping(int peer) const
{
    constexpr enet_uint32 usualSilence = 1500; // ms; a connection is tested twice a second
    const ENetPeer* to = _inside->Peer(peer);
    if (!to)
        return 0;
    const enet_uint32 silence = ENET_TIME_DIFFERENCE(_inside->Host->serviceTime, to->lastReceiveTime);
    const bool hangs = to->lastReceiveTime != 0 && silence > usualSilence;
    return static_cast<int>(hangs ? silence : to->roundTripTime);
}

} // namespace tarnwick
