/*
 * Packs and unpacks gzip streams in memory with zlib. Packing is a single call into a buffer of
 * sufficient size. Unpacking goes through a reader that keeps its position between calls, so one
 * caller can grow its buffer step by step while another fills a fixed one. Failures are thrown as
 * exceptions.
 */
#include "engine/base/Gzip.h"
#include <algorithm>
#include <stdexcept>
#include <zlib.h>

namespace tarnwick
{

namespace
{

constexpr int GzipWindow = 15 + 16; // the largest window, with gzip header and checksum

void setInput(z_stream& zlib, std::span<const uint8_t> bytes)
{
    // zlib counts input in 32 bits, so the cast below would silently drop the upper part of a
    // larger size.
    if (bytes.size() > UINT32_MAX)
        throw std::runtime_error("gzip: too much data for one stream");
    zlib.next_in = const_cast<Bytef*>(bytes.data()); // only read
    zlib.avail_in = static_cast<uInt>(bytes.size());
}

/// Unpacks one stream piece by piece.
class Inflater
{
public:
    explicit Inflater(std::span<const uint8_t> stream)
    {
        // The input must be set first, because zlib expects these fields to be filled before the
        // initialisation.
        setInput(_zlib, stream);
        if (inflateInit2(&_zlib, GzipWindow) != Z_OK)
            throw std::runtime_error("gzip: out of memory");
    }
    ~Inflater() { inflateEnd(&_zlib); }
    // A copy would share zlib's internal state, and both destructors would free it.
    Inflater(const Inflater&) = delete;
    Inflater& operator=(const Inflater&) = delete;

    /// Fills `into` and returns the number of bytes written. That is less than its size only at the end of the stream.
    size_t Read(std::span<uint8_t> into)
    {
        _zlib.next_out = into.data();
        _zlib.avail_out = static_cast<uInt>(into.size());
        // After the end of the stream, further calls skip the loop and return 0.
        while (!_ended && _zlib.avail_out > 0)
        {
            int result = inflate(&_zlib, Z_NO_FLUSH);
            _ended = result == Z_STREAM_END;
            // There is still room for output here, so no progress means that the input has run
            // out.
            if (result == Z_BUF_ERROR)
                throw std::runtime_error("gzip: the stream is truncated");
            if (result != Z_OK && !_ended)
                throw std::runtime_error(std::string("gzip: ") + (_zlib.msg ? _zlib.msg : "the stream is damaged"));
        }
        return into.size() - _zlib.avail_out;
    }

private:
    z_stream _zlib{};
    bool _ended = false;
};

std::span<const uint8_t> bytesOf(std::string_view text)
{
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

} // namespace

Bytes Gzip(std::span<const uint8_t> data, GzipLevel level)
{
    z_stream zlib{};
    setInput(zlib, data);
    if (deflateInit2(&zlib, static_cast<int>(level), Z_DEFLATED, GzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::runtime_error("gzip: out of memory");
    Bytes stream(deflateBound(&zlib, data.size()));
    zlib.next_out = stream.data();
    zlib.avail_out = static_cast<uInt>(stream.size());
    int result = deflate(&zlib, Z_FINISH);
    stream.resize(zlib.total_out);
    // Comes before the check, so that zlib's state is also freed when compression failed.
    deflateEnd(&zlib);
    if (result != Z_STREAM_END)
        throw std::runtime_error("gzip: compression failed");
    return stream;
}

Bytes Gzip(std::string_view text, GzipLevel level) { return Gzip(bytesOf(text), level); }

Bytes Gunzip(std::span<const uint8_t> stream, size_t limit)
{
    Inflater inflater(stream);
    Bytes data;
    // Starts with a guess of four times the packed size, then about doubles the buffer each round.
    // With 100 packed bytes and a limit of 10000, the rounds ask for 4097, 4098 and 1806 bytes. If
    // all are filled, that makes 10001, one too many.
    for (size_t piece = std::max<size_t>(stream.size() * 4, 4096);; piece = data.size())
    {
        // Ask for one byte beyond the limit, to tell "too much" from "exactly enough".
        size_t had = data.size(), wanted = std::min(piece, limit - had) + 1;
        data.resize(had + wanted);
        size_t got = inflater.Read(std::span(data).subspan(had));
        data.resize(had + got);
        if (data.size() > limit)
            throw std::runtime_error("gzip: the stream holds more than " + std::to_string(limit) + " bytes");
        if (got < wanted)
            return data;
    }
}

std::string GunzipText(std::span<const uint8_t> stream, size_t limit)
{
    Bytes data = Gunzip(stream, limit);
    return std::string(data.begin(), data.end());
}

size_t GunzipInto(std::span<const uint8_t> stream, std::span<uint8_t> into)
{
    Inflater inflater(stream);
    size_t got = inflater.Read(into);
    uint8_t beyond;
    // A full buffer stops the reader before it has seen the end. If the content goes on, the extra
    // byte is dropped and not counted.
    if (got == into.size())
        inflater.Read({&beyond, 1}); // reads the checksum if the stream ends here
    return got;
}

} // namespace tarnwick
