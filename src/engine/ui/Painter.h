#pragma once
#include "engine/render/Overlay.h"
#include "engine/ui/Font.h"
#include <array>
#include <optional>
#include <span>

namespace tarnwick
{

class Atlas;
class Sprite;

/// Draws for one element after the other, in the element's units and pose. Positions are relative to the element's
/// pivot, y up.
class Painter
{
public:
    Painter(OverlayFrame& frame, Atlas& atlas) : _frame(frame), _atlas(atlas) {}

    void Area(const Rect& area, const Colour& tint);
    /// Colours of the corners: lower left, upper left, upper right, lower right.
    void Area(const Rect& area, const std::array<Colour, 4>& tints);
    /// If the sprite has borders, they are not stretched.
    void Picture(const std::shared_ptr<Sprite>& sprite, const Rect& area, const Colour& tint);
    /// `part` is measured from the upper left corner of the texture, 0..1.
    void Picture(const std::shared_ptr<Texture>& picture, const Rect& area, const Colour& tint,
                 const Rect& part = {0, 0, 1, 1});
    /// `pen` is on the base line.
    void Letter(const std::shared_ptr<Font>& font, const Font::Letter& letter, float size, Vector2 pen,
                const Colour& tint, float outline = 0);
    void Text(std::string_view text, const std::shared_ptr<Font>& font, float size, Vector2 pen, const Colour& tint);

    /// Limits everything drawn from now on to this part of the element. Null removes the limit.
    void Keep(std::optional<Rect> part) { _part = part; }
    /// Limits everything drawn from now on to a sector around a centre. The angles run from From to To, clockwise from
    /// the top.
    struct Sector
    {
        Vector2 Centre;
        float From, To;
    };
    void Keep(std::optional<Sector> sector) { _sector = sector; }

    /// Pixels per unit.
    float Density() const { return _density; }

    // Set for each element by the caller of Draw.
    /// Sets where the element's axes and pivot are on the screen, in pixels from the upper left. If `isSteady` is
    /// false, the element keeps changing its size; it is then drawn from a few prepared sizes instead of a new one for
    /// each frame.
    void SetPose(Vector2 x, Vector2 y, Vector2 origin, bool isSteady);
    void SetClip(const Rect& pixels) { _clip = pixels; }
    /// Multiplied with every colour.
    void SetTint(const Colour& tint) { _tint = tint; }

private:
    struct Corner
    {
        Vector2 Place, Uv;
    };
    Vector2 toPixels(Vector2 place) const { return _origin + _x * place.X + _y * place.Y; }
    void quad(const std::shared_ptr<Texture>& picture, Rect area, Rect uv, Colour32 tint);
    void fan(const std::shared_ptr<Texture>& picture, std::span<const Corner> corners, Colour32 tint);
    /// Adds a convex shape with this many corners, and returns its vertices to be filled in.
    OverlayVertex* add(const std::shared_ptr<Texture>& picture, uint32_t count);
    int rasterSize(float pixels) const;
    Colour32 colour(const Colour& tint) const { return (tint * _tint).Bytes(); }

    OverlayFrame& _frame;
    Atlas& _atlas;
    Vector2 _x{1, 0}, _y{0, -1}, _origin;
    float _density = 1;
    bool _isUpright = true, _isSteady = true;
    Rect _clip;
    Colour _tint = Colour::White();
    std::optional<Rect> _part;
    std::optional<Sector> _sector;
};

} // namespace tarnwick
