#pragma once
#include "engine/base/Quaternion.h"
#include "engine/session/NetworkId.h"
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

/// Something that arrived does not make sense. Costs the message it stands in, no more.
class WireError : public std::runtime_error
{
public:
    explicit WireError(const std::string& what) : std::runtime_error(what) {}
};

/// Writes a stream of bits: bit k is bit k mod 8 of byte k div 8, values start with their lowest bit, and nothing is
/// aligned.
class BitWriter
{
public:
    /// The lowest `count` bits, 0 to 32.
    void Bits(uint32_t value, int count)
    {
        _pending |= static_cast<uint64_t>(count == 32 ? value : value & ((1u << count) - 1)) << _held;
        _held += count;
        if (_held >= 32)
            flushWord();
    }
    void Bool(bool value) { Bits(value, 1); }
    void Int(int32_t value) { Bits(static_cast<uint32_t>(value), 32); }
    /// Readers refuse what is not finite, so no number travels as 0, and an endless one as the largest there is.
    void Float(float value);
    /// The low half first.
    void Unsigned64(uint64_t value);
    /// 7 bits a byte, the lowest first, the top bit on all but the last.
    void Variable(uint32_t value);
    void Id(NetworkId id);
    /// A 16-bit count of bytes, and the bytes. What would not fit is cut off between two characters.
    void Text(std::string_view text);
    void Vector(const Vector3& value) { Float(value.X), Float(value.Y), Float(value.Z); }
    void Rotation(const Quaternion& value) { Float(value.X), Float(value.Y), Float(value.Z), Float(value.W); }
    /// Without a count of their own.
    void Bytes(std::span<const uint8_t> bytes);

    size_t BitCount() const { return _bytes.size() * 8 + static_cast<size_t>(_held); }
    size_t ByteCount() const { return (BitCount() + 7) / 8; }
    /// Fills up the last byte with zeros and hands everything over; the writer starts anew.
    std::vector<uint8_t> Take();
    void Clear() { _bytes.clear(), _pending = 0, _held = 0; }

private:
    void flushWord();
    std::vector<uint8_t> _bytes;
    uint64_t _pending = 0;
    int _held = 0;
};

/// Reads what a BitWriter wrote. Whatever it is given, it never reads beyond the end, and throws WireError instead.
class BitReader
{
public:
    explicit BitReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

    uint32_t Bits(int count);
    bool Bool() { return Bits(1) != 0; }
    int32_t Int() { return static_cast<int32_t>(Bits(32)); }
    /// Throws for a number that is not finite.
    float Float();
    uint64_t Unsigned64();
    uint32_t Variable();
    NetworkId Id();
    std::string Text();
    Vector3 Vector();
    /// Always of unit length.
    Quaternion Rotation();
    std::vector<uint8_t> Bytes(size_t count);
    /// The count of a list whose elements take at least `bitsEach` bits. Zero or less is none; more than can follow
    /// throws.
    int Count(int bitsEach);

    size_t BitsLeft() const { return _bytes.size() * 8 - _at; }

private:
    std::span<const uint8_t> _bytes;
    size_t _at = 0;
};

} // namespace tarnwick
