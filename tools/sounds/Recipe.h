#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace tarnwick
{

/// A sound as text: layers that consist only of sox effects or of other recipes, mixed, and then processed as a whole.
/// docs/sound.md describes the format.
struct Recipe
{
    using Words = std::vector<std::string>;
    struct Layer
    {
        float Volume = 1;
        float At = 0;
        Words Effects;
        /// The sound that the effects process. If null, they start with silence.
        std::shared_ptr<const Recipe> Part;
    };
    std::vector<Layer> Layers;
    Words Whole;
    /// In decibels, relative to the usual loudness.
    float Level = 0;
    /// Seconds of the end that are mixed into the beginning, so that the sound loops without a seam.
    float Fold = 0;
    /// How many versions are made, each slightly different.
    int Takes = 1;
};

/// Throws std::runtime_error with the line for anything that the format does not allow. `other` returns the text of a
/// recipe named by "like" or "part".
Recipe ReadRecipe(const std::string& text, const std::function<std::string(const std::string& name)>& other);

/// True if the word is the name of an effect.
bool IsEffect(const std::string& word);

} // namespace tarnwick
