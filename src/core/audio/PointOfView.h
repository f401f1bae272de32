#pragma once
#include "engine/base/Vector.h"

namespace tarnwick
{

class Camera;

/// Where the player sees and hears from. In a scene without players, the main camera is used instead.
class PointOfView
{
public:
    virtual ~PointOfView() = default;
    /// Can be null.
    virtual Camera* GetMainCamera() const = 0;
    virtual float GetDistanceToCameraFocus(const Vector3& position) const = 0;
};

} // namespace tarnwick
