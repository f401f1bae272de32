#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

/// How a client looked for its match.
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

/// With whom it plays.
enum class Exclusivity : int
{
    XboxOnly = 1,
    PS4Only,
    SwitchOnly,
    PcOnly,
    CrossNetwork
};

/// What a client shows when it asks to join a server.
class ConnectProtocolToken : public Token
{
public:
    tarnwick::GameRequestType GameRequestType = tarnwick::GameRequestType::RandomDuel;
    tarnwick::Exclusivity Exclusivity = tarnwick::Exclusivity::CrossNetwork;
    std::string MatchMakingTicket;
    std::string ChallengeID;

    void Write(BitWriter& to) const override;
    void Read(BitReader& from) override;
};

} // namespace tarnwick
