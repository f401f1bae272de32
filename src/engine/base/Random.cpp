#include "engine/base/Random.h"

namespace tarnwick
{

// A permuted congruential generator. A multiplication steps the 64 bits of state. The result is made of its high bits,
// rotated.

void Random::Seed(uint64_t seed)
{
    _state = 0;
    Bits();
    _state += seed;
    Bits();
}

uint32_t Random::Bits()
{
    uint64_t old = _state;
    _state = old * 6364136223846793005u + 1442695040888963407u;
    uint32_t mixed = static_cast<uint32_t>((old >> 18 ^ old) >> 27);
    uint32_t turn = static_cast<uint32_t>(old >> 59);
    return mixed >> turn | mixed << (-turn & 31);
}

int Random::Int(int from, int end)
{
    if (end <= from)
        return from;
    uint64_t span = static_cast<uint64_t>(int64_t(end) - from);
    return static_cast<int>(from + static_cast<int64_t>(Bits() * span >> 32));
}

Vector3 Random::Vector(const Vector3& from, const Vector3& to)
{
    float x = Float(from.X, to.X), y = Float(from.Y, to.Y), z = Float(from.Z, to.Z);
    return {x, y, z};
}

Vector3 Random::InUnitSphere()
{
    for (;;)
    {
        Vector3 point = Vector(-Vector3::One(), Vector3::One());
        if (point.SquaredLength() <= 1)
            return point;
    }
}

} // namespace tarnwick
