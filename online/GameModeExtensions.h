#pragma once
#include "net/schema/OnlineModes.h"
#include <string>

namespace tarnwick
{

class GameRequest;

/// Questions about the names of the online modes (GameModeStrings). What follows an underscore in such a name is a
/// platform, and is not looked at.
class GameModeExtensions
{
public:
    /// What this game adds to the names.
    static constexpr std::string_view CurrentPlatformSufix = "";

    static std::string GetGameModeStringWithoutPlatform(const std::string& gameModeString);
    /// Of public games; empty for a mode that is not online.
    static std::string GetGameModeString(GameMode gameMode);
    static std::string GetGameModeStringWithPlatform(GameMode gameMode);
    /// None, and an error in the log, for what names no mode.
    static GameMode GetGameMode(const std::string& gameModeString);
    /// Private games, which are joined by a code.
    static bool IsGameModeStringInvite(const std::string& gameModeString);
    /// Whether players who have blocked one another are kept apart there.
    static bool IsBlockingEnabledForGameMode(const std::string& gameModeString);
    /// Whether that is the game that such a request looks for.
    static bool Plays(const std::string& gameModeString, GameRequestType request);
    static int GetMaxPlayers(const std::string& gameModeString);
};

/// In what way a request looks for a game. Values combine.
enum class GameRequestCategory : int
{
    None = 0,
    Default = 1, ///< any public one
    CodeJoin = 2,
    CodeCreate = 4,
    Any = 7
};

class GameRequestTypeExtensions
{
public:
    static bool IsJoiningMatch(GameRequestType gameRequestType);
    static bool IsCreatingMatch(GameRequestType gameRequestType);
    /// Either of the two.
    static bool IsPrivateMatch(GameRequestType gameRequestType);
    /// Empty when its category is none of `category`; also, with an error in the log, for no kind of request.
    static std::string GetGameModeStringFromGameRequest(GameRequestType gameRequestType, GameRequestCategory category);
    static std::string GetGameModeStringFromGameRequest(const GameRequest& request, GameRequestCategory category);
    /// Throws std::invalid_argument for no kind of request.
    static GameMode GetGameMode(GameRequestType gameRequestType);
    /// The random request for a public game; throws std::invalid_argument for any other name.
    static GameRequestType GetGameRequestTypeFromGameModeString(const std::string& gameModeString);
    /// 4 for no kind of request.
    static int GetMaxPlayers(GameRequestType gameRequestType);
};

} // namespace tarnwick
