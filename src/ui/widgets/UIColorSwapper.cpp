#include "ui/widgets/UIColorSwapper.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tarnwick
{

void UIColorSwapper::Describe(TypeOf<UIColorSwapper>& type)
{
    using T = UIColorSwapper;
    type.Field("ColorVariants", &T::ColorVariants);
    type.Field("ImageToColor", &T::ImageToColor);
    type.Field("TextToColor", &T::TextToColor);
    type.Field("OutlineToColor", &T::OutlineToColor);
    type.Method("SetColorIndex", &T::SetColorIndex);
}

void UIColorSwapper::SetColorIndex(int colorIndex)
{
    if (colorIndex < 0 || colorIndex >= std::ssize(ColorVariants))
        return TheLog().Error("Unsupported color index: " + std::to_string(colorIndex) + ", " + Name());
    const Colour& colour = ColorVariants[static_cast<size_t>(colorIndex)];
    if (ImageToColor)
        ImageToColor->Tint = colour;
    if (TextToColor)
        TextToColor->Tint = colour;
    if (OutlineToColor)
        OutlineToColor->OutlineColour = colour;
}

} // namespace tarnwick
