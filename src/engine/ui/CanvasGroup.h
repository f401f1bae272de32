#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Fades, enables and disables everything on its object and below.
class CanvasGroup final : public Component
{
public:
    /// Multiplied by the alpha of groups further up.
    float Alpha = 1;
    /// While false, neither pointer nor focus activates anything below, and controls look disabled.
    bool Interactable = true;
    /// While false, the pointer passes through to whatever is behind.
    bool TakesPointer = true;
    /// If true, groups further up have no effect here.
    bool IgnoresParents = false;
    /// If true, it is drawn above everything else on the canvas and is not clipped. Meant for open lists and hints.
    bool OnTop = false;

    static void Describe(TypeOf<CanvasGroup>& type);
    /// Fades to the given alpha within this many real seconds.
    void FadeTo(float alpha, float seconds);

private:
    friend class Interface;
    void advance(float seconds);
    float _target = 1, _speed = 0;
};

/// The combined effect of all groups above an object.
struct GroupState
{
    float Alpha = 1;
    bool Interactable = true;
    bool TakesPointer = true;

    static GroupState Of(const Object& object);
    /// Returns the state below one more group.
    GroupState Below(const CanvasGroup& group) const;
};

} // namespace tarnwick
