#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

/// Nobody sends one, but its id is the first and stays its own.
class BrassmothRoomProtocolToken : public Token
{
public:
    std::string VersionIdentifier;

    void Write(BitWriter& to) const override { to.Text(VersionIdentifier); }
    void Read(BitReader& from) override { VersionIdentifier = from.Text(); }
};

} // namespace tarnwick
