#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include <array>
#include <memory>
#include <span>
#include <string_view>

namespace tarnwick
{

class Font;
class Sprite;
class Texture;

/// Draws for one element, in its units and its pose; y up.
class Painter
{
public:
    virtual ~Painter() = default;

    virtual void Area(const Rect& area, const Colour& tint) = 0;
    /// Colours of the corners: lower left, upper left, upper right, lower right.
    virtual void Area(const Rect& area, const std::array<Colour, 4>& tints) = 0;
    virtual void Picture(const Sprite& sprite, const Rect& area, const Colour& tint) = 0;
    virtual void Picture(const std::shared_ptr<Texture>& picture, const Rect& area, const Colour& tint,
                         const Rect& part = {0, 0, 1, 1}) = 0;
    virtual void Line(Vector2 from, Vector2 to, float width, const Colour& tint) = 0;
    /// Convex, clockwise.
    virtual void Polygon(std::span<const Vector2> corners, const Colour& tint) = 0;
    virtual void Text(std::string_view text, const Font& font, float size, Vector2 baseLine, const Colour& tint) = 0;
    /// Pixels a unit of this element.
    virtual float Density() const = 0;
};

} // namespace tarnwick
