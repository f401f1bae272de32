#pragma once
#include "engine/animation/Ease.h"
#include "engine/base/Vector.h"
#include "engine/describe/Asset.h"
#include "engine/describe/Node.h"
#include <cstdint>
#include <span>
#include <vector>

namespace tarnwick
{

/// Up to four numbers: the value of anything that a clip animates.
struct alignas(16) ClipValue
{
    float X = 0, Y = 0, Z = 0, W = 0;
    bool operator==(const ClipValue&) const = default;
    ClipValue operator+(const ClipValue& o) const { return {X + o.X, Y + o.Y, Z + o.Z, W + o.W}; }
    ClipValue operator-(const ClipValue& o) const { return {X - o.X, Y - o.Y, Z - o.Z, W - o.W}; }
    ClipValue operator*(float f) const { return {X * f, Y * f, Z * f, W * f}; }
};

/// Something that a clip animates: a property of the animator's object, or of an object below it.
struct ClipTarget
{
    enum class Kind : uint8_t
    {
        Position,
        Rotation,
        Scale,
        Active,
        Field
    };

    /// For example "Torso/ArmR"; empty for the animator's own object.
    std::string Path;
    Kind What = Kind::Rotation;
    /// Only for Kind::Field, for example "Light.Intensity".
    std::string Field;
    bool operator==(const ClipTarget&) const = default;
};

/// The transition from the previous key to this one.
struct ClipEase
{
    /// Hold jumps to the key when its time has come. Flow makes one smooth curve through all successive keys with Flow,
    /// without stopping at each.
    enum class Way : uint8_t
    {
        Eased,
        Hold,
        Flow
    };
    Way How = Way::Eased;
    tarnwick::Ease Ease = tarnwick::Ease::InOutSine;
    bool operator==(const ClipEase&) const = default;
};

/// The value of a curve at one time, and the transition to it.
struct ClipKey
{
    float Time = 0;
    ClipValue Value;
    ClipEase Ease;
};

/// All keys of one target, sorted by time. Rotations are stored as angles, so that a key can require several turns.
struct ClipCurve
{
    ClipTarget Target;
    /// If true, the values are relative to the object's own pose, or are added to another curve.
    bool Adds = false;
    std::vector<ClipKey> Keys;
};

/// A method call that a clip makes while it plays.
struct ClipEvent
{
    float Time = 0;
    /// A described method on a component of the animator's own object. The method must be marked as callable by clips.
    std::string Method;
    /// Empty for methods without an argument.
    Node Argument;
};

/// An animation: curves over time, and the methods that are called while it plays. Read from .clip files; see
/// docs/animation.md.
class AnimationClip : public Asset
{
public:
    std::string Name;
    float Length = 1;
    bool Loops = false;
    /// Sorted by time.
    std::vector<ClipEvent> Events;
    /// The curves before the positions of hands and feet were converted to bone rotations. Used by clips that are based
    /// on this one.
    std::vector<ClipCurve> Written;
    const std::vector<ClipCurve>& Curves() const { return _curves; }
    void SetCurves(std::vector<ClipCurve> curves);

    /// Everything that the clip animates, without duplicates.
    const std::vector<ClipTarget>& Targets() const { return _targets; }
    /// Writes the values at a time in 0..Length to `values`. `places` holds the index for each target. Additive curves
    /// are added to the value that is already there.
    void Sample(float time, std::span<const uint16_t> places, ClipValue* values) const;

private:
    /// Key times and eases that several curves share.
    struct Rhythm
    {
        std::vector<float> Times;
        std::vector<ClipEase> Eases;
        bool operator==(const Rhythm&) const = default;
    };
    struct Track
    {
        uint16_t Target, Rhythm;
        bool Adds;
        uint32_t First;
    };
    std::vector<ClipCurve> _curves;
    std::vector<ClipTarget> _targets;
    std::vector<Rhythm> _rhythms;
    std::vector<Track> _tracks;
    std::vector<ClipValue> _values;
};

} // namespace tarnwick
