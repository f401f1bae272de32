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

    /// The box that `size` measures: a block's body, otherwise the boxes on its root, otherwise its mesh.
    Bounds Box() const;
    /// The offset from its origin to the point that `at` places. For things with their origin in a corner, that is the
    /// middle of the underside.
    Vector3 Foot() const;
    /// The surface of a prop at its default size. Empty for anything else.
    const Facets& Surface() const;
    /// Returns new values, as a placed copy would list them. Setting their `Value` does not change the template.
    CustomInspectorValues Values() const;
    /// Names of the methods that animations can call.
    std::vector<std::string> Calls() const;

private:
    mutable std::optional<Facets> _surface;
};

/// All templates of the library's folder, by file name.
class RecipeLibrary
{
public:
    /// Loads the game's own data. Throws std::runtime_error if two templates have the same name.
    RecipeLibrary();
    /// Loads only some folders of the library, from all the data of the current App.
    explicit RecipeLibrary(const std::vector<std::string>& folders);

    const Placeable* Find(const std::string& name) const;
    std::vector<std::string> Names() const;
    /// Sorted by path.
    LevelObjectsLibraryManager::Entries Entries() const;

private:
    void add(const std::filesystem::path& root, const std::string& folder);

    std::map<std::string, Placeable> _byName;
};

/// Returns the options of a value's drop-down list. Empty if it has none.
std::vector<DropdownOptionData> OptionsOf(const CustomInspectorValue& value);
/// Returns the value as a recipe writes it.
std::string TextOf(const CustomInspectorValue& value);

} // namespace tarnwick
