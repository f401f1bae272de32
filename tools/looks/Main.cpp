#include "engine/base/Files.h"
#include "engine/describe/Record.h"
#include "engine/render/Texture.h"
#include <iostream>

using namespace tarnwick;

namespace
{
/// How a picture's colours change.
struct LookRecipe
{
    /// 0 is grey, 1 leaves the colours unchanged.
    float Saturation = 1;
    /// Relative to middle grey.
    float Contrast = 1;
    /// The colours that replace black and white.
    Colour Shadows{0, 0, 0}, Lights{1, 1, 1};

    static void Describe(TypeOf<LookRecipe>& type)
    {
        type.Field("Saturation", &LookRecipe::Saturation);
        type.Field("Contrast", &LookRecipe::Contrast);
        type.Field("Shadows", &LookRecipe::Shadows);
        type.Field("Lights", &LookRecipe::Lights);
    }

    Colour Of(const Colour& colour) const
    {
        const float grey = colour.R * 0.3f + colour.G * 0.59f + colour.B * 0.11f;
        auto part = [&](float value, float shadow, float light)
        {
            value = grey + (value - grey) * Saturation;
            value = Clamp01(0.5f + (value - 0.5f) * Contrast);
            return shadow + (light - shadow) * value;
        };
        return {part(colour.R, Shadows.R, Lights.R), part(colour.G, Shadows.G, Lights.G),
                part(colour.B, Shadows.B, Lights.B)};
    }
};
} // namespace

int main(int count, char** values)
{
    if (count < 2)
    {
        std::cerr << "bake_looks FOLDER RECIPE …      bakes colour looks from their recipes into a folder\n";
        return 2;
    }
    constexpr int size = 16;
    constexpr float most = size - 1;
    const std::filesystem::path folder = values[1];
    std::filesystem::create_directories(folder);
    Types types;
    for (int i = 2; i < count; ++i)
    {
        try
        {
            LookRecipe recipe;
            ReadRecord(types, Files::ReadText(values[i]), recipe, {}, values[i]);
            std::vector<Colour32> pixels;
            for (int green = 0; green < size; ++green)
                for (int blue = 0; blue < size; ++blue)
                    for (int red = 0; red < size; ++red)
                        pixels.push_back(recipe.Of({red / most, green / most, blue / most}).Bytes());
            Texture::Make(size * size, size, pixels.data())
                ->WritePng(folder / std::filesystem::path(values[i]).filename().replace_extension(".png"));
        }
        catch (const std::exception& error)
        {
            std::cerr << error.what() << "\n";
            return 1;
        }
    }
}
