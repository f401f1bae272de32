#pragma once
#include "engine/base/Colour.h"
#include <span>
#include <vector>

namespace tarnwick
{

/// Removes the background from a picture. Needs the same picture on a white and on a black background.
std::vector<Colour32> WithoutBackground(std::span<const Colour32> onWhite, std::span<const Colour32> onBlack);

} // namespace tarnwick
