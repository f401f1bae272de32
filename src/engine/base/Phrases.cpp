#include "engine/base/Phrases.h"
#include "engine/base/Text.h"

namespace tarnwick
{

namespace
{

bool isOneOf(char32_t c, std::u32string_view characters) { return characters.find(c) != characters.npos; }
bool isHiragana(char32_t c) { return c >= 0x3041 && c <= 0x309F; }
bool opens(char32_t c) { return isOneOf(c, U"「『（【〈《〔［｛([{“‘"); }
/// True for characters that never start a line, because they belong to the text before them.
bool closes(char32_t c) { return isOneOf(c, U" 　、。，．・！？!?,.:;：；…‥」』）】〉》〕］｝)]}”’ー～"); }

/// Words start with a Chinese character, katakana or a foreign letter, and end in hiragana. So a new phrase starts
/// where hiragana ends.
bool startsPhrase(std::u32string_view phrase, char32_t next)
{
    char32_t last = phrase.back();
    if (closes(next) || opens(last))
        return false;
    if (opens(next) || (closes(last) && last != U'ー' && last != U'・'))
        return true;
    if (isHiragana(next))
        return last == U'を'; // the only particle that surely ends its phrase, because it just marks an object
    return isHiragana(last) && phrase != U"お" && phrase != U"ご"; // polite prefixes of the next word
}

} // namespace

std::vector<std::string> SplitIntoPhrases(std::string_view text)
{
    std::vector<std::string> phrases;
    std::u32string phrase;
    for (char32_t c : ToCodePoints(text))
    {
        if (!phrase.empty() && startsPhrase(phrase, c))
        {
            phrases.push_back(FromCodePoints(phrase));
            phrase.clear();
        }
        phrase += c;
    }
    if (!phrase.empty())
        phrases.push_back(FromCodePoints(phrase));
    return phrases;
}

} // namespace tarnwick
