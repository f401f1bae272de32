#pragma once
#include "engine/base/Vector.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Says how large an element wants to be, over what its text, picture or layout say. Below zero: no opinion.
class LayoutSize final : public Component
{
public:
    Vector2 Minimum{-1, -1};
    Vector2 Preferred{-1, -1};
    /// Its share of the room that a layout has left over.
    Vector2 Stretch{1, 1};
    /// The parent's layout passes it over; its anchors count.
    bool Ignored = false;

    static void Describe(TypeOf<LayoutSize>& type);
};

enum class Fit
{
    Unconstrained,
    Minimum,
    Preferred
};

/// Gives its own element the size that its content asks for.
class SizeFitter final : public Component
{
public:
    Fit Horizontal = Fit::Unconstrained;
    Fit Vertical = Fit::Unconstrained;
    Fit Fits(int axis) const { return axis == 0 ? Horizontal : Vertical; }

    static void Describe(TypeOf<SizeFitter>& type);
};

} // namespace tarnwick
