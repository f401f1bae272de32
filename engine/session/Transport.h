#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

/// Carries packets between this peer and others, which it counts by numbers of its own. A server's transport waits for
/// peers; a client's reaches the servers that it was told of.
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
    /// Throws std::runtime_error, with a reason that people understand, when it cannot.
    virtual void Open() = 0;
    /// The next thing that happened; false when there is none.
    virtual bool Next(Notice& notice) = 0;
    /// Reliable packets arrive once and in order; the others may be lost.
    virtual void Send(int peer, std::span<const uint8_t> bytes, bool reliable) = 0;
    virtual void Drop(int peer) = 0;
    /// The time there and back, in milliseconds.
    virtual int Ping(int peer) const = 0;
};

} // namespace tarnwick
