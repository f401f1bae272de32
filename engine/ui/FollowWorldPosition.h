#pragma once
#include "engine/ui/Rectangle.h"

namespace tarnwick
{

class Camera;

/// Keeps an element of the interface over a point in the world: name tags, prompts, markers. Seen through the main
/// camera; while there is none, it stays where it is.
class FollowWorldPosition : public Component
{
public:
    /// Shown also while its point is behind the camera or off the screen.
    bool AlwaysVisible = false;
    std::vector<Ref<Object>> ObjectsToHideWhenBehind;
    std::vector<Ref<Object>> ObjectsToShowWhenBehind;
    /// Its height while behind, and its size.
    Vector2 AnchoredPositionWhenBehind;
    float ScaleWhenBehind = 1;
    /// Goes to the edge of the screen on the target's side instead, and turns something towards it.
    bool HugSidesOfScreenWhenBehind = false;
    float SideHuggingMargin = 0;
    Ref<Object> SideHuggingRotateTarget;

    Vector2 AnchorPositionOffset;
    Vector3 WorldPositionOffset;
    float CameraUpWorldOffset = 0;

    /// Full size at this distance, and at this field of view.
    bool ScaleWithDistance = true;
    float ScaleMultiplierPerDistance = 30;
    float BaseScaleMultiplier = 1;
    bool ScaleWithFieldOfView = false;
    float ScaleDividerPerFieldOfView = 20;
    /// Limits; they count above 0.
    float MinScale = -1, MaxScale = -1;
    float HideAtDistance = -1;

    /// Hidden while level geometry stands in front.
    bool HideIfNotVisible = false;
    /// Stays in the part of the screen that the camera fills.
    bool RespectCameraRect = false;

    static void Describe(TypeOf<FollowWorldPosition>& type);

    void SetTargetPosition(const Vector3& position) { _target = position; }
    /// While set, ObjectsToHideWhenBehind stay hidden.
    void SetForceHidden(bool hidden) { _forceHidden = hidden; }
    /// Places it now; else it comes to its place at the end of each frame.
    void UpdatePosition();
    /// It stands at the edge of the screen.
    bool IsHuggingSides() const { return _isHuggingSides; }
    /// Grows from nothing.
    void PlayScaleAnimation(float seconds);

    void OnLateFrame() override { UpdatePosition(); }

protected:
    virtual float GetWorldPositionOffsetScale() const { return 1; }

private:
    bool isHidden(const Camera& camera, const Vector3& point, float distance) const;
    void show(bool visible);
    void switchObjects(bool isBehind);
    void hugSide(const Camera& camera, Rectangle& frame, Vector2 screen);
    void scale(const Camera& camera);

    Vector3 _target;
    bool _forceHidden = false, _isHuggingSides = false;
    float _growth = 1;
};

/// The same for something that moves.
class FollowWorldTransform final : public FollowWorldPosition
{
public:
    Ref<Object> TargetTransform;
    /// A taller target carries its marker higher.
    bool ScaleWorldOffsetWithTransform = false;
    float ScaleWorldOffsetMultiplier = 1;

    static void Describe(TypeOf<FollowWorldTransform>& type);
    void OnLateFrame() override;

protected:
    float GetWorldPositionOffsetScale() const override;
};

} // namespace tarnwick
