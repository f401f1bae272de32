#pragma once
#include "engine/base/Random.h"
#include <map>
#include <string>
#include <vector>

namespace tarnwick
{

/// One line of a recipe, split into words, with the lines indented below it.
struct RecipeLine
{
    std::string File;
    int Number = 0;
    /// Quoted words keep their quotes.
    std::vector<std::string> Words;
    std::vector<RecipeLine> Below;

    [[noreturn]] void Fail(const std::string& what) const;
};

/// Returns the lines that are not indented. Throws DataError.
std::vector<RecipeLine> ReadRecipeLines(std::string_view text, const std::string& file);

/// Values by name. Numbers are stored as text, like any other value.
using RecipeNames = std::map<std::string, std::string, std::less<>>;

/// Returns the value of an expression. Throws std::invalid_argument.
double Calculate(std::string_view sum, const RecipeNames& names, Random& chance);
/// Returns the value without its quotes, or the value of the name, or the one that `pick` chooses.
std::string Resolve(std::string_view value, const RecipeNames& names, Random& chance);

/// Returns "; did you mean 'Block'?" for the closest known word, or an empty text if none is close.
std::string Suggestion(std::string_view word, const std::vector<std::string>& known);

} // namespace tarnwick
