#include "core/util/HSBColor.h"
#include "engine/base/Text.h"

namespace tarnwick
{

HSBColor::HSBColor(const Colour& color) : a(color.A)
{
    if (std::max({color.R, color.G, color.B}) > 0)
        color.ToHsb(h, s, b);
}

Colour HSBColor::ToColor() const
{
    if (s != 0 && h > 1)
        return Colour(0, 0, 0, a);
    Colour color = Colour::FromHsb(h, s, b, a);
    return {Clamp01(color.R), Clamp01(color.G), Clamp01(color.B), a};
}

HSBColor HSBColor::Lerp(const HSBColor& a, const HSBColor& b, float t)
{
    HSBColor mixed = a.b == 0 ? b : a;
    if (a.b != 0 && b.b != 0)
    {
        if (a.s == 0)
            mixed.h = b.h;
        else if (b.s != 0)
            mixed.h = Angle360(LerpAngle(a.h * 360, b.h * 360, t)) / 360;
        mixed.s = tarnwick::Lerp(a.s, b.s, t);
    }
    mixed.b = tarnwick::Lerp(a.b, b.b, t);
    mixed.a = tarnwick::Lerp(a.a, b.a, t);
    return mixed;
}

std::string HSBColor::ToString() const { return Format("H:{0} S:{1} B:{2}", h, s, b); }

} // namespace tarnwick
