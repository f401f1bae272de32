/*
 * Prepares tune text and measures finished MIDI data. ExpandTune goes through the text once, line
 * by line, so a definition affects only what comes after it. LengthOfTune walks the chunks of a
 * MIDI file with Walk, gathers tempo changes from all tracks in one map, and then adds up the time
 * between them. Walk never reads beyond its bytes, so truncated data gives zeros and ends the
 * loops.
 */
#include "tools/sounds/Tune.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <map>
#include <stdexcept>

namespace tarnwick
{

namespace
{
/// Reads byte by byte. Returns zeros beyond the end.
class Walk
{
public:
    explicit Walk(std::span<const uint8_t> bytes) : _bytes(bytes) {}
    bool IsOver() const { return _at >= _bytes.size(); }
    uint8_t Byte() { return IsOver() ? 0 : _bytes[_at++]; }
    uint8_t Peek() const { return IsOver() ? 0 : _bytes[_at]; }
    // The first byte is the highest, as in MIDI: 0x01 0xE0 gives 480.
    uint32_t Number(int bytes)
    {
        uint32_t number = 0;
        while (bytes-- > 0)
            number = number << 8 | Byte();
        return number;
    }
    // Reads MIDI's variable length: seven bits per byte, with the high bit set while more follow.
    // 0x81 0x48 gives 1 * 128 + 72 = 200. It stops after four bytes, the longest that MIDI allows.
    uint32_t Length()
    {
        uint32_t number = 0;
        for (int i = 0; i < 4; ++i)
        {
            uint8_t byte = Byte();
            number = number << 7 | (byte & 127u);
            if (!(byte & 128))
                break;
        }
        return number;
    }
    // Splits off the next bytes and steps over them, however many of them the caller goes on to
    // read. A count that is too large is cut to what is left.
    Walk Take(size_t count)
    {
        count = std::min(count, _bytes.size() - _at);
        _at += count;
        return Walk(_bytes.subspan(_at - count, count));
    }

private:
    std::span<const uint8_t> _bytes;
    size_t _at = 0;
};
} // namespace

std::string ExpandTune(std::string_view text)
{
    constexpr std::string_view let = "%let ";
    auto isName = [](char letter) { return std::isalnum(static_cast<unsigned char>(letter)) != 0; };
    std::map<std::string, std::string> known;
    std::string tune;
    for (const std::string& line : Split(text, '\n'))
    {
        std::string expanded;
        for (size_t i = 0; i < line.size();)
        {
            if (line[i] != '$')
            {
                expanded += line[i++];
                continue;
            }
            const size_t begin = ++i;
            while (i < line.size() && isName(line[i]))
                ++i;
            auto found = known.find(line.substr(begin, i - begin));
            if (found == known.end())
                throw std::runtime_error("'$" + line.substr(begin, i - begin) + "' is not defined above");
            int times = 1;
            // The factor is a single digit, and a star without a digit stays in the text. "$A*0"
            // leaves nothing.
            if (i + 1 < line.size() && line[i] == '*' && std::isdigit(static_cast<unsigned char>(line[i + 1])))
                times = line[i + 1] - '0', i += 2;
            // The space keeps a copy apart from the next one and from the text that follows.
            while (times-- > 0)
                expanded += found->second + " ";
        }
        // Definitions are expanded before they are stored, so their text contains no names to look
        // up later. Redefining a name does not change definitions that already used it.
        if (!expanded.starts_with(let))
            tune += expanded + "\n";
        else if (size_t equals = expanded.find('='); equals != std::string::npos)
            known[Trim(std::string_view(expanded).substr(let.size(), equals - let.size()))] =
                Trim(std::string_view(expanded).substr(equals + 1));
    }
    return tune;
}

double LengthOfTune(std::span<const uint8_t> midi)
{
    Walk file(midi);
    if (file.Number(4) != 0x4D546864) // "MThd"
        return 0;
    Walk header = file.Take(file.Number(4));
    header.Number(4);
    uint32_t beat = std::max(1u, header.Number(2));   // in ticks
    std::map<uint64_t, uint32_t> tempos{{0, 500000}}; // microseconds per beat, by the tick at which they start to apply
    uint64_t end = 0;
    while (!file.IsOver())
    {
        file.Number(4);
        Walk track = file.Take(file.Number(4));
        uint64_t now = 0;
        // Starts anew for each track, since tracks play at the same time and count their ticks
        // from zero.
        for (uint8_t status = 0; !track.IsOver();)
        {
            now += track.Length();
            // A byte without the high bit is already data, and the previous status applies again.
            // It is only peeked at, so that it is still there to be taken as data.
            if (track.Peek() & 128)
                status = track.Byte();
            if (status == 0xFF)
            {
                uint8_t kind = track.Byte();
                Walk data = track.Take(track.Length());
                if (kind == 0x51)
                    tempos[now] = data.Number(3);
            }
            else if (status == 0xF0 || status == 0xF7)
                track.Take(track.Length());
            else
                track.Take(status >= 0xC0 && status < 0xE0 ? 1 : 2);
        }
        end = std::max(end, now);
    }
    // Rounds down to half a beat: with 480 ticks per beat, an end at 1925 becomes 1920.
    end -= end % std::max(1u, beat / 2); // the program that writes these files adds a moment after the last note
    double seconds = 0;
    // Each tempo lasts until the next one or the end. With 480 ticks per beat, an end at 1920 and
    // a change from 500000 to 1000000 at tick 960, this gives 2 * 0.5 + 2 * 1 = 3 seconds. The
    // entry at tick 0 covers the time before the first change.
    for (auto tempo = tempos.begin(); tempo != tempos.end() && tempo->first < end; ++tempo)
    {
        auto next = std::next(tempo);
        uint64_t until = next == tempos.end() ? end : std::min(end, next->first);
        seconds += static_cast<double>(until - tempo->first) / beat * tempo->second / 1e6;
    }
    return seconds;
}

} // namespace tarnwick
