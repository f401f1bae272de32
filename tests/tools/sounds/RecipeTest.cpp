#include "tools/sounds/Recipe.h"
#include "tools/sounds/Sox.h"
#include "tools/sounds/Tune.h"
#include <algorithm>
#include <cmath>
#include <filesystem>
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
std::string noOther(const std::string& name) { throw std::runtime_error("no " + name); }
} // namespace

TEST(Recipe, ReadsLayersAndTakesOverOthers)
{
    Recipe recipe = ReadRecipe("like Base # comes first\nwhole\n pitch -200\nlevel -6\n",
                               [](const std::string& name)
                               {
                                   EXPECT_EQ(name, "Base");
                                   return "layer volume 0.5 at 0.25\n synth 0.3 sine 300-900\n compand 0.3,1 "
                                          "6:-70,-60,-20 -5 -90 0.2\nlayer\n synth 1 noise\nwhole\n reverb -w 50\n";
                               });
    ASSERT_EQ(recipe.Layers.size(), 2u);
    EXPECT_EQ(recipe.Layers[0].At, 0.25f);
    EXPECT_EQ(recipe.Layers[0].Effects.size(), 10u);
    EXPECT_EQ(recipe.Whole, (Recipe::Words{"reverb", "-w", "50", "pitch", "-200"}));
    EXPECT_EQ(recipe.Level, -6);
}

TEST(Recipe, IsPutTogetherFromParts)
{
    Recipe recipe = ReadRecipe("part Plate volume 0.5 at 0.1\n speed 2\ntakes 3\n",
                               [](const std::string&) { return "layer\n synth 1 sine 100\nlevel -9\ntakes 7\n"; });
    ASSERT_EQ(recipe.Layers.size(), 1u);
    EXPECT_EQ(recipe.Layers[0].Effects, (Recipe::Words{"speed", "2"}));
    EXPECT_EQ(recipe.Layers[0].Part->Layers.size(), 1u);
    EXPECT_EQ(recipe.Takes, 3);
    EXPECT_EQ(recipe.Level, 0);
}

TEST(Recipe, RefusesWhatIsNoSound)
{
    for (const char* text : {"", "synth 1 sine 100", "layer\n ladspa evil", "layer\n synth 1 sine 100 spectrogram -o x",
                             "layer\n gain -3 : synth 1", "layer\n trim 0 |id", "layer\n trim 0 /etc/passwd",
                             "layer loud 3\n synth 1", "layer volume\n synth 1", "like Me", "part Me", "part"})
        EXPECT_THROW(ReadRecipe(text, noOther), std::runtime_error) << text;
    EXPECT_THROW(ReadRecipe("like Me", [](const std::string&) { return "like Me"; }), std::runtime_error);
}

TEST(Mix, WhatRepeatsHasNoSeam)
{
    Mix rising;
    for (int i = 0; i < 100; ++i)
        rising.push_back(static_cast<float>(i));
    CrossFold(rising, 20);
    ASSERT_EQ(rising.size(), 80u);
    EXPECT_EQ(rising[0], 80); // the part that would have followed the last sample
    EXPECT_EQ(rising[79], 79);
    Mix ringing{1, 1, 1, 0.5f};
    Fold(ringing, 3);
    EXPECT_EQ(ringing, (Mix{1.5f, 1, 1}));
    SetPeak(ringing, -20);
    EXPECT_NEAR(ringing[0], 0.1f, 0.0001f);
}

TEST(Mix, EndsSoftlyWhereNothingMoreIsHeard)
{
    Mix mix(1000, 0.5f);
    mix.resize(5000, 0.0001f);
    EndWhereSilent(mix);
    ASSERT_EQ(mix.size(), 1000u);
    EXPECT_EQ(mix[700], 0.5f);
    EXPECT_LT(mix[990], 0.05f);
    Mix silence(100);
    EndWhereSilent(silence);
    EXPECT_TRUE(silence.empty());
}

TEST(Mix, SoundsAlikeLoudWhateverTheirPitchAndLength)
{
    auto tone = [](float hertz, float seconds, float volume)
    {
        Mix mix(static_cast<size_t>(seconds * MixRate));
        for (size_t i = 0; i < mix.size(); ++i)
            mix[i] = volume * std::sin(6.2831853f * hertz * static_cast<float>(i) / MixRate);
        return mix;
    };
    auto peak = [](const Mix& mix) { return *std::max_element(mix.begin(), mix.end()); };
    Mix high = tone(2000, 0.2f, 0.01f), deep = tone(60, 2, 0.9f), loud = tone(800, 1, 0.5f);
    for (Mix* mix : {&high, &deep})
    {
        SetLoudness(*mix, 1, -20);
        EXPECT_NEAR(LoudnessOf(*mix, 1), -20, 0.5f);
    }
    EXPECT_GT(peak(deep), 2 * peak(high)); // ears hear little at low frequencies
    Mix both;
    for (float sample : loud)
        both.insert(both.end(), 2, sample);
    EXPECT_NEAR(LoudnessOf(both, 2), LoudnessOf(loud, 1) + 3, 0.1f);
    SetLoudness(loud, 1, 6);
    EXPECT_LT(peak(loud), 0.96f);
}

TEST(Sox, ShapesSoundsAndKeepsTheirFormat)
{
    Sox sox;
    const Mix noise = sox.Shape({}, {"synth", "0.5", "whitenoise", "fade", "l", "0", "0.5", "0.1"});
    EXPECT_EQ(noise.size(), static_cast<size_t>(MixRate / 2));
    EXPECT_EQ(noise, sox.Shape({}, {"synth", "0.5", "whitenoise", "fade", "l", "0", "0.5", "0.1"}));
    EXPECT_NEAR(static_cast<double>(sox.Shape(noise, {"speed", "2", "reverb"}).size()), MixRate / 4, 2);
    EXPECT_THROW(sox.Shape(noise, {"speed", "fast"}), std::runtime_error);
    EXPECT_LT(sox.Shape({}, {"reverb"}).size(), 70u * MixRate); // no effect ends the silence
    EXPECT_THROW(sox.Read("/none"), std::runtime_error);

    const std::string file = testing::TempDir() + "noise.flac";
    sox.Write(file, noise);
    const Mix again = sox.Read(file);
    ASSERT_EQ(again.size(), noise.size());
    EXPECT_NEAR(again[100], noise[100], 0.0001f);
}

TEST(Tune, PlaysBarsByTheirNames)
{
    std::string tune = ExpandTune("%let A = ab|\n%let AB = $A cd|\n[V:1] $AB*2 $A\nK:C");
    std::erase(tune, ' ');
    EXPECT_EQ(tune, "[V:1]ab|cd|ab|cd|ab|\nK:C\n");
    EXPECT_THROW(ExpandTune("$A\n%let A = ab|"), std::runtime_error);
}

TEST(Tune, KnowsItsLength)
{
    // 480 ticks per beat. A beat takes one second, and half a second after two beats. The notes last slightly more than
    // four beats.
    std::vector<uint8_t> midi{'M',  'T',  'h',  'd',  0,    0,  0,  6,    0,    1,    0,    1,    0x01,
                              0xE0, 'M',  'T',  'r',  'k',  0,  0,  0,    28,   0,    0xFF, 0x51, 3,
                              0x0F, 0x42, 0x40, 0,    0x90, 60, 90, 0x87, 0x40, 0xFF, 0x51, 3,    0x07,
                              0xA1, 0x20, 0x87, 0x59, 0x80, 60, 0,  0,    0xFF, 0x2F, 0};
    EXPECT_NEAR(LengthOfTune(midi), 3, 0.0001);
    midi.resize(20);
    EXPECT_EQ(LengthOfTune(midi), 0);
    EXPECT_EQ(LengthOfTune(std::vector<uint8_t>{1, 2, 3}), 0);
}

TEST(Sox, NoticesAFullDisk)
{
    const Mix noise = Sox().Shape({}, {"synth", "2", "noise"});
    for (const char* kind : {".ogg", ".flac"})
    {
        const std::string file = testing::TempDir() + "full" + kind;
        std::filesystem::remove(file);
        std::filesystem::create_symlink("/dev/full", file);
        EXPECT_THROW(Sox().Write(file, noise), std::runtime_error) << kind;
        std::filesystem::remove(file);
        Sox().Write(file, noise);
        EXPECT_EQ(Sox().Read(file).size(), noise.size()) << kind;
        std::filesystem::remove(file);
    }
}

} // namespace tarnwick

#ifdef __SANITIZE_ADDRESS__
/// Sox does not free everything that it needs for an Ogg file.
extern "C" const char* __lsan_default_suppressions() { return "leak:lsx_realloc"; }
#endif
