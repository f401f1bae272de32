#pragma once
#include <map>
#include <string>
#include <vector>

namespace tarnwick
{

/// The program's options by name, for AppSettings::Arguments: "--saves A" and "--saves=A" both read as "saves" → "A".
/// Words like "-game_mode=duel" are left to the CommandLineArgumentParser. Anything else that is no option, and an
/// option without its value, is thrown as a std::invalid_argument that tells the player what is wrong.
std::map<std::string, std::string> ReadOptions(const std::vector<std::string>& words);

/// What --help prints.
std::string Usage();

} // namespace tarnwick
