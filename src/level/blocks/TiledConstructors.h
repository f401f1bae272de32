#pragma once
#include "level/blocks/BlockConstructor.h"
#include <array>

namespace tarnwick
{

/// Builds a box whose six faces are grids, with grid lines along the edges and one margin inside them. Derived classes
/// decide how the picture is laid onto those lines. All of them use the world scale, and leave colliders alone.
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
    /// One value per grid line, for grids of four, three or two lines.
    struct Lines
    {
        std::array<float, 4> Four;
        std::array<float, 3> Three;
        std::array<float, 2> Two;

        float At(int line, int count) const;
        static Lines OnlyTwo(float first, float second) { return {{}, {}, {first, second}}; }
    };
    /// The texture coordinates of a face: u by column and v by row, or the other way round if it is turned.
    struct Layout
    {
        Lines U, V;
        bool IsTurned = false;
    };

    using BlockConstructor::BlockConstructor;

    /// The number of grid lines along x, y and z.
    virtual std::array<int, 3> checkSize(const Vector3& scale) const;
    virtual Layout layout(Face face, const Vector3& scale) const = 0;
    /// The height of the middle row, on a side that has three.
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
    /// Makes the repeats longer on a wider ramp.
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

/// Base of the tiles that repeat their picture on every face.
class AllSidesTileConstructor : public TiledConstructor
{
public:
    static void Describe(TypeOf<AllSidesTileConstructor>& type);
    void OnFrame() override;

protected:
    AllSidesTileConstructor();

    /// How often the picture repeats along a length given in tiles, and how wide its border then is.
    virtual float repeats(float length) const { return std::ceil(length); }
    virtual float border(float /*length*/, float width) const { return width; }

private:
    std::array<int, 3> checkSize(const Vector3& scale) const override;
    Layout layout(Face face, const Vector3& scale) const override;
    float middleRow(const Vector3&) const override { return _yBase * 0.5f; }

    /// An axis has all four grid lines if it is at least 2 / _collapseThreshold tiles long.
    float _collapseThreshold = 3;
    /// The width of a tile in borders. The editor applies a change from the next build on.
    float _marginSetting = 4.57f, _lastMarginSetting = 0;
};

/// A tile with its picture on every face.
class TileFullConstructor : public AllSidesTileConstructor
{
public:
    /// The scale that one repeat covers; 0 or less means 1.
    float Scale = 1;
    /// Cuts off the last repeat, instead of squeezing all of them to fit.
    bool DontStretch = false;

    static void Describe(TypeOf<TileFullConstructor>& type);
    void OnStarted() override;

private:
    float repeats(float length) const override;
    float border(float length, float width) const override;
};

/// A tile in two pieces, each with its own material: the frame, and a child object with the middles of the faces.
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
