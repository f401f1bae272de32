#pragma once
#include "level/blocks/BlockConstructor.h"

namespace tarnwick
{

/// An upright rectangle, centred on its origin, that shows its picture once.
class PlaneConstructor : public BlockConstructor
{
public:
    PlaneConstructor() : BlockConstructor({12.8f, 64, 0}) {}
    void CreatePlane() { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

/// The box of a lava pool. Its picture repeats every 50 units, creeps across the top and runs down the sides.
class LavaConstructor : public BlockConstructor
{
public:
    /// In repeats of the picture per second.
    float scrollSpeed = -0.005f;
    /// A random texture offset, chosen after the first build and applied from the next one on.
    float RandomValue = 0;

    LavaConstructor() : BlockConstructor({12.8f, 1.28f, 12.8f}) {}
    static void Describe(TypeOf<LavaConstructor>& type);
    void CreateCube() { build(); }
    void ScrollUV();

    void OnStarted() override;
    void OnFrame() override;

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
    bool changesMesh() const override { return true; }

    std::vector<Vector2> _unscrolledUvs;
    double _scrolled = 0;
};

/// The box of a conveyor. Its picture repeats once per unit of scale.
class ConveyorConstructor : public BlockConstructor
{
public:
    ConveyorConstructor() : BlockConstructor({12.8f, 1.28f, 12.8f}) {}
    void CreateCube() { build(); }

private:
    void fill(Mesh& mesh, const Vector3& scale) override;
};

} // namespace tarnwick
