#include "engine/ui/Painter.h"
#include "engine/base/Text.h"
#include "engine/ui/Atlas.h"

namespace tarnwick
{

void Painter::SetPose(Vector2 x, Vector2 y, Vector2 origin, bool isSteady)
{
    _x = x, _y = y, _origin = origin;
    _density = y.Length();
    _isUpright = std::abs(x.Y) < 0.0001f && std::abs(y.X) < 0.0001f;
    _isSteady = isSteady;
}

int Painter::rasterSize(float pixels) const
{
    if (_isSteady)
        return std::max(1, RoundToInt(pixels));
    float step = 1;
    while (step < pixels)
        step *= 1.25f;
    return CeilToInt(step);
}

OverlayVertex* Painter::add(const std::shared_ptr<Texture>& picture, uint32_t count)
{
    auto first = static_cast<uint32_t>(_frame.Vertices.size());
    auto index = static_cast<uint32_t>(_frame.Indices.size());
    if (_frame.Commands.empty() || _frame.Commands.back().Picture != picture || !(_frame.Commands.back().Clip == _clip))
        _frame.Commands.push_back({_clip, picture, index, 0});
    _frame.Vertices.resize(first + count);
    _frame.Indices.resize(index + (count - 2) * 3);
    uint32_t* indices = _frame.Indices.data() + index;
    for (uint32_t i = 2; i < count; ++i)
        *indices++ = first, *indices++ = first + i - 1, *indices++ = first + i;
    _frame.Commands.back().IndexCount += (count - 2) * 3;
    return _frame.Vertices.data() + first;
}

void Painter::fan(const std::shared_ptr<Texture>& picture, std::span<const Corner> corners, Colour32 tint)
{
    if (corners.size() < 3)
        return;
    OverlayVertex* vertex = add(picture, static_cast<uint32_t>(corners.size()));
    for (const Corner& corner : corners)
        *vertex++ = {toPixels(corner.Place), corner.Uv, tint};
}

void Painter::quad(const std::shared_ptr<Texture>& picture, Rect area, Rect uv, Colour32 tint)
{
    if (area.Width <= 0 || area.Height <= 0 || tint.A == 0)
        return;
    if (_part)
    {
        float left = std::max(area.X, _part->X), right = std::min(area.X + area.Width, _part->X + _part->Width);
        float bottom = std::max(area.Y, _part->Y), top = std::min(area.Y + area.Height, _part->Y + _part->Height);
        if (left >= right || bottom >= top)
            return;
        float across = uv.Width / area.Width, down = uv.Height / area.Height;
        uv = {uv.X + (left - area.X) * across, uv.Y + (area.Y + area.Height - top) * down, (right - left) * across,
              (top - bottom) * down};
        area = {left, bottom, right - left, top - bottom};
    }
    std::array<Corner, 4> corners{{{{area.X, area.Y}, {uv.X, uv.Y + uv.Height}},
                                   {{area.X, area.Y + area.Height}, {uv.X, uv.Y}},
                                   {{area.X + area.Width, area.Y + area.Height}, {uv.X + uv.Width, uv.Y}},
                                   {{area.X + area.Width, area.Y}, {uv.X + uv.Width, uv.Y + uv.Height}}}};
    if (_sector)
    {
        // Wedges of at most 90 degrees are convex, so two cuts are enough for each.
        for (float from = _sector->From; from < _sector->To; from += 90)
        {
            std::vector<Corner> left(corners.begin(), corners.end());
            float angles[2] = {from, std::min(from + 90, _sector->To)};
            for (int side = 0; side < 2; ++side)
            {
                float angle = angles[side] * DegreesToRadians;
                Vector2 inwards = Vector2(std::cos(angle), -std::sin(angle)) * (side == 0 ? 1.0f : -1.0f);
                std::vector<Corner> kept;
                for (size_t i = 0; i < left.size(); ++i)
                {
                    const Corner &a = left[i], &b = left[(i + 1) % left.size()];
                    float reachA = Dot(a.Place - _sector->Centre, inwards),
                          reachB = Dot(b.Place - _sector->Centre, inwards);
                    if (reachA >= 0)
                        kept.push_back(a);
                    if ((reachA > 0 && reachB < 0) || (reachA < 0 && reachB > 0))
                    {
                        float t = reachA / (reachA - reachB);
                        kept.push_back({Lerp(a.Place, b.Place, t), Lerp(a.Uv, b.Uv, t)});
                    }
                }
                left = std::move(kept);
            }
            fan(picture, left, tint);
        }
        return;
    }
    OverlayVertex* vertex = add(picture, 4);
    for (const Corner& corner : corners)
    {
        Vector2 pixel = toPixels(corner.Place);
        if (_isUpright && _isSteady)
            pixel = {std::floor(pixel.X + 0.5f), std::floor(pixel.Y + 0.5f)}; // aligned to pixels for sharp edges
        *vertex++ = {pixel, corner.Uv, tint};
    }
}

void Painter::Area(const Rect& area, const Colour& tint) { quad(_atlas.Page(), area, _atlas.White().Uv, colour(tint)); }

void Painter::Area(const Rect& area, const std::array<Colour, 4>& tints)
{
    size_t first = _frame.Vertices.size();
    quad(_atlas.Page(), area, _atlas.White().Uv, {255, 255, 255, 255});
    for (size_t i = 0; i < 4 && first + i < _frame.Vertices.size(); ++i)
        _frame.Vertices[first + i].Tint = colour(tints[i]);
}

void Painter::Picture(const std::shared_ptr<Texture>& picture, const Rect& area, const Colour& tint, const Rect& part)
{
    quad(picture, area, part, colour(tint));
}

void Painter::Picture(const std::shared_ptr<Sprite>& sprite, const Rect& element, const Colour& tint)
{
    float margin = sprite->Margin;
    Rect area{element.X - margin, element.Y - margin, element.Width + 2 * margin, element.Height + 2 * margin};
    auto [left, bottom, right, top] = sprite->Border;
    bool isFramed = left > 0 || bottom > 0 || right > 0 || top > 0;
    std::shared_ptr<Texture> picture = sprite->Picture;
    Rect uv{0, 0, 1, 1};
    if (!picture)
    {
        Vector2 size = isFramed ? sprite->Size : Vector2(area.Width, area.Height);
        auto pixels = [&](float length)
        {
            int size = rasterSize(length * _density);
            if (!_isSteady) // large pictures need no sharpness while they grow or shrink
                size = std::max(std::min(size, 256), size / 2);
            return std::min(size, sprite->MostPixels > 0 ? sprite->MostPixels : Atlas::LargestPicture);
        };
        const Atlas::Region& region = _atlas.Picture(sprite, pixels(size.X), pixels(size.Y), _isSteady);
        uv = region.Uv;
        if (sprite->MostPixels > 0) // from centre to centre of the outer pixels, so that neighbours do not bleed in
        {
            float across = uv.Width / static_cast<float>(region.Width),
                  down = uv.Height / static_cast<float>(region.Height);
            uv = {uv.X + across / 2, uv.Y + down / 2, uv.Width - across, uv.Height - down};
        }
        picture = _atlas.Page();
    }
    Colour32 colour = this->colour(tint);
    if (!isFramed)
        return quad(picture, area, uv, colour);
    // A frame that is larger than the area shrinks with it.
    float narrow = std::min(1.0f, area.Width / std::max(left + right, 0.001f)),
          low = std::min(1.0f, area.Height / std::max(bottom + top, 0.001f));
    float shrink = std::min(narrow, low);
    float x[4] = {area.X, area.X + left * shrink, area.X + area.Width - right * shrink, area.X + area.Width};
    float y[4] = {area.Y + area.Height, area.Y + area.Height - top * shrink, area.Y + bottom * shrink, area.Y};
    float u[4] = {0, left / sprite->Size.X, 1 - right / sprite->Size.X, 1};
    float v[4] = {0, top / sprite->Size.Y, 1 - bottom / sprite->Size.Y, 1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            quad(picture, {x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]},
                 {uv.X + u[column] * uv.Width, uv.Y + v[row] * uv.Height, (u[column + 1] - u[column]) * uv.Width,
                  (v[row + 1] - v[row]) * uv.Height},
                 colour);
}

void Painter::Letter(const std::shared_ptr<Font>& font, const Font::Letter& letter, float size, Vector2 pen,
                     const Colour& tint, float outline)
{
    float pixels = size * _density;
    if (pixels < 2 || tint.A * _tint.A <= 0)
        return;
    bool isExact = _isUpright && _isSteady;
    float raster = !isExact || pixels > 64 ? static_cast<float>(rasterSize(pixels))
                   : pixels < 24           ? std::round(pixels * 2) / 2
                                           : std::round(pixels);
    raster = std::min(raster, 256.0f);
    float ratio = isExact && pixels <= 64 ? 1 : pixels / raster;
    const Atlas::Region& region = _atlas.Letter(font, letter, raster, outline * _density / ratio);
    if (region.Width == 0)
        return;
    Vector2 at = toPixels(pen), right = _x * (ratio / _density), up = _y * (ratio / _density);
    if (isExact)
        at = {std::floor(at.X + 0.5f), std::floor(at.Y + 0.5f)};
    Vector2 corner = at + right * static_cast<float>(region.Left) + up * static_cast<float>(region.Top);
    Vector2 across = right * static_cast<float>(region.Width), down = up * -static_cast<float>(region.Height);
    const Rect& uv = region.Uv;
    Colour32 colour = this->colour(tint);
    OverlayVertex* vertex = add(_atlas.Page(), 4);
    vertex[0] = {corner + down, {uv.X, uv.Y + uv.Height}, colour};
    vertex[1] = {corner, {uv.X, uv.Y}, colour};
    vertex[2] = {corner + across, {uv.X + uv.Width, uv.Y}, colour};
    vertex[3] = {corner + across + down, {uv.X + uv.Width, uv.Y + uv.Height}, colour};
}

void Painter::Text(std::string_view text, const std::shared_ptr<Font>& font, float size, Vector2 pen,
                   const Colour& tint)
{
    for (char32_t character : ToCodePoints(text))
    {
        const Font::Letter& letter = font->Find(character);
        Letter(font, letter, size, pen, tint);
        pen.X += letter.Advance * size;
    }
}

} // namespace tarnwick
