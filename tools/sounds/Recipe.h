#pragma once
#include <functional>
#include <string>
#include <vector>

namespace tarnwick
{

/// A sound as text: layers made of nothing but effects of sox, mixed, and shaped as a whole. docs/sound.md describes
/// the format.
struct Recipe
{
    using Words = std::vector<std::string>;
    struct Layer
    {
        float Volume = 1;
        float At = 0;
        Words Effects;
    };
    std::vector<Layer> Layers;
    Words Whole;
    /// Peak in decibels below the loudest possible.
    float Level = -1;
    /// So many seconds of the end are laid over the beginning, so that it repeats without a seam.
    float Fold = 0;
};

/// Throws std::runtime_error with the line for anything that is not in the format. `other` gives the text of a recipe
/// named by "like".
Recipe ReadRecipe(const std::string& text, const std::function<std::string(const std::string& name)>& other);

} // namespace tarnwick
