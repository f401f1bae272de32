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

/// Up to four numbers of whatever a clip moves.
struct alignas(16) ClipValue
{
    float X = 0, Y = 0, Z = 0, W = 0;
    bool operator==(const ClipValue&) const = default;
    ClipValue operator+(const ClipValue& o) const { return {X + o.X, Y + o.Y, Z + o.Z, W + o.W}; }
    ClipValue operator-(const ClipValue& o) const { return {X - o.X, Y - o.Y, Z - o.Z, W - o.W}; }
    ClipValue operator*(float f) const { return {X * f, Y * f, Z * f, W * f}; }
};

/// One thing that a clip moves: a property of the animator's object or of one below it.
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

    /// "Torso/ArmR"; empty for the animator's own object.
    std::string Path;
    Kind What = Kind::Rotation;
    /// For Field: "Light.Intensity".
    std::string Field;
    bool operator==(const ClipTarget&) const = default;
};

/// The way to a key from the one before.
struct ClipEase
{
    /// Hold: jumps there when its time has come. Flow: one smooth line through all keys that flow, without a stop at
    /// each.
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

/// Where a curve is at one time, and how it gets there.
struct ClipKey
{
    float Time = 0;
    ClipValue Value;
    ClipEase Ease;
};

/// All keys of one target, by time. Rotations are angles, so that a key may ask for several turns.
struct ClipCurve
{
    ClipTarget Target;
    /// Counts from the pose that the object has by itself, or goes on top of another curve.
    bool Adds = false;
    std::vector<ClipKey> Keys;
};

/// A call that a clip makes on its way.
struct ClipEvent
{
    float Time = 0;
    /// A described method that clips may call, on a component of the animator's own object.
    std::string Method;
    /// None for methods without one.
    Node Argument;
};

/// A movement: curves over time, and the methods that it calls on its way. Read from .clip files; see
/// docs/animation.md.
class AnimationClip : public Asset
{
public:
    std::string Name;
    float Length = 1;
    bool Loops = false;
    /// By time.
    std::vector<ClipEvent> Events;
    /// The curves before hands and feet had gone where they were told, for clips that begin with this one.
    std::vector<ClipCurve> Written;
    const std::vector<ClipCurve>& Curves() const { return _curves; }
    void SetCurves(std::vector<ClipCurve> curves);

    /// What it moves, each thing once.
    const std::vector<ClipTarget>& Targets() const { return _targets; }
    /// Puts the values at a time in 0..Length where `places` says, one place for each target. Curves that add find a
    /// value there.
    void Sample(float time, std::span<const uint16_t> places, ClipValue* values) const;

private:
    /// Times and eases that several curves share.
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
