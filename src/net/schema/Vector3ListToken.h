#pragma once
#include "engine/session/Token.h"

namespace tarnwick
{

class Vector3ListToken : public Token
{
public:
    std::vector<Vector3> VectorList;

    Vector3ListToken() = default;
    explicit Vector3ListToken(std::vector<Vector3> vectorList) : VectorList(std::move(vectorList)) {}
    void Write(BitWriter& to) const override;
    void Read(BitReader& from) override;
};

} // namespace tarnwick
