#pragma once

#include "engine/base/Vector.h"
#include <string>

namespace tarnwick
{

struct Touch;

/// True if the topmost interface element at that point does not have a name starting with `filter`. Every name starts
/// with the empty text, so an empty filter always returns false.
namespace InputExtension
{
bool IsRaycastUI(const Touch& touch, const std::string& filter);
bool IsMouseRaycastUI(const std::string& filter);
} // namespace InputExtension

} // namespace tarnwick
