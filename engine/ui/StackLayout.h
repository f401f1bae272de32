#pragma once
#include "engine/ui/LayoutGroup.h"

namespace tarnwick
{

enum class ChildSize
{
    Own,
    Preferred,
    Stretched
};

/// Children one below the other, or side by side.
class StackLayout final : public LayoutGroup
{
public:
    bool Horizontal = false;
    /// Children keep the size they were given, get what their content asks for, or share all the room there is.
    ChildSize Widths = ChildSize::Own;
    ChildSize Heights = ChildSize::Own;

    static void Describe(TypeOf<StackLayout>& type);

    float MinimumLength(int axis) const override;
    float PreferredLength(int axis) const override;

private:
    void Arrange(int axis) const override;
    float wanted(const Rectangle& child, int axis, bool least) const;
    float sum(int axis, bool least) const;
};

} // namespace tarnwick
