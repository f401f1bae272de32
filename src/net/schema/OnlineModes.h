#pragma once
#include "net/schema/GameMode.h"
#include <algorithm>
#include <iterator>
#include <string_view>

namespace tarnwick
{

/// The ways in which a client can look for a match. The values are sent over the network.
enum class GameRequestType : int
{
    RandomDuel,
    DuelInviteCodeJoin,
    DuelInviteCodeCreate,
    RandomBattleRoyale,
    BattleRoyaleInviteCodeJoin,
    BattleRoyaleInviteCodeCreate,
    RandomEndlessCoop,
    CoopInviteCodeJoin,
    CoopInviteCodeCreate,
    RandomCoopChallenge,
    CoopChallengeInviteJoin,
    CoopChallengeInviteCreate
};

/// The names that matchmaking uses for the online modes. Games with "Invite" in their name are private, and are joined
/// by a code.
namespace GameModeStrings
{
inline constexpr std::string_view Normal = "Normal", DuelInvite = "DuelInvite", BattleRoyale = "BattleRoyale",
                                  BattleRoyaleInvite = "BattleRoyaleInvite", EndlessCoop = "EndlessCoop",
                                  CoopInvite = "CoopInvite", CoopChallenge = "CoopChallenge",
                                  CoopChallengeInvite = "CoopChallengeInvite";
}

/// The properties of an online mode in matchmaking. The game, its servers and the backend all use the table below.
struct OnlineMode
{
    std::string_view Name;
    tarnwick::GameMode GameMode;
    int MaxPlayers;
    /// The requests for this mode. A public mode has a single one. A private mode has one to join a game and one to
    /// create a game.
    GameRequestType FirstRequest, LastRequest;
    /// True if players who have blocked each other are kept apart.
    bool IsBlockingEnabled = false;

    /// True for private games, which are joined by a code.
    constexpr bool IsInvite() const { return FirstRequest != LastRequest; }

    /// Returns null for an unknown name. An underscore and everything after it name a platform, and are ignored.
    static constexpr const OnlineMode* Named(std::string_view gameModeString);
    static constexpr const OnlineMode* Of(GameRequestType request);
    /// Returns the mode's private or public variant. Null if the mode is not online.
    static constexpr const OnlineMode* Of(tarnwick::GameMode gameMode, bool isInvite);
};

inline constexpr OnlineMode OnlineModes[] = {
    {GameModeStrings::Normal, GameMode::MultiplayerDuel, 2, GameRequestType::RandomDuel, GameRequestType::RandomDuel},
    {GameModeStrings::DuelInvite, GameMode::MultiplayerDuel, 2, GameRequestType::DuelInviteCodeJoin,
     GameRequestType::DuelInviteCodeCreate},
    {GameModeStrings::BattleRoyale, GameMode::BattleRoyale, 15, GameRequestType::RandomBattleRoyale,
     GameRequestType::RandomBattleRoyale},
    {GameModeStrings::BattleRoyaleInvite, GameMode::BattleRoyale, 15, GameRequestType::BattleRoyaleInviteCodeJoin,
     GameRequestType::BattleRoyaleInviteCodeCreate},
    {GameModeStrings::EndlessCoop, GameMode::EndlessCoop, 3, GameRequestType::RandomEndlessCoop,
     GameRequestType::RandomEndlessCoop, true},
    {GameModeStrings::CoopInvite, GameMode::EndlessCoop, 5, GameRequestType::CoopInviteCodeJoin,
     GameRequestType::CoopInviteCodeCreate},
    {GameModeStrings::CoopChallenge, GameMode::CoopChallenge, 3, GameRequestType::RandomCoopChallenge,
     GameRequestType::RandomCoopChallenge, true},
    {GameModeStrings::CoopChallengeInvite, GameMode::CoopChallenge, 5, GameRequestType::CoopChallengeInviteJoin,
     GameRequestType::CoopChallengeInviteCreate},
};

constexpr const OnlineMode* OnlineMode::Named(std::string_view gameModeString)
{
    const OnlineMode* found =
        std::ranges::find(OnlineModes, gameModeString.substr(0, gameModeString.find('_')), &OnlineMode::Name);
    return found == std::end(OnlineModes) ? nullptr : found;
}

constexpr const OnlineMode* OnlineMode::Of(GameRequestType request)
{
    const OnlineMode* found =
        std::ranges::find_if(OnlineModes, [=](const OnlineMode& mode)
                             { return request >= mode.FirstRequest && request <= mode.LastRequest; });
    return found == std::end(OnlineModes) ? nullptr : found;
}

constexpr const OnlineMode* OnlineMode::Of(tarnwick::GameMode gameMode, bool isInvite)
{
    const OnlineMode* found = std::ranges::find_if(
        OnlineModes, [=](const OnlineMode& mode) { return mode.GameMode == gameMode && mode.IsInvite() == isInvite; });
    return found == std::end(OnlineModes) ? nullptr : found;
}

} // namespace tarnwick
