#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

/// Sends packets between this peer and others, which it identifies by numbers of its own. A server's transport waits
/// for peers. A client's transport connects to the servers that it was given.
class Transport
{
public:
    virtual ~Transport() = default;

    struct Notice
    {
        enum class Kind
        {
            Reached,
            Lost,
            Packet,
            ReliablePacket
        };
        Kind What = Kind::Packet;
        int Peer = 0;
        std::vector<uint8_t> Bytes;
    };
    /// Throws std::runtime_error if it fails, with a reason that players can understand.
    virtual void Open() = 0;
    /// Gets the next thing that has happened. Returns false if there is none.
    virtual bool Next(Notice& notice) = 0;
    /// Reliable packets arrive once and in order; the others may be lost.
    virtual void Send(int peer, std::span<const uint8_t> bytes, bool reliable) = 0;
    virtual void Drop(int peer) = 0;
    /// The round-trip time in milliseconds.
    virtual int Ping(int peer) const = 0;
};

} // namespace tarnwick
