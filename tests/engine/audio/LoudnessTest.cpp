/*
 * Checks loudness metering on a generated stereo tone with a long quiet stretch in the middle.
 */
#include "tests/support/Loudness.h"
#include <cmath>
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(Loudness, IsThatOfBroadcasters)
{
    Loudness heard;
    std::vector<float> samples;
    const auto tone = [&](double seconds, float decibels)
    {
        for (int i = 0; i < seconds * 48000; ++i)
            samples.insert(samples.end(), 2,
                           std::pow(10.0f, decibels / 20) * std::sin(0.1309f * static_cast<float>(i)));
    };
    tone(10, -23);
    // It fills half of the forty seconds, so a plain average of energy would read about 3 dB below
    // -23.
    tone(20, -80); // a pause
    tone(10, -23);
    heard.Hear(samples);
    EXPECT_NEAR(heard.Whole(), -23, 0.1f);
    EXPECT_NEAR(heard.Between(2, 8), -23, 0.1f);
    EXPECT_LT(heard.Between(12, 28), -75);
}

} // namespace tarnwick
