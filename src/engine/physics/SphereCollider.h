#pragma once
#include "engine/physics/Collider.h"

namespace tarnwick
{

/// A sphere. Its radius is scaled by the largest component of its object's scale.
class SphereCollider : public Collider
{
public:
    static void Describe(TypeOf<SphereCollider>& type);

    const Vector3& Centre() const { return _centre; }
    void SetCentre(const Vector3& centre);
    float Radius() const { return _radius; }
    void SetRadius(float radius);

protected:
    std::shared_ptr<Shape> MakeShape(const Vector3& scale) const override;

private:
    Vector3 _centre;
    float _radius = 0.5f;
};

} // namespace tarnwick
