#pragma once
#include "flow/GameMode.h"
#include "net/schema/ConnectProtocolToken.h"
#include <string>

namespace tarnwick
{

/// The names by which matchmaking knows the online modes. What follows an underscore is a platform, and is not looked
/// at.
class GameModeExtensions
{
public:
    static std::string GetGameModeStringWithoutPlatform(const std::string& gameModeString);
    /// None, and an error in the log, for what names no mode.
    static GameMode GetGameMode(const std::string& gameModeString);
    /// Private games, which are joined by a code.
    static bool IsGameModeStringInvite(const std::string& gameModeString);
    /// Whether that is the game that such a request looks for.
    static bool Plays(const std::string& gameModeString, GameRequestType request);
    static int GetMaxPlayers(const std::string& gameModeString);
};

} // namespace tarnwick
