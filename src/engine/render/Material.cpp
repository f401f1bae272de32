/*
 * Keeps a material's values in maps by name, where reading a missing one gives the caller's
 * fallback, or null for a texture. The setters go through one helper that raises the version only
 * for a real difference, so whoever compares versions can skip unchanged materials.
 */
#include "engine/render/Material.h"
#include <cmath>

namespace tarnwick
{

namespace
{
template <class Map>
void put(Map& map, std::string_view name, typename Map::mapped_type value, int& version)
{
    auto place = map.find(name);
    if (place == map.end())
        map.emplace(name, std::move(value));
    else if (place->second == value)
        return;
    else
        place->second = std::move(value);
    ++version;
}
} // namespace

std::shared_ptr<Material> Material::Copy() const
{
    auto copy = std::make_shared<Material>(*this);
    // The copy no longer counts as the asset at that path. Its textures are still shared.
    copy->Path.clear();
    return copy;
}

float Material::Number(std::string_view name, float otherwise) const
{
    auto found = _numbers.find(name);
    return found == _numbers.end() ? otherwise : found->second;
}

Colour Material::Colour(std::string_view name, const tarnwick::Colour& otherwise) const
{
    auto found = _colours.find(name);
    return found == _colours.end() ? otherwise : found->second;
}

std::shared_ptr<Texture> Material::Texture(std::string_view name) const
{
    auto found = _textures.find(name);
    return found == _textures.end() ? nullptr : found->second;
}

Vector2 Material::TextureOffsetAt(double gameTime) const
{
    // Whole repetitions make no difference. After hours, they would leave no precision for the rest.
    auto moved = [&](float speed) { return static_cast<float>(std::fmod(speed * gameTime, 1.0)); };
    // A speed of 0.25 after 10 s gives 2.5, thus 0.5. Scrolling does not touch the version.
    return _offset + Vector2(moved(ScrollSpeed.X), moved(ScrollSpeed.Y));
}

void Material::SetNumber(std::string_view name, float value) { put(_numbers, name, value, _version); }

void Material::SetColour(std::string_view name, const tarnwick::Colour& value) { put(_colours, name, value, _version); }

void Material::SetTexture(std::string_view name, std::shared_ptr<tarnwick::Texture> texture)
{
    put(_textures, name, std::move(texture), _version);
}

} // namespace tarnwick
