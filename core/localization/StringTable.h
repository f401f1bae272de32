#pragma once
#include <map>
#include <string>
#include <string_view>

namespace tarnwick
{

/// Reads "id, tab, text" from each line, <br> as a line break. Ids are trimmed and in lower case. Lines of any other
/// form are left out, and an empty text never takes the place of another.
std::map<std::string, std::string> ReadStringTable(std::string_view text);
/// The same with ids as they are written.
std::map<std::string, std::string> ReadLabels(std::string_view text);

/// How an id stands in a table.
std::string KeyOfString(std::string_view stringID);

/// Breaks Japanese text into lines of about so many 16-bit units, between phrases only. A phrase that crosses the limit
/// goes to the next line when less than half of it would fit.
std::string BreakJapaneseLines(std::string_view text, int maxCharacters);

} // namespace tarnwick
