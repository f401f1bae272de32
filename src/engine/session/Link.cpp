#include "engine/session/Link.h"

namespace tarnwick
{

namespace
{
/// Numbers wrap around, so the signed difference tells which one is newer.
int ahead(uint16_t a, uint16_t b) { return static_cast<int16_t>(a - b); }

/// Removes bytes from the front of a stream. The rest is moved to the front only once it is the smaller part.
std::vector<uint8_t> take(std::vector<uint8_t>& stream, size_t& done, size_t count)
{
    auto from = stream.begin() + static_cast<ptrdiff_t>(done), to = from + static_cast<ptrdiff_t>(count);
    std::vector<uint8_t> taken(from, to);
    done += count;
    if (done > stream.size() / 2)
        stream.erase(stream.begin(), to), done = 0;
    return taken;
}
} // namespace

void Link::Queue(std::span<const uint8_t> message)
{
    size_t before = _out.size();
    auto length = static_cast<uint32_t>(message.size());
    for (; length >= 0x80; length >>= 7)
        _out.push_back(static_cast<uint8_t>(length | 0x80));
    _out.push_back(static_cast<uint8_t>(length));
    _out.insert(_out.end(), message.begin(), message.end());
    _total += _out.size() - before;
}

std::vector<uint8_t> Link::NextPiece() { return take(_out, _outDone, std::min(PacketSize, BytesQueued())); }

void Link::TakePiece(std::span<const uint8_t> piece) { _in.insert(_in.end(), piece.begin(), piece.end()); }

std::optional<std::vector<uint8_t>> Link::NextMessage(size_t longest)
{
    size_t at = _inDone;
    uint64_t length = 0;
    for (int shift = 0;; shift += 7)
    {
        if (shift > 28)
            throw WireError("the length of a message is invalid");
        if (at == _in.size())
            return std::nullopt;
        length |= static_cast<uint64_t>(_in[at] & 0x7F) << shift;
        if (_in[at++] < 0x80)
            break;
    }
    if (length > longest)
        throw WireError("a message of " + std::to_string(length) + " bytes is too long");
    if (_in.size() - at < length)
        return std::nullopt;
    _inDone = at;
    return take(_in, _inDone, static_cast<size_t>(length));
}

uint16_t Link::Open(BitWriter& packet)
{
    packet.Bits(++_lastSent, 16);
    packet.Bool(_confirmedAny);
    if (_confirmedAny)
        packet.Bits(_lastConfirmed, 16), packet.Bits(_confirmedBefore, 32);
    _unknown.push_back(_lastSent);
    if (_unknown.size() > 600) // the other side has confirmed nothing for a long time
        Fates.push_back({_unknown.front(), false}), _unknown.pop_front();
    return _lastSent;
}

Link::Opened Link::ReadOpening(BitReader& packet)
{
    auto number = static_cast<uint16_t>(packet.Bits(16));
    if (packet.Bool())
    {
        auto last = static_cast<uint16_t>(packet.Bits(16));
        uint32_t before = packet.Bits(32);
        // The other side drops late packets. So a packet is lost if a newer one is confirmed and this one is not.
        while (!_unknown.empty() && ahead(last, _unknown.front()) >= 0 && ahead(_lastSent, last) >= 0)
        {
            int back = ahead(last, _unknown.front());
            Fates.push_back({_unknown.front(), back == 0 || (back <= 32 && (before >> (back - 1) & 1))});
            _unknown.pop_front();
        }
    }
    bool isNew = !_seenAny || ahead(number, _lastSeen) > 0;
    if (isNew)
        _seenAny = true, _lastSeen = number;
    return {number, isNew};
}

void Link::Confirm(uint16_t number)
{
    int step = _confirmedAny ? ahead(number, _lastConfirmed) : 0;
    if (!_confirmedAny || step > 0)
    {
        _confirmedBefore =
            step == 0 || step > 32
                ? 0
                : static_cast<uint32_t>((static_cast<uint64_t>(_confirmedBefore) << step) | 1ull << (step - 1));
        _lastConfirmed = number;
        _confirmedAny = true;
    }
}

} // namespace tarnwick
