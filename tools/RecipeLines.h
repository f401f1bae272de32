#pragma once
#include "engine/base/Colour.h"
#include "engine/base/Files.h"
#include <sstream>

// Recipes of pictures are lines of words: an instruction and its arguments. "//" begins a comment.
namespace tarnwick
{

/// Calls follow(instruction, words) for each line. If it throws, the error is reported with the line's position.
template <class Follow>
void FollowRecipe(const std::string& file, Follow follow)
{
    std::istringstream lines(Files::ReadText(file));
    int number = 0;
    for (std::string line; std::getline(lines, line);)
    {
        ++number;
        std::istringstream words(line.substr(0, line.find("//")));
        try
        {
            if (std::string instruction; words >> instruction)
                follow(instruction, words);
        }
        catch (const std::exception& error)
        {
            throw std::runtime_error(file + ":" + std::to_string(number) + ": " + error.what());
        }
    }
}

template <class T>
T NextWord(std::istream& words)
{
    T value{};
    if (!(words >> value))
        throw std::runtime_error("a word or number is missing");
    return value;
}

inline Colour NextColour(std::istream& words)
{
    Colour colour;
    if (!Colour::FromHex(NextWord<std::string>(words), colour))
        throw std::runtime_error("that is not a colour");
    return colour;
}

} // namespace tarnwick
