#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

/// A sound as text: layers made of nothing but effects of sox, or of other recipes, mixed, and shaped as a whole.
/// docs/sound.md describes the format.
struct Recipe
{
    using Words = std::vector<std::string>;
    struct Layer
    {
        float Volume = 1;
        float At = 0;
        Words Effects;
        /// What the effects shape; none: they begin with silence.
        std::shared_ptr<const Recipe> Part;
    };
    std::vector<Layer> Layers;
    Words Whole;
    /// In decibels, compared with the usual loudness.
    float Level = 0;
    /// So many seconds of the end are laid over the beginning, so that it repeats without a seam.
    float Fold = 0;
    /// How many are made of it, each a little different.
    int Takes = 1;
};

/// Throws std::runtime_error with the line for anything that is not in the format. `other` gives the text of a recipe
/// named by "like" or "part".
Recipe ReadRecipe(const std::string& text, const std::function<std::string(const std::string& name)>& other);

/// Whether a word is the name of an effect.
bool IsEffect(const std::string& word);

} // namespace tarnwick
