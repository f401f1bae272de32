#include "online/GameModeExtensions.h"
#include "engine/base/Text.h"
#include "engine/world/App.h"
#include "online/GameRequest.h"

namespace tarnwick
{

namespace
{
struct OnlineMode
{
    std::string_view Name;
    tarnwick::GameMode GameMode;
    int MaxPlayers;
    /// Of the requests that lead to it.
    GameRequestType First, Last;

    bool IsInvite() const { return First != Last; }
};
using Request = GameRequestType;
constexpr OnlineMode onlineModes[] = {
    {GameModeStrings::Normal, GameMode::MultiplayerDuel, 2, Request::RandomDuel, Request::RandomDuel},
    {GameModeStrings::DuelInvite, GameMode::MultiplayerDuel, 2, Request::DuelInviteCodeJoin,
     Request::DuelInviteCodeCreate},
    {GameModeStrings::BattleRoyale, GameMode::BattleRoyale, 15, Request::RandomBattleRoyale,
     Request::RandomBattleRoyale},
    {GameModeStrings::BattleRoyaleInvite, GameMode::BattleRoyale, 15, Request::BattleRoyaleInviteCodeJoin,
     Request::BattleRoyaleInviteCodeCreate},
    {GameModeStrings::EndlessCoop, GameMode::EndlessCoop, 3, Request::RandomEndlessCoop, Request::RandomEndlessCoop},
    {GameModeStrings::CoopInvite, GameMode::EndlessCoop, 5, Request::CoopInviteCodeJoin, Request::CoopInviteCodeCreate},
    {GameModeStrings::CoopChallenge, GameMode::CoopChallenge, 3, Request::RandomCoopChallenge,
     Request::RandomCoopChallenge},
    {GameModeStrings::CoopChallengeInvite, GameMode::CoopChallenge, 5, Request::CoopChallengeInviteJoin,
     Request::CoopChallengeInviteCreate},
};

template <class Condition>
const OnlineMode* onlineModeThat(Condition condition)
{
    const OnlineMode* found = std::ranges::find_if(onlineModes, condition);
    return found == std::end(onlineModes) ? nullptr : found;
}

const OnlineMode* onlineModeNamed(const std::string& gameModeString)
{
    const std::string name = GameModeExtensions::GetGameModeStringWithoutPlatform(gameModeString);
    return onlineModeThat([&](const OnlineMode& mode) { return mode.Name == name; });
}

const OnlineMode* onlineModeOf(GameRequestType request)
{
    return onlineModeThat([&](const OnlineMode& mode) { return request >= mode.First && request <= mode.Last; });
}
} // namespace

std::string GameModeExtensions::GetGameModeStringWithoutPlatform(const std::string& gameModeString)
{
    return gameModeString.substr(0, gameModeString.find('_'));
}

std::string GameModeExtensions::GetGameModeString(GameMode gameMode)
{
    const OnlineMode* mode =
        onlineModeThat([&](const OnlineMode& each) { return each.GameMode == gameMode && !each.IsInvite(); });
    return std::string(mode ? mode->Name : "");
}

std::string GameModeExtensions::GetGameModeStringWithPlatform(GameMode gameMode)
{
    const std::string name = GetGameModeString(gameMode);
    return name.empty() ? name : name + std::string(CurrentPlatformSufix);
}

GameMode GameModeExtensions::GetGameMode(const std::string& gameModeString)
{
    if (const OnlineMode* mode = onlineModeNamed(gameModeString))
        return mode->GameMode;
    TheLog().Error("Invalid game mode string: " + GetGameModeStringWithoutPlatform(gameModeString) +
                   " (unstripped: " + gameModeString + ")");
    return GameMode::None;
}

bool GameModeExtensions::IsGameModeStringInvite(const std::string& gameModeString)
{
    const OnlineMode* mode = onlineModeNamed(gameModeString);
    return mode && mode->IsInvite();
}

bool GameModeExtensions::IsBlockingEnabledForGameMode(const std::string& gameModeString)
{
    const std::string name = GetGameModeStringWithoutPlatform(gameModeString);
    return name == GameModeStrings::EndlessCoop || name == GameModeStrings::CoopChallenge;
}

bool GameModeExtensions::Plays(const std::string& gameModeString, GameRequestType request)
{
    const OnlineMode* mode = onlineModeNamed(gameModeString);
    return mode && mode == onlineModeOf(request);
}

int GameModeExtensions::GetMaxPlayers(const std::string& gameModeString)
{
    const OnlineMode* mode = onlineModeNamed(gameModeString);
    return mode ? mode->MaxPlayers : 0;
}

// --- Requests ---

bool GameRequestTypeExtensions::IsJoiningMatch(GameRequestType gameRequestType)
{
    const OnlineMode* mode = onlineModeOf(gameRequestType);
    return mode && mode->IsInvite() && gameRequestType == mode->First;
}

bool GameRequestTypeExtensions::IsCreatingMatch(GameRequestType gameRequestType)
{
    const OnlineMode* mode = onlineModeOf(gameRequestType);
    return mode && mode->IsInvite() && gameRequestType == mode->Last;
}

bool GameRequestTypeExtensions::IsPrivateMatch(GameRequestType gameRequestType)
{
    const OnlineMode* mode = onlineModeOf(gameRequestType);
    return mode && mode->IsInvite();
}

std::string GameRequestTypeExtensions::GetGameModeStringFromGameRequest(GameRequestType gameRequestType,
                                                                        GameRequestCategory category)
{
    const OnlineMode* mode = onlineModeOf(gameRequestType);
    if (!mode)
    {
        TheLog().Error(Format("Invalid GameRequestType: {0}", static_cast<int>(gameRequestType)));
        return {};
    }
    const GameRequestCategory own = IsJoiningMatch(gameRequestType)    ? GameRequestCategory::CodeJoin
                                    : IsCreatingMatch(gameRequestType) ? GameRequestCategory::CodeCreate
                                                                       : GameRequestCategory::Default;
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
    if (const OnlineMode* mode = onlineModeOf(gameRequestType))
        return mode->GameMode;
    throw std::invalid_argument("Unknown current game type");
}

GameRequestType GameRequestTypeExtensions::GetGameRequestTypeFromGameModeString(const std::string& gameModeString)
{
    if (const OnlineMode* mode = onlineModeNamed(gameModeString); mode && !mode->IsInvite())
        return mode->First;
    throw std::invalid_argument("GetPublicGameRequestType called for unknown game type: " + gameModeString);
}

int GameRequestTypeExtensions::GetMaxPlayers(GameRequestType gameRequestType)
{
    const OnlineMode* mode = onlineModeOf(gameRequestType);
    return mode ? mode->MaxPlayers : 4;
}

} // namespace tarnwick
