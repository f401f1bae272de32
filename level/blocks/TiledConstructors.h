#pragma once
#include "level/blocks/BlockConstructor.h"
#include <array>

namespace tarnwick
{

/// Builds a box whose six faces are grids, with lines at the edges and one margin inside them. The kinds differ in how
/// they lay the picture onto those lines. They go by the scale in the world, and leave colliders alone.
class TiledConstructor : public BlockConstructor
{
public:
    void CreatePlatform() { build(); }

protected:
    enum Face
    {
        Bottom,
        Top,
        Front,
        Back,
        Left,
        Right
    };
    /// A value for each line of a grid, where it has four lines, three, or two.
    struct Lines
    {
        std::array<float, 4> Four;
        std::array<float, 3> Three;
        std::array<float, 2> Two;

        float At(int line, int count) const;
        static Lines OnlyTwo(float first, float second) { return {{}, {}, {first, second}}; }
    };
    /// The texture coordinates of a face: u by column and v by row, or when turned u by row and v by column.
    struct Layout
    {
        Lines U, V;
        bool IsTurned = false;
    };

    using BlockConstructor::BlockConstructor;

    /// How many lines there are along x, y and z.
    virtual std::array<int, 3> checkSize(const Vector3& scale) const;
    virtual Layout layout(Face face, const Vector3& scale) const = 0;
    /// Of three rows on a side, the height of the middle one.
    virtual float middleRow(const Vector3& scale) const { return _yBase - _margin / scale.Y; }
    virtual bool drawsCell(bool /*isMiddle*/) const { return true; }
    Vector3 readScale() const override { return Self().WorldScale(); }
    bool hasChanged(const Vector3& before, const Vector3& now) const override;

    std::array<int, 3> _lineCounts{};

private:
    void fill(Mesh& mesh, const Vector3& scale) final;
};

/// A slab whose picture repeats along z only.
class RampConstructor : public TiledConstructor
{
public:
    /// A wider ramp gets longer repeats.
    bool PreserveAspectRatio = false;

    RampConstructor();
    static void Describe(TypeOf<RampConstructor>& type);
    void OnStarted() override;

private:
    Layout layout(Face face, const Vector3& scale) const override;
};

/// A block whose top shows the upper half of its picture, and whose sides repeat the lower half.
class PlatformConstructor : public TiledConstructor
{
public:
    PlatformConstructor();

private:
    std::array<int, 3> checkSize(const Vector3& scale) const override;
    Layout layout(Face face, const Vector3& scale) const override;
};

/// A floor tile: its picture repeats both ways on top, and its sides show a thin strip of it.
class TileTopConstructor : public TiledConstructor
{
public:
    TileTopConstructor();

private:
    Layout layout(Face face, const Vector3& scale) const override;
};

/// What the tiles share that repeat their picture on every face.
class AllSidesTileConstructor : public TiledConstructor
{
public:
    static void Describe(TypeOf<AllSidesTileConstructor>& type);
    void OnFrame() override;

protected:
    AllSidesTileConstructor();

    /// How often the picture is repeated over a length that counts in tiles, and how wide its border is then.
    virtual float repeats(float length) const { return std::ceil(length); }
    virtual float border(float /*length*/, float width) const { return width; }

private:
    std::array<int, 3> checkSize(const Vector3& scale) const override;
    Layout layout(Face face, const Vector3& scale) const override;
    float middleRow(const Vector3&) const override { return _yBase * 0.5f; }

    /// An axis loses its border lines below two tiles by this.
    float _collapseThreshold = 3;
    /// How many borders make a tile. Followed in the editor, from the next build on.
    float _marginSetting = 4.57f, _lastMarginSetting = 0;
};

/// A tile with its picture on every face.
class TileFullConstructor : public AllSidesTileConstructor
{
public:
    /// The scale that one repeat covers; 0 or less counts as 1.
    float Scale = 1;
    /// The last repeat is cut off, in place of all being squeezed to fit.
    bool DontStretch = false;

    static void Describe(TypeOf<TileFullConstructor>& type);
    void OnStarted() override;

private:
    float repeats(float length) const override;
    float border(float length, float width) const override;
};

/// A tile in two pieces with a material each: the frame, and as its child the middles of the faces.
class TileMultiConstructor : public AllSidesTileConstructor
{
public:
    bool I_AmCenter = false;

    static void Describe(TypeOf<TileMultiConstructor>& type);

private:
    Vector3 readScale() const override;
    bool drawsCell(bool isMiddle) const override { return isMiddle == I_AmCenter; }
};

} // namespace tarnwick
