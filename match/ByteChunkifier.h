#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace tarnwick
{

/// Cuts bytes into pieces that fit into a message, or puts them together again.
class ByteChunkifier
{
public:
    /// For cutting.
    ByteChunkifier(std::vector<uint8_t> array, int chunkSize);
    /// For putting together: zeros, until they are written.
    ByteChunkifier(int totalSize, int chunkSize);

    int ChunkSize() const { return _chunkSize; }
    int Size() const { return static_cast<int>(_array.size()); }
    const std::vector<uint8_t>& FullArray() const { return _array; }

    /// The next piece; false when there is none.
    bool ReadChunk(std::vector<uint8_t>& buffer);
    bool HasBytesLeft() const { return _byteIndex < Size(); }

    /// False for a piece that has no place: every one but the last is as long as they all are.
    bool WriteChunk(std::span<const uint8_t> buffer, int index);
    bool HasAllChunks() const;

private:
    std::vector<uint8_t> _array;
    int _chunkSize;
    int _byteIndex = 0;
    std::vector<bool> _written;
};

} // namespace tarnwick
