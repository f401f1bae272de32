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

/// Returns one gzip stream. The same bytes always give the same stream.
Bytes Gzip(std::span<const uint8_t> data, GzipLevel level = GzipLevel::Default);
Bytes Gzip(std::string_view text, GzipLevel level = GzipLevel::Default);

/// Returns the whole content of a gzip stream. Throws `std::runtime_error` if it is not one, is damaged, ends early, or
/// holds more than `limit` bytes. The limit matters, because a few bytes from outside can unpack to gigabytes.
Bytes Gunzip(std::span<const uint8_t> stream, size_t limit);
std::string GunzipText(std::span<const uint8_t> stream, size_t limit);
/// Fills `into` from the start of the stream and returns the number of bytes written. The rest of the stream is not
/// read. Throws like `Gunzip` if the part that is read is damaged.
size_t GunzipInto(std::span<const uint8_t> stream, std::span<uint8_t> into);

} // namespace tarnwick
