#include "engine/session/Link.h"

namespace tarnwick
{

namespace
{
/// Numbers go round: the difference tells which one is newer.
int ahead(uint16_t a, uint16_t b) { return static_cast<int16_t>(a - b); }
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

std::vector<uint8_t> Link::NextPiece(size_t most)
{
    size_t count = std::min(most, BytesQueued());
    auto from = _out.begin() + static_cast<ptrdiff_t>(_outDone);
    std::vector<uint8_t> piece(from, from + static_cast<ptrdiff_t>(count));
    _outDone += count;
    if (_outDone == _out.size())
        _out.clear(), _outDone = 0;
    else if (_outDone > 0x10000)
        _out.erase(_out.begin(), _out.begin() + static_cast<ptrdiff_t>(_outDone)), _outDone = 0;
    return piece;
}

void Link::TakePiece(std::span<const uint8_t> piece, size_t longest)
{
    _in.insert(_in.end(), piece.begin(), piece.end());
    size_t done = 0;
    for (;;)
    {
        size_t at = done, length = 0;
        bool complete = false;
        for (int shift = 0; at < _in.size() && !complete; shift += 7)
        {
            if (shift > 28)
                throw WireError("a message's length makes no sense");
            length |= static_cast<size_t>(_in[at] & 0x7F) << shift;
            complete = _in[at++] < 0x80;
        }
        if (complete && length > longest)
            throw WireError("a message of " + std::to_string(length) + " bytes is too long");
        if (!complete || _in.size() - at < length)
            break;
        auto from = _in.begin() + static_cast<ptrdiff_t>(at);
        Messages.emplace_back(from, from + static_cast<ptrdiff_t>(length));
        done = at + length;
    }
    _in.erase(_in.begin(), _in.begin() + static_cast<ptrdiff_t>(done));
}

uint16_t Link::Open(BitWriter& packet)
{
    packet.Bits(++_lastSent, 16);
    packet.Bool(_confirmedAny);
    if (_confirmedAny)
        packet.Bits(_lastConfirmed, 16), packet.Bits(_confirmedBefore, 32);
    _unknown.push_back(_lastSent);
    if (_unknown.size() > 600) // the other side has confirmed nothing for ages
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
        // Late packets are thrown away by the other side, so what is older than a confirmed one and not confirmed is
        // lost.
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
