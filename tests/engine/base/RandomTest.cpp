/*
 * Checks that random numbers repeat from a seed, stay in range and spread evenly, and that noise
 * is continuous. The seeds are fixed, so the counted results are the same in each run and the
 * tolerances cannot fail by chance.
 */
#include "engine/base/Random.h"
#include "engine/base/Noise.h"
#include <gtest/gtest.h>
#include <numeric>
#include <vector>

using namespace tarnwick;

TEST(Random, RepeatsItselfFromTheSameSeed)
{
    Random a(7), b(7), c(8);
    int same = 0;
    for (int i = 0; i < 100; ++i)
    {
        uint32_t bits = a.Bits();
        EXPECT_EQ(bits, b.Bits());
        same += bits == c.Bits();
    }
    EXPECT_LT(same, 3);
    // Two generators with the same seed would still agree after a change of algorithm; this number
    // would not.
    EXPECT_EQ(Random(1).Bits(), 1412771199u); // the same on every machine
}

TEST(Random, StaysWithinItsRangesAndFillsThem)
{
    Random random(1);
    std::vector<int> counts(6);
    for (int i = 0; i < 60000; ++i)
    {
        // The upper end is excluded, so the six values -2 to 3 share 60000 draws, about 10000
        // each. Float below also takes its ends in reverse.
        int value = random.Int(-2, 4);
        ASSERT_TRUE(value >= -2 && value < 4);
        ++counts[value + 2];
        float real = random.Float(3, -1);
        ASSERT_TRUE(real >= -1 && real <= 3);
        ASSERT_LE(random.InUnitSphere().Length(), 1.000001f);
    }
    for (int count : counts)
        EXPECT_NEAR(count, 10000, 400);
    EXPECT_EQ(random.Int(5, 5), 5);
    // The width of this range does not fit into an int.
    EXPECT_NE(random.Int(INT32_MIN, INT32_MAX), random.Int(INT32_MIN, INT32_MAX));
}

TEST(Random, PicksByWeight)
{
    Random random(1);
    std::vector<int> weights{1, 0, 3}, counts(3);
    auto weightOf = [](int weight) { return weight; };
    for (int i = 0; i < 40000; ++i)
        ++counts[random.PickWeighted(weights, weightOf)];
    // The weights add up to 4, so the first gets a quarter of 40000. If all weights are 0, the
    // first index is returned, and -1 if there is nothing to pick.
    EXPECT_NEAR(counts[0], 10000, 400);
    EXPECT_EQ(counts[1], 0);
    EXPECT_EQ(random.PickWeighted(std::vector{0, 0}, weightOf), 0);
    EXPECT_EQ(random.PickWeighted(std::vector<int>(), weightOf), -1);
}

TEST(Random, ShufflesWithoutLosingAnything)
{
    Random random(1);
    std::vector<int> list(50), sorted(50);
    std::iota(list.begin(), list.end(), 0);
    std::iota(sorted.begin(), sorted.end(), 0);
    random.Shuffle(list);
    EXPECT_NE(list, sorted);
    std::sort(list.begin(), list.end());
    EXPECT_EQ(list, sorted);
    // Pick returns a reference into the list, so the 99 replaces one of its numbers.
    random.Pick(list) = 99;
    EXPECT_NE(list, sorted);
}

TEST(Noise, IsSmoothAndUsesItsWholeRange)
{
    float low = 1, high = 0, sum = 0, before = Noise(-50, 0.25f);
    for (int i = 1; i <= 100000; ++i)
    {
        // The path runs slantwise, so that it crosses cells in both directions, in steps of about
        // 0.01. It starts at negative numbers, where rounding towards zero would show as a jump.
        float value = Noise(-50 + i * 0.01f, 0.25f + i * 0.003f);
        ASSERT_LT(std::abs(value - before), 0.03f) << i;
        before = value, low = std::min(low, value), high = std::max(high, value), sum += value;
    }
    EXPECT_GE(low, 0);
    EXPECT_LE(high, 1);
    EXPECT_LT(low, 0.15f);
    EXPECT_GT(high, 0.85f);
    EXPECT_NEAR(sum / 100000, 0.5f, 0.03f);
    // Points one whole unit apart must differ, or the pattern would repeat in each cell.
    EXPECT_NE(Noise(3.5f, 0.25f), Noise(4.5f, 0.25f));
}
