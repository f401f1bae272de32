#pragma once
#include "engine/physics/Collider.h"

namespace tarnwick
{

enum class Axis
{
    X,
    Y,
    Z
};

/// A cylinder with rounded ends. `Height` is measured from end to end; if it is smaller than the diameter, the shape is
/// a sphere.
class CapsuleCollider : public Collider
{
public:
    static void Describe(TypeOf<CapsuleCollider>& type);

    const Vector3& Centre() const { return _centre; }
    float Radius() const { return _radius; }
    float Height() const { return _height; }
    Axis Along() const { return _along; }

protected:
    std::shared_ptr<Shape> MakeShape(const Vector3& scale) const override;

private:
    Vector3 _centre;
    float _radius = 0.5f;
    float _height = 2;
    Axis _along = Axis::Y;
};

} // namespace tarnwick
