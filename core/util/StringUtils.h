#pragma once
#include "engine/base/Colour.h"
#include "engine/base/Gzip.h"
#include <iosfwd>
#include <string>
#include <vector>

namespace tarnwick::StringUtils
{

/// Cut at every comma, empty pieces and blanks kept; no pieces for an empty text.
std::vector<std::string> GetNonEmptySplitOfCommaSeparatedString(std::string_view commaSeparatedString);
/// English words: 105 is "one hundred and five". Round hundreds, thousands and millions end with a blank.
std::string IntegerToStringVerbalExpression(int number);
/// "MaxHealth" reads "Max Health"; every capital but the first gets a blank.
std::string AddSpacesToCamelCasedString(std::string_view camelCasedString);

/// The text as a gzip stream.
Bytes Zip(std::string_view text);
/// Throws std::runtime_error for what is no gzip stream and for more text than any level has: streams come from other
/// players, too.
std::string Unzip(std::span<const uint8_t> bytes);

/// All that is left in one stream, into the other.
void CopyTo(std::istream& src, std::ostream& dest);

/// Markup for a Label.
std::string AddColor(std::string_view baseText, const Colour& color);
/// "#FF7F00"; the alpha is left out.
std::string ToHex(const Colour& color);
/// Replaces in passes until nothing changes, which also catches what a replacement itself has formed; `maxReplacements`
/// + 1 passes at the most.
std::string ReplaceAll(std::string text, std::string_view oldValue, std::string_view newValue, int maxReplacements);

} // namespace tarnwick::StringUtils
