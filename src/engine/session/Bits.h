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

/// Thrown when received data is invalid. Only the message that contains it is lost.
class WireError : public std::runtime_error
{
public:
    explicit WireError(const std::string& what) : std::runtime_error(what) {}
};

/// Writes a stream of bits. Bit k is bit k mod 8 of byte k div 8, values start with their lowest bit, and nothing is
/// aligned.
class BitWriter
{
public:
    /// Writes the lowest `count` bits of the value. `count` is 0 to 32.
    void Bits(uint32_t value, int count)
    {
        _pending |= static_cast<uint64_t>(count == 32 ? value : value & ((1u << count) - 1)) << _held;
        _held += count;
        if (_held >= 32)
            flushWord();
    }
    void Bool(bool value) { Bits(value, 1); }
    void Int(int32_t value) { Bits(static_cast<uint32_t>(value), 32); }
    /// Readers reject numbers that are not finite. So NaN is sent as 0, and infinity as the largest float.
    void Float(float value);
    /// Writes the lower half first.
    void Unsigned64(uint64_t value);
    /// Writes 7 bits per byte, lowest first. Every byte except the last has its top bit set.
    void Variable(uint32_t value);
    void Id(NetworkId id);
    /// Writes a 16-bit number of bytes, and then the bytes. A text that is too long is cut off between two characters.
    void Text(std::string_view text);
    void Vector(const Vector3& value) { Float(value.X), Float(value.Y), Float(value.Z); }
    void Rotation(const Quaternion& value) { Float(value.X), Float(value.Y), Float(value.Z), Float(value.W); }
    /// Writes only the bytes, without their number.
    void Bytes(std::span<const uint8_t> bytes);

    size_t BitCount() const { return _bytes.size() * 8 + static_cast<size_t>(_held); }
    size_t ByteCount() const { return (BitCount() + 7) / 8; }
    /// Fills the last byte with zeros and returns all bytes. The writer is empty afterwards.
    std::vector<uint8_t> Take();
    void Clear() { _bytes.clear(), _pending = 0, _held = 0; }

private:
    void flushWord();
    std::vector<uint8_t> _bytes;
    uint64_t _pending = 0;
    int _held = 0;
};

/// Reads what a BitWriter wrote. Whatever the data, it never reads beyond the end, but throws WireError instead.
class BitReader
{
public:
    explicit BitReader(std::span<const uint8_t> bytes) : _bytes(bytes) {}

    uint32_t Bits(int count);
    bool Bool() { return Bits(1) != 0; }
    int32_t Int() { return static_cast<int32_t>(Bits(32)); }
    /// Throws WireError if the number is not finite.
    float Float();
    uint64_t Unsigned64();
    uint32_t Variable();
    NetworkId Id();
    std::string Text();
    Vector3 Vector();
    /// Always returns a quaternion of unit length.
    Quaternion Rotation();
    std::vector<uint8_t> Bytes(size_t count);
    /// Reads the length of a list whose elements take at least `bitsEach` bits. Returns 0 for a negative length, and
    /// throws WireError if that many elements cannot follow.
    int Count(int bitsEach);

    size_t BitsLeft() const { return _bytes.size() * 8 - _at; }

private:
    std::span<const uint8_t> _bytes;
    size_t _at = 0;
};

} // namespace tarnwick
