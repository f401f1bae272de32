#include "engine/animation/Footsteps.h"
#include "engine/base/Quaternion.h"
#include <algorithm>

namespace tarnwick
{

namespace
{
constexpr float samplesPerSecond = 30;

/// Curves that are sampled together.
class Sampled
{
public:
    Sampled(std::vector<ClipCurve> curves, const AnimationClip& like)
    {
        _clip.Length = like.Length;
        _clip.Loops = like.Loops;
        _clip.SetCurves(std::move(curves));
        for (size_t i = 0; i < _clip.Targets().size(); ++i)
            _places.push_back(static_cast<uint16_t>(i));
    }
    Vector3 At(float time, const std::string& path, ClipTarget::Kind what, const char* field) const
    {
        std::vector<ClipValue> values(_places.size());
        _clip.Sample(time, _places, values.data());
        for (size_t i = 0; i < values.size(); ++i)
            if (_clip.Targets()[i] == ClipTarget{path, what, field})
                return {values[i].X, values[i].Y, values[i].Z};
        return {};
    }

private:
    AnimationClip _clip;
    std::vector<uint16_t> _places;
};

struct Bend
{
    Quaternion Thigh, Shin;
};

/// Brings the ankle to `goal`, counted from the hip. The knee points where the body looks, turned outwards by `twist`.
Bend bend(const Leg& leg, const Vector3& goal, float twist)
{
    const Vector3 down = Vector3::Up() * -1;
    const Quaternion outwards = Quaternion::AroundAxis(twist, Vector3::Up());
    const float thigh = leg.Knee.Length(), shin = leg.Ankle.Length();
    Vector3 aim = goal;
    Bend best;
    for (int round = 0; round < 5; ++round) // joints need not lie in one line: what that moves is made up for
    {
        const float far = std::clamp(aim.Length(), std::abs(thigh - shin) + 0.001f, (thigh + shin) * 0.9995f);
        auto corner = [](float a, float b, float opposite) {
            return std::acos(std::clamp((a * a + b * b - opposite * opposite) / (2 * a * b), -1.0f, 1.0f)) *
                   RadiansToDegrees;
        };
        const Quaternion whole = Quaternion::FromTo(down, aim) * outwards;
        best.Thigh = whole * Quaternion::AroundAxis(-corner(thigh, far, shin), Vector3::Right());
        best.Shin = Quaternion::AroundAxis(180 - corner(thigh, shin, far), Vector3::Right());
        aim += goal - best.Thigh * (leg.Knee + best.Shin * leg.Ankle);
    }
    return best;
}

/// The same rotation in angles near those of the moment before.
Vector3 anglesNear(const Quaternion& rotation, const Vector3& before)
{
    Vector3 angles = rotation.Euler();
    for (int axis = 0; axis < 3; ++axis)
        angles[axis] = before[axis] + DeltaAngle(before[axis], angles[axis]);
    return angles;
}
} // namespace

void Footsteps::Walk(const Leg& leg, const AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    using Kind = ClipTarget::Kind;
    auto isStep = [&](const ClipCurve& curve) { return curve.Target.Path == leg.Foot && curve.Target.Field == Marker; };
    if (std::none_of(curves.begin(), curves.end(), isStep))
        return;

    std::vector<ClipCurve> needed;
    std::copy_if(curves.begin(), curves.end(), std::back_inserter(needed),
                 [&](const ClipCurve& curve) { return isStep(curve) || curve.Target.Path.empty(); });
    const Sampled sampled(std::move(needed), clip);

    ClipCurve thigh{{leg.Thigh, Kind::Rotation, {}}, false, {}}, shin{{leg.Shin, Kind::Rotation, {}}, false, {}},
        foot{{leg.Foot, Kind::Rotation, {}}, false, {}};
    const int count = std::max(1, RoundToInt(clip.Length * samplesPerSecond));
    for (int i = 0; i <= count; ++i)
    {
        const float time = clip.Length * static_cast<float>(i) / static_cast<float>(count);
        const Vector3 roll = sampled.At(time, leg.Foot, Kind::Rotation, Marker);
        const Vector3 lean = sampled.At(time, "", Kind::Rotation, "");
        const Quaternion back = Quaternion::FromEuler(lean).Inverse(), sole = Quaternion::FromEuler(roll);
        const Vector3& edge = roll.X > 0 ? leg.Toe : leg.Heel;
        const Vector3 ankle = leg.Hip + leg.Knee + leg.Ankle + sampled.At(time, leg.Foot, Kind::Position, Marker) +
                              Quaternion::FromEuler({0, roll.Y, 0}) * edge - sole * edge;
        const Vector3 goal = back * (ankle - sampled.At(time, "", Kind::Position, "")) - leg.Hip;
        const Bend bent = bend(leg, goal, DeltaAngle(lean.Y, roll.Y));

        auto add = [&](ClipCurve& curve, const Quaternion& rotation)
        {
            const ClipValue last = curve.Keys.empty() ? ClipValue() : curve.Keys.back().Value;
            const Vector3 angles = anglesNear(rotation, {last.X, last.Y, last.Z});
            curve.Keys.push_back({time, {angles.X, angles.Y, angles.Z}, {ClipEase::Way::Eased, Ease::Linear}});
        };
        add(thigh, bent.Thigh);
        add(shin, bent.Shin);
        add(foot, (bent.Thigh * bent.Shin).Inverse() * back * sole);
    }

    std::erase_if(curves,
                  [&](const ClipCurve& curve)
                  {
                      return isStep(curve) || curve.Target == thigh.Target || curve.Target == shin.Target ||
                             curve.Target == foot.Target;
                  });
    for (ClipCurve* curve : {&thigh, &shin, &foot})
        curves.push_back(std::move(*curve));
}

} // namespace tarnwick
