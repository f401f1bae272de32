#pragma once
#include "engine/session/Token.h"
#include "net/schema/OnlineModes.h"

namespace tarnwick
{

/// The players that a client can play with, by platform.
enum class Exclusivity : int
{
    XboxOnly = 1,
    PS4Only,
    SwitchOnly,
    PcOnly,
    CrossNetwork
};

/// Sent by a client when it asks to join a server.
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
