/*
 * Loads sprites from recipes or picture files, and paints recipes into pixels. Paint wraps each
 * shape in a Placed and walks over the image in square tiles. The signed distance at the centre of
 * a tile tells whether a shape covers it evenly; otherwise, distanceTo and coverAt decide for each
 * pixel. mixed then lays the shapes over each other in their order. Distances are in units of the
 * sprite, and density converts them to pixels.
 */
#include "engine/ui/Sprite.h"
#include "engine/base/Files.h"
#include "engine/render/Texture.h"
#include "engine/world/App.h"

namespace tarnwick
{

void SpriteShape::Describe(TypeOf<SpriteShape>& type)
{
    type.Field("Kind", &SpriteShape::Kind);
    type.Field("Points", &SpriteShape::Points);
    type.Field("Corner", &SpriteShape::Corner);
    type.Field("Chamfer", &SpriteShape::Chamfer);
    type.Field("Round", &SpriteShape::Round);
    type.Field("Radius", &SpriteShape::Radius);
    type.Field("From", &SpriteShape::From);
    type.Field("To", &SpriteShape::To);
    type.Field("Width", &SpriteShape::Width);
    type.Field("Inset", &SpriteShape::Inset);
    type.Field("Fill", &SpriteShape::Fill);
    type.Field("FillBelow", &SpriteShape::FillBelow);
    type.Field("Soft", &SpriteShape::Soft);
    type.Field("Cuts", &SpriteShape::Cuts);
}

void Sprite::Describe(TypeOf<Sprite>& type)
{
    type.Field("Size", &Sprite::Size);
    type.Field("Border", &Sprite::Border);
    type.Field("Pivot", &Sprite::Pivot);
    type.Field("Margin", &Sprite::Margin);
    type.Field("MostPixels", &Sprite::MostPixels).AtLeast(0);
    type.Field("Shapes", &Sprite::Shapes);
}

std::shared_ptr<Sprite> Sprite::Of(std::shared_ptr<Texture> picture, Vector2 pivot)
{
    auto sprite = std::make_shared<Sprite>();
    // One unit is one pixel of the picture. The picture must not be null, and its size has to be
    // read before the pointer is moved away below.
    sprite->Size = {static_cast<float>(picture->Width()), static_cast<float>(picture->Height())};
    sprite->Pivot = pivot;
    sprite->Picture = std::move(picture);
    return sprite;
}

std::shared_ptr<Sprite> Sprite::Load(App& app, const std::filesystem::path& file)
{
    if (file.extension() != ".sprite")
    {
        std::shared_ptr<Texture> picture = Texture::Read(file);
        if (!picture)
            return nullptr;
        picture->Repeats = false; // otherwise, each edge shows a trace of the opposite one
        return Of(picture);
    }
    auto sprite = std::make_shared<Sprite>();
    Reader reader(app.Types, file.string());
    reader.UnknownMembersFail = true;
    ReadFields(reader, app.Types.Of<Sprite>(), ParseJson(Files::ReadText(file.string()), file.string()), sprite.get());
    return sprite;
}

namespace
{
float squaredDistanceToLine(Vector2 at, Vector2 a, Vector2 b)
{
    Vector2 edge = b - a;
    // The nearest point is the projection onto the line, held between both ends. The lower limit
    // of the divisor lets a line of zero length act as a point. The result stays squared, so that
    // callers can compare several and take one root.
    return (at - (a + edge * Clamp01(Dot(at - a, edge) / std::max(edge.SquaredLength(), 1e-6f)))).SquaredLength();
}

/// Returns the distance of a point from a shape's edge in units; below zero inside the shape.
float distanceTo(const SpriteShape& shape, Vector2 at, Vector2 low, Vector2 high)
{
    Vector2 half = (high - low) / 2 - Vector2(shape.Inset, shape.Inset);
    Vector2 from = at - (low + high) / 2;
    // On each axis, how far the point is beyond the side; below zero within the box.
    Vector2 reach(std::abs(from.X) - half.X, std::abs(from.Y) - half.Y);
    switch (shape.Kind)
    {
    case ShapeKind::Box:
    {
        if (shape.Chamfer)
        {
            // By symmetry, one quarter is enough: the right edge, the cut and the upper edge, moved inwards by the
            // rounding radius.
            half = half - Vector2(shape.Round, shape.Round);
            // The sides move inwards by Inset plus Round. For the slanted edge to move by the same
            // distance, its cut shrinks only by 0.586 of that: with Corner 10 and a move of 5, to
            // about 7.07.
            float cut = std::max(0.0f, shape.Corner - (shape.Inset + shape.Round) * 0.586f); // parallel to the original
            Vector2 quarter(std::abs(from.X), std::abs(from.Y)), a(half.X, half.Y - cut), b(half.X - cut, half.Y);
            float nearest = std::sqrt(
                std::min({squaredDistanceToLine(quarter, {half.X, 0}, a), squaredDistanceToLine(quarter, a, b),
                          squaredDistanceToLine(quarter, b, {0, half.Y})}));
            bool isInside =
                quarter.X <= half.X && quarter.Y <= half.Y && quarter.X + quarter.Y <= half.X + half.Y - cut;
            // Subtracting Round moves the outline back outwards, which turns its corners into
            // arcs.
            return (isInside ? -nearest : nearest) - shape.Round;
        }
        float corner = std::max(0.0f, shape.Corner - shape.Inset);
        Vector2 beyond(std::max(reach.X + corner, 0.0f), std::max(reach.Y + corner, 0.0f));
        // The first term measures outside the box that is left without its corner arcs, the second
        // one inside it. With half sizes of 10 and a corner of 4, the tip of the full square gives
        // 5.66 + 0 - 4 = 1.66, so it is cut off, and the centre gives 0 - 6 - 4 = -10.
        return beyond.Length() + std::min(std::max(reach.X, reach.Y) + corner, 0.0f) - corner;
    }
    case ShapeKind::Ellipse:
    {
        Vector2 scaled(from.X / half.X, from.Y / half.Y);
        Vector2 slope(scaled.X / half.X, scaled.Y / half.Y);
        float length = scaled.Length();
        // The scaled length is 1 on the edge, and dividing by the slope turns the difference into
        // units. It is exact for a circle: with radius 10, a point 5 from the centre gives -5. At
        // the centre, the slope is zero, so that case is answered separately.
        return length < 0.0001f ? -std::min(half.X, half.Y) : length * (length - 1) / slope.Length();
    }
    case ShapeKind::Arc:
    {
        Vector2 way = at - low;
        // X comes first in atan2, so the angle is 0 at the top and grows clockwise. It is counted
        // from the start of the arc, so an arc may pass the top: from 300 to 420, a point at 30
        // degrees becomes 90, within the span of 120.
        float angle = Repeat(std::atan2(way.X, way.Y) * RadiansToDegrees - shape.From, 360),
              span = shape.To - shape.From;
        if (angle <= span || span >= 360)
            return std::abs(way.Length() - shape.Radius) - shape.Width / 2;
        auto end = [&](float degrees) {
            return low +
                   Vector2(std::sin(degrees * DegreesToRadians), std::cos(degrees * DegreesToRadians)) * shape.Radius;
        };
        // Past its ends, the arc is measured from the nearer end point, which gives it round caps.
        return std::min(Distance(at, end(shape.From)), Distance(at, end(shape.To))) - shape.Width / 2;
    }
    case ShapeKind::Line:
    case ShapeKind::Polygon:
    {
        bool isClosed = shape.Kind == ShapeKind::Polygon, isInside = false;
        float nearest = 1e9f;
        // A polygon starts at its last point, so the first step of the loop is the edge that
        // closes it. A line starts at its first point and stays open.
        Vector2 a = shape.Points.empty() ? Vector2() : isClosed ? shape.Points.back() : shape.Points.front();
        for (size_t i = isClosed ? 0 : 1; i < shape.Points.size(); ++i)
        {
            const Vector2 b = shape.Points[i], edge = b - a;
            nearest = std::min(nearest, squaredDistanceToLine(at, a, b));
            // Each edge crossed to the right of the point flips the result, so an odd number means
            // inside. A horizontal edge never passes the first test, so there is no division by
            // zero, and a corner shared by two edges is not counted twice.
            if ((a.Y > at.Y) != (b.Y > at.Y) && at.X < a.X + edge.X * (at.Y - a.Y) / edge.Y)
                isInside = !isInside;
            a = b;
        }
        nearest = std::sqrt(nearest);
        // Corner moves the edge of a polygon outwards, which rounds its outer corners, and Inset
        // works against it.
        return isClosed ? (isInside ? -nearest : nearest) + shape.Inset - shape.Corner : nearest - shape.Width / 2;
    }
    }
    return 1;
}

/// Returns how much of a pixel is covered by a shape whose edge is at this distance.
float coverAt(const SpriteShape& shape, float distance, float density)
{
    // An edge through the pixel's centre covers half of it. At a density of 2, a distance of 0.125
    // units is a quarter of a pixel and gives 0.25.
    float cover = Clamp01(0.5f - distance * density);
    // Takes away the same shape moved inwards by Width, so a ring is left. The distance of lines
    // and arcs already contains their width.
    if (shape.Width > 0 && shape.Kind != ShapeKind::Line && shape.Kind != ShapeKind::Arc)
        cover -= Clamp01(0.5f - (distance + shape.Width) * density);
    if (shape.Soft > 0)
    {
        // Inside an outline, the glow is measured from the inner edge towards the middle. It falls
        // with the square: halfway out, a quarter is left.
        float away = Clamp01((shape.Width > 0 && distance < 0 ? -distance - shape.Width : distance) / shape.Soft);
        cover = std::max(cover, (1 - away) * (1 - away));
    }
    return cover;
}

/// A shape in the units of its sprite, and its effect on the tile that is being painted.
struct Placed
{
    Placed(const SpriteShape& shape, Vector2 size) : Shape(shape)
    {
        Low = shape.Points.empty() ? Vector2() : shape.Points[0];
        High = shape.Points.size() < 2 ? size : shape.Points[1];
        if (shape.Kind == ShapeKind::Arc && shape.Points.empty())
            Low = size / 2;
        if (shape.Kind == ShapeKind::Line || shape.Kind == ShapeKind::Polygon)
            for (Vector2 point : shape.Points)
                Low.Y = std::min(Low.Y, point.Y), High.Y = std::max(High.Y == size.Y ? Low.Y : High.Y, point.Y);
    }

    /// Classifies a tile by its centre alone. This works because the distance from an edge changes no faster than the
    /// position.
    void LookAt(Vector2 middle, float reach, float density)
    {
        // Coverage is partial only within half a pixel of an edge; the margin is slightly larger
        // to allow for rounding.
        const float distance = distanceTo(Shape, middle, Low, High), edge = 0.51f / density;
        const bool isRing = Shape.Width > 0 && Shape.Kind != ShapeKind::Line && Shape.Kind != ShapeKind::Arc;
        Even.reset();
        if (Shape.Kind == ShapeKind::Ellipse) // the distance from an ellipse is only approximate
            return;
        // No point of the tile is further than reach from its centre. At density 1 and a reach of
        // 5.66, a hard-edged shape at distance 7 misses the tile, at -7 it fills it, and at 3 the
        // pixels must decide.
        if (distance - reach > std::max(edge, Shape.Soft) ||
            (isRing && distance + reach < -Shape.Width - std::max(edge, Shape.Soft)))
            Even = 0;
        else if (distance + reach < -edge && (!isRing || distance - reach > -Shape.Width + edge))
            Even = 1;
    }

    // Refers to the shape inside the sprite, so a Placed must not outlive that list or a change to
    // it.
    const SpriteShape& Shape;
    // Their heights are also the ends of the colour gradient in mixed.
    Vector2 Low, High;
    /// Set if the shape covers all pixels of the tile equally: by how much.
    std::optional<float> Even;
};

Colour32 mixed(std::span<const Placed> shapes, Vector2 at, float density)
{
    Colour sum(0, 0, 0, 0); // premultiplied by its alpha
    Colour last = Colour::White();
    for (const Placed& placed : shapes)
    {
        const SpriteShape& shape = placed.Shape;
        const float cover =
            placed.Even ? *placed.Even : coverAt(shape, distanceTo(shape, at, placed.Low, placed.High), density);
        if (cover <= 0)
            continue;
        if (shape.Cuts)
        {
            // Colour and alpha shrink together, but only for what was drawn before. Later shapes
            // are not affected.
            sum = sum * (1 - cover);
            continue;
        }
        Colour fill = shape.Fill;
        if (shape.FillBelow)
            fill = Lerp(*shape.FillBelow, shape.Fill, InverseLerp(placed.Low.Y, placed.High.Y, at.Y));
        last = fill;
        float alpha = fill.A * cover;
        // Half opaque over half opaque gives an alpha of 0.5 * 0.5 + 0.5 = 0.75.
        sum = sum * (1 - alpha) + Colour(fill.R * alpha, fill.G * alpha, fill.B * alpha, alpha);
    }
    // Dividing by the alpha undoes the premultiplication. With almost no alpha, that is not
    // possible, so the pixel takes the last fill that touched it, or white, fully transparent.
    return (sum.A > 0.001f ? Colour(sum.R / sum.A, sum.G / sum.A, sum.B / sum.A, sum.A) : last.WithAlpha(0)).Bytes();
}
} // namespace

std::vector<Colour32> Sprite::Paint(int width, int height) const
{
    std::vector<Colour32> pixels(static_cast<size_t>(width) * static_cast<size_t>(height));
    // Pixels per unit, taken from the height alone. It fits both directions if width and height
    // keep the proportions of Size.
    const float density = static_cast<float>(height) / Size.Y;
    // Turns a position in pixels from the upper left into units with y up. For a height of 64
    // units painted at 128 pixels, row 0 is at 64 and row 128 at 0.
    const auto place = [&](float column, float row)
    { return Vector2(column / static_cast<float>(width) * Size.X, (1 - row / static_cast<float>(height)) * Size.Y); };
    std::vector<Placed> shapes;
    for (const SpriteShape& shape : Shapes)
        shapes.emplace_back(shape, Size);
    // Most tiles are completely inside or outside of all shapes. All pixels in a row of such a tile are equal.
    constexpr int tile = 8;
    const float reach = Distance(place(0, 0), place(tile, tile)) / 2;
    for (int top = 0; top < height; top += tile)
    {
        // One colour for each pixel row of the tile, since a gradient changes only with the
        // height. It is valid only along this band, so knowsEven starts as false for each band.
        std::array<Colour32, tile> even;
        bool knowsEven = false;
        for (int left = 0; left < width; left += tile)
        {
            bool isEven = true;
            for (Placed& shape : shapes)
            {
                const std::optional<float> before = shape.Even;
                shape.LookAt(place(static_cast<float>(left) + tile / 2.0f, static_cast<float>(top) + tile / 2.0f),
                             reach, density);
                isEven = isEven && shape.Even;
                // The colours of the tile to the left can be reused if that tile was even and each
                // shape covers this one by the same amount. An empty band 80 pixels wide is
                // computed for its first tile and copied to the other nine.
                knowsEven = knowsEven && shape.Even == before;
            }
            const int right = std::min(left + tile, width);
            for (int row = top; row < std::min(top + tile, height); ++row)
            {
                Colour32* const line = pixels.data() + static_cast<ptrdiff_t>(row) * width;
                const auto colourOf = [&](int column) {
                    return mixed(shapes, place(static_cast<float>(column) + 0.5f, static_cast<float>(row) + 0.5f),
                                 density);
                };
                if (isEven)
                {
                    Colour32& colour = even[static_cast<size_t>(row - top)];
                    if (!knowsEven)
                        colour = colourOf(left);
                    std::fill(line + left, line + right, colour);
                }
                else
                    for (int column = left; column < right; ++column)
                        line[column] = colourOf(column);
            }
            // Must be set after the pixels, because the loop above still needs to know whether the
            // colours come from the left.
            knowsEven = isEven;
        }
    }
    return pixels;
}

} // namespace tarnwick
