#pragma once
#include "level/blocks/BlockConstructor.h"

namespace tarnwick
{

/// An upright rectangle around its origin, with its picture once over the whole.
class PlaneConstructor : public BlockConstructor
{
public:
    PlaneConstructor() : BlockConstructor({12.8f, 64, 0}) {}
    void CreatePlane() { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

/// The box of a pool of lava. Its picture repeats every 50 units, creeps over the top and runs down the sides.
class LavaConstructor : public BlockConstructor
{
public:
    /// Repeats a second.
    float scrollSpeed = -0.005f;
    /// Drawn after the first build; later ones shift the picture by it.
    float RandomValue = 0;

    LavaConstructor() : BlockConstructor({12.8f, 1.28f, 12.8f}) {}
    static void Describe(TypeOf<LavaConstructor>& type);
    void CreateCube() { build(); }
    void ScrollUV();

    void OnStarted() override;
    void OnFrame() override;

private:
    void fill(Mesh& mesh, const Vector3& scale) override;

    std::vector<Vector2> _unscrolledUvs;
    double _scrolled = 0;
};

/// The box of a conveyor, whose picture repeats once for each unit of its scale.
class ConveyorConstructor : public BlockConstructor
{
public:
    ConveyorConstructor() : BlockConstructor({12.8f, 1.28f, 12.8f}) {}
    void CreateCube() { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

} // namespace tarnwick
