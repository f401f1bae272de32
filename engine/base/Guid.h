#pragma once
#include <string>
#include <string_view>

namespace tarnwick
{

/// A new identity, as "0f8fad5b-d9cb-469f-a165-70867728950e". It comes from the machine's entropy and never from the
/// game's seed: two games that start alike must not name two things alike.
std::string NewGuid();
/// The same identity in that form, from any usual notation (capitals, braces, parentheses, no hyphens); empty for none.
std::string ReadGuid(std::string_view text);

} // namespace tarnwick
