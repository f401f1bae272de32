#include "engine/session/EnetTransport.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <enet/enet.h>
#include <optional>
#include <utility>

namespace tarnwick
{

namespace
{
/// Enough for a full match and for many peers that have not joined yet. At most half of them may come from one address.
constexpr int mostPeers = 256;
constexpr enet_uint32 timeToJoin = 20'000; // ms; a server asks the backend who the peer is, which may take a while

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
    int MostNewcomers = 0;

    std::optional<std::string> ListensAt; // null on a client
    int MostPeers = 1;
    std::vector<std::string> Servers;
    ENetHost* Host = nullptr;
    bool IsLibraryOpen = false;

    ENetPeer* Peer(int number) const
    {
        bool exists = Host && number >= 0 && static_cast<size_t>(number) < Host->peerCount;
        ENetPeer* peer = exists ? &Host->peers[number] : nullptr;
        return peer && peer->state == ENET_PEER_STATE_CONNECTED ? peer : nullptr;
    }

    void Welcome(const ENetPeer& peer)
    {
        const Newcomer one{static_cast<int>(&peer - Host->peers), peer.address.host, enet_time_get()};
        Newcomers.push_back(one);
        if (std::ranges::count(Newcomers, one.Host, &Newcomer::Host) <= MostNewcomers)
            return;
        const auto oldest = std::ranges::find(Newcomers, one.Host, &Newcomer::Host);
        oldest->Since = one.Since - timeToJoin;
        std::rotate(Newcomers.begin(), oldest, oldest + 1);
    }
    void Forget(int peer)
    {
        std::erase_if(Newcomers, [peer](const Newcomer& each) { return each.Peer == peer; });
    }
    /// Disconnects the next newcomer whose time is up, or who has to make room for later ones. Returns its number, or
    /// null if there is none.
    std::optional<int> SendOneAway()
    {
        if (Newcomers.empty() || enet_time_get() - Newcomers.front().Since < timeToJoin)
            return {};
        const int peer = Newcomers.front().Peer;
        Newcomers.erase(Newcomers.begin());
        enet_peer_disconnect_now(&Host->peers[peer], 0);
        return peer;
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
        _inside->Host->duplicatePeers = mostPeers / 2; // includes peers that never complete the handshake
    for (const std::string& server : _inside->Servers)
    {
        ENetAddress there = addressOf(server);
        if (ENetPeer* peer = enet_host_connect(_inside->Host, &there, channels, 0))
            peer->data = this; // marks a connection that we have asked for
    }
}

bool EnetTransport::Next(Notice& notice)
{
    if (const std::optional<int> sentAway = _inside->SendOneAway())
    {
        notice = {.What = Notice::Kind::Lost, .Peer = *sentAway};
        return true;
    }
    ENetEvent event;
    while (_inside->Host && enet_host_service(_inside->Host, &event, 0) > 0)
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
            event.peer->data = nullptr;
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
    if (!reliable)
        _inside->Forget(peer); // a server sends unreliable packets only to peers that have joined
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
    ENetPeer* to = _inside->Peer(peer);
    return to ? static_cast<int>(to->roundTripTime) : 0;
}

} // namespace tarnwick
