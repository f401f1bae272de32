#pragma once
#include "core/foundation/Unfinished.h"
#include "flow/GameMode.h"
#include <string>

namespace tarnwick
{

/// The names by which matchmaking knows the online modes.
class GameModeExtensions
{
public:
    static GameMode GetGameMode(const std::string& /*gameModeString*/)
    {
        NotYet();
        return GameMode::None;
    }
};

} // namespace tarnwick
