/*
 * Keeps a material's numbers, colours and textures by name and counts the changes to them. The
 * setters all go through one helper that raises _version only when a value differs, while the
 * getters fall back to the caller's value, or to no texture, for a name that was not set.
 */
#include "engine/render/Material.h"

namespace tarnwick
{

namespace
{
template <class Map>
void put(Map& map, std::string_view name, typename Map::mapped_type value, int& version)
{
    // Setting an equal value again leaves the version alone; a new name counts as a change
    // whatever its value.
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
    // The copy points to the same textures; only its path is emptied.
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

void Material::SetNumber(std::string_view name, float value) { put(_numbers, name, value, _version); }

void Material::SetColour(std::string_view name, const tarnwick::Colour& value) { put(_colours, name, value, _version); }

void Material::SetTexture(std::string_view name, std::shared_ptr<tarnwick::Texture> texture)
{
    put(_textures, name, std::move(texture), _version);
}

} // namespace tarnwick
