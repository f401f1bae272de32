#pragma once
#include "engine/render/Camera.h"

namespace tarnwick
{

/// What lower folders ask of the manager of the player's cameras. Ask through Neighbour<PlayerCameras>(); the answer
/// here holds while there is none.
class PlayerCameras
{
public:
    virtual ~PlayerCameras() = default;
    /// The one through which the player sees; may be none.
    virtual Camera* GetMainCamera() const { return Camera::Main(); }
    /// What carries the camera of a player in a robot with two legs; may be none.
    virtual Object* GetMechCameraTransformTemplate() const { return nullptr; }
};

} // namespace tarnwick
