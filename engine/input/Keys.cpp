#include "engine/input/Keys.h"

namespace tarnwick
{

std::string KeyLabel(Key key)
{
    if (key >= Key::Digit0 && key <= Key::Digit9)
        return std::string(1, static_cast<char>(key));
    std::string label;
    for (char letter : EnumName(key))
    {
        if (!label.empty() && letter >= 'A' && letter <= 'Z')
            label += ' ';
        label += letter;
    }
    return label;
}

} // namespace tarnwick
