#include "engine/base/Colour.h"
#include <array>

namespace tarnwick
{

Colour Colour::FromHsb(float hue, float saturation, float brightness, float alpha)
{
    float turned = Repeat(hue, 1) * 6;
    auto part = [&](float shift)
    {
        float k = std::fmod(shift + turned, 6.0f);
        return brightness - brightness * saturation * std::max(0.0f, std::min({k, 4 - k, 1.0f}));
    };
    return {part(5), part(3), part(1), alpha};
}

void Colour::ToHsb(float& hue, float& saturation, float& brightness) const
{
    float high = std::max({R, G, B}), low = std::min({R, G, B}), span = high - low;
    brightness = high;
    saturation = high > 0 ? span / high : 0;
    if (span <= 0)
        hue = 0;
    else if (high == R)
        hue = Repeat((G - B) / span / 6, 1);
    else
        hue = high == G ? ((B - R) / span + 2) / 6 : ((R - G) / span + 4) / 6;
}

bool Colour::FromHex(std::string_view text, Colour& into)
{
    if (!text.empty() && text[0] == '#')
        text.remove_prefix(1);
    if (text.size() != 6 && text.size() != 8)
        return false;
    std::array<uint8_t, 4> parts{0, 0, 0, 255};
    for (size_t i = 0; i < text.size(); ++i)
    {
        char c = text[i];
        int digit = c >= '0' && c <= '9'   ? c - '0'
                    : c >= 'a' && c <= 'f' ? c - 'a' + 10
                    : c >= 'A' && c <= 'F' ? c - 'A' + 10
                                           : -1;
        if (digit < 0)
            return false;
        parts[i / 2] = static_cast<uint8_t>(i % 2 ? parts[i / 2] + digit : digit * 16);
    }
    into = Colour(Colour32{parts[0], parts[1], parts[2], parts[3]});
    return true;
}

std::string Colour::Hex() const
{
    std::string text;
    for (float part : {R, G, B, A})
    {
        int value = static_cast<int>(Clamp01(part) * 255);
        text += "0123456789ABCDEF"[value / 16];
        text += "0123456789ABCDEF"[value % 16];
    }
    return text;
}

} // namespace tarnwick
