#pragma once
#include "engine/ui/Alignment.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Sized.h"

namespace tarnwick
{

/// Places the active children of its object in their order. Derive from it for custom arrangements.
class LayoutGroup : public Component, public Sized
{
public:
    /// Left, bottom, right, top.
    std::array<float, 4> Padding{};
    /// Between neighbours.
    Vector2 Spacing;
    /// Of the children, if there is more room than they need.
    Alignment Align = Alignment::UpperLeft;

    static void Describe(TypeOf<LayoutGroup>& type);

protected:
    friend class Rectangle;
    /// Calls `place` for every child along one axis: 0 is horizontal, 1 is vertical. Widths are already known when
    /// heights are arranged.
    virtual void Arrange(int axis) const = 0;

    /// The children that take part in the layout. Valid until the next call.
    const std::vector<const Rectangle*>& children() const;
    float paddingOf(int axis) const
    {
        return Padding[static_cast<size_t>(axis)] + Padding[static_cast<size_t>(axis) + 2];
    }
    /// The length that is left inside the padding.
    float room(int axis) const;
    /// Places a child at a distance from the left edge, or from the top edge, of the padded area.
    void place(const Rectangle& child, int axis, float from, float length) const;
    float alignment(int axis) const { return axis == 0 ? AcrossOf(Align) : DownOf(Align); }

private:
    mutable std::vector<const Rectangle*> _children;
    mutable uint64_t _stamp = 0;
};

} // namespace tarnwick
