#pragma once
#include <string>

namespace tarnwick
{

/// Converts a text to what other peers receive if its property is not declared as UTF-8.
std::string ToAscii(const std::string& text);

} // namespace tarnwick
