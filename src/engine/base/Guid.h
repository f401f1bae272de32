#pragma once
#include <string>
#include <string_view>

namespace tarnwick
{

/// Returns a new id such as "0f8fad5b-d9cb-469f-a165-70867728950e". It uses the machine's entropy and never the game's
/// seed: two games with the same seed must not create the same ids.
std::string NewGuid();
/// Converts any usual notation of an id (capitals, braces, parentheses, no hyphens) to that form. Empty if the text is
/// not an id.
std::string ReadGuid(std::string_view text);

} // namespace tarnwick
