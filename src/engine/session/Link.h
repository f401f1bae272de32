#pragma once
#include "engine/session/Bits.h"
#include <deque>
#include <optional>
#include <span>

namespace tarnwick
{

/// The two channels to one peer. Messages arrive complete and in order, whatever their length: they are sent as one
/// stream, in packets that the transport delivers reliably. Numbered packets may be lost, and they report which packets
/// of the other side have arrived.
class Link
{
public:
    /// Longer messages are neither sent nor accepted.
    static constexpr size_t LongestMessage = 1 << 20;
    /// The maximum size of a packet, unless a single value is longer.
    static constexpr size_t PacketSize = 1200;

    // Messages.
    void Queue(std::span<const uint8_t> message);
    size_t BytesQueued() const { return _out.size() - _outDone; }
    /// All bytes ever queued, and those already sent.
    uint64_t TotalQueued() const { return _total; }
    uint64_t TotalSent() const { return _total - BytesQueued(); }
    /// Returns the next piece of the stream, or an empty one if everything has been sent.
    std::vector<uint8_t> NextPiece();
    /// Appends a received piece to the stream.
    void TakePiece(std::span<const uint8_t> piece);
    size_t BytesUnread() const { return _in.size() - _inDone; }
    /// Returns the next message once it is complete. Throws WireError if the message claims to be longer than
    /// `longest`: nothing more can be read from this peer then.
    std::optional<std::vector<uint8_t>> NextMessage(size_t longest = LongestMessage);

    // Numbered packets.
    /// Starts a packet with its number and the list of packets that have arrived here. Returns the number.
    uint16_t Open(BitWriter& packet);
    struct Opened
    {
        uint16_t Number;
        bool IsNew; ///< false if it arrives late or twice, so its content is outdated
    };
    /// Reads what Open wrote, and records which packets sent from here have arrived or were lost.
    Opened ReadOpening(BitReader& packet);
    /// Tells the other side in the next packet that this one has arrived.
    void Confirm(uint16_t number);

    struct Fate
    {
        uint16_t Number;
        bool Arrived;
    };
    /// Packets that are now known to have arrived or to be lost, in order. Taken by the code that sends lost content
    /// again.
    std::vector<Fate> Fates;

private:
    std::vector<uint8_t> _out;
    size_t _outDone = 0;
    uint64_t _total = 0;
    std::vector<uint8_t> _in;
    size_t _inDone = 0;

    uint16_t _lastSent = 0;
    std::deque<uint16_t> _unknown; // sent, but not known yet whether they have arrived
    uint16_t _lastSeen = 0;        // the newest number received
    bool _seenAny = false;
    uint16_t _lastConfirmed = 0;
    uint32_t _confirmedBefore = 0; // bit k: whether the packet k + 1 before _lastConfirmed has arrived
    bool _confirmedAny = false;
};

} // namespace tarnwick
