#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// Runs a program with exactly these arguments, without a shell. If it fails, throws std::runtime_error with its
/// output.
void RunProgram(const std::vector<std::string>& words);

} // namespace tarnwick
