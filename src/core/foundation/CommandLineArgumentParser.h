#pragma once
#include <string>
#include <string_view>

namespace tarnwick::CommandLineArgumentParser
{

/// Returns the value of the program argument "-name=value", up to a second "=". Empty if there is no such argument; if
/// there are several, the first one counts.
std::string GetCommandLineArgWithEquals(std::string_view parameterName);

} // namespace tarnwick::CommandLineArgumentParser
