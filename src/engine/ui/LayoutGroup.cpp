#include "engine/ui/LayoutGroup.h"
#include "engine/ui/LayoutSize.h"

namespace tarnwick
{

void LayoutGroup::Describe(TypeOf<LayoutGroup>& type)
{
    type.Field("Padding", &LayoutGroup::Padding);
    type.Field("Spacing", &LayoutGroup::Spacing);
    type.Field("Align", &LayoutGroup::Align);
}

const std::vector<const Rectangle*>& LayoutGroup::children() const
{
    const Rectangle* frame = Find<Rectangle>();
    uint64_t stamp = frame ? frame->memory().Stamp : 0;
    if (stamp && _stamp == stamp)
        return _children;
    _stamp = stamp;
    _children.clear();
    for (const Object* child : Self().Children())
        if (const Rectangle* rectangle =
                child->IsActiveSelf() && !child->IsDoomed() ? child->Find<Rectangle>() : nullptr)
            if (const LayoutSize* size = child->Find<LayoutSize>(); !size || !size->Ignored)
                _children.push_back(rectangle);
    return _children;
}

float LayoutGroup::room(int axis) const { return Find<Rectangle>()->extent(axis).Length - paddingOf(axis); }

void LayoutGroup::place(const Rectangle& child, int axis, float from, float length) const
{
    const Rectangle& frame = *Find<Rectangle>();
    float own = axis == 0 ? child._pivot.X : child._pivot.Y;
    float whole = frame.extent(axis).Length;
    float edge = axis == 0 ? Padding[0] + from : whole - Padding[3] - from - length;
    child.put(axis, edge + own * length - (axis == 0 ? frame._pivot.X : frame._pivot.Y) * whole, length);
}

} // namespace tarnwick
