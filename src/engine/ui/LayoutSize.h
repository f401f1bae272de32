#pragma once
#include "engine/base/Vector.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Overrides the size that an element requests because of its text, picture or layout. Values below zero override
/// nothing.
class LayoutSize final : public Component
{
public:
    Vector2 Minimum{-1, -1};
    Vector2 Preferred{-1, -1};
    /// The element's share of the room that a layout has left over.
    Vector2 Stretch{1, 1};
    /// If true, the parent's layout skips the element, and its anchors apply.
    bool Ignored = false;

    static void Describe(TypeOf<LayoutSize>& type);
};

enum class Fit
{
    Unconstrained,
    Minimum,
    Preferred
};

/// Resizes its own element to the size that its content requests.
class SizeFitter final : public Component
{
public:
    Fit Horizontal = Fit::Unconstrained;
    Fit Vertical = Fit::Unconstrained;
    Fit Fits(int axis) const { return axis == 0 ? Horizontal : Vertical; }

    static void Describe(TypeOf<SizeFitter>& type);
};

} // namespace tarnwick
