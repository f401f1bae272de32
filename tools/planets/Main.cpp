#include "engine/base/Noise.h"
#include "engine/base/Random.h"
#include "engine/render/Texture.h"
#include "tools/RecipeLines.h"
#include <iostream>

using namespace tarnwick;

namespace
{
/// Noise on the surface of a ball, without a seam. `stretch` lengthens it along the equator.
float noiseOnBall(const Vector3& at, float size, float stretch)
{
    const Vector3 share = Scale(at, at),
                  p = Vector3(at.X, at.Y * stretch, at.Z) * size + Vector3(131.3f, 147.7f, 159.1f);
    return share.X * Noise(p.Y, p.Z) + share.Y * Noise(p.X, p.Z) + share.Z * Noise(p.X, p.Y);
}

/// Large hills with smaller ones on top, about -0.5 to 0.5.
float roughness(const Vector3& at, float size, float stretch = 1)
{
    float sum = 0, weight = 0.5f;
    for (int octave = 0; octave < 4; ++octave, weight /= 2, size *= 2.1f)
        sum += weight * (noiseOnBall(at, size, stretch) * 2 - 1);
    return sum;
}

/// Carries out the lines of a planet's recipe; see docs/space.md.
class PlanetPainter
{
public:
    void Read(const std::string& file)
    {
        FollowRecipe(file, [this](const std::string& instruction, std::istream& words) { follow(instruction, words); });
    }

    void Write(const std::filesystem::path& file) const
    {
        std::vector<Colour32> pixels;
        for (const Colour& point : _points)
            pixels.push_back(point.Bytes());
        Texture::Make(_width, _height, pixels.data())->WritePng(file);
    }

private:
    void follow(const std::string& instruction, std::istream& words)
    {
        if (instruction == "size")
        {
            _width = std::clamp(NextWord<int>(words), 1, 4096);
            _height = std::clamp(NextWord<int>(words), 1, 4096);
            _points.assign(static_cast<size_t>(_width * _height), Colour::Clear());
        }
        else if (instruction == "bands")
            paintBands(words);
        else if (instruction == "clouds")
            paintClouds(words);
        else if (instruction == "land")
            paintLand(words);
        else if (instruction == "craters")
            paintCraters(words);
        else if (instruction == "lights")
            paintLights(words);
        else if (instruction == "ring")
            paintRing(words);
        else if (instruction == "mist")
            paintMist(words);
        else
            throw std::runtime_error("there is no instruction " + instruction);
    }

    /// Calls `paint` for each pixel with its position on the ball, its longitude and its latitude. East is on the right
    /// when you look at the planet.
    template <class Paint>
    void eachPoint(Paint paint)
    {
        for (int y = 0; y < _height; ++y)
            for (int x = 0; x < _width; ++x)
            {
                const float east = 180 - (static_cast<float>(x) + 0.5f) / static_cast<float>(_width) * 360;
                const float north = 90 - (static_cast<float>(y) + 0.5f) / static_cast<float>(_height) * 180;
                paint(_points[static_cast<size_t>(y * _width + x)], onBall(east, north), east, north);
            }
    }
    static Vector3 onBall(float east, float north)
    {
        const float flat = std::cos(north * DegreesToRadians);
        return {flat * std::sin(east * DegreesToRadians), std::sin(north * DegreesToRadians),
                flat * std::cos(east * DegreesToRadians)};
    }

    /// WAVES LATITUDE COLOUR …, from north to south.
    void paintBands(std::istream& words)
    {
        const auto waves = NextWord<float>(words);
        std::vector<std::pair<float, Colour>> bands;
        for (float latitude; words >> latitude;)
            bands.emplace_back(latitude, NextColour(words));
        if (bands.empty())
            throw std::runtime_error("there must be at least one band");
        eachPoint(
            [&](Colour& point, const Vector3& at, float, float north)
            {
                // Winds stretch the waves along the equator.
                const float moved = north + waves * roughness(at, 2.2f, 6);
                size_t below = 0;
                while (below < bands.size() && bands[below].first > moved)
                    ++below;
                const auto& [low, colour] = bands[std::min(below, bands.size() - 1)];
                const auto& [high, before] = bands[below > 0 ? below - 1 : 0];
                point = Lerp(colour, before, high > low ? (moved - low) / (high - low) : 0);
            });
    }

    /// COLOUR PERCENT SIZE [STRETCH]: clouds wherever the noise is high.
    void paintClouds(std::istream& words)
    {
        const Colour colour = NextColour(words);
        const float cover = NextWord<float>(words) / 100;
        const auto size = NextWord<float>(words);
        float stretch = 1;
        words >> stretch;
        eachPoint(
            [&](Colour& point, const Vector3& at, float, float)
            {
                const float height = roughness(at, size, stretch);
                point = Lerp(point, colour.WithAlpha(point.A), (height + cover - 0.5f) * 5 * colour.A);
            });
    }

    /// COLOUR LONGITUDE LATITUDE …: the corners of the coast, which is made ragged automatically.
    void paintLand(std::istream& words)
    {
        const Colour colour = NextColour(words);
        std::vector<Vector2> coast;
        for (float east; words >> east;)
            coast.emplace_back(east, NextWord<float>(words));
        if (coast.size() < 3)
            throw std::runtime_error("land needs at least three corners");
        eachPoint(
            [&](Colour& point, const Vector3& at, float east, float north)
            {
                constexpr float ragged = 5;
                const Vector2 spot(east + ragged * roughness(at, 9), north + ragged * roughness(-at, 9));
                bool isInside = false;
                for (size_t i = 0, j = coast.size() - 1; i < coast.size(); j = i++)
                    if ((coast[i].Y > spot.Y) != (coast[j].Y > spot.Y) &&
                        spot.X <
                            coast[i].X + (coast[j].X - coast[i].X) * (spot.Y - coast[i].Y) / (coast[j].Y - coast[i].Y))
                        isInside = !isInside;
                if (isInside)
                    point = colour;
            });
    }

    /// NUMBER SMALLEST LARGEST (degrees): craters with a dark floor, a bright rim, and rays around the large ones.
    void paintCraters(std::istream& words)
    {
        const int count = std::clamp(NextWord<int>(words), 0, 2000);
        const auto smallest = NextWord<float>(words), largest = NextWord<float>(words);
        struct Crater
        {
            Vector3 Middle;
            float Radius;
            float Horizon; // nothing of it is visible beyond
        };
        std::vector<Crater> craters;
        for (int i = 0; i < count; ++i)
        {
            const float north = std::asin(_chance.Float(-1, 1)) * RadiansToDegrees, east = _chance.Float(-180, 180);
            const float luck = _chance.Value();
            const float radius = LerpUnclamped(smallest, largest, std::pow(luck, 9.0f));
            craters.push_back({onBall(east, north), radius, std::cos(radius * 1.3f * DegreesToRadians)});
        }
        eachPoint(
            [&](Colour& point, const Vector3& at, float, float)
            {
                for (const Crater& crater : craters)
                {
                    if (Dot(at, crater.Middle) < crater.Horizon)
                        continue;
                    const float away = AngleBetween(at, crater.Middle) / crater.Radius;
                    const float light = away < 0.8f ? 0.84f : away < 1 ? 1.22f : away < 1.3f ? 1.06f : 1;
                    point = (point * light).WithAlpha(point.A);
                }
            });
    }

    /// COLOUR GLOW PERCENT OF: lights on land of the colour OF.
    void paintLights(std::istream& words)
    {
        const Colour colour = NextColour(words);
        const float glow = NextWord<float>(words), amount = NextWord<float>(words) / 100;
        const Colour land = NextColour(words);
        eachPoint(
            [&](Colour& point, const Vector3& at, float, float)
            {
                const bool isLand = std::abs(point.R - land.R) + std::abs(point.G - land.G) < 0.01f;
                if (isLand && _chance.Value() < amount * (1 + 3 * roughness(at, 5)))
                    point = colour.WithAlpha(1 - glow);
            });
    }

    /// INNER OUTER COLOUR: a ring seen from above, where 1 is the edge of the picture. The colour's alpha is its
    /// density.
    void paintRing(std::istream& words)
    {
        const auto inner = NextWord<float>(words), outer = NextWord<float>(words);
        const Colour colour = NextColour(words);
        for (int y = 0; y < _height; ++y)
            for (int x = 0; x < _width; ++x)
            {
                const Vector2 at((static_cast<float>(x) + 0.5f) / static_cast<float>(_width) * 2 - 1,
                                 (static_cast<float>(y) + 0.5f) / static_cast<float>(_height) * 2 - 1);
                const float out = at.Length();
                if (out < inner || out > outer)
                    continue;
                const float grain = 0.55f + 0.9f * Noise(out * 70, 0.5f) * Noise(out * 23, 7.5f) * 2;
                _points[static_cast<size_t>(y * _width + x)] = colour.WithAlpha(Clamp01(colour.A * grain));
            }
    }

    /// COLOUR SIZE X Y RADIUS: veils of light around a place, thinner towards the outside. (0, 0) is the middle of the
    /// picture, and 1 its edge. For materials that add light.
    void paintMist(std::istream& words)
    {
        const Colour colour = NextColour(words);
        const auto size = NextWord<float>(words), middleX = NextWord<float>(words), middleY = NextWord<float>(words),
                   radius = NextWord<float>(words);
        for (int y = 0; y < _height; ++y)
            for (int x = 0; x < _width; ++x)
            {
                const Vector2 at((static_cast<float>(x) + 0.5f) / static_cast<float>(_width) * 2 - 1,
                                 1 - (static_cast<float>(y) + 0.5f) / static_cast<float>(_height) * 2);
                const auto veil = [&](float scale)
                { return Noise((at.X + middleX) * scale + 71, (at.Y - middleY) * scale + 93) - 0.5f; };
                const float ragged = veil(size) + veil(size * 2.3f) * 0.6f + veil(size * 5.1f) * 0.35f;
                const float inside = Clamp01(1 - Distance(at, {middleX, middleY}) / radius + ragged * 0.9f);
                const float edge = Clamp01((1 - at.Length()) * 4); // fades out at the edge of the picture in any case
                const float light = inside * inside * (1 + ragged) * edge * colour.A;
                Colour& point = _points[static_cast<size_t>(y * _width + x)];
                const float sum = Clamp01(point.A + light);
                if (sum > 0)
                    point = Lerp(point, colour, light / sum).WithAlpha(sum);
            }
    }

    int _width = 0, _height = 0;
    std::vector<Colour> _points;
    Random _chance{1};
};
} // namespace

/// Usage: bake_planets FOLDER RECIPE …
int main(int count, char** values)
{
    try
    {
        const std::filesystem::path folder = count > 1 ? values[1] : ".";
        std::filesystem::create_directories(folder);
        for (int i = 2; i < count; ++i)
        {
            PlanetPainter painter;
            painter.Read(values[i]);
            painter.Write(folder / (std::filesystem::path(values[i]).stem().string() + ".png"));
        }
    }
    catch (const std::exception& error)
    {
        std::cerr << error.what() << "\n";
        return 1;
    }
    return 0;
}
