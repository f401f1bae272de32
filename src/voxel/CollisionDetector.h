#pragma once
#include "engine/world/Callback.h"
#include "voxel/Volume.h"

namespace tarnwick
{

/// Reports when one of its points is inside a solid voxel of a volume tagged "CubelithVolume".
class CollisionDetector : public Component
{
public:
    /// Offsets from its object, along the world axes.
    std::vector<Vector3> DetectionPoints{Vector3()};
    /// Passes the volume, the voxel and the position. Fires at most once per volume and physics step.
    Signal<Volume&, const Voxel&, const Vector3&> Collided;

    struct Collision
    {
        tarnwick::Voxel Voxel;
        Ref<Volume> Where;
        explicit operator bool() const { return Where != nullptr; }
    };

    static void Describe(TypeOf<CollisionDetector>& type);
    void ClearEvents() { Collided.Clear(); }
    /// Searches the volumes tagged "CubelithObject".
    static Collision DetectCollision(const Vector3& worldPosition);

    void OnPhysicsStep() override;
};

} // namespace tarnwick
