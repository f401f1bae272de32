#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace tarnwick
{

/// Cuts Japanese text into phrases that should stay on one line: a word with its particles, brackets and closing
/// punctuation. Nothing is left out: joined, the phrases are the text.
std::vector<std::string> SplitIntoPhrases(std::string_view text);

} // namespace tarnwick
