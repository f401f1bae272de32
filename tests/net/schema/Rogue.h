#pragma once
#include "engine/session/Link.h"
#include "engine/session/NetworkId.h"
#include "engine/session/Transport.h"
#include <memory>

namespace tarnwick
{

/// A peer that follows no rules. It sends anything it likes, as fast as it likes.
class Rogue
{
public:
    using Bytes = std::vector<uint8_t>;
    /// Values, each with its number of bits.
    using Fields = std::vector<std::pair<uint32_t, int>>;
    static void Put(BitWriter& to, const Fields& fields)
    {
        for (auto [value, bits] : fields)
            to.Bits(value, bits);
    }
    static Bytes BytesOf(const Fields& fields)
    {
        BitWriter writer;
        Put(writer, fields);
        return writer.Take();
    }
    /// Returns the message that asks to join, without a token.
    static Bytes AsksToJoin() { return BytesOf({{1, 8}, {0, 17}}); }

    explicit Rogue(std::unique_ptr<Transport> wire) : _wire(std::move(wire)) { _wire->Open(); }

    void Say(const Bytes& message)
    {
        _link.Queue(message);
        while (_link.BytesQueued() > 0)
            _wire->Send(other(), _link.NextPiece(), true);
    }
    /// Sends a numbered packet with commands that are as empty as possible.
    void Command(NetworkId entity, uint32_t type, int inputBits, const std::vector<int>& frames)
    {
        BitWriter packet;
        _link.Open(packet);
        Put(packet, {{0, 32}, {1, 1}, {entity.Entity, 8}, {static_cast<uint32_t>(frames.size()), 3}});
        for (int frame : frames)
        {
            Put(packet, {{type, 8}, {static_cast<uint32_t>(frame), 32}});
            for (int i = 0; i < inputBits; ++i)
                packet.Bool(false);
        }
        packet.Bits(0, 3);
        _wire->Send(other(), packet.Take(), false);
    }

private:
    int other()
    {
        for (Transport::Notice notice; _wire->Next(notice);)
            _other = notice.Peer;
        return _other;
    }
    std::unique_ptr<Transport> _wire;
    Link _link;
    int _other = 0;
};

} // namespace tarnwick
