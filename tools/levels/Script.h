#pragma once
#include "engine/base/Random.h"
#include <map>
#include <string>
#include <vector>

namespace tarnwick
{

/// One line of a recipe as its words, with the lines that are indented below it.
struct RecipeLine
{
    std::string File;
    int Number = 0;
    /// Quotes stay on them.
    std::vector<std::string> Words;
    std::vector<RecipeLine> Below;

    [[noreturn]] void Fail(const std::string& what) const;
};

/// The lines that are not indented. Throws DataError.
std::vector<RecipeLine> ReadRecipeLines(std::string_view text, const std::string& file);

/// What names stand for: numbers as their text, and any other value.
using RecipeNames = std::map<std::string, std::string, std::less<>>;

/// The value of a sum. Throws std::invalid_argument.
double Calculate(std::string_view sum, const RecipeNames& names, Random& chance);
/// A value without its quotes, or what its name stands for, or the one that `pick` chooses.
std::string Resolve(std::string_view value, const RecipeNames& names, Random& chance);

/// "; did you mean 'Block'?" for the nearest of them, or nothing when none is near.
std::string Suggestion(std::string_view word, const std::vector<std::string>& known);

} // namespace tarnwick
