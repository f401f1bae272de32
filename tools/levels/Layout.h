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
    /// "Field" or "Class.Field".
    std::string Field, Value;
    const RecipeLine* Line = nullptr;
    /// The copies that it was said in, outermost first: where its names of wiring are looked for.
    std::vector<int> Copies;
    /// A setting that fits nothing is a mistake.
    bool HasFitted = false;
};

/// One thing where the recipe has put it.
struct LaidOutThing
{
    const Placeable* Thing = nullptr;
    const RecipeLine* Line = nullptr;
    /// Of its foot.
    Vector3 Position;
    Quaternion Rotation;
    Vector3 Scale;
    /// Outermost first; later ones win.
    std::vector<std::shared_ptr<RecipeSetting>> Settings;
    /// Their values are names of sections.
    std::vector<RecipeSetting> Sections;
    /// Empty for all.
    std::vector<int> Difficulties;
    std::string Name;
    std::vector<int> Copies;
    /// Of an animation.
    std::vector<RecipeKey> Keys;
};

/// A recipe with all its groups and repetitions unfolded.
struct Layout
{
    /// Without objects.
    LevelEditorLevelData Level;
    std::vector<LaidOutThing> Things;
    std::vector<std::shared_ptr<RecipeSetting>> Settings;
    /// What the lines above point into.
    std::list<std::vector<RecipeLine>> Files;
};

/// Throws DataError with file and line. Parts that it uses are read from the current App's data.
Layout LayOut(std::string_view recipe, const std::string& file, const RecipeLibrary& library);

} // namespace tarnwick
