#include "engine/session/EnetTransport.h"
#include "engine/base/Text.h"
#include <enet/enet.h>

namespace tarnwick
{

namespace
{
constexpr enet_uint8 reliableChannel = 0, looseChannel = 1, channels = 2;

void startLibrary()
{
    if (enet_initialize() != 0)
        throw std::runtime_error("the network cannot be used");
}
} // namespace

struct EnetTransport::Inside
{
    int ListenPort = -1; // below zero: a client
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

std::unique_ptr<EnetTransport> EnetTransport::Server(int port, int mostPeers)
{
    std::unique_ptr<EnetTransport> made(new EnetTransport());
    made->_inside->ListenPort = port;
    made->_inside->MostPeers = mostPeers;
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
    startLibrary();
    _inside->IsLibraryOpen = true;
    bool listens = _inside->ListenPort >= 0;
    ENetAddress address{ENET_HOST_ANY, static_cast<enet_uint16>(std::max(0, _inside->ListenPort))};
    _inside->Host =
        enet_host_create(listens ? &address : nullptr, static_cast<size_t>(_inside->MostPeers), channels, 0, 0);
    if (!_inside->Host)
        throw std::runtime_error(listens ? "port " + std::to_string(_inside->ListenPort) + " cannot be used"
                                         : "the network cannot be used");
    _inside->Host->maximumPacketSize = 1 << 18; // pieces and states are far smaller
    for (const std::string& server : _inside->Servers)
    {
        size_t colon = server.rfind(':');
        ENetAddress there{};
        std::optional<int> port = colon == std::string::npos ? std::nullopt : ToInt(server.substr(colon + 1));
        if (!port || *port < 1 || *port > 0xFFFF || enet_address_set_host(&there, server.substr(0, colon).c_str()) != 0)
            throw std::runtime_error("there is no server at '" + server + "'");
        there.port = static_cast<enet_uint16>(*port);
        enet_host_connect(_inside->Host, &there, channels, 0);
    }
}

bool EnetTransport::Next(Notice& notice)
{
    ENetEvent event;
    while (_inside->Host && enet_host_service(_inside->Host, &event, 0) > 0)
    {
        notice.Peer = static_cast<int>(event.peer - _inside->Host->peers);
        notice.Bytes.clear();
        switch (event.type)
        {
        case ENET_EVENT_TYPE_CONNECT:
            notice.What = Notice::Kind::Reached;
            return true;
        case ENET_EVENT_TYPE_DISCONNECT:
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
