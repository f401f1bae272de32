#include "engine/session/Bits.h"
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <limits>

namespace tarnwick
{

void BitWriter::flushWord()
{
    size_t at = _bytes.size();
    _bytes.resize(at + 4);
    uint32_t word = static_cast<uint32_t>(_pending);
    for (size_t i = 0; i < 4; ++i)
        _bytes[at + i] = static_cast<uint8_t>(word >> (8 * i));
    _pending >>= 32;
    _held -= 32;
}

void BitWriter::Float(float value)
{
    if (!std::isfinite(value))
        value = std::isnan(value) ? 0 : std::copysign(std::numeric_limits<float>::max(), value);
    Bits(std::bit_cast<uint32_t>(value), 32);
}

void BitWriter::Unsigned64(uint64_t value)
{
    Bits(static_cast<uint32_t>(value), 32);
    Bits(static_cast<uint32_t>(value >> 32), 32);
}

void BitWriter::Variable(uint32_t value)
{
    for (; value >= 0x80; value >>= 7)
        Bits((value & 0x7F) | 0x80, 8);
    Bits(value, 8);
}

void BitWriter::Id(NetworkId id)
{
    Variable(id.Entity);
    Variable(id.Connection);
}

void BitWriter::Text(std::string_view text)
{
    size_t count = std::min<size_t>(text.size(), 0xFFFF);
    while (count < text.size() && count > 0 && (static_cast<uint8_t>(text[count]) & 0xC0) == 0x80)
        --count;
    Bits(static_cast<uint32_t>(count), 16);
    Bytes({reinterpret_cast<const uint8_t*>(text.data()), count});
}

void BitWriter::Bytes(std::span<const uint8_t> bytes)
{
    size_t i = 0;
    for (; i + 4 <= bytes.size(); i += 4)
        Bits(bytes[i] | bytes[i + 1] << 8 | bytes[i + 2] << 16 | static_cast<uint32_t>(bytes[i + 3]) << 24, 32);
    for (; i < bytes.size(); ++i)
        Bits(bytes[i], 8);
}

std::vector<uint8_t> BitWriter::Take()
{
    for (; _held > 0; _held -= 8, _pending >>= 8)
        _bytes.push_back(static_cast<uint8_t>(_pending));
    std::vector<uint8_t> taken = std::move(_bytes);
    Clear();
    return taken;
}

uint32_t BitReader::Bits(int count)
{
    if (static_cast<size_t>(count) > BitsLeft())
        throw WireError("a message is truncated");
    static_assert(std::endian::native == std::endian::little);
    uint64_t word = 0;
    size_t byte = _at / 8, skip = _at % 8;
    if (size_t left = _bytes.size() - byte; left >= sizeof(word))
        std::memcpy(&word, _bytes.data() + byte, sizeof(word));
    else
        std::copy_n(_bytes.begin() + static_cast<ptrdiff_t>(byte), left, reinterpret_cast<uint8_t*>(&word));
    _at += static_cast<size_t>(count);
    return static_cast<uint32_t>(word >> skip & ((1ull << count) - 1));
}

float BitReader::Float()
{
    float value = std::bit_cast<float>(Bits(32));
    if (!std::isfinite(value))
        throw WireError("a number is not finite");
    return value;
}

uint64_t BitReader::Unsigned64()
{
    uint64_t low = Bits(32);
    return low | static_cast<uint64_t>(Bits(32)) << 32;
}

uint32_t BitReader::Variable()
{
    uint64_t value = 0;
    for (int shift = 0; shift < 35; shift += 7)
    {
        uint32_t byte = Bits(8);
        value |= static_cast<uint64_t>(byte & 0x7F) << shift;
        if (byte < 0x80)
        {
            if (value > 0xFFFFFFFF)
                break;
            return static_cast<uint32_t>(value);
        }
    }
    throw WireError("a number is too long");
}

NetworkId BitReader::Id()
{
    uint32_t entity = Variable();
    return {Variable(), entity};
}

std::string BitReader::Text()
{
    size_t count = Bits(16);
    std::vector<uint8_t> bytes = Bytes(count);
    return {bytes.begin(), bytes.end()};
}

Vector3 BitReader::Vector()
{
    float x = Float(), y = Float();
    return {x, y, Float()};
}

Quaternion BitReader::Rotation()
{
    double x = Float(), y = Float(), z = Float(), w = Float();
    double length = std::sqrt(x * x + y * y + z * z + w * w);
    if (length == 0)
        return {};
    if (std::abs(length - 1) < 1e-4) // a valid rotation must arrive unchanged, to the bit
        length = 1;
    auto unit = [&](double part) { return static_cast<float>(part / length); };
    return {unit(x), unit(y), unit(z), unit(w)};
}

std::vector<uint8_t> BitReader::Bytes(size_t count)
{
    if (count > BitsLeft() / 8)
        throw WireError("a message is truncated");
    std::vector<uint8_t> bytes(count);
    if (_at % 8 == 0 && count > 0)
    {
        std::memcpy(bytes.data(), _bytes.data() + _at / 8, count);
        _at += count * 8;
    }
    else
        for (uint8_t& byte : bytes)
            byte = static_cast<uint8_t>(Bits(8));
    return bytes;
}

int BitReader::Count(int bitsEach)
{
    int32_t count = Int();
    if (count <= 0)
        return 0;
    if (static_cast<size_t>(count) > BitsLeft() / static_cast<size_t>(bitsEach))
        throw WireError("a list claims to be longer than its message");
    return count;
}

} // namespace tarnwick
