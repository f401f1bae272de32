#pragma once
#include <cstdint>
#include <span>

namespace tarnwick
{

/// True if the bytes of a file are a picture whose sides are no longer than this. Check it before unpacking files from
/// strangers, because a few bytes can unpack to a picture that fills all memory.
bool IsPictureWithin(int longestSide, std::span<const uint8_t> bytes);

} // namespace tarnwick
