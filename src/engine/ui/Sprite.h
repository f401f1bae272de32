#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include <array>
#include <filesystem>

namespace tarnwick
{

class App;
class Texture;

enum class ShapeKind
{
    Box,
    Ellipse,
    Line,
    Polygon,
    Arc
};

/// One shape of a sprite's recipe, in units of the sprite, y up from its lower left corner. Later shapes are drawn
/// above earlier ones.
struct SpriteShape
{
    ShapeKind Kind = ShapeKind::Box;
    /// For a box or an ellipse: the lower left and upper right corners; empty for the whole sprite. For a line or a
    /// polygon: its corners. For an arc: its centre.
    std::vector<Vector2> Points;
    /// How much is cut off the corners of a box. They are rounded, or straight with Chamfer.
    float Corner = 0;
    bool Chamfer = false;
    /// Rounds the corners that a chamfer leaves.
    float Round = 0;
    float Radius = 0;         ///< of an arc
    float From = 0, To = 360; ///< of an arc, degrees clockwise from the top
    /// If above zero, only an outline of this width is drawn, inside the edge. For lines and arcs, it is their width.
    float Width = 0;
    /// Shrinks the shape on all sides, or grows it if below zero.
    float Inset = 0;
    Colour Fill = Colour::White();
    /// The colour at the lower end. Null for the same colour everywhere.
    std::optional<Colour> FillBelow;
    /// Fades out over this distance beyond the edge. Meant for glows and shadows.
    float Soft = 0;
    /// If true, the shape erases what is below it instead of drawing.
    bool Cuts = false;

    static void Describe(TypeOf<SpriteShape>& type);
};

/// A picture of the interface. It is either a recipe, drawn as sharply as the screen allows (a file such as
/// "ui/sprites/Panel.sprite"), or a texture.
class Sprite : public Asset
{
public:
    Vector2 Size{64, 64};
    /// Left, bottom, right, top. If above zero, the corners keep their size, and the edges stretch only lengthwise.
    std::array<float, 4> Border{};
    Vector2 Pivot{0.5f, 0.5f};
    /// How far the picture extends beyond the element that shows it, for shadows and glows. It is part of Size.
    float Margin = 0;
    /// If above zero, the picture is painted with at most this many pixels in each direction, and then stretched. Large
    /// soft pictures look the same and cost a fraction.
    int MostPixels = 0;
    std::vector<SpriteShape> Shapes;
    std::shared_ptr<Texture> Picture;

    static void Describe(TypeOf<Sprite>& type);
    /// Returns a sprite that shows a whole texture.
    static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> picture, Vector2 pivot = {0.5f, 0.5f});
    static std::shared_ptr<Sprite> Load(App& app, const std::filesystem::path& file);

    /// Paints the recipe. Returns its pixels row by row from the top.
    std::vector<Colour32> Paint(int width, int height) const;
};

} // namespace tarnwick
