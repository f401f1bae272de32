#pragma once

#include "engine/base/Vector.h"
#include <string>

namespace tarnwick
{

struct Touch;

/// Whether something of the interface lies at a point, leaving out what has a name that begins with `filter`. Every
/// name begins with the empty text.
namespace InputExtension
{
bool IsRaycastUI(const Touch& touch, const std::string& filter);
bool IsMouseRaycastUI(const std::string& filter);
} // namespace InputExtension

} // namespace tarnwick
