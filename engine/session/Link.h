#pragma once
#include "engine/session/Bits.h"
#include <deque>
#include <optional>
#include <span>

namespace tarnwick
{

/// The wire's two ways to one peer. Messages arrive complete and in order, however long: they travel as one stream in
/// packets that the transport delivers reliably. Numbered packets may be lost, and tell whether those of the other side
/// arrived.
class Link
{
public:
    /// Nothing longer is sent or accepted.
    static constexpr size_t LongestMessage = 1 << 20;
    /// What a packet holds at the most, apart from a single value that is longer.
    static constexpr size_t PacketSize = 1200;

    // Messages.
    void Queue(std::span<const uint8_t> message);
    size_t BytesQueued() const { return _out.size() - _outDone; }
    /// All bytes ever queued, and those that have left.
    uint64_t TotalQueued() const { return _total; }
    uint64_t TotalSent() const { return _total - BytesQueued(); }
    /// The next piece of the stream; empty when all is out.
    std::vector<uint8_t> NextPiece();
    /// Puts a piece to the others.
    void TakePiece(std::span<const uint8_t> piece);
    size_t BytesUnread() const { return _in.size() - _inDone; }
    /// The next message, once it is complete. Throws WireError when it says that it is longer than `longest`: this peer
    /// cannot be understood any more.
    std::optional<std::vector<uint8_t>> NextMessage(size_t longest = LongestMessage);

    // Numbered packets.
    /// Opens a packet: its number and which ones have arrived here. Returns the number.
    uint16_t Open(BitWriter& packet);
    struct Opened
    {
        uint16_t Number;
        bool IsNew; ///< false for one that comes late or twice: its news are old
    };
    /// Reads what Open wrote, and notes what became of the packets sent from here.
    Opened ReadOpening(BitReader& packet);
    /// Tells the other side, with the next packet, that this one arrived.
    void Confirm(uint16_t number);

    struct Fate
    {
        uint16_t Number;
        bool Arrived;
    };
    /// Packets of which it is now known, in order; taken by whoever resends.
    std::vector<Fate> Fates;

private:
    std::vector<uint8_t> _out;
    size_t _outDone = 0;
    uint64_t _total = 0;
    std::vector<uint8_t> _in;
    size_t _inDone = 0;

    uint16_t _lastSent = 0;
    std::deque<uint16_t> _unknown; // sent, fate not known yet
    uint16_t _lastSeen = 0;        // the newest that came
    bool _seenAny = false;
    uint16_t _lastConfirmed = 0;
    uint32_t _confirmedBefore = 0; // bit k: the one k + 1 before the last
    bool _confirmedAny = false;
};

} // namespace tarnwick
