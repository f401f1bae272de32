/*
 * Turns requests to move, rotate, scale, shake or animate a number into entries of the current
 * App's Tweens, which advances them later. Each request carries a begin function that runs once
 * the delay is over, reads the starting value and returns the distance with a function of t.
 * Tweens divides that distance by Speed, if one is set, to get the duration, and then passes eased
 * values of t. Some easings leave the range from 0 to 1, so steps extrapolate.
 */
#include "engine/animation/Animation.h"
#include "engine/animation/Tweens.h"
#include "engine/world/App.h"

namespace tarnwick
{

void TweenSettings::Describe(TypeOf<TweenSettings>& type)
{
    type.Field("Ease", &TweenSettings::Ease);
    type.Field("Time", &TweenSettings::Time);
    type.Field("Speed", &TweenSettings::Speed);
    type.Field("Delay", &TweenSettings::Delay);
    type.Field("IsLocal", &TweenSettings::IsLocal);
    type.Field("IgnoresTimeScale", &TweenSettings::IgnoresTimeScale);
}

namespace
{
Tweens& all() { return App::Current().Get<Animation>().AllTweens(); }

Vector3 positionOf(const Object& object, bool isLocal) { return isLocal ? object.LocalPosition() : object.Position(); }
void setPosition(Object& object, bool isLocal, const Vector3& position)
{
    isLocal ? object.SetLocalPosition(position) : object.SetPosition(position);
}

float distance(float a, float b) { return std::abs(a - b); }
float distance(Vector2 a, Vector2 b) { return Distance(a, b); }

// The owner is only used for identity, lifetime and pausing; the value itself goes to `step`. From
// 2 to 10, t = 0.25 gives 2 + 8 * 0.25 = 4, and a Speed of 4 makes this last 8 / 4 = 2 seconds.
template <class T>
void value(Object& owner, std::string_view kind, const T& from, const T& to, const TweenSettings& settings,
           Callback<T> step, Callback<> done)
{
    all().Start(
        owner, kind, settings,
        [from, to, step = std::move(step)](Object&) -> Tweens::Way {
            return {distance(from, to), [=](float t) { step(t == 1 ? to : from + (to + from * -1) * t); }};
        },
        std::move(done));
}

/// A smooth curve through points, measured so that it can be followed at constant speed.
class Line
{
public:
    // Needs at least two points, or At has no piece to choose from. Three points give 2 * 16 = 32
    // straight pieces and 33 running lengths, beginning with 0.
    explicit Line(std::vector<Vector3> points) : _points(std::move(points))
    {
        Vector3 last = _points[0];
        _lengths.push_back(0);
        for (size_t i = 1; i <= (_points.size() - 1) * pieces; ++i)
        {
            Vector3 next = at(static_cast<float>(i) / pieces);
            _lengths.push_back(_lengths.back() + Distance(last, next));
            last = next;
        }
    }
    float Length() const { return _lengths.back(); }
    /// Beyond both ends, the curve continues in a straight line.
    Vector3 At(float part) const
    {
        // With lengths 0, 2 and 6, part 0.5 is 3 along the way: the second piece, at (3 - 2) / 4 =
        // 0.25. The search leaves out the first and last entries, so that parts below 0 or above 1
        // fall into an end piece and are extrapolated from it.
        float way = part * Length();
        size_t next =
            static_cast<size_t>(std::upper_bound(_lengths.begin() + 1, _lengths.end() - 1, way) - _lengths.begin());
        float piece = _lengths[next] - _lengths[next - 1];
        // Repeated points can make pieces of length 0.
        float within = piece > 0 ? (way - _lengths[next - 1]) / piece : 0;
        Vector3 from = at(static_cast<float>(next - 1) / pieces), to = at(static_cast<float>(next) / pieces);
        return LerpUnclamped(from, to, within);
    }

private:
    static constexpr int pieces = 16; // between two points
    // A Catmull-Rom spline. Place 1.5 is the middle of the section from the second point to the
    // third. At the ends, the end point stands in for its missing neighbour. The index stops at
    // last - 1, so that the final point is t = 1 of the last section.
    Vector3 at(float place) const
    {
        int last = static_cast<int>(_points.size()) - 1, index = std::min(static_cast<int>(place), last - 1);
        float t = place - static_cast<float>(index);
        auto point = [&](int i) { return _points[static_cast<size_t>(std::clamp(i, 0, last))]; };
        Vector3 a = point(index - 1), b = point(index), c = point(index + 1), d = point(index + 2);
        return b + ((c - a) + (a * 2 - b * 5 + c * 4 - d + (b * 3 - a - c * 3 + d) * t) * t) * (t / 2);
    }
    std::vector<Vector3> _points;
    std::vector<float> _lengths;
};
} // namespace

namespace Tween
{

void Move(Object& object, const Vector3& to, const TweenSettings& settings, Done done)
{
    all().Start(
        object, "Move", settings,
        [to, isLocal = settings.IsLocal](Object& moved) -> Tweens::Way
        {
            Vector3 from = positionOf(moved, isLocal);
            // The reference can be kept because Tweens checks its Ref to the owner before it calls
            // Go or Undo.
            return {Distance(from, to),
                    [=, &moved](float t) { setPosition(moved, isLocal, t == 1 ? to : LerpUnclamped(from, to, t)); }};
        },
        std::move(done));
}

void MoveAlong(Object& object, std::vector<Vector3> points, const TweenSettings& settings, Done done)
{
    all().Start(
        object, "Move", settings,
        [points = std::move(points), isLocal = settings.IsLocal](Object& moved) -> Tweens::Way
        {
            std::vector<Vector3> all = points;
            if (Vector3 from = positionOf(moved, isLocal); all.empty() || Distance(from, all[0]) > 0.0001f)
                all.insert(all.begin(), from);
            // Happens if the list is empty, or if its single point is where the object already is.
            // Line needs a section, even one of length 0.
            if (all.size() == 1)
                all.push_back(all[0]);
            auto line = std::make_shared<const Line>(std::move(all));
            return {line->Length(), [=, &moved](float t) { setPosition(moved, isLocal, line->At(t)); }};
        },
        std::move(done));
}

void Rotate(Object& object, const Vector3& euler, const TweenSettings& settings, Done done)
{
    all().Start(
        object, "Rotate", settings,
        [euler, isLocal = settings.IsLocal](Object& turned) -> Tweens::Way
        {
            Quaternion from = isLocal ? turned.LocalRotation() : turned.Rotation();
            // The rotation that leads from the current one to the target. Negating a quaternion
            // keeps its rotation, so a negative W, which means more than 180 degrees, can be
            // flipped: 270 degrees become 90 the other way.
            Quaternion way = (Quaternion::FromEuler(euler) * from.Inverse()).Unit();
            if (way.W < -0.0001f) // a rotation by 180 degrees keeps the direction that the angles imply
                way = {-way.X, -way.Y, -way.Z, -way.W};
            Vector3 axis(way.X, way.Y, way.Z);
            float degrees = 2 * std::atan2(axis.Length(), way.W) * RadiansToDegrees;
            return {degrees, [=, &turned](float t)
                    {
                        Quaternion now = Quaternion::AroundAxis(degrees * t, axis) * from;
                        if (t == 1)
                            isLocal ? turned.SetLocalEuler(euler) : turned.SetEuler(euler);
                        else
                            isLocal ? turned.SetLocalRotation(now) : turned.SetRotation(now);
                    }};
        },
        std::move(done));
}

void Scale(Object& object, const Vector3& to, const TweenSettings& settings, Done done)
{
    all().Start(
        object, "Scale", settings,
        [to](Object& scaled) -> Tweens::Way
        {
            Vector3 from = scaled.LocalScale();
            return {Distance(from, to),
                    [=, &scaled](float t) { scaled.SetLocalScale(t == 1 ? to : LerpUnclamped(from, to, t)); }};
        },
        std::move(done));
}

void Shake(Object& object, const Vector3& amount, const TweenSettings& settings, Done done)
{
    // The length given below is 0, so any Speed would end the shake at once. With linear easing
    // the strength falls evenly: at t = 0.25, each axis shifts by up to 75 % of its amount.
    TweenSettings steady = settings;
    steady.Ease = Ease::Linear;
    steady.Speed = 0;
    all().Start(
        object, Tweens::Shake, steady,
        [amount, isLocal = settings.IsLocal](Object& shaken) -> Tweens::Way
        {
            struct Places
            {
                Vector3 Own, Shaken;
            };
            auto places = std::make_shared<Places>();
            auto go = [=, &shaken](float t)
            {
                // Read again in each step, since other tweens may have moved the object. Undo must
                // have run before, or the previous shift would count as part of the object's own
                // place and shifts would add up.
                places->Own = shaken.LocalPosition();
                setPosition(shaken, isLocal,
                            positionOf(shaken, isLocal) + all().Chance.Vector(-amount, amount) * (1 - t));
                places->Shaken = shaken.LocalPosition();
            };
            auto undo = [=, &shaken]
            {
                if (shaken.LocalPosition() == places->Shaken) // unless it was moved by something else since
                    shaken.SetLocalPosition(places->Own);
            };
            return {0, go, undo};
        },
        std::move(done));
}

void Value(Object& owner, std::string_view kind, float from, float to, const TweenSettings& settings,
           Callback<float> step, Done done)
{
    value(owner, kind, from, to, settings, std::move(step), std::move(done));
}

void Value(Object& owner, std::string_view kind, Vector2 from, Vector2 to, const TweenSettings& settings,
           Callback<Vector2> step, Done done)
{
    value(owner, kind, from, to, settings, std::move(step), std::move(done));
}

void StopAll(Object& owner) { all().StopAll(owner); }

} // namespace Tween

} // namespace tarnwick
