#pragma once
#include <cstdint>
#include <span>

namespace tarnwick
{

/// Whether the bytes of a file are a picture with no side longer than that. Ask before unpacking what strangers send: a
/// few bytes may be a picture that fills all memory.
bool IsPictureWithin(int longestSide, std::span<const uint8_t> bytes);

} // namespace tarnwick
