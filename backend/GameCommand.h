#pragma once
#include <string>
#include <vector>

namespace tarnwick
{

/// Starts a program, not a shell: each word reaches it as it is. It has a session of its own and outlives this one.
/// Returns the number of its process, which is to be waited for. Throws std::runtime_error when it cannot be started.
int StartGameCommand(const std::vector<std::string>& words);

} // namespace tarnwick
