#pragma once
#include "engine/ui/LayoutGroup.h"

namespace tarnwick
{

enum class ChildSize
{
    Own,       ///< the size that was set
    Preferred, ///< the size that the content requests, or less if there is no room
    Stretched  ///< at least the preferred size, plus a share of the remaining room
};

/// Arranges children one below the other, or side by side.
class StackLayout final : public LayoutGroup
{
public:
    bool Horizontal = false;
    ChildSize Widths = ChildSize::Own;
    ChildSize Heights = ChildSize::Own;

    static void Describe(TypeOf<StackLayout>& type);

    float MinimumLength(int axis) const override { return sum(axis, true); }
    float PreferredLength(int axis) const override { return sum(axis, false); }

private:
    void Arrange(int axis) const override;
    bool isAlong(int axis) const { return (axis == 0) == Horizontal; }
    float wanted(const Rectangle& child, int axis, bool least) const;
    float sum(int axis, bool least) const;
};

} // namespace tarnwick
