/*
 * The searched prefix includes the "=", so "port" does not match "-portable=1"; "-port=80" is
 * split into "-port" and "80", and the second piece is returned.
 */
#include "core/foundation/CommandLineArgumentParser.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"

namespace tarnwick
{

std::string CommandLineArgumentParser::GetCommandLineArgWithEquals(std::string_view parameterName)
{
    std::string start = "-" + std::string(parameterName) + "=";
    for (const std::string& argument : App::Current().Settings.CommandLine)
        if (argument.starts_with(start))
            return Split(argument, '=')[1];
    return {};
}

} // namespace tarnwick
