#include "engine/ui/GridLayout.h"

namespace tarnwick
{

void GridLayout::Describe(TypeOf<GridLayout>& type)
{
    type.Base<LayoutGroup>();
    type.Field("CellSize", &GridLayout::CellSize);
    type.Field("Columns", &GridLayout::Columns).AtLeast(0);
}

int GridLayout::columns() const
{
    if (Columns > 0)
        return Columns;
    float step = CellSize.X + Spacing.X;
    return step <= 0 ? 1 : std::max(1, static_cast<int>((room(0) + Spacing.X + 0.01f) / step));
}

float GridLayout::PreferredLength(int axis) const
{
    int count = static_cast<int>(children().size());
    // Without a fixed number of columns, a grid requests a single row.
    int cells = axis == 0 ? (Columns > 0 ? std::min(Columns, count) : count) : (count + columns() - 1) / columns();
    float cell = axis == 0 ? CellSize.X : CellSize.Y, gap = axis == 0 ? Spacing.X : Spacing.Y;
    return paddingOf(axis) + (cells > 0 ? static_cast<float>(cells) * (cell + gap) - gap : 0);
}

void GridLayout::Arrange(int axis) const
{
    const auto& all = children();
    int count = static_cast<int>(all.size()), across = std::min(columns(), std::max(count, 1)),
        rows = (count + across - 1) / across;
    float cell = axis == 0 ? CellSize.X : CellSize.Y, step = cell + (axis == 0 ? Spacing.X : Spacing.Y);
    float used = static_cast<float>(axis == 0 ? across : rows) * step - (step - cell);
    float from = std::max(0.0f, room(axis) - used) * alignment(axis);
    for (int i = 0; i < count; ++i)
        place(*all[static_cast<size_t>(i)], axis, from + static_cast<float>(axis == 0 ? i % across : i / across) * step,
              cell);
}

} // namespace tarnwick
