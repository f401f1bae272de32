#pragma once
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

using Bytes = std::vector<uint8_t>;

enum class GzipLevel
{
    Default = -1,
    Fastest = 1
};

/// One gzip stream. The same bytes give the same stream at any time.
Bytes Gzip(std::span<const uint8_t> data, GzipLevel level = GzipLevel::Default);
Bytes Gzip(std::string_view text, GzipLevel level = GzipLevel::Default);

/// All that a gzip stream holds. Throws `std::runtime_error` when it is none, is damaged, ends early, or holds more
/// than `limit` bytes: a few bytes from outside can unfold to gigabytes.
Bytes Gunzip(std::span<const uint8_t> stream, size_t limit);
std::string GunzipText(std::span<const uint8_t> stream, size_t limit);
/// Fills `into` from the start of the stream and returns how many bytes there were; what is beyond is not read. Throws
/// as `Gunzip` does for damage met on the way.
size_t GunzipInto(std::span<const uint8_t> stream, std::span<uint8_t> into);

} // namespace tarnwick
