#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Camera;

/// Lets the player fly the game's camera, in photo mode and as a spectator. Its speed does not depend on the game's
/// time scale.
class FlyingCameraController : public Component
{
public:
    /// Degrees per unit of look input.
    float CursorRotationSpeedHorizontal = 1, CursorRotationSpeedVertical = 1;
    /// Degrees per second.
    float TiltRotationSpeed = 0;
    float MoveSpeed = 0, SprintSpeedMultiplier = 1, MoveUpDownSpeed = 0;
    float MinCameraTilt = -89, MaxCameraTilt = 89;
    float MinFieldOfView = 10, MaxFieldOfView = 100, FieldOfViewMultiplier = 1;

    static void Describe(TypeOf<FlyingCameraController>& type);

    /// The wheel changes the field of view of this camera.
    void SetCameraReference(Camera* camera);
    void SetCameraEnabled();
    void UnsetTransparentCamera();
    void SetIsMovementDisabled(bool value) { _isMovementDisabled = value; }
    void MatchTransform(const Object& transformToMatch);
    /// Takes control of the camera at its current position.
    void ReparentCameraToController(Camera& playerCamera);
    /// Does nothing if the camera has another parent by now.
    void DestroyParentedCamera();
    /// Moves any camera to the origin of another parent, at once or within `moveTime` seconds. In the latter case, it
    /// calls back at the end.
    static void ReparentPlayerCamera(Object& cameraTransform, Object& newCameraParent, float moveTime,
                                     bool updateRotation, Callback<> completeCallback = {});

    void OnFrame() override;

private:
    void move(float seconds);
    void turn(float seconds);

    Ref<Camera> _referenceCamera;
    Ref<Object> _cameraTransform;
    bool _isMovementDisabled = false;
};

} // namespace tarnwick
