#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

class ByteArrayProtocolToken : public Token
{
public:
    std::vector<uint8_t> ByteArray;

    ByteArrayProtocolToken() = default;
    explicit ByteArrayProtocolToken(std::vector<uint8_t> byteArray) : ByteArray(std::move(byteArray)) {}
    void Write(BitWriter& to) const override;
    void Read(BitReader& from) override;
};

} // namespace tarnwick
