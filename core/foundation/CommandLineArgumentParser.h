#pragma once
#include <string>
#include <string_view>

namespace tarnwick::CommandLineArgumentParser
{

/// The value of "-name=value" among the program's arguments, up to a second "="; empty when there is none. The first
/// one counts.
std::string GetCommandLineArgWithEquals(std::string_view parameterName);

} // namespace tarnwick::CommandLineArgumentParser
