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

std::string KeyLabel(Key key)
{
    const std::string name = EnumName(key), sign(1, static_cast<char>(key));
    if (key >= Key::Digit0 && key <= Key::Digit9)
        return sign;
    if (name != std::to_string(static_cast<int>(key)))
        return Spaced(name);
    // Keys without a name here, such as "#" or "+" on keyboards of other countries.
    const bool isCapital = sign[0] >= 'A' && sign[0] <= 'Z';
    return key > Key::Space && key < Key::Delete && !isCapital ? sign : "Key " + name;
}

} // namespace tarnwick
