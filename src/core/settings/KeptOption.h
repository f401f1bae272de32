#pragma once
#include <string>

namespace tarnwick
{

/// Returns the value of a command-line option ("--chat URL") and stores it in the preferences under `preference`.
/// Without the option, returns the stored value.
std::string KeptOption(const std::string& option, const std::string& preference);
/// The same for a network address. Removes trailing slashes, and returns an empty text for "none".
std::string KeptAddress(const std::string& option, const std::string& preference);

} // namespace tarnwick
