#include "presentation/photo/TextureExporters.h"

namespace tarnwick
{

namespace
{
void exportTo(const std::string& path, const Texture& source, std::vector<Colour32> pixels)
{
    const std::filesystem::path file = App::Current().Settings.Data.front() / path;
    std::filesystem::create_directories(file.parent_path());
    Texture::Make(source.Width(), source.Height(), pixels.data())->WritePng(file);
}
} // namespace

void TextureGrayscaleExporter::Describe(TypeOf<TextureGrayscaleExporter>& type)
{
    using T = TextureGrayscaleExporter;
    type.Field("SourceImages", &T::SourceImages);
    type.Field("ExportPathUnderAssets", &T::ExportPathUnderAssets);
    type.Field("suffix", &T::suffix);
    type.Field("BrightnessMultiplier", &T::BrightnessMultiplier);
    type.Field("SaturationMultiplier", &T::SaturationMultiplier);
}

void TextureGrayscaleExporter::ExportTexture()
{
    for (const std::shared_ptr<Texture>& source : SourceImages)
    {
        std::vector<Colour32> pixels = source->Pixels();
        for (Colour32& pixel : pixels)
        {
            if (pixel.A == 0)
            {
                pixel = {0, 0, 0, 255};
                continue;
            }
            float hue = 0, saturation = 0, brightness = 0;
            Colour(pixel).ToHsb(hue, saturation, brightness);
            pixel = Colour::FromHsb(hue, saturation * SaturationMultiplier, brightness * BrightnessMultiplier).Bytes();
        }
        const std::string name = std::filesystem::path(source->Path).stem().string();
        exportTo(ExportPathUnderAssets + "/" + name + "_" + suffix + ".png", *source, std::move(pixels));
    }
}

void TextureColorSwapExporter::Describe(TypeOf<TextureColorSwapExporter>& type)
{
    using T = TextureColorSwapExporter;
    type.Field("SourceImage", &T::SourceImage);
    type.Field("ExportPathUnderAssets", &T::ExportPathUnderAssets);
    type.Field("ColorsToSwap", &T::ColorsToSwap);
    type.Field("PaintBGColor", &T::PaintBGColor);
    type.Field("BGColor", &T::BGColor);
    type.Field("Fuzzyness", &T::Fuzzyness);
}

void TextureColorSwapExporter::ExportTexture()
{
    const auto isNear = [this](uint8_t a, uint8_t b) { return std::abs(int(a) - int(b)) <= Fuzzyness; };
    std::vector<Colour32> pixels = SourceImage->Pixels();
    for (Colour32& pixel : pixels)
    {
        const Colour32 old = pixel;
        if (PaintBGColor)
            pixel = BGColor;
        for (const ColorPair& pair : ColorsToSwap)
            if (isNear(pair.Old.R, old.R) && isNear(pair.Old.G, old.G) && isNear(pair.Old.B, old.B))
                pixel = pair.New;
    }
    exportTo(ExportPathUnderAssets, *SourceImage, std::move(pixels));
}

} // namespace tarnwick
