#pragma once
#include <cstdint>
#include <span>
#include <vector>

namespace tarnwick
{

/// Splits bytes into chunks that fit into a message, or joins them again.
class ByteChunkifier
{
public:
    /// For splitting.
    ByteChunkifier(std::vector<uint8_t> array, int chunkSize);
    /// For joining. The bytes are 0 until they are written.
    ByteChunkifier(int totalSize, int chunkSize);

    int ChunkSize() const { return _chunkSize; }
    int Size() const { return static_cast<int>(_array.size()); }
    const std::vector<uint8_t>& FullArray() const { return _array; }

    /// Reads the next chunk. Returns false if there is none.
    bool ReadChunk(std::vector<uint8_t>& buffer);
    bool HasBytesLeft() const { return _byteIndex < Size(); }

    /// Returns false for an invalid index or length: all chunks except the last must have the full length.
    bool WriteChunk(std::span<const uint8_t> buffer, int index);
    bool HasAllChunks() const;

private:
    std::vector<uint8_t> _array;
    int _chunkSize;
    int _byteIndex = 0;
    std::vector<bool> _written;
};

} // namespace tarnwick
