/*
 * Cuts a byte array into chunks of equal size, the last one perhaps shorter, or rebuilds it from
 * chunks that arrive in any order.
 */
#include "match/ByteChunkifier.h"
#include <algorithm>

namespace tarnwick
{

ByteChunkifier::ByteChunkifier(std::vector<uint8_t> array, int chunkSize)
    : _array(std::move(array)), _chunkSize(chunkSize)
{
}

// Rounds up to whole chunks: 10 bytes in chunks of 4 give (10 + 3) / 4 = 3. The chunk size must be
// above zero.
ByteChunkifier::ByteChunkifier(int totalSize, int chunkSize)
    : _array(static_cast<size_t>(totalSize)), _chunkSize(chunkSize),
      _written(static_cast<size_t>((totalSize + chunkSize - 1) / chunkSize))
{
}

bool ByteChunkifier::ReadChunk(std::vector<uint8_t>& buffer)
{
    const auto from = _array.begin() + _byteIndex;
    // Those 10 bytes are read as 4, 4, 2 and then 0, which empties the buffer and returns false.
    const int length = std::min(_chunkSize, Size() - _byteIndex);
    buffer.assign(from, from + length);
    _byteIndex += length;
    return length > 0;
}

bool ByteChunkifier::WriteChunk(std::span<const uint8_t> buffer, int index)
{
    if (index < 0 || index >= static_cast<int>(_written.size()))
        return false;
    const int at = index * _chunkSize;
    // Only the exact length fits: chunk 2 starts at 8 and must have 2 bytes. A repeated chunk
    // overwrites the earlier one.
    if (static_cast<int>(buffer.size()) != std::min(_chunkSize, Size() - at))
        return false;
    std::ranges::copy(buffer, _array.begin() + at);
    _written[static_cast<size_t>(index)] = true;
    return true;
}

bool ByteChunkifier::HasAllChunks() const
{
    return std::ranges::all_of(_written, [](bool isThere) { return isThere; });
}

} // namespace tarnwick
