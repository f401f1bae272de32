#pragma once
#include <array>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

/// What a program understands on its command line.
struct ProgramOption
{
    std::string_view Name;
    /// Empty for one that takes none.
    std::string_view Value;
    std::string_view Meaning;
    /// Its value begins with one of these, unless it is "none". Empty where it may be anything.
    std::array<std::string_view, 2> Schemes{};
};
std::span<const ProgramOption> GameOptions();
/// Of the program that serves matches.
std::span<const ProgramOption> ServerOptions();

/// The options by name, for AppSettings::Arguments: "--saves A" and "--saves=A" both read as "saves" → "A". Words like
/// "-game_mode=duel" are left to the CommandLineArgumentParser. Anything else that is no option, and an option without
/// its value or with one that cannot be right, is thrown as a std::invalid_argument that tells the player what is
/// wrong.
std::map<std::string, std::string> ReadOptions(const std::vector<std::string>& words,
                                               std::span<const ProgramOption> options = GameOptions());

/// What --help prints.
std::string Usage(std::string_view program = "tarnwick", std::span<const ProgramOption> options = GameOptions());

} // namespace tarnwick
