#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

class Camera;

/// From where the player sees, and so hears. In a scene without players that is its main camera.
class PointOfView
{
public:
    virtual ~PointOfView() = default;
    /// May be none.
    virtual Camera* GetMainCamera() const = 0;
    virtual float GetDistanceToCameraFocus(const Vector3& position) const = 0;
};

} // namespace tarnwick
