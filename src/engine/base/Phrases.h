#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

/// Splits Japanese text into phrases that should stay on one line: a word with its particles, brackets and closing
/// punctuation. Joined together, the phrases are the original text.
std::vector<std::string> SplitIntoPhrases(std::string_view text);

} // namespace tarnwick
