#pragma once
#include "core/input/TweenHash.h"
#include "engine/render/Camera.h"

namespace tarnwick
{

class Input;
class SceneViewRotator;

/// The editor's camera. This object is the point that it looks at; the camera itself is behind it and orthographic. The
/// keys and the middle mouse button move it, the right button rotates it, and the wheel zooms.
class LevelEditorCameraController : public Component
{
public:
    /// Position of the tools' handles, far away from anything in a level.
    static constexpr Vector3 PlaceOfTools{0, -3000, 0};

    /// Degrees per pixel. Positive is upwards.
    float CursorRotationSpeedHorizontal = 0, CursorRotationSpeedVertical = 0;
    /// Speed per second, relative to the visible height.
    float MoveSpeedPerOrthoSize = 0;
    float SprintSpeedMultiplier = 1;
    float MinCameraTilt = -90, MaxCameraTilt = 90;
    float CameraZDistancePerOrthoSize = 0;
    float SceneViewRotatorScalePerOrthSize = 0;
    bool UseOrtographicView = true;
    float MinOrthographicSize = 1, MaxOrthographicSize = 100;
    float OrthographicSizeMultiplierPerScollDelta = 0;
    Ref<tarnwick::Camera> Camera, ToolCamera;
    Ref<tarnwick::SceneViewRotator> SceneViewRotator;
    /// How close the rotator is to the upper right corner.
    float RotatorViewportTarget = 0;
    TweenHash SceneViewRotationHash, CenterMoveHash;
    /// Used if no view has been saved by an earlier session.
    Vector3 StartRotation;
    Ref<Object> CenterVFXTemplate;

    static void Describe(TypeOf<LevelEditorCameraController>& type);

    void FocusOnPosition(const Vector3& position);
    void AnimateRotationTo(const Vector3& targetRotation);
    /// Rotates to the closest of the alternatives. The first one wins a tie. Looks straight ahead if there are none.
    void AnimateRotationToClosest(const std::vector<Vector3>& targetRotationAlternatives);
    static bool MouseIsOverAnyUIElement();
    /// Saves the view for the next session.
    void SavePlacement() const;

    void OnCreated() override;
    void OnFrame() override;
    void OnLateFrame() override;

private:
    void refreshCameraViewportArea();
    void setSize(float size);
    void move(const Input& input);
    void focus(const Input& input);
    void turn(const Input& input);
    void placeSceneViewRotator() const;

    Vector2 _lastMousePosition;
    bool _isPanning = false, _isAnimatingRotation = false;
};

} // namespace tarnwick
