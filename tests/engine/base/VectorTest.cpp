#include "engine/base/Vector.h"
#include <gtest/gtest.h>

using namespace tarnwick;

TEST(Vector, YawAndPitchReadInFullTurns)
{
    struct
    {
        Vector3 Direction;
        float Yaw, Pitch;
    } cases[] = {
        {{0, 0, 1}, 0, 0},   {{1, 0, 0}, 90, 0},  {{0, 0, -1}, 180, 0}, {{-1, 0, 0}, 270, 0},
        {{0, 1, 1}, 0, 315}, {{0, -1, 1}, 0, 45}, {{0, 1, 0}, 0, 270},  {{0, 0, 0}, 0, 0},
    };
    for (const auto& c : cases)
    {
        EXPECT_NEAR(YawOf(c.Direction), c.Yaw, 1e-4f);
        EXPECT_NEAR(PitchOf(c.Direction), c.Pitch, 1e-4f);
    }
    EXPECT_LT(YawOf({-1e-12f, 0, 1}), 360);
}

TEST(Vector, TheZeroVectorHasNoDirection)
{
    EXPECT_EQ(Vector3().Unit(), Vector3());
    EXPECT_EQ(Vector2().Unit(), Vector2());
    EXPECT_EQ(Project({1, 2, 3}, {}), Vector3());
    EXPECT_EQ(AngleBetween({}, Vector3::Up()), 0);
    EXPECT_EQ(MoveTowards(Vector3::Up(), Vector3::Up(), 0), Vector3::Up());
}

TEST(Vector, Moves)
{
    EXPECT_EQ(MoveTowards(Vector3(), Vector3(4, 0, 0), 1), Vector3(1, 0, 0));
    EXPECT_EQ(MoveTowards(Vector3(), Vector3(4, 0, 0), 5), Vector3(4, 0, 0));
    EXPECT_EQ(Cross(Vector3::Up(), Vector3::Forward()), Vector3::Right());
}

TEST(Maths, AnglesGoTheShortWay)
{
    struct
    {
        float From, To, Delta;
    } cases[] = {{0, 90, 90}, {350, 10, 20}, {10, 350, -20}, {0, 180, 180}, {180, 0, 180}, {-90, 270, 0}, {720, 1, 1}};
    for (const auto& c : cases)
    {
        EXPECT_FLOAT_EQ(DeltaAngle(c.From, c.To), c.Delta) << c.From << " to " << c.To;
        EXPECT_FLOAT_EQ(LerpAngle(c.From, c.To, 0.5f), c.From + c.Delta / 2);
    }
    EXPECT_FLOAT_EQ(Angle360(-1), 359);
    EXPECT_EQ(Angle360(-1e-9f), 0);
}

TEST(Maths, RoundsHalvesToEven)
{
    EXPECT_EQ(RoundToInt(0.5f), 0);
    EXPECT_EQ(RoundToInt(1.5f), 2);
    EXPECT_EQ(RoundToInt(2.5f), 2);
    EXPECT_EQ(RoundToInt(-1.5f), -2);
}

TEST(Maths, StaysWithin32Bits)
{
    EXPECT_EQ(CeilToInt(2.1f), 3);
    EXPECT_EQ(CeilToInt(-3.5f), -3);
    EXPECT_EQ(CeilToInt(3e9f), INT32_MAX);
    EXPECT_EQ(CeilToInt(-3e9f), INT32_MIN);
    EXPECT_EQ(RoundToInt(3e9f), INT32_MAX);
    EXPECT_EQ(CutToInt(-2.9f), -2);
    EXPECT_EQ(RoundToInt(NAN), 0);
    EXPECT_EQ(SaturatingAdd(INT32_MAX, 1), INT32_MAX);
    EXPECT_EQ(SaturatingAdd(INT32_MIN, -1), INT32_MIN);
}
