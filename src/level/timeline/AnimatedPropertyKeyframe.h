#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// The state of a property at one frame of an animation. Derived types add the value.
struct AnimatedPropertyKeyframe
{
    int Frame = 0;

    virtual ~AnimatedPropertyKeyframe() = default;
    static void Describe(TypeOf<AnimatedPropertyKeyframe>& type);
    virtual const TypeInfo& TypeIn(Types& types) const = 0;
    /// The copy is not selected.
    virtual std::shared_ptr<AnimatedPropertyKeyframe> CreateCopy() const = 0;
    /// Returns -1, 0 or 1.
    static int CompareByFrameValue(const AnimatedPropertyKeyframe& a, const AnimatedPropertyKeyframe& b)
    {
        return (a.Frame > b.Frame) - (a.Frame < b.Frame);
    }

    // Used by the editor, and not stored in levels.
    bool IsSelected() const { return _isSelected; }
    void SetSelected(bool value);
    /// Like SetSelected, but without an event. For callers that change many keys and then raise a single event. Returns
    /// true if the state has changed.
    bool Mark(bool selected) { return std::exchange(_isSelected, selected) != selected; }
    static void TellSelectionChanged(bool hasAdded);

private:
    bool _isSelected = false;
};

template <class Own, class T>
struct KeyframeOf : AnimatedPropertyKeyframe
{
    using ValueOfKey = T;
    T Value{};

    static void Describe(TypeOf<Own>& type)
    {
        type.template Base<AnimatedPropertyKeyframe>();
        type.Field("Value", &Own::Value);
    }
    const TypeInfo& TypeIn(Types& types) const override { return types.Of<Own>(); }
    std::shared_ptr<AnimatedPropertyKeyframe> CreateCopy() const override
    {
        auto copy = std::make_shared<Own>();
        copy->Frame = Frame, copy->Value = Value;
        return copy;
    }
};

struct AnimatedVector3Keyframe final : KeyframeOf<AnimatedVector3Keyframe, Vector3>
{
};
struct AnimatedFloatKeyframe final : KeyframeOf<AnimatedFloatKeyframe, float>
{
};
struct AnimatedBoolKeyframe final : KeyframeOf<AnimatedBoolKeyframe, bool>
{
};
struct AnimatedStringKeyframe final : KeyframeOf<AnimatedStringKeyframe, std::string>
{
};

} // namespace tarnwick
