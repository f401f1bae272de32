#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// Runs a program with these very arguments; no shell reads them. Throws std::runtime_error with what it said when it
/// fails.
void RunProgram(const std::vector<std::string>& words);

} // namespace tarnwick
