#pragma once
#include "level/objects/CustomInspectorValue.h"
#include "level/objects/LevelObjectsLibraryManager.h"
#include "tools/levels/Facets.h"

namespace tarnwick
{

/// A placeable template, as recipes see it.
struct Placeable
{
    std::shared_ptr<LevelObjectEntry> Entry;
    Object* Template = nullptr;

    /// What `size` measures: a block's body, else the boxes on its root, else its mesh.
    Bounds Box() const;
    /// From its origin to where `at` puts it: the middle of the underside for what has its origin in a corner.
    Vector3 Foot() const;
    /// Of a prop, as it stands there; else nothing.
    const Facets& Surface() const;
    /// New ones, as a placed copy would list them. Setting their `Value` leaves the template alone.
    CustomInspectorValues Values() const;
    /// What animations may call.
    std::vector<std::string> Calls() const;

private:
    mutable std::optional<Facets> _surface;
};

/// All templates of the library's folder, by the names of their files.
class RecipeLibrary
{
public:
    /// Those of the game's data. Throws std::runtime_error where two have one name.
    RecipeLibrary();
    /// Only those of some folders of the library, from all the data that the current App has.
    explicit RecipeLibrary(const std::vector<std::string>& folders);

    const Placeable* Find(const std::string& name) const;
    std::vector<std::string> Names() const;
    /// In the order of their paths.
    LevelObjectsLibraryManager::Entries Entries() const;

private:
    void add(const std::filesystem::path& root, const std::string& folder);

    std::map<std::string, Placeable> _byName;
};

/// What a value's drop-down list offers; nothing where it has none.
std::vector<DropdownOptionData> OptionsOf(const CustomInspectorValue& value);
/// As a recipe writes it.
std::string TextOf(const CustomInspectorValue& value);

} // namespace tarnwick
