#include "engine/app/FramePacer.h"
#include "engine/base/Random.h"
#include "engine/world/App.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(FramePacer, EveryRefreshGetsOneFrameOfEvenLength)
{
    const struct
    {
        const char* What;
        double Named, True; // refresh rates; if the true one is 0, the screen does not limit the frame rate
        double Work, Frames;
    } cases[] = {
        {"no waiting for the screen", 0, 0, 0.003, 60},
        {"60 Hz that are a little less", 60, 59.94, 0.003, 59.94},
        {"60 Hz that are a little more", 60, 60.3, 0.003, 60.3},
        {"120 Hz", 120, 120, 0.003, 120},
        {"144 Hz", 144, 143.9, 0.003, 143.9},
        {"a hidden window", 144, 0, 0.003, 147},
        {"a slow machine", 0, 0, 0.025, 39.6},
    };
    for (const auto& one : cases)
    {
        Random chance(1);
        FramePacer pacer(0);
        pacer.SetScreenRate(one.Named);
        double now = 0, given = 0, shortest = 1, longest = 0;
        int frames = 0;
        for (; now < 10; ++frames)
        {
            now = std::max(now, pacer.Due()) + chance.Float(0, 0.0005f); // sleeping always takes a little too long
            const double passed = pacer.Begin(now);
            given += passed;
            if (frames > 2)
                shortest = std::min(shortest, passed), longest = std::max(longest, passed);
            now += one.Work;
            if (one.True > 0)
                now = std::ceil(now * one.True) / one.True;
        }
        EXPECT_NEAR(frames, one.Frames * 10, 2) << one.What;
        EXPECT_NEAR(given, now, 0.03) << one.What;
        EXPECT_LT(longest / shortest, 1.035) << one.What;
    }
}

TEST(FramePacer, ASleepIsNeitherPlayedNorCaughtUpWith)
{
    FramePacer pacer(0);
    pacer.Begin(0);
    EXPECT_EQ(pacer.Begin(3600), 1);
    EXPECT_GT(pacer.Due(), 3600.01);
}

TEST(FramePacer, WithOnePicturePerTickPicturesAreSoonFresh)
{
    for (const double rate : {59.94, 60.0, 60.3})
        for (const double start : {0.0, 0.3, 0.7, 0.95})
        {
            AppSettings settings;
            settings.IsQuiet = true;
            App app(settings);
            Random chance(1);
            FramePacer pacer(0);
            pacer.SetScreenRate(60);
            app.Frame(start / 60);
            double now = 0;
            for (int frame = 0; frame < 600; ++frame)
            {
                now = std::ceil((now + 0.003) * rate) / rate;
                const double passed = pacer.Begin(now + chance.Float(0, 0.0005f));
                const double adjusted = FramePacer::Freshen(passed, app.Time.Step, app.Time.Blend);
                EXPECT_NEAR(adjusted / passed, 1, 0.0101);
                const int64_t ticks = app.Time.TickCount;
                app.Frame(adjusted);
                if (frame > 200)
                {
                    EXPECT_EQ(app.Time.TickCount, ticks + 1) << "movement stays even";
                    EXPECT_NEAR(app.Time.Blend, 0.8f, 0.1f);
                }
            }
        }
}

TEST(FramePacer, AtOtherRatesTheGameIsAsFastAsTheClock)
{
    for (const double rate : {30.0, 50.0, 58.8, 61.2, 75.0, 120.0, 144.0}) // 61.2: a hidden window that should have 60
        for (const double blend : {0.1, 0.9})
            EXPECT_EQ(FramePacer::Freshen(1 / rate, 1.0 / 60, blend), 1 / rate) << rate;
}

} // namespace tarnwick
