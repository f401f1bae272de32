/*
 * Starts tweens on the component's own object, with settings that come from GetHash. Moving,
 * scaling and rotating go straight to Tween, while everything else gives Tween::Value a start, a
 * target and a step callback that receives each new value. The kind text keeps those tweens apart:
 * a new tween replaces a running one with the same text, and tweens with different texts run side
 * by side.
 */
#include "core/input/TweenMover.h"
#include "engine/render/Camera.h"
#include "engine/render/Light.h"
#include "engine/ui/Image.h"

namespace tarnwick
{

void TweenMover::MoveTo(const Vector3& targetPosition, const TweenHash& hash, Callback<> completeCallback)
{
    Tween::Move(Self(), targetPosition, hash.GetHash(), std::move(completeCallback));
}

void TweenMover::MoveTo(std::vector<Vector3> targetPositions, const TweenHash& hash, Callback<> completeCallback)
{
    Tween::MoveAlong(Self(), std::move(targetPositions), hash.GetHash(), std::move(completeCallback));
}

void TweenMover::moveAxis(float Vector3::*axis, const char* kind, float target, const TweenHash& hash,
                          Callback<> completeCallback)
{
    // Reads the position again on each step and changes a single coordinate, so an "X" and a "Y"
    // tween can run together without undoing each other.
    Callback<float> step(*this,
                         [this, axis](float value)
                         {
                             Vector3 position = Position();
                             position.*axis = value;
                             Self().SetPosition(position);
                         });
    // The start value is read now, even if the hash contains a delay.
    Tween::Value(Self(), kind, Position().*axis, target, hash.GetHash(), step, std::move(completeCallback));
}

void TweenMover::MoveXTo(float targetX, const TweenHash& hash, Callback<> completeCallback)
{
    moveAxis(&Vector3::X, "X", targetX, hash, std::move(completeCallback));
}

void TweenMover::MoveYTo(float targetY, const TweenHash& hash, Callback<> completeCallback)
{
    moveAxis(&Vector3::Y, "Y", targetY, hash, std::move(completeCallback));
}

void TweenMover::MoveZTo(float targetZ, const TweenHash& hash, Callback<> completeCallback)
{
    moveAxis(&Vector3::Z, "Z", targetZ, hash, std::move(completeCallback));
}

void TweenMover::ScaleTo(const Vector3& targetScale, const TweenHash& hash, Callback<> scaleCompleteCallback)
{
    Tween::Scale(Self(), targetScale, hash.GetHash(), std::move(scaleCompleteCallback));
}

void TweenMover::RotateTo(const Vector3& eulerAngles, const TweenHash& hash, Callback<> completeCallback)
{
    Tween::Rotate(Self(), eulerAngles, hash.GetHash(), std::move(completeCallback));
}

void TweenMover::TweenNumberTo(float from, float to, const TweenHash& hash, Callback<> completeCallback,
                               Callback<float> updateCallback)
{
    // All counters share the kind "Number", so a second call on this object replaces the first.
    Tween::Value(Self(), "Number", from, to, hash.GetHash(), std::move(updateCallback), std::move(completeCallback));
}

template <class T>
void TweenMover::tweenField(const char* kind, float T::*field, float target, const TweenHash& hash,
                            Callback<> completeCallback)
{
    // The object must have a T, because the field is read right away as the start value. T follows
    // from the member pointer: &Camera::FieldOfView makes it Camera. The step captures the
    // component and the field by value, since it runs after this method has returned.
    Ref<T> holder = Find<T>();
    Callback<float> step(*this, [holder, field](float value) { (*holder).*field = value; });
    Tween::Value(Self(), kind, (*holder).*field, target, hash.GetHash(), step, std::move(completeCallback));
}

void TweenMover::FieldOfViewTo(float targetValue, const TweenHash& hash)
{
    tweenField("FieldOfView", &Camera::FieldOfView, targetValue, hash);
}

void TweenMover::ImageFillTo(float targetValue, const TweenHash& hash)
{
    tweenField("ImageFill", &Image::FillAmount, targetValue, hash);
}

void TweenMover::ImageAlphaTo(float targetValue, const TweenHash& hash)
{
    // tweenField does not fit here: a member pointer can name Tint, but not the A inside it.
    Ref<Image> image = Find<Image>();
    Callback<float> step(*this, [image](float value) { image->Tint.A = value; });
    Tween::Value(Self(), "ImageAlpha", image->Tint.A, targetValue, hash.GetHash(), step);
}

void TweenMover::RectTransformWidthTo(float targetValue, const TweenHash& hash)
{
    Ref<Rectangle> frame = Find<Rectangle>();
    Callback<float> step(*this,
                         [frame](float value) {
                             // Takes the current Y on each step, so a height that changes during
                             // the tween is kept.
                             frame->SetSizeBeyondAnchors({value, frame->SizeBeyondAnchors().Y});
                         });
    Tween::Value(Self(), "Width", frame->SizeBeyondAnchors().X, targetValue, hash.GetHash(), step);
}

void TweenMover::AnchoredPositionTo(Vector2 targetPosition, const TweenHash& hash)
{
    Ref<Rectangle> frame = Find<Rectangle>();
    // One tween drives both coordinates, so a new call replaces them together.
    Callback<Vector2> step(*this, [frame](Vector2 value) { frame->SetAnchoredPosition(value); });
    Tween::Value(Self(), "AnchoredPosition", frame->AnchoredPosition(), targetPosition, hash.GetHash(), step);
}

void TweenMover::LightShadowStrengthTo(float targetValue, const TweenHash& hash)
{
    tweenField("ShadowStrength", &Light::ShadowStrength, targetValue, hash);
}

void TweenMover::LightIntensityTo(float targetValue, const TweenHash& hash, Callback<> completeCallback)
{
    tweenField("Intensity", &Light::Intensity, targetValue, hash, std::move(completeCallback));
}

// Names no kind, so movements, counters and field animations stop together.
void TweenMover::StopAllTweens() { Tween::StopAll(Self()); }

} // namespace tarnwick
