#pragma once
#include "level/document/LevelEditorLevelData.h"
#include "tools/levels/Keys.h"
#include "tools/levels/Library.h"
#include "tools/levels/Script.h"
#include <list>

namespace tarnwick
{

/// A value that a recipe gives to a field.
struct RecipeSetting
{
    /// `Field` is "Field" or "Class.Field".
    std::string Field, Value;
    const RecipeLine* Line = nullptr;
    /// The copies that contain the setting, outermost first. Names of wiring in it are looked up there.
    std::vector<int> Copies;
    /// True if an object has this setting. A setting that fits no object is reported as a mistake.
    bool HasFitted = false;
};

/// One thing, placed by the recipe.
struct LaidOutThing
{
    const Placeable* Thing = nullptr;
    const RecipeLine* Line = nullptr;
    /// Position of its foot.
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale;
    /// Outermost first. Later ones take precedence.
    std::vector<std::shared_ptr<RecipeSetting>> Settings;
    /// Settings whose values are names of sections.
    std::vector<RecipeSetting> Sections;
    /// Empty means all.
    std::vector<int> Difficulties;
    std::string Name;
    std::vector<int> Copies;
    /// Only for animations.
    std::vector<RecipeKey> Keys;
};

/// A recipe with all its groups and repetitions unfolded.
struct Layout
{
    /// The level without its objects.
    LevelEditorLevelData Level;
    std::vector<LaidOutThing> Things;
    std::vector<std::shared_ptr<RecipeSetting>> Settings;
    /// Owns the lines that the things and settings point to.
    std::list<std::vector<RecipeLine>> Files;
};

/// Throws DataError with file and line. Included parts are read from the current App's data.
Layout LayOut(std::string_view recipe, const std::string& file, const RecipeLibrary& library);

} // namespace tarnwick
