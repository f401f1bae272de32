#pragma once
#include "engine/animation/Ease.h"
#include "engine/base/Colour.h"
#include "engine/world/Callback.h"
#include "engine/world/Object.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// The settings of a tween. Data files store them as a record. A call can override some of them: `{.Ease =
/// Ease::OutBack, .Time = 0.3f}`.
struct TweenSettings
{
    tarnwick::Ease Ease = tarnwick::Ease::InQuad;
    float Time = 1;
    /// If above zero, it is used instead of Time: units per second, or degrees per second for a rotation.
    float Speed = 0;
    float Delay = 0;
    /// If true, positions and rotations are relative to the parent, not to the world.
    bool IsLocal = false;
    /// If true, it continues during pause and slow motion.
    bool IgnoresTimeScale = false;

    static void Describe(TypeOf<TweenSettings>& type);
};

/// Animates values smoothly. Each call starts one movement, beginning where the object is when the delay is over.
/// Movements of different kinds run in parallel on one object; a new one replaces a running one of the same kind.
/// `done` is called once at the end, but not if the movement was replaced or stopped, or if its object no longer
/// exists. While the object is inactive, its movements pause.
namespace Tween
{

using Done = Callback<>;

void Move(Object& object, const Vector3& to, const TweenSettings& settings = {}, Done done = {});
/// Moves smoothly through all points, at constant speed along the path. It is of the same kind as Move.
void MoveAlong(Object& object, std::vector<Vector3> points, const TweenSettings& settings = {}, Done done = {});
/// Rotates to these angles in the shorter direction.
void Rotate(Object& object, const Vector3& euler, const TweenSettings& settings = {}, Done done = {});
void Scale(Object& object, const Vector3& to, const TweenSettings& settings = {}, Done done = {});
/// Shakes the position on all three axes with decreasing strength. The object can be moved meanwhile. No matter how the
/// shaking ends, the object is left where it would be without it.
void Shake(Object& object, const Vector3& amount, const TweenSettings& settings = {}, Done done = {});

/// Animates any other number: alphas, widths, counters, fields of view. `kind` identifies the tween among those of its
/// owner. `step` receives every value, including the last one.
void Value(Object& owner, std::string_view kind, float from, float to, const TweenSettings& settings,
           Callback<float> step, Done done = {});
void Value(Object& owner, std::string_view kind, Vector2 from, Vector2 to, const TweenSettings& settings,
           Callback<Vector2> step, Done done = {});

/// Stops all tweens of an object. No more callbacks are called.
void StopAll(Object& owner);

} // namespace Tween

} // namespace tarnwick
