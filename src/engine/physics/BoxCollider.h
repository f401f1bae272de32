#pragma once
#include "engine/physics/Collider.h"

namespace tarnwick
{

/// A box that is aligned with the axes of its object.
class BoxCollider : public Collider
{
public:
    static void Describe(TypeOf<BoxCollider>& type);

    const Vector3& Centre() const { return _centre; }
    void SetCentre(const Vector3& centre);
    const Vector3& Size() const { return _size; }
    void SetSize(const Vector3& size);

protected:
    std::shared_ptr<Shape> MakeShape(const Vector3& scale) const override;

private:
    Vector3 _centre;
    Vector3 _size{1, 1, 1};
};

} // namespace tarnwick
