/*
 * Places children one after another along one axis and aligns each of them separately on the
 * other. wanted gives the length of one child under the chosen size mode, sum adds these up to the
 * length of the group, and Arrange shares out what is left over or lacking.
 */
#include "engine/ui/StackLayout.h"
#include "engine/ui/LayoutSize.h"

namespace tarnwick
{

void StackLayout::Describe(TypeOf<StackLayout>& type)
{
    type.Base<LayoutGroup>();
    type.Field("Horizontal", &StackLayout::Horizontal);
    type.Field("Widths", &StackLayout::Widths);
    type.Field("Heights", &StackLayout::Heights);
}

float StackLayout::wanted(const Rectangle& child, int axis, bool least) const
{
    // An own length has no smaller variant, so such children never shrink.
    if ((axis == 0 ? Widths : Heights) == ChildSize::Own)
        return child.ownLength(axis);
    return least ? child.minimum(axis) : child.preferred(axis);
}

float StackLayout::sum(int axis, bool least) const
{
    float length = 0;
    const auto& all = children();
    for (const Rectangle* child : all)
        length = isAlong(axis) ? length + wanted(*child, axis, least) : std::max(length, wanted(*child, axis, least));
    // Spacing lies only between children: three of 20 with a spacing of 5 take 70. Without the
    // test for empty, the unsigned count would wrap around.
    if (isAlong(axis) && !all.empty())
        length += (axis == 0 ? Spacing.X : Spacing.Y) * static_cast<float>(all.size() - 1);
    return length + paddingOf(axis);
}

void StackLayout::Arrange(int axis) const
{
    ChildSize sizes = axis == 0 ? Widths : Heights;
    float available = room(axis);
    if (!isAlong(axis))
    {
        for (const Rectangle* child : children())
        {
            float length = sizes == ChildSize::Stretched ? available : wanted(*child, axis, false);
            // Shrinks to the room, but not below the minimum, even if the child then sticks out.
            if (sizes == ChildSize::Preferred)
                length = std::max(child->minimum(axis), std::min(length, available));
            place(*child, axis, (available - length) * alignment(axis), length);
        }
        return;
    }
    float surplus = available - (sum(axis, false) - paddingOf(axis));
    float give = 0, shares = 0; // how much the children can shrink in total, and the sum of their stretch shares
    if (sizes != ChildSize::Own)
        for (const Rectangle* child : children())
        {
            give += wanted(*child, axis, false) - wanted(*child, axis, true);
            const LayoutSize* said = child->Find<LayoutSize>();
            shares += !said ? 1 : axis == 0 ? said->Stretch.X : said->Stretch.Y;
        }
    float from = 0;
    // Alignment matters only if no child takes up the surplus.
    if (surplus > 0 && (sizes != ChildSize::Stretched || shares == 0))
        from = surplus * alignment(axis);
    for (const Rectangle* child : std::vector(children())) // a copy, since placing one child may query others
    {
        float length = wanted(*child, axis, false);
        // Each child gives up the same part of what it can spare. With lengths 100 and 60,
        // minimums 50 and 40 and 35 too little, the part is 35 / 70, which leaves 75 and 50.
        if (surplus < 0 && give > 0)
            length -= std::min(1.0f, -surplus / give) * (length - wanted(*child, axis, true));
        else if (surplus > 0 && sizes == ChildSize::Stretched && shares > 0)
        {
            const LayoutSize* said = child->Find<LayoutSize>();
            // A surplus of 30 with shares 1 and 2 adds 10 and 20.
            length += surplus * (!said ? 1 : axis == 0 ? said->Stretch.X : said->Stretch.Y) / shares;
        }
        place(*child, axis, from, length);
        from += length + (axis == 0 ? Spacing.X : Spacing.Y);
    }
}

} // namespace tarnwick
