#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

/// Not used. It remains here so that the ids of the other tokens stay the same.
class BrassmothRoomProtocolToken : public Token
{
public:
    std::string VersionIdentifier;

    void Write(BitWriter& to) const override { to.Text(VersionIdentifier); }
    void Read(BitReader& from) override { VersionIdentifier = from.Text(); }
};

} // namespace tarnwick
