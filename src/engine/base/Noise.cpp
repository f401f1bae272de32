#include "engine/base/Noise.h"
#include "engine/base/Maths.h"

namespace tarnwick
{

namespace
{

/// What a corner of the grid contributes at a distance from it. Each corner has a slope in its own direction.
float slope(int64_t column, int64_t row, float dx, float dy)
{
    uint32_t mixed = static_cast<uint32_t>(column) * 0x8DA6B343u ^ static_cast<uint32_t>(row) * 0xD8163841u;
    mixed = (mixed ^ mixed >> 15) * 0x2C1B3C6Du;
    mixed = (mixed ^ mixed >> 12) * 0x297A2D39u;
    constexpr float Half = 0.70710678f;
    constexpr float Ways[8][2] = {{1, 0},  {Half, Half},   {0, 1},  {-Half, Half},
                                  {-1, 0}, {-Half, -Half}, {0, -1}, {Half, -Half}};
    const float* way = Ways[mixed >> 29];
    return way[0] * dx + way[1] * dy;
}

float smooth(float t) { return t * t * t * (t * (t * 6 - 15) + 10); }

} // namespace

float Noise(float x, float y)
{
    float left = std::floor(x), low = std::floor(y);
    int64_t column = static_cast<int64_t>(left), row = static_cast<int64_t>(low);
    float dx = x - left, dy = y - low;
    float below = LerpUnclamped(slope(column, row, dx, dy), slope(column + 1, row, dx - 1, dy), smooth(dx));
    float above =
        LerpUnclamped(slope(column, row + 1, dx, dy - 1), slope(column + 1, row + 1, dx - 1, dy - 1), smooth(dx));
    // The sum of the slopes is at most half a diagonal.
    return Clamp01(0.5f + LerpUnclamped(below, above, smooth(dy)) * 0.70710678f);
}

} // namespace tarnwick
