#pragma once

#include "engine/world/App.h"

namespace tarnwick
{

class Image;
class Label;

/// Applies one of several colours, chosen by number, to a picture, a text and an outline.
class UIColorSwapper : public Component
{
public:
    std::vector<Colour> ColorVariants;
    /// Each of them is optional.
    Ref<Image> ImageToColor;
    Ref<Label> TextToColor, OutlineToColor;

    static void Describe(TypeOf<UIColorSwapper>& type);

    /// If there is no colour with that number, it logs an error and changes nothing.
    void SetColorIndex(int colorIndex);
};

class UISelectionColorSwapper : public UIColorSwapper
{
};

} // namespace tarnwick
