#pragma once
#include "engine/physics/Collider.h"

namespace tarnwick
{

/// A ball; the largest scale of its object counts.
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
