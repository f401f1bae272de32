#include "core/localization/StringTable.h"
#include "engine/base/Phrases.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{
std::map<std::string, std::string> read(std::string_view text, std::string (*keyOf)(std::string_view))
{
    std::map<std::string, std::string> table;
    for (const std::string& line : Split(text, '\n'))
    {
        const std::vector<std::string> fields = Split(line, '\t');
        if (fields.size() != 2 || Trim(line).empty())
            continue;
        std::string translation = Replace(Trim(fields[1]), "<br>", "\n");
        std::string& stored = table[keyOf(fields[0])];
        if (!translation.empty())
            stored = std::move(translation);
    }
    return table;
}
} // namespace

std::string KeyOfString(std::string_view stringID) { return LowerCase(Trim(stringID)); }

std::map<std::string, std::string> ReadStringTable(std::string_view text) { return read(text, KeyOfString); }

std::map<std::string, std::string> ReadLabels(std::string_view text) { return read(text, Trim); }

std::string BreakJapaneseLines(std::string_view text, int maxCharacters)
{
    std::string lines;
    int count = 0;
    for (const std::string& phrase : SplitIntoPhrases(text))
    {
        const int length = static_cast<int>(ToUtf16(phrase).size());
        const int before = count - maxCharacters, after = before + length;
        if (before >= 0 || (after >= 0 && std::abs(before) < std::abs(after)))
        {
            lines += '\n';
            count = 0;
        }
        lines += phrase;
        count += length;
    }
    return lines;
}

} // namespace tarnwick
