#pragma once
#include "engine/ui/LayoutGroup.h"

namespace tarnwick
{

/// Arranges children in cells of equal size, row by row.
class GridLayout final : public LayoutGroup
{
public:
    Vector2 CellSize{100, 100};
    /// 0 for as many as fit.
    int Columns = 0;

    static void Describe(TypeOf<GridLayout>& type);

    float MinimumLength(int axis) const override { return PreferredLength(axis); }
    float PreferredLength(int axis) const override;

private:
    void Arrange(int axis) const override;
    int columns() const;
};

} // namespace tarnwick
