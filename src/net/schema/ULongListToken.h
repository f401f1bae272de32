#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

class ULongListToken : public Token
{
public:
    std::vector<uint64_t> LongList;

    ULongListToken() = default;
    explicit ULongListToken(std::vector<uint64_t> longList) : LongList(std::move(longList)) {}
    void Write(BitWriter& to) const override;
    void Read(BitReader& from) override;
};

} // namespace tarnwick
