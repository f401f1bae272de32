#pragma once
#include "engine/base/Colour.h"
#include <span>
#include <vector>

namespace tarnwick
{

/// What a picture shows, without its ground: worked out of the same picture before a white and before a black one.
std::vector<Colour32> WithoutBackground(std::span<const Colour32> onWhite, std::span<const Colour32> onBlack);

} // namespace tarnwick
