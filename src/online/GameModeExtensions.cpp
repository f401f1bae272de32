/*
 * Answers questions about online modes by looking up their OnlineMode entry by name, by GameMode
 * or by GameRequestType. A lookup can return null for an unknown mode, so the methods check before
 * they read from the entry. Depending on the method, an unknown mode then gives a neutral value
 * such as false, 0 or an empty text, a logged error, or an exception.
 */
#include "online/GameModeExtensions.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"
#include "online/GameRequest.h"

namespace tarnwick
{

std::string GameModeExtensions::GetGameModeStringWithoutPlatform(const std::string& gameModeString)
{
    // Without an underscore, find returns npos and substr keeps the whole name: "Duel_X" becomes
    // "Duel", and "Duel" stays as it is.
    return gameModeString.substr(0, gameModeString.find('_'));
}

std::string GameModeExtensions::GetGameModeString(GameMode gameMode)
{
    const OnlineMode* mode = OnlineMode::Of(gameMode, false);
    return std::string(mode ? mode->Name : "");
}

std::string GameModeExtensions::GetGameModeStringWithPlatform(GameMode gameMode)
{
    const std::string name = GetGameModeString(gameMode);
    // A missing name stays empty, so that callers can still recognise it even if there is a
    // platform part to add.
    return name.empty() ? name : name + std::string(CurrentPlatformSufix);
}

GameMode GameModeExtensions::GetGameMode(const std::string& gameModeString)
{
    if (const OnlineMode* mode = OnlineMode::Named(gameModeString))
        return mode->GameMode;
    TheLog().Error("Invalid game mode string: " + GetGameModeStringWithoutPlatform(gameModeString) +
                   " (unstripped: " + gameModeString + ")");
    return GameMode::None;
}

bool GameModeExtensions::IsGameModeStringInvite(const std::string& gameModeString)
{
    const OnlineMode* mode = OnlineMode::Named(gameModeString);
    return mode && mode->IsInvite();
}

bool GameModeExtensions::IsBlockingEnabledForGameMode(const std::string& gameModeString)
{
    const OnlineMode* mode = OnlineMode::Named(gameModeString);
    return mode && mode->IsBlockingEnabled;
}

bool GameModeExtensions::Plays(const std::string& gameModeString, GameRequestType request)
{
    const OnlineMode* mode = OnlineMode::Named(gameModeString);
    // Compares the entries themselves, so both lookups have to lead to the same one. Without the
    // null check, an unknown name and an invalid request would count as a match.
    return mode && mode == OnlineMode::Of(request);
}

int GameModeExtensions::GetMaxPlayers(const std::string& gameModeString)
{
    const OnlineMode* mode = OnlineMode::Named(gameModeString);
    return mode ? mode->MaxPlayers : 0;
}

// --- Requests ---

bool GameRequestTypeExtensions::IsJoiningMatch(GameRequestType gameRequestType)
{
    const OnlineMode* mode = OnlineMode::Of(gameRequestType);
    // For a private mode, FirstRequest is the one that joins a game and LastRequest the one that
    // creates it. Public modes are ruled out first, because they have a FirstRequest as well.
    return mode && mode->IsInvite() && gameRequestType == mode->FirstRequest;
}

bool GameRequestTypeExtensions::IsCreatingMatch(GameRequestType gameRequestType)
{
    const OnlineMode* mode = OnlineMode::Of(gameRequestType);
    return mode && mode->IsInvite() && gameRequestType == mode->LastRequest;
}

bool GameRequestTypeExtensions::IsPrivateMatch(GameRequestType gameRequestType)
{
    const OnlineMode* mode = OnlineMode::Of(gameRequestType);
    return mode && mode->IsInvite();
}

std::string GameRequestTypeExtensions::GetGameModeStringFromGameRequest(GameRequestType gameRequestType,
                                                                        GameRequestCategory category)
{
    const OnlineMode* mode = OnlineMode::Of(gameRequestType);
    if (!mode)
    {
        TheLog().Error(Format("Invalid GameRequestType: {0}", static_cast<int>(gameRequestType)));
        return {};
    }
    const GameRequestCategory own = IsJoiningMatch(gameRequestType)    ? GameRequestCategory::CodeJoin
                                    : IsCreatingMatch(gameRequestType) ? GameRequestCategory::CodeCreate
                                                                       : GameRequestCategory::Default;
    // The categories are bits. A request that joins by code has the value 2, so Any (7 & 2 = 2)
    // returns its name and Default (1 & 2 = 0) an empty text.
    const bool isWanted = (static_cast<int>(category) & static_cast<int>(own)) != 0;
    return std::string(isWanted ? mode->Name : "");
}

std::string GameRequestTypeExtensions::GetGameModeStringFromGameRequest(const GameRequest& request,
                                                                        GameRequestCategory category)
{
    return GetGameModeStringFromGameRequest(request.GameType, category);
}

GameMode GameRequestTypeExtensions::GetGameMode(GameRequestType gameRequestType)
{
    if (const OnlineMode* mode = OnlineMode::Of(gameRequestType))
        return mode->GameMode;
    throw std::invalid_argument("Unknown current game type");
}

GameRequestType GameRequestTypeExtensions::GetGameRequestTypeFromGameModeString(const std::string& gameModeString)
{
    // A private mode has separate requests for joining and creating, so its name does not settle
    // which one is meant and is refused like an unknown name.
    if (const OnlineMode* mode = OnlineMode::Named(gameModeString); mode && !mode->IsInvite())
        return mode->FirstRequest;
    throw std::invalid_argument("GetPublicGameRequestType called for unknown game type: " + gameModeString);
}

int GameRequestTypeExtensions::GetMaxPlayers(GameRequestType gameRequestType)
{
    const OnlineMode* mode = OnlineMode::Of(gameRequestType);
    return mode ? mode->MaxPlayers : 4;
}

} // namespace tarnwick
