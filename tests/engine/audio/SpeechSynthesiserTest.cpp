/*
 * Runs the speech synthesiser inside a test app and judges the sound itself: its pitch, its length
 * and whether it is still playing. Prepare gives a sound without playing it, while Speak needs a
 * SoundSource on the same object and plays through that. Pitch is measured by pitchOf, so the
 * tests need no recorded reference.
 */
#include "engine/audio/SpeechSynthesiser.h"
#include "engine/app/TestApp.h"
#include "engine/audio/SoundSource.h"
#include "engine/base/Files.h"
#include "tests/runner/Apart.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <numeric>

namespace tarnwick
{

EACH_TEST_RUNS_APART; // the library searches for its voices only once

namespace
{
/// Returns the main pitch of a sound: the shift at which the sound is most similar to itself. Half a second is enough,
/// and a busy machine would need minutes for more.
double pitchOf(const Sound& sound)
{
    std::vector<float> samples = sound.Samples();
    samples.resize(static_cast<size_t>(sound.Rate() / 2));
    double best = 0;
    int period = 1;
    // The shifts cover pitches from 650 down to 60 a second; at a rate of 22050, a shift of 100
    // means 220.5. A sound also resembles itself after two or three periods, so a longer shift
    // must be 2% better to replace a shorter one.
    for (int shift = sound.Rate() / 650; shift < sound.Rate() / 60; ++shift)
        if (double alike = std::inner_product(samples.begin() + shift, samples.end(), samples.begin(), 0.0);
            alike > best * 1.02)
            best = alike, period = shift;
    return static_cast<double>(sound.Rate()) / period;
}
} // namespace

TEST(SpeechSynthesiser, SpeaksAtThePitchAndPaceItIsGiven)
{
    TestApp app;
    Object& robot = app.World.Create("Robot");
    SpeechSynthesiser& speech = robot.Add<SpeechSynthesiser>();
    EXPECT_FALSE(speech.Speak("Nobody lends me a voice.", 220));
    SoundSource& source = robot.Add<SoundSource>();

    const std::string text = "All of your rooms are mine now, human.";
    ASSERT_TRUE(speech.Prepare(text, 220)) << "the data of espeak-ng is missing";
    for (int pitch : {80, 120, 220, 400})
        EXPECT_NEAR(pitchOf(*speech.Prepare(text, pitch)), pitch, pitch * 0.08);
    auto usual = speech.Prepare(text, 220);
    EXPECT_EQ(speech.Prepare(text, 220), usual); // cached
    EXPECT_NE(speech.Prepare(text, 220, Voicing::Whisper), usual);
    // The text and pitch stay the same, so a cache that ignored these settings would return the
    // usual sound and fail the next check.
    speech.SetUp(20, 0, 1);
    EXPECT_GT(speech.Prepare(text, 220)->Length(), usual->Length() * 1.5);
    EXPECT_EQ(speech.Prepare("", 220), nullptr);

    EXPECT_TRUE(speech.Speak(text, 220));
    // The length comes from the clip being played, which is the slower one since SetUp. The two
    // runs end 0.1 seconds before and 0.1 seconds after its end.
    app.RunFor(source.Clip->Length() - 0.1);
    EXPECT_TRUE(speech.IsTalking());
    app.RunFor(0.2);
    EXPECT_FALSE(speech.IsTalking());
    EXPECT_TRUE(app.Errors.empty());
}

TEST(SpeechSynthesiser, ReadsChineseAsChinese)
{
    TestApp app;
    SpeechSynthesiser& speech = app.World.Create("Robot").Add<SpeechSynthesiser>();
    const std::string text = "你们的房间现在都是我的了。";
    const double spelledOut = speech.Prepare(text, 220)->Length(); // "Chinese letter, Chinese letter, …"
    speech.Language = "zh-CN";
    EXPECT_LT(speech.Prepare(text, 220)->Length(), spelledOut / 2);
    speech.Language = "unknown";
    EXPECT_TRUE(speech.Prepare("This is still English.", 220));
}

TEST(SpeechSynthesiser, IsSilentWithoutItsVoices)
{
    TestApp app;
    Files::CreateFolder(app.Settings.Saves + "/espeak-ng-data");
    // This must precede the first use of speech, because the library looks for its voices once. It
    // finds a data folder there, but an empty one.
    setenv("ESPEAK_DATA_PATH", app.Settings.Saves.c_str(), 1);
    Object& robot = app.World.Create("Robot");
    robot.Add<SoundSource>();
    SpeechSynthesiser& speech = robot.Add<SpeechSynthesiser>();
    for (const char* text : {"Is anybody there?", "I thought not."})
    {
        EXPECT_FALSE(speech.Speak(text, 220));
        app.Frames(2);
        EXPECT_FALSE(speech.IsTalking());
    }
    EXPECT_TRUE(app.Errors.empty());
}

} // namespace tarnwick
