#pragma once
#include <string>

namespace tarnwick
{

/// What the command line says ("--chat URL"), which is kept under a name of the preferences; without that, what was
/// kept before.
std::string KeptOption(const std::string& option, const std::string& preference);
/// The same for a place in a network: without slashes at its end, and empty for "none".
std::string KeptAddress(const std::string& option, const std::string& preference);

} // namespace tarnwick
