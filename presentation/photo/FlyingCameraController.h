#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class Camera;

/// Carries the game's camera wherever the player flies it: in photo mode, and for spectators. It does not mind how slow
/// the game is.
class FlyingCameraController : public Component
{
public:
    /// Degrees for a unit of the look's input.
    float CursorRotationSpeedHorizontal = 1, CursorRotationSpeedVertical = 1;
    /// Degrees a second.
    float TiltRotationSpeed = 0;
    float MoveSpeed = 0, SprintSpeedMultiplier = 1, MoveUpDownSpeed = 0;
    float MinCameraTilt = -89, MaxCameraTilt = 89;
    float MinFieldOfView = 10, MaxFieldOfView = 100, FieldOfViewMultiplier = 1;

    static void Describe(TypeOf<FlyingCameraController>& type);

    /// Whose field of view the wheel changes.
    void SetCameraReference(Camera* camera);
    void SetCameraEnabled();
    void UnsetTransparentCamera();
    void SetIsMovementDisabled(bool value) { _isMovementDisabled = value; }
    void MatchTransform(const Object& transformToMatch);
    /// Takes the camera along, from where it is.
    void ReparentCameraToController(Camera& playerCamera);
    /// Unless somebody has taken it back.
    void DestroyParentedCamera();
    /// Any camera, to the origin of another parent: at once, or in so many seconds, after which it calls back.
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
