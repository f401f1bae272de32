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

/// One stroke of a sprite's recipe, in its units, y up from its lower left corner. Later ones lie above earlier ones.
struct SpriteShape
{
    ShapeKind Kind = ShapeKind::Box;
    /// Box and ellipse: lower left and upper right corner; without any, the whole sprite. Line and polygon: their
    /// corners. Arc: its centre.
    std::vector<Vector2> Points;
    /// How far the corners of a box are cut: rounded, or straight with Chamfer.
    float Corner = 0;
    bool Chamfer = false;
    /// Takes the edge off the corners that a chamfer leaves.
    float Round = 0;
    float Radius = 0;         ///< of an arc
    float From = 0, To = 360; ///< of an arc, degrees clockwise from the top
    /// Above zero only the outline is drawn, this wide, inside the edge. Lines and arcs: their width.
    float Width = 0;
    /// Makes it smaller all around, or larger below zero.
    float Inset = 0;
    Colour Fill = Colour::White();
    /// The colour at the lower end; none: the same everywhere.
    std::optional<Colour> FillBelow;
    /// Fades out over this distance beyond the edge: glows and shadows.
    float Soft = 0;
    /// Takes away what lies below instead of drawing.
    bool Cuts = false;

    static void Describe(TypeOf<SpriteShape>& type);
};

/// A picture of the interface: drawn by a recipe as sharply as the screen allows (a file "ui/sprites/Panel.sprite"), or
/// a texture.
class Sprite : public Asset
{
public:
    Vector2 Size{64, 64};
    /// Left, bottom, right, top. Above zero: corners keep their size, edges stretch along themselves only.
    std::array<float, 4> Border{};
    Vector2 Pivot{0.5f, 0.5f};
    /// How far the picture reaches beyond the element that shows it, within its size: shadows and glows.
    float Margin = 0;
    /// Above zero it is drawn with no more than so many pixels in each direction, and stretched: large soft pictures
    /// look the same and cost a fraction.
    int MostPixels = 0;
    std::vector<SpriteShape> Shapes;
    std::shared_ptr<Texture> Picture;

    static void Describe(TypeOf<Sprite>& type);
    /// A whole texture.
    static std::shared_ptr<Sprite> Of(std::shared_ptr<Texture> picture, Vector2 pivot = {0.5f, 0.5f});
    static std::shared_ptr<Sprite> Load(App& app, const std::filesystem::path& file);

    /// The recipe as pixels, row by row from the top.
    std::vector<Colour32> Paint(int width, int height) const;
};

} // namespace tarnwick
