#pragma once
#include "net/schema/GameMode.h"
#include <algorithm>
#include <iterator>
#include <string_view>

namespace tarnwick
{

/// How a client looked for its match. The numbers travel.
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

/// The names by which matchmaking knows the online modes: the public ones, and those of private games, which are joined
/// by a code.
namespace GameModeStrings
{
inline constexpr std::string_view Normal = "Normal", DuelInvite = "DuelInvite", BattleRoyale = "BattleRoyale",
                                  BattleRoyaleInvite = "BattleRoyaleInvite", EndlessCoop = "EndlessCoop",
                                  CoopInvite = "CoopInvite", CoopChallenge = "CoopChallenge",
                                  CoopChallengeInvite = "CoopChallengeInvite";
}

/// An online mode as matchmaking knows it. The game, its servers and the backend all read the one table below.
struct OnlineMode
{
    std::string_view Name;
    tarnwick::GameMode GameMode;
    int MaxPlayers;
    /// The requests that lead to it: a single one to a public game; to a private game, joining it and creating it.
    GameRequestType FirstRequest, LastRequest;
    /// Whether players who have blocked one another are kept apart.
    bool IsBlockingEnabled = false;

    /// A private game, which is joined by a code.
    constexpr bool IsInvite() const { return FirstRequest != LastRequest; }

    /// Null for an unknown name. An underscore and what follows it name a platform, and are ignored.
    static constexpr const OnlineMode* Named(std::string_view gameModeString);
    static constexpr const OnlineMode* Of(GameRequestType request);
    /// Its public or its private games; null for a mode that is not online.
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
