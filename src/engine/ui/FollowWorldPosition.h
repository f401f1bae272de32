#pragma once
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

class Camera;

/// Keeps an interface element over a point in the world: name tags, prompts, markers. The position is that seen by the
/// main camera. While there is no main camera, the element is hidden.
class FollowWorldPosition : public Component
{
public:
    /// If true, the element is shown even while its point is behind the camera or off the screen.
    bool AlwaysVisible = false;
    std::vector<Ref<Object>> ObjectsToHideWhenBehind;
    std::vector<Ref<Object>> ObjectsToShowWhenBehind;
    /// The element's height on the screen and its scale while the point is behind the camera.
    Vector2 AnchoredPositionWhenBehind;
    float ScaleWhenBehind = 1;
    /// If true, while the point is behind the camera, the element goes to the edge of the screen on that side instead
    /// of to AnchoredPositionWhenBehind, and SideHuggingRotateTarget is turned towards the point.
    bool HugSidesOfScreenWhenBehind = false;
    float SideHuggingMargin = 0;
    Ref<Object> SideHuggingRotateTarget;

    /// The least distance from the sides of the screen, and from its top and bottom. Applies if above 0, and only while
    /// the point is in front of the camera.
    Vector2 Margin;
    Vector2 AnchorPositionOffset;
    Vector3 WorldPositionOffset;
    float CameraUpWorldOffset = 0;

    /// If true, the element shrinks with distance. It has its full size at a distance of ScaleMultiplierPerDistance,
    /// and at a field of view of ScaleDividerPerFieldOfView.
    bool ScaleWithDistance = true;
    float ScaleMultiplierPerDistance = 30;
    float BaseScaleMultiplier = 1;
    bool ScaleWithFieldOfView = false;
    float ScaleDividerPerFieldOfView = 20;
    /// Limits. Each applies only if it is above 0.
    float MinScale = -1, MaxScale = -1;
    float HideAtDistance = -1;

    /// If true, the element is hidden while level geometry is in front of its point.
    bool HideIfNotVisible = false;
    /// If true, the element stays in the part of the screen that the camera fills.
    bool RespectCameraRect = false;

    static void Describe(TypeOf<FollowWorldPosition>& type);

    void SetTargetPosition(const Vector3& position) { _target = position; }
    /// While set, ObjectsToHideWhenBehind stay hidden.
    void SetForceHidden(bool hidden) { _forceHidden = hidden; }
    /// Updates the position at once. Otherwise, this happens at the end of each frame.
    void UpdatePosition();
    /// True while it is at the edge of the screen.
    bool IsHuggingSides() const { return _isHuggingSides; }
    /// Grows the element from nothing to its full size.
    void PlayScaleAnimation(float seconds);

    void OnLateFrame() override { UpdatePosition(); }

protected:
    virtual float GetWorldPositionOffsetScale() const { return 1; }

private:
    bool isHidden(const Camera& camera, const Vector3& point, float distance) const;
    void show(bool visible);
    void hide();
    void switchObjects(bool isBehind);
    void hugSide(const Camera& camera, Rectangle& frame, Vector2 screen);
    void scale(const Camera& camera);

    Vector3 _target;
    bool _forceHidden = false, _isHuggingSides = false;
    float _growth = 1;
};

/// Does the same for an object that moves.
class FollowWorldTransform final : public FollowWorldPosition
{
public:
    Ref<Object> TargetTransform;
    /// If true, a taller target carries its marker higher.
    bool ScaleWorldOffsetWithTransform = false;
    float ScaleWorldOffsetMultiplier = 1;

    static void Describe(TypeOf<FollowWorldTransform>& type);
    void OnLateFrame() override;

protected:
    float GetWorldPositionOffsetScale() const override;
};

} // namespace tarnwick
