#include "engine/base/Random.h"
#include "engine/render/Texture.h"
#include "tools/RecipeLines.h"
#include <fstream>
#include <iostream>
#include <map>

using namespace tarnwick;

namespace
{
/// Carries out the lines of a skin's recipe; see docs/blocks.md.
class SkinPainter
{
public:
    void Read(const std::filesystem::path& file)
    {
        FollowRecipe(file.string(), [&](const std::string& instruction, std::istream& words)
                     { follow(instruction, words, file.parent_path()); });
    }

    /// Writes a picture and a material for each of the recipe's pictures.
    void Write(const std::filesystem::path& folder) const
    {
        // The game filters textures, so a picture with one pixel per point would be blurred from close up.
        constexpr int magnified = 4;
        std::filesystem::create_directories(folder);
        for (const Picture& picture : _pictures)
        {
            std::vector<Colour32> pixels;
            for (int y = 0; y < picture.Height * magnified; ++y)
                for (int x = 0; x < picture.Width * magnified; ++x)
                    pixels.push_back(
                        picture.Points[static_cast<size_t>(y / magnified * picture.Width + x / magnified)].Bytes());
            Texture::Make(picture.Width * magnified, picture.Height * magnified, pixels.data())
                ->WritePng(folder / (picture.Name + ".png"));
            std::ofstream material(folder / (picture.Name + ".material"));
            material << R"({ "shader": "Scenery", "_Color": "#FFFFFF", "_Metallic": )" << _metallic
                     << R"(, "_Glossiness": )" << _smoothness << R"(, "_MainTex": "skins/)"
                     << folder.filename().string() << "/" << picture.Name << "\" }\n";
            if (!material.flush())
                throw std::runtime_error("cannot write into " + folder.string());
        }
    }

private:
    struct Picture
    {
        std::string Name;
        int Width, Height;
        std::vector<Colour> Points;
    };

    void follow(const std::string& instruction, std::istream& words, const std::filesystem::path& folder)
    {
        if (instruction == "use")
            Read(folder / (NextWord<std::string>(words) + ".skin"));
        else if (instruction == "colour")
        {
            Colour& colour = _colours[NextWord<std::string>(words)];
            colour = NextColour(words);
            if (std::string glow; words >> glow)
                colour.A = 1 - NextWord<float>(words);
        }
        else if (instruction == "surface")
        {
            _metallic = NextWord<float>(words);
            _smoothness = NextWord<float>(words);
        }
        else if (instruction == "picture")
        {
            Picture& picture = _pictures.emplace_back();
            picture.Name = NextWord<std::string>(words);
            picture.Width = std::max(1, NextWord<int>(words));
            picture.Height = std::max(1, NextWord<int>(words));
            picture.Points.resize(static_cast<size_t>(picture.Width * picture.Height));
        }
        else
            paint(instruction, words);
    }

    void paint(const std::string& instruction, std::istream& words)
    {
        if (_pictures.empty())
            throw std::runtime_error("the first instruction must begin a picture");
        Picture& picture = _pictures.back();
        Colour colour;
        float amount = 1;
        if (instruction == "fill" || instruction == "frame" || instruction == "speckle")
        {
            const auto name = NextWord<std::string>(words);
            if (!_colours.contains(name))
                throw std::runtime_error("there is no colour " + name);
            colour = _colours.at(name);
        }
        else if (instruction != "shade")
            throw std::runtime_error("there is no instruction " + instruction);
        if (instruction == "speckle" || instruction == "shade")
            amount = NextWord<float>(words) / 100;
        int box[4], times = 1, step[2] = {};
        for (int& number : box)
            number = NextWord<int>(words);
        if (std::string word; words >> word)
        {
            times = NextWord<int>(words);
            for (int& number : step)
                number = NextWord<int>(words);
        }
        const auto [left, low, width, height] = box;
        for (int copy = 0; copy < times; ++copy)
            for (int y = 0; y < height; ++y)
                for (int x = 0; x < width; ++x)
                {
                    const int column = left + x + copy * step[0], row = low + y + copy * step[1];
                    if (column < 0 || column >= picture.Width || row < 0 || row >= picture.Height)
                        continue;
                    Colour& point = picture.Points[static_cast<size_t>(row * picture.Width + column)];
                    const bool isEdge = x == 0 || y == 0 || x == width - 1 || y == height - 1;
                    if (instruction == "shade")
                        point = (point * amount).WithAlpha(point.A);
                    else if (instruction == "frame" ? isEdge : instruction == "fill" || _chance.Value() < amount)
                        point = colour;
                }
    }

    std::map<std::string, Colour> _colours;
    std::vector<Picture> _pictures;
    float _metallic = 0, _smoothness = 0;
    Random _chance{1};
};
} // namespace

/// Usage: bake_skins FOLDER RECIPE …
int main(int count, char** values)
{
    try
    {
        for (int i = 2; i < count; ++i)
        {
            SkinPainter painter;
            painter.Read(values[i]);
            painter.Write(std::filesystem::path(values[1]) / std::filesystem::path(values[i]).stem());
        }
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
