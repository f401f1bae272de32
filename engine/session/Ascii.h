#pragma once
#include <string>

namespace tarnwick
{

/// How a text arrives whose property is not declared as UTF-8.
std::string ToAscii(const std::string& text);

} // namespace tarnwick
