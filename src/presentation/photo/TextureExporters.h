#pragma once
#include "core/util/ColorPair.h"
#include "engine/render/Texture.h"
#include "engine/world/App.h"

namespace tarnwick
{

/// Writes grayscale copies of textures. A tool for creating game data; the game never calls it.
class TextureGrayscaleExporter : public Component
{
public:
    std::vector<std::shared_ptr<Texture>> SourceImages;
    /// A folder, relative to the game's data.
    std::string ExportPathUnderAssets;
    std::string suffix = "gray";
    float BrightnessMultiplier = 1, SaturationMultiplier = 1;

    static void Describe(TypeOf<TextureGrayscaleExporter>& type);
    void ExportTexture();
};

/// Writes a copy of a texture with some colours replaced. If several replacements match, the last one counts.
class TextureColorSwapExporter : public Component
{
public:
    std::shared_ptr<Texture> SourceImage;
    /// A file, relative to the game's data.
    std::string ExportPathUnderAssets;
    std::vector<ColorPair> ColorsToSwap;
    /// If true, everything that is not replaced becomes BGColor.
    bool PaintBGColor = false;
    Colour32 BGColor;
    /// Maximum difference for each of red, green and blue.
    int Fuzzyness = 0;

    static void Describe(TypeOf<TextureColorSwapExporter>& type);
    void ExportTexture();
};

} // namespace tarnwick
