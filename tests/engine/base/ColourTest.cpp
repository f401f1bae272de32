/*
 * Checks how colours turn into bytes, hex text and hue, saturation and brightness, and back.
 */
#include "engine/base/Colour.h"
#include <gtest/gtest.h>

using namespace tarnwick;

TEST(Colour, RoundsToBytesAndCutsToHex)
{
    // Bytes rounds 0.5 * 255 = 127.5 up to 128, whereas Hex below cuts it to 7F, which is 127.
    // Both clamp levels outside 0 to 1.
    EXPECT_EQ(Colour(1, 0.5f, -1, 2).Bytes(), (Colour32{255, 128, 0, 255}));
    EXPECT_EQ(Colour(1, 0.5f, 0).Hex(), "FF7F00FF");
    EXPECT_EQ(Colour(NAN, 2, -1).Hex(), "00FF00FF"); // levels can contain any number
    Colour read;
    EXPECT_TRUE(Colour::FromHex("#ff7F00", read));
    EXPECT_EQ(read.Bytes(), (Colour32{255, 127, 0, 255}));
    for (const char* text : {"", "#", "ff7f0", "ff7f0g", "ff7f00ff0"})
        EXPECT_FALSE(Colour::FromHex(text, read));
    // Texts that cannot be read leave the earlier colour's green in place.
    EXPECT_EQ(read.Bytes().G, 127);
}

TEST(Colour, GoesToHsbAndBack)
{
    for (const Colour& colour : {Colour(1, 0, 0), Colour(0, 1, 0.5f), Colour(0.2f, 0.1f, 0.9f),
                                 Colour(0.3f, 0.3f, 0.3f), Colour(0, 0, 0), Colour(0.9f, 0, 0.8f)})
    {
        float hue, saturation, brightness;
        colour.ToHsb(hue, saturation, brightness);
        EXPECT_EQ(Colour::FromHsb(hue, saturation, brightness).Bytes(), colour.Bytes());
    }
    float hue, saturation, brightness;
    Colour(0, 0, 1).ToHsb(hue, saturation, brightness);
    // Hue runs from 0 to 1 rather than in degrees: blue, at 240 of 360, is 2/3.
    EXPECT_NEAR(hue, 2 / 3.0f, 1e-6f);
}
