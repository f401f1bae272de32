#pragma once
#include "net/schema/OnlineModes.h"
#include <string>

namespace tarnwick
{

class GameRequest;

/// Functions for the names of the online modes (GameModeStrings). An underscore in such a name and everything after it
/// name a platform, and are ignored.
class GameModeExtensions
{
public:
    /// The platform's part, which this game adds to the names.
    static constexpr std::string_view CurrentPlatformSufix = "";

    static std::string GetGameModeStringWithoutPlatform(const std::string& gameModeString);
    /// Returns the name of the mode's public games. Empty if the mode is not online.
    static std::string GetGameModeString(GameMode gameMode);
    static std::string GetGameModeStringWithPlatform(GameMode gameMode);
    /// Returns None and logs an error if there is no mode of that name.
    static GameMode GetGameMode(const std::string& gameModeString);
    /// True for private games, which are joined by a code.
    static bool IsGameModeStringInvite(const std::string& gameModeString);
    /// True if players who have blocked each other are kept apart in this mode.
    static bool IsBlockingEnabledForGameMode(const std::string& gameModeString);
    /// True if that request looks for games of this name.
    static bool Plays(const std::string& gameModeString, GameRequestType request);
    static int GetMaxPlayers(const std::string& gameModeString);
};

/// The ways in which a request can look for a game. Values can be combined.
enum class GameRequestCategory : int
{
    None = 0,
    Default = 1, ///< any public game
    CodeJoin = 2,
    CodeCreate = 4,
    Any = 7
};

class GameRequestTypeExtensions
{
public:
    static bool IsJoiningMatch(GameRequestType gameRequestType);
    static bool IsCreatingMatch(GameRequestType gameRequestType);
    /// True for joining and for creating one.
    static bool IsPrivateMatch(GameRequestType gameRequestType);
    /// Returns an empty text if the request's category is not in `category`. Also if the type is invalid, which is
    /// logged as an error.
    static std::string GetGameModeStringFromGameRequest(GameRequestType gameRequestType, GameRequestCategory category);
    static std::string GetGameModeStringFromGameRequest(const GameRequest& request, GameRequestCategory category);
    /// Throws std::invalid_argument if the type is invalid.
    static GameMode GetGameMode(GameRequestType gameRequestType);
    /// Returns the request for a random game of a public mode. Throws std::invalid_argument for any other name.
    static GameRequestType GetGameRequestTypeFromGameModeString(const std::string& gameModeString);
    /// Returns 4 if the type is invalid.
    static int GetMaxPlayers(GameRequestType gameRequestType);
};

} // namespace tarnwick
