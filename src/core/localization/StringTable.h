#pragma once
#include <map>
#include <string>
#include <string_view>

namespace tarnwick
{

/// Reads an id, a tab and a text from each line; <br> becomes a line break. Ids are trimmed and converted to lower
/// case. Lines in any other format are skipped. An empty text never replaces an existing one.
std::map<std::string, std::string> ReadStringTable(std::string_view text);
/// The same, but ids keep their case.
std::map<std::string, std::string> ReadLabels(std::string_view text);

/// Converts an id to the form used as a key in a table.
std::string KeyOfString(std::string_view stringID);

/// Breaks Japanese text into lines of about `maxCharacters` 16-bit units, only between phrases. A phrase that crosses
/// the limit moves to the next line if less than half of it would fit.
std::string BreakJapaneseLines(std::string_view text, int maxCharacters);

} // namespace tarnwick
