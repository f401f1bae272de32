/*
 * Converts curves that say where a foot or hand should be into rotation keys for the three bones
 * of its limb. Walk, Stretch and Hold each copy the curves they need into a Sampled and define how
 * the limb is bent at a given time. write then evaluates that over the whole clip and replaces the
 * old curves, while bend does the geometry. Hold reads the rotations of the other arm, so if that
 * arm is also stretched, Stretch has to run on it first.
 */
#include "engine/animation/Limbs.h"
#include "engine/base/Quaternion.h"
#include <algorithm>
#include <functional>

namespace tarnwick
{

using Kind = ClipTarget::Kind;

namespace
{
constexpr float samplesPerSecond = 60; // one per tick; with fewer, a standing foot sinks into the ground

/// A selection of a clip's curves that can be sampled at any time.
class Sampled
{
public:
    // Copies only the curves of the given paths, so each sample stays cheap and later changes to
    // `curves` have no effect. Every target keeps its own index as its place, so values and
    // targets line up in At.
    Sampled(const AnimationClip& clip, const std::vector<ClipCurve>& curves, const std::vector<std::string>& paths)
    {
        std::vector<ClipCurve> needed;
        for (const ClipCurve& curve : curves)
            if (std::find(paths.begin(), paths.end(), curve.Target.Path) != paths.end())
                needed.push_back(curve);
        _clip.Length = clip.Length;
        _clip.Loops = clip.Loops;
        _clip.SetCurves(std::move(needed));
        for (size_t i = 0; i < _clip.Targets().size(); ++i)
            _places.push_back(static_cast<uint16_t>(i));
    }
    Vector3 At(float time, const std::string& path, Kind what, const char* field = "") const
    {
        std::vector<ClipValue> values(_places.size());
        _clip.Sample(time, _places, values.data());
        for (size_t i = 0; i < values.size(); ++i)
            if (_clip.Targets()[i] == ClipTarget{path, what, field})
                return {values[i].X, values[i].Y, values[i].Z};
        // A target without a curve counts as zero, which means no offset or no rotation.
        return {};
    }
    Quaternion TurnAt(float time, const std::string& path) const
    {
        return Quaternion::FromEuler(At(time, path, Kind::Rotation));
    }

private:
    AnimationClip _clip;
    std::vector<uint16_t> _places;
};

/// The rotations of a limb's three parts, each relative to the previous one.
struct Bend
{
    Quaternion Upper, Lower, End;
};

/// Bends a limb so that its end reaches `goal`, relative to the root. Knees point where the body faces, turned outwards
/// by `twist`; elbows point backwards.
Bend bend(const Limb& limb, const Vector3& goal, float twist, bool isArm)
{
    const float upper = limb.Middle.Length(), lower = limb.Last.Length(), way = isArm ? -1 : 1;
    const Quaternion outwards = Quaternion::AroundAxis(twist, Vector3::Up());
    auto corner = [](float a, float b, float opposite)
    {
        // The law of cosines gives the angle between sides a and b. Both must be longer than zero.
        // Rounding can push the cosine slightly past 1, where acos has no result, hence the clamp.
        const float cosine = (a * a + b * b - opposite * opposite) / (2 * a * b);
        return std::acos(std::clamp(cosine, -1.0f, 1.0f)) * RadiansToDegrees;
    };
    Vector3 aim = goal;
    Bend best;
    for (int round = 0; round < 5; ++round) // repeated, because joints that are not in line move the end off its goal
    {
        // Keeps the distance within what the two parts can form as a triangle, just short of fully
        // straight. With parts of 0.4 each, a goal 1 away is treated as 0.7996.
        const float far = std::clamp(aim.Length(), std::abs(upper - lower) + 0.001f, (upper + lower) * 0.9995f);
        const Quaternion whole = Quaternion::FromTo(Vector3::Up() * -1, aim) * outwards;
        // With both parts and the distance at 0.4, each corner is 60 degrees: the upper part turns
        // by 60 to one side and the lower by 120 back. For arms `way` flips both signs, which
        // flips the elbow.
        best.Upper = whole * Quaternion::AroundAxis(-way * corner(upper, far, lower), Vector3::Right());
        best.Lower = Quaternion::AroundAxis(way * (180 - corner(upper, lower, far)), Vector3::Right());
        // Moves the aim by the error that is left, so the next round makes up for it.
        aim += goal - best.Upper * (limb.Middle + best.Lower * limb.Last);
    }
    return best;
}

/// Keeps elbows away from the chest.
float outwards(const Limb& arm) { return arm.Root.X < 0 ? 60.0f : -60.0f; }

bool has(const std::vector<ClipCurve>& curves, const std::string& path, const char* field)
{
    return std::any_of(curves.begin(), curves.end(),
                       [&](const ClipCurve& curve)
                       { return curve.Target.Path == path && curve.Target.Field == field; });
}

/// Returns the same rotation as `angles`, in the angles that are closest to `before`. Otherwise the bone would turn the
/// long way round between two keys, and a weapon in that hand would point anywhere for a moment.
Vector3 closestTo(const Vector3& before, const Vector3& angles)
{
    const auto way = [&](const Vector3& to)
    { return Vector3(DeltaAngle(before.X, to.X), DeltaAngle(before.Y, to.Y), DeltaAngle(before.Z, to.Z)); };
    // Euler angles describe each rotation twice: (80, 180, 180) equals (100, 0, 0). Coming from
    // (80, 0, 0), the second is only 20 degrees away, so it is chosen. Results may leave the usual
    // range, as in 350 followed by 370 instead of 10.
    const Vector3 direct = way(angles), overhead = way({180 - angles.X, angles.Y + 180, angles.Z + 180});
    return before + (direct.SquaredLength() <= overhead.SquaredLength() ? direct : overhead);
}

/// Replaces all curves of a limb's bones with the rotations that `bendAt` returns for each moment.
void write(const Limb& limb, const AnimationClip& clip, std::vector<ClipCurve>& curves,
           const std::function<Bend(float)>& bendAt)
{
    ClipCurve bones[] = {{{limb.Upper, Kind::Rotation, {}}, false, {}},
                         {{limb.Lower, Kind::Rotation, {}}, false, {}},
                         {{limb.End, Kind::Rotation, {}}, false, {}}};
    // Half a second gives 30 steps and 31 keys, with a key exactly at either end. At least one
    // step is kept, which also avoids a division by zero for very short clips.
    const int count = std::max(1, RoundToInt(clip.Length * samplesPerSecond));
    for (int i = 0; i <= count; ++i)
    {
        const float time = clip.Length * static_cast<float>(i) / static_cast<float>(count);
        const Bend bent = bendAt(time);
        const Quaternion* turns[] = {&bent.Upper, &bent.Lower, &bent.End};
        for (int bone = 0; bone < 3; ++bone)
        {
            std::vector<ClipKey>& keys = bones[bone].Keys;
            // Each key is compared with the one before it, so the keys have to be made in order of
            // time.
            const ClipValue last = keys.empty() ? ClipValue() : keys.back().Value;
            const Vector3 angles = closestTo({last.X, last.Y, last.Z}, turns[bone]->Euler());
            ClipValue value;
            value.X = angles.X, value.Y = angles.Y, value.Z = angles.Z;
            keys.push_back({time, value, {ClipEase::Way::Eased, Ease::Linear}});
        }
    }
    std::erase_if(curves,
                  [&](const ClipCurve& curve)
                  {
                      // Curves with a named field on the end bone, such as Step or Reach, are used
                      // up by now and are removed with the old rotations. Other curves of these
                      // bones stay, such as a position without a field.
                      return (curve.Target.Path == limb.End && !curve.Target.Field.empty()) ||
                             std::any_of(std::begin(bones), std::end(bones),
                                         [&](const ClipCurve& bone) { return bone.Target == curve.Target; });
                  });
    for (ClipCurve& bone : bones)
        curves.push_back(std::move(bone));
}
} // namespace

void Limbs::Walk(const Limb& leg, const AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    if (std::none_of(curves.begin(), curves.end(),
                     [&](const ClipCurve& curve)
                     { return curve.Target.Path == leg.End && curve.Target.Field == Step; }))
        return;
    const Sampled sampled(clip, curves, {leg.End, ""});
    auto bendAt = [&](float time)
    {
        const Vector3 roll = sampled.At(time, leg.End, Kind::Rotation, Step),
                      lean = sampled.At(time, "", Kind::Rotation);
        const Quaternion back = Quaternion::FromEuler(lean).Inverse(), sole = Quaternion::FromEuler(roll);
        // The foot tips over its toe or its heel, depending on the sign of the roll. The two terms
        // with `edge` shift the ankle so that this edge stays where it would be with the foot
        // flat. Without any tipping they cancel out.
        const Vector3& edge = roll.X > 0 ? leg.Toe : leg.Heel;
        const Vector3 ankle = leg.Root + leg.Middle + leg.Last + sampled.At(time, leg.End, Kind::Position, Step) +
                              Quaternion::FromEuler({0, roll.Y, 0}) * edge - sole * edge;
        // Undoes the sampled shift and lean, because the leg's bones turn with the body while the
        // step does not.
        const Vector3 goal = back * (ankle - sampled.At(time, "", Kind::Position)) - leg.Root;
        Bend bent = bend(leg, goal, DeltaAngle(lean.Y, roll.Y), false);
        // Takes out the rotation of the two parts above, so that the foot keeps the direction of
        // `sole` however the leg is bent.
        bent.End = (bent.Upper * bent.Lower).Inverse() * back * sole;
        return bent;
    };
    write(leg, clip, curves, bendAt);
}

void Limbs::Stretch(const Limb& arm, const AnimationClip& clip, std::vector<ClipCurve>& curves)
{
    if (!has(curves, arm.End, Reach))
        return;
    const Sampled sampled(clip, curves, {arm.End});
    auto bendAt = [&](float time)
    {
        const Quaternion hand = Quaternion::FromEuler(sampled.At(time, arm.End, Kind::Rotation, Reach));
        // Reach places the fist, but bend moves the wrist, so the turned offset between them is
        // subtracted.
        const Vector3 goal = sampled.At(time, arm.End, Kind::Position, Reach) - hand * arm.Fist - arm.Root;
        Bend bent = bend(arm, goal, outwards(arm), true);
        bent.End = (bent.Upper * bent.Lower).Inverse() * hand;
        return bent;
    };
    write(arm, clip, curves, bendAt);
}

void Limbs::Hold(const Limb& arm, const Limb& other, const Vector3& at, const AnimationClip& clip,
                 std::vector<ClipCurve>& curves)
{
    const Sampled sampled(clip, curves, {other.Upper, other.Lower, other.End});
    auto bendAt = [&](float time)
    {
        // Rotations are relative to the previous bone, so they are multiplied down the arm to find
        // where the other hand is and how it is turned.
        const Quaternion upper = sampled.TurnAt(time, other.Upper), lower = upper * sampled.TurnAt(time, other.Lower),
                         hand = lower * sampled.TurnAt(time, other.End);
        const Vector3 held = other.Root + upper * other.Middle + lower * other.Last + hand * at,
                      along = hand * Vector3::Forward();
        Bend bent;
        Quaternion fist = hand;
        for (int round = 0; round < 4; ++round) // the hand's rotation depends on the arm, and vice versa
        {
            // Starts from the other hand's rotation as a first guess for the fist; each round
            // places the wrist with the latest one.
            bent = bend(arm, held - fist * arm.Fist - arm.Root, outwards(arm), true);
            const Quaternion wrist = bent.Upper * bent.Lower;
            // Turns the unbent wrist by the shortest way until its forward axis matches that of
            // the other hand. The roll around this axis is left to the arm.
            fist = Quaternion::FromTo(wrist * Vector3::Forward(), along) * wrist;
            bent.End = wrist.Inverse() * fist;
        }
        return bent;
    };
    write(arm, clip, curves, bendAt);
}

} // namespace tarnwick
