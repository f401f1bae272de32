#pragma once
#include "engine/ui/Alignment.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Sized.h"

namespace tarnwick
{

/// Places the active children of its object, in their order. Derive from it for arrangements of one's own.
class LayoutGroup : public Component, public Sized
{
public:
    /// Left, bottom, right, top.
    std::array<float, 4> Padding{};
    /// Between neighbours.
    Vector2 Spacing;
    /// Of the children, where there is more room than they take.
    Alignment Align = Alignment::UpperLeft;

    static void Describe(TypeOf<LayoutGroup>& type);

protected:
    friend class Rectangle;
    /// Calls `place` for every child in one direction: 0 across, 1 up (widths are known by then).
    virtual void Arrange(int axis) const = 0;

    /// The children that are laid out. Good until the next call.
    const std::vector<const Rectangle*>& children() const;
    float paddingOf(int axis) const
    {
        return Padding[static_cast<size_t>(axis)] + Padding[static_cast<size_t>(axis) + 2];
    }
    /// What the padding leaves.
    float room(int axis) const;
    /// Puts a child at a distance from the left, or from the top, of the room.
    void place(const Rectangle& child, int axis, float from, float length) const;
    float alignment(int axis) const { return axis == 0 ? AcrossOf(Align) : DownOf(Align); }

private:
    mutable std::vector<const Rectangle*> _children;
    mutable uint64_t _stamp = 0;
};

} // namespace tarnwick
