#pragma once
#include "core/util/ColorPair.h"
#include "engine/render/Texture.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Writes pictures again with less colour. For whoever makes data; the game never calls it.
class TextureGrayscaleExporter : public Component
{
public:
    std::vector<std::shared_ptr<Texture>> SourceImages;
    /// A folder below the game's data.
    std::string ExportPathUnderAssets;
    std::string suffix = "gray";
    float BrightnessMultiplier = 1, SaturationMultiplier = 1;

    static void Describe(TypeOf<TextureGrayscaleExporter>& type);
    void ExportTexture();
};

/// Writes a picture again with other colours in place of some; of several that fit the last one counts.
class TextureColorSwapExporter : public Component
{
public:
    std::shared_ptr<Texture> SourceImage;
    /// A file below the game's data.
    std::string ExportPathUnderAssets;
    std::vector<ColorPair> ColorsToSwap;
    /// All that is not swapped becomes BGColor.
    bool PaintBGColor = false;
    Colour32 BGColor;
    /// By how much each of red, green and blue may differ.
    int Fuzzyness = 0;

    static void Describe(TypeOf<TextureColorSwapExporter>& type);
    void ExportTexture();
};

} // namespace tarnwick
