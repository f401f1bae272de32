#include "engine/input/Keys.h"

namespace tarnwick
{

std::string Spaced(std::string_view name)
{
    std::string text;
    for (char letter : name)
    {
        if (!text.empty() && letter >= 'A' && letter <= 'Z')
            text += ' ';
        text += letter;
    }
    return text;
}

Key KeyWith(char32_t letter)
{
    // Capital letters are printed on keys. In Unicode, they come 32 or 1 before the small ones.
    constexpr char32_t division = 0xF7, smallIWithoutDot = 0x131;
    if (letter >= 0xE0 && letter < 0xFF && letter != division)
        letter -= 32;
    else if (letter > 0x100 && letter < 0x17F && letter != smallIWithoutDot)
    {
        const bool isSmallIfOdd = letter < 0x138 || (letter > 0x149 && letter < 0x178);
        letter -= (letter % 2 == 1) == isSmallIfOdd;
    }
    return static_cast<Key>(EnumRange<Key>::Highest + static_cast<int>(letter));
}

std::string KeyLabel(Key key)
{
    constexpr int firstLetter = EnumRange<Key>::Highest + 0x80;
    if (const int letter = static_cast<int>(key) - EnumRange<Key>::Highest; static_cast<int>(key) >= firstLetter)
        return {static_cast<char>(0xC0 | letter >> 6), static_cast<char>(0x80 | (letter & 0x3F))}; // as UTF-8
    const std::string name = EnumName(key), sign(1, static_cast<char>(key));
    if (key >= Key::Digit0 && key <= Key::Digit9)
        return sign;
    if (name != std::to_string(static_cast<int>(key)))
        return Spaced(name);
    // Keys that add an accent to the next letter; the numbers name their places.
    if (constexpr int first = 128; static_cast<int>(key) > first && key < Key::CapsLock)
        return "Accent " + std::to_string(static_cast<int>(key) - first);
    // Keys without a name here, such as "#" or "+" on keyboards of other countries.
    const bool isCapital = sign[0] >= 'A' && sign[0] <= 'Z';
    return key > Key::Space && key < Key::Delete && !isCapital ? sign : "Key " + name;
}

} // namespace tarnwick
