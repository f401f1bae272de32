#include "engine/ui/LayoutSize.h"

namespace tarnwick
{

void LayoutSize::Describe(TypeOf<LayoutSize>& type)
{
    type.Field("Minimum", &LayoutSize::Minimum);
    type.Field("Preferred", &LayoutSize::Preferred);
    type.Field("Stretch", &LayoutSize::Stretch);
    type.Field("Ignored", &LayoutSize::Ignored);
}

void SizeFitter::Describe(TypeOf<SizeFitter>& type)
{
    type.Field("Horizontal", &SizeFitter::Horizontal);
    type.Field("Vertical", &SizeFitter::Vertical);
}

} // namespace tarnwick
