#pragma once
#include "engine/base/Maths.h"
#include <string>

namespace tarnwick
{

/// A colour of four bytes, used by voxels and vertices.
struct Colour32
{
    uint8_t R = 0, G = 0, B = 0, A = 0;
    bool operator==(const Colour32&) const = default;
};

/// A colour of four floats, each 0..1. Values above 1 glow.
struct Colour
{
    float R = 0, G = 0, B = 0, A = 1;

    constexpr Colour() = default;
    constexpr Colour(float r, float g, float b, float a = 1) : R(r), G(g), B(b), A(a) {}
    Colour(Colour32 c) : R(c.R / 255.0f), G(c.G / 255.0f), B(c.B / 255.0f), A(c.A / 255.0f) {}
    static constexpr Colour White() { return {1, 1, 1, 1}; }
    static constexpr Colour Clear() { return {0, 0, 0, 0}; }
    /// Hue, saturation and brightness, each 0..1.
    static Colour FromHsb(float hue, float saturation, float brightness, float alpha = 1);
    void ToHsb(float& hue, float& saturation, float& brightness) const;
    /// Reads "RRGGBB" or "RRGGBBAA", with or without '#'. Returns false for anything else and leaves `into` unchanged.
    static bool FromHex(std::string_view text, Colour& into);
    /// "RRGGBBAA" in upper case. Each part is rounded down.
    std::string Hex() const;

    bool operator==(const Colour&) const = default;
    Colour operator*(const Colour& o) const { return {R * o.R, G * o.G, B * o.B, A * o.A}; }
    Colour operator*(float f) const { return {R * f, G * f, B * f, A * f}; }
    Colour operator+(const Colour& o) const { return {R + o.R, G + o.G, B + o.B, A + o.A}; }
    Colour WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    /// Each part is clamped to 0..1, multiplied by 255 and rounded.
    Colour32 Bytes() const
    {
        auto part = [](float f) { return static_cast<uint8_t>(std::rint(Clamp01(f) * 255)); };
        return {part(R), part(G), part(B), part(A)};
    }
};
inline Colour Lerp(const Colour& a, const Colour& b, float t) { return a + (b + a * -1) * Clamp01(t); }

} // namespace tarnwick
