#pragma once
#include "core/input/TweenHash.h"

namespace tarnwick
{

/// Animates its object smoothly: lifts, cameras, panels, counters. A new movement replaces a running one of the same
/// kind, whose callback is then never called.
class TweenMover : public Component
{
public:
    void MoveTo(const Vector3& targetPosition, const TweenHash& hash, Callback<> completeCallback = {});
    /// Moves along all these positions.
    void MoveTo(std::vector<Vector3> targetPositions, const TweenHash& hash, Callback<> completeCallback = {});
    /// Changes one world coordinate, even if IsLocal is set. The other two can change freely meanwhile.
    void MoveXTo(float targetX, const TweenHash& hash, Callback<> completeCallback = {});
    void MoveYTo(float targetY, const TweenHash& hash, Callback<> completeCallback = {});
    void MoveZTo(float targetZ, const TweenHash& hash, Callback<> completeCallback = {});
    void ScaleTo(const Vector3& targetScale, const TweenHash& hash, Callback<> scaleCompleteCallback = {});
    void RotateTo(const Vector3& eulerAngles, const TweenHash& hash, Callback<> completeCallback = {});
    void TweenNumberTo(float from, float to, const TweenHash& hash, Callback<> completeCallback,
                       Callback<float> updateCallback);

    // These animate the camera, image, rectangle or light on the same object.
    void FieldOfViewTo(float targetValue, const TweenHash& hash);
    void ImageFillTo(float targetValue, const TweenHash& hash);
    void ImageAlphaTo(float targetValue, const TweenHash& hash);
    void RectTransformWidthTo(float targetValue, const TweenHash& hash);
    void AnchoredPositionTo(Vector2 targetPosition, const TweenHash& hash);
    void LightShadowStrengthTo(float targetValue, const TweenHash& hash);
    void LightIntensityTo(float targetValue, const TweenHash& hash, Callback<> completeCallback = {});

    /// The callbacks of stopped tweens are not called.
    void StopAllTweens();

private:
    void moveAxis(float Vector3::*axis, const char* kind, float target, const TweenHash& hash,
                  Callback<> completeCallback);
    /// Animates a field of another component on this object.
    template <class T>
    void tweenField(const char* kind, float T::*field, float target, const TweenHash& hash,
                    Callback<> completeCallback = {});
};

} // namespace tarnwick
