#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Fades and switches everything on its object and below.
class CanvasGroup final : public Component
{
public:
    /// Multiplied with that of groups further up.
    float Alpha = 1;
    /// While false, neither pointer nor focus activates anything below, and controls look disabled.
    bool Interactable = true;
    /// While false, the pointer passes through.
    bool TakesPointer = true;
    /// Groups further up do not count here.
    bool IgnoresParents = false;
    /// Drawn above everything else on the canvas and cut off by nothing: open lists, hints.
    bool OnTop = false;

    static void Describe(TypeOf<CanvasGroup>& type);
    /// Reaches the alpha after so many real seconds.
    void FadeTo(float alpha, float seconds);

private:
    friend class Interface;
    void advance(float seconds);
    float _target = 1, _speed = 0;
};

/// What the groups above an object come to.
struct GroupState
{
    float Alpha = 1;
    bool Interactable = true;
    bool TakesPointer = true;

    static GroupState Of(const Object& object);
    /// This state, seen below one more object.
    GroupState Below(const CanvasGroup& group) const;
};

} // namespace tarnwick
