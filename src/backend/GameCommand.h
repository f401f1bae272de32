#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// Starts a program without a shell, so each word is passed on unchanged. The program has its own session and can
/// outlive this one. Returns the process id, which the caller must wait for. Throws std::runtime_error if the program
/// cannot be started.
int StartGameCommand(const std::vector<std::string>& words);

} // namespace tarnwick
