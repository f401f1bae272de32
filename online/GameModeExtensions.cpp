#include "online/GameModeExtensions.h"
#include "engine/world/App.h"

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
};
using Request = GameRequestType;
constexpr OnlineMode onlineModes[] = {
    {"Normal", GameMode::MultiplayerDuel, 2, Request::RandomDuel, Request::RandomDuel},
    {"DuelInvite", GameMode::MultiplayerDuel, 2, Request::DuelInviteCodeJoin, Request::DuelInviteCodeCreate},
    {"BattleRoyale", GameMode::BattleRoyale, 15, Request::RandomBattleRoyale, Request::RandomBattleRoyale},
    {"BattleRoyaleInvite", GameMode::BattleRoyale, 15, Request::BattleRoyaleInviteCodeJoin,
     Request::BattleRoyaleInviteCodeCreate},
    {"EndlessCoop", GameMode::EndlessCoop, 3, Request::RandomEndlessCoop, Request::RandomEndlessCoop},
    {"CoopInvite", GameMode::EndlessCoop, 5, Request::CoopInviteCodeJoin, Request::CoopInviteCodeCreate},
    {"CoopChallenge", GameMode::CoopChallenge, 3, Request::RandomCoopChallenge, Request::RandomCoopChallenge},
    {"CoopChallengeInvite", GameMode::CoopChallenge, 5, Request::CoopChallengeInviteJoin,
     Request::CoopChallengeInviteCreate},
};

const OnlineMode* onlineModeNamed(const std::string& gameModeString)
{
    const OnlineMode* found = std::ranges::find(
        onlineModes, GameModeExtensions::GetGameModeStringWithoutPlatform(gameModeString), &OnlineMode::Name);
    return found == std::end(onlineModes) ? nullptr : found;
}
} // namespace

std::string GameModeExtensions::GetGameModeStringWithoutPlatform(const std::string& gameModeString)
{
    return gameModeString.substr(0, gameModeString.find('_'));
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
    return mode && mode->First != mode->Last;
}

bool GameModeExtensions::Plays(const std::string& gameModeString, GameRequestType request)
{
    const OnlineMode* mode = onlineModeNamed(gameModeString);
    return mode && request >= mode->First && request <= mode->Last;
}

int GameModeExtensions::GetMaxPlayers(const std::string& gameModeString)
{
    const OnlineMode* mode = onlineModeNamed(gameModeString);
    return mode ? mode->MaxPlayers : 0;
}

} // namespace tarnwick
