#pragma once
#include "engine/animation/Ease.h"
#include "engine/base/Colour.h"
#include "engine/world/Callback.h"
#include "engine/world/Object.h"

namespace tarnwick
{

template <class T>
class TypeOf;

/// How a tween runs; data files store it as a record. A call overrides single ones: `{.Ease = Ease::OutBack, .Time =
/// 0.3f}`.
struct TweenSettings
{
    tarnwick::Ease Ease = tarnwick::Ease::InQuad;
    float Time = 1;
    /// Above zero it decides in place of Time: units (degrees for a rotation) a second.
    float Speed = 0;
    float Delay = 0;
    /// Positions and rotations below the parent, not in the world.
    bool IsLocal = false;
    /// Goes on in pause and slow motion.
    bool IgnoresTimeScale = false;

    float TotalTime() const { return Time + Delay; }
    static void Describe(TypeOf<TweenSettings>& type);
};

/// Lets things glide: one call starts one movement, from where the thing is when the delay is over. Movements of
/// different kinds run side by side on one object; a new one replaces the running one of its kind. `done` is called
/// once at the end, and never when the movement was replaced or stopped, or its object is gone. While the object is
/// inactive, everything stands still.
namespace Tween
{

using Done = Callback<>;

void Move(Object& object, const Vector3& to, const TweenSettings& settings = {}, Done done = {});
/// Smoothly through all points, at an even pace along the way. The same kind as Move.
void MoveAlong(Object& object, std::vector<Vector3> points, const TweenSettings& settings = {}, Done done = {});
/// The short way round to these angles.
void Rotate(Object& object, const Vector3& euler, const TweenSettings& settings = {}, Done done = {});
void Scale(Object& object, const Vector3& to, const TweenSettings& settings = {}, Done done = {});
/// Shakes the position on three axes, less and less, around wherever it is moved meanwhile. However it ends, the
/// object is left where it would be without it.
void Shake(Object& object, const Vector3& amount, const TweenSettings& settings = {}, Done done = {});

/// Anything else that is a number: alphas, widths, counters, fields of view. `kind` names it among the owner's tweens.
/// `step` gets every value, the last one included.
void Value(Object& owner, std::string_view kind, float from, float to, const TweenSettings& settings,
           Callback<float> step, Done done = {});
void Value(Object& owner, std::string_view kind, Vector2 from, Vector2 to, const TweenSettings& settings,
           Callback<Vector2> step, Done done = {});
void Value(Object& owner, std::string_view kind, const Vector3& from, const Vector3& to, const TweenSettings& settings,
           Callback<Vector3> step, Done done = {});
void Value(Object& owner, std::string_view kind, const Colour& from, const Colour& to, const TweenSettings& settings,
           Callback<Colour> step, Done done = {});

/// Stops what runs on an object; nothing is called any more.
void StopAll(Object& owner);
void Stop(Object& owner, std::string_view kind);
/// Whether anything runs or waits for its delay.
bool IsRunning(const Object& owner);

} // namespace Tween

} // namespace tarnwick
