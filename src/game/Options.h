#pragma once
#include <array>
#include <map>
#include <span>
#include <string>
#include <vector>

namespace tarnwick
{

/// A command-line option of a program.
struct ProgramOption
{
    std::string_view Name;
    /// A placeholder for the option's value. Empty if it takes none.
    std::string_view Value;
    std::string_view Meaning;
    /// The value must start with one of these, or be "none". Empty if any value is allowed.
    std::array<std::string_view, 2> Schemes{};
};
std::span<const ProgramOption> GameOptions();
/// The options of the program that hosts matches.
std::span<const ProgramOption> ServerOptions();

/// Returns the options by name, for AppSettings::Arguments. Both "--saves A" and "--saves=A" result in "saves" → "A".
/// Words like "-game_mode=duel" are left to the CommandLineArgumentParser. Throws std::invalid_argument, with a message
/// for the player, for anything else that is not an option, and for options with a missing or invalid value.
std::map<std::string, std::string> ReadOptions(const std::vector<std::string>& words,
                                               std::span<const ProgramOption> options = GameOptions());

/// Returns the text for --help.
std::string Usage(std::string_view program = "tarnwick", std::span<const ProgramOption> options = GameOptions());

/// Returns the name under which a game with these saves stores secrets in the player's keyring. Players with save
/// folders of their own do not find each other's secrets.
std::string KeyringName(const std::string& saves);

} // namespace tarnwick
