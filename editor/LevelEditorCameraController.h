#pragma once
#include "core/input/TweenHash.h"
#include "engine/render/Camera.h"

namespace tarnwick
{

class Input;
class SceneViewRotator;

/// The editor's camera. This object is the point that it looks at; the eye hangs behind it and sees without
/// perspective. Keys and the middle button move it, the right button turns it, the wheel zooms.
class LevelEditorCameraController : public Component
{
public:
    /// Where the handles of tools stand, away from everything that lies in levels.
    static constexpr Vector3 PlaceOfTools{0, -3000, 0};

    /// In degrees for each pixel; upwards above zero.
    float CursorRotationSpeedHorizontal = 0, CursorRotationSpeedVertical = 0;
    /// Per second; shown height counts.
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
    /// How far towards the upper right corner it sits.
    float RotatorViewportTarget = 0;
    TweenHash SceneViewRotationHash, CenterMoveHash;
    /// Without a view from the last visit.
    Vector3 StartRotation;
    Ref<Object> CenterVFXTemplate;

    static void Describe(TypeOf<LevelEditorCameraController>& type);

    void FocusOnPosition(const Vector3& position);
    void AnimateRotationTo(const Vector3& targetRotation);
    /// The first of those that are nearest; straight ahead for none.
    void AnimateRotationToClosest(const std::vector<Vector3>& targetRotationAlternatives);
    static bool MouseIsOverAnyUIElement();
    /// For the next visit.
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
    bool _isAnimatingRotation = false;
};

} // namespace tarnwick
