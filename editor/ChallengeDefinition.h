#pragma once
#include <string>

namespace tarnwick
{

/// What a challenge asks for.
class ChallengeDefinition
{
public:
    std::string ChallengeID;
    /// In place of a list of its own.
    bool UseEndlessLevels = false;
};

} // namespace tarnwick
