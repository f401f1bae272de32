#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;

/// Colours a picture, a text and an outline with one of a few colours, chosen by number.
class UIColorSwapper : public Component
{
public:
    std::vector<Colour> ColorVariants;
    /// Any may be none.
    Ref<Image> ImageToColor;
    Ref<Label> TextToColor, OutlineToColor;

    static void Describe(TypeOf<UIColorSwapper>& type);

    /// A number without a colour is an error, and changes nothing.
    void SetColorIndex(int colorIndex);
};

class UISelectionColorSwapper : public UIColorSwapper
{
};

} // namespace tarnwick
