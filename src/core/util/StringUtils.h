#pragma once
#include "engine/base/Colour.h"
#include "engine/base/Gzip.h"
#include <iosfwd>
#include <string>
#include <vector>

namespace tarnwick::StringUtils
{

/// Splits at every comma. Despite the name, empty pieces are kept, and spaces are not trimmed. An empty text has no
/// pieces.
std::vector<std::string> GetNonEmptySplitOfCommaSeparatedString(std::string_view commaSeparatedString);
/// Writes a number in English words: 105 is "one hundred and five". Round hundreds, thousands and millions end with a
/// space.
std::string IntegerToStringVerbalExpression(int number);
/// Turns "MaxHealth" into "Max Health". Every capital letter except the first character gets a space before it.
std::string AddSpacesToCamelCasedString(std::string_view camelCasedString);

/// Compresses the text with gzip.
Bytes Zip(std::string_view text);
/// Throws std::runtime_error if this is not a gzip stream, or if the text would be larger than any level. Streams can
/// come from other players.
std::string Unzip(std::span<const uint8_t> bytes);

/// Copies the rest of `src` to `dest`.
void CopyTo(std::istream& src, std::ostream& dest);

/// Adds colour markup for a Label.
std::string AddColor(std::string_view baseText, const Colour& color);
/// Returns a text like "#FF7F00", without alpha.
std::string ToHex(const Colour& color);
/// Replaces repeatedly until nothing changes, so that it also catches matches created by a replacement. Makes at most
/// `maxReplacements` + 1 passes.
std::string ReplaceAll(std::string text, std::string_view oldValue, std::string_view newValue, int maxReplacements);

} // namespace tarnwick::StringUtils
