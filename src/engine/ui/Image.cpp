#include "engine/ui/Image.h"
#include "engine/render/Texture.h"
#include "engine/ui/Painter.h"

namespace tarnwick
{

void Image::Describe(TypeOf<Image>& type)
{
    type.Base<Graphic>();
    type.Field("Sprite", &Image::Sprite);
    type.Field("Picture", &Image::Picture);
    type.Field("Tiled", &Image::Tiled);
    type.Field("KeepsProportions", &Image::KeepsProportions);
    type.Field("FillsFrom", &Image::FillsFrom);
    type.Field("FillAmount", &Image::FillAmount).Range(0, 1);
}

float Image::PreferredLength(int axis) const
{
    if (!Sprite || Sprite->Border != std::array<float, 4>())
        return -1;
    return axis == 0 ? Sprite->Size.X : Sprite->Size.Y;
}

void Image::Draw(Painter& painter, const Rect& whole)
{
    Rect area = whole;
    Vector2 size = Picture  ? Vector2(static_cast<float>(Picture->Width()), static_cast<float>(Picture->Height()))
                   : Sprite ? Sprite->Size
                            : Vector2(1, 1);
    if (KeepsProportions && size.X > 0 && size.Y > 0)
    {
        float scale = std::min(area.Width / size.X, area.Height / size.Y);
        area = {area.X + (area.Width - size.X * scale) / 2, area.Y + (area.Height - size.Y * scale) / 2, size.X * scale,
                size.Y * scale};
    }
    float amount = Clamp01(FillAmount);
    switch (FillsFrom)
    {
    case FillFrom::Nowhere:
        break;
    case FillFrom::Left:
        painter.Keep(Rect{area.X, area.Y, area.Width * amount, area.Height});
        break;
    case FillFrom::Right:
        painter.Keep(Rect{area.X + area.Width * (1 - amount), area.Y, area.Width * amount, area.Height});
        break;
    case FillFrom::Bottom:
        painter.Keep(Rect{area.X, area.Y, area.Width, area.Height * amount});
        break;
    case FillFrom::Top:
        painter.Keep(Rect{area.X, area.Y + area.Height * (1 - amount), area.Width, area.Height * amount});
        break;
    case FillFrom::Clockwise:
    case FillFrom::Anticlockwise:
        if (amount < 1)
            painter.Keep(Painter::Sector{{area.X + area.Width / 2, area.Y + area.Height / 2},
                                         FillsFrom == FillFrom::Clockwise ? 0 : 360 * (1 - amount),
                                         FillsFrom == FillFrom::Clockwise ? 360 * amount : 360});
        break;
    }
    if (Tiled && (Picture || Sprite))
    {
        bool hadPart = FillsFrom != FillFrom::Nowhere;
        if (!hadPart)
            painter.Keep(area); // cuts off the last tiles
        int columns = std::min(200, CeilToInt(area.Width / std::max(size.X, 1.0f))),
            rows = std::min(200, CeilToInt(area.Height / std::max(size.Y, 1.0f)));
        for (int row = 0; row < rows; ++row)
            for (int column = 0; column < columns; ++column)
            {
                Rect tile{area.X + static_cast<float>(column) * size.X, area.Y + static_cast<float>(row) * size.Y,
                          size.X, size.Y};
                Picture ? painter.Picture(Picture, tile, Tint) : painter.Picture(Sprite, tile, Tint);
            }
    }
    else if (Picture)
        painter.Picture(Picture, area, Tint);
    else if (Sprite)
        painter.Picture(Sprite, area, Tint);
    else
        painter.Area(area, Tint);
    painter.Keep(std::optional<Rect>());
    painter.Keep(std::optional<Painter::Sector>());
}

} // namespace tarnwick
