#pragma once
#include "engine/base/Colour.h"
#include <string>

namespace tarnwick
{

/// A colour as hue, saturation and brightness, each from 0 to 1.
struct HSBColor
{
    float h = 0, s = 0, b = 0, a = 1;

    HSBColor() = default;
    HSBColor(float hue, float saturation, float brightness, float alpha = 1)
        : h(hue), s(saturation), b(brightness), a(alpha)
    {
    }
    explicit HSBColor(const Colour& color);
    static HSBColor FromColor(const Colour& color) { return HSBColor(color); }

    /// Returns black if the hue is above 1.
    Colour ToColor() const;
    static Colour ToColor(const HSBColor& color) { return color.ToColor(); }
    /// Takes the shorter way around the colour wheel. Black has no hue or saturation of its own, and grey has no hue,
    /// so they take those of the other colour.
    static HSBColor Lerp(const HSBColor& a, const HSBColor& b, float t);
    /// "H:0.5 S:1 B:1"
    std::string ToString() const;
};

} // namespace tarnwick
