#include "engine/audio/Audio.h"
#include "engine/app/TestApp.h"
#include "engine/audio/Output.h"
#include "engine/base/Files.h"
#include "tests/runner/Apart.h"
#include "tests/support/Await.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
std::shared_ptr<Sound> tone(double seconds, int channels = 1)
{
    return Sound::Make(channels, 8000,
                       std::vector<int16_t>(static_cast<size_t>(seconds * 8000) * static_cast<size_t>(channels), 9000));
}

SoundSource& source(App& app, std::shared_ptr<Sound> clip, Vector3 place = {})
{
    SoundSource& made = app.World.Create("Source").Add<SoundSource>();
    made.Self().SetPosition(place);
    made.Clip = std::move(clip);
    return made;
}

/// Replaces the sound device with a file. The library reads its settings only once, so all tests of a process must use
/// the same file.
class Recording
{
public:
    Recording()
    {
        Files::WriteText(_folder + "/settings",
                         "channels = stereo\nsample-type = int16\n[wave]\nfile = " + _folder + "/heard.wav\n");
        setenv("ALSOFT_CONF", (_folder + "/settings").c_str(), 1);
        setenv("ALSOFT_DRIVERS", "wave", 1);
    }
    ~Recording() { Files::Delete(_folder); }

private:
    std::string _folder = testing::TempDir() + "tarnwick-recording-" + std::to_string(getpid());
};

/// Returns the loudest sample in the next 0.3 s on the left and on the right, 0 to 1.
Vector2 peaksOf(Output& output)
{
    std::vector<float> samples(Output::MixRate * 6 / 10);
    output.Mix(samples);
    Vector2 peaks;
    for (size_t i = 0; i + 1 < samples.size(); i += 2)
        peaks = {std::max(peaks.X, std::abs(samples[i])), std::max(peaks.Y, std::abs(samples[i + 1]))};
    return peaks;
}

/// The device is opened on another thread. Returns false if no sound gets a voice.
bool waitForDevice(TestApp& app)
{
    SoundSource& hum = source(app, tone(1));
    hum.Loops = true;
    hum.Play();
    const bool isHeard = Await([&] { return app.Get<Audio>().HeardCount() > 0; }, [&] { app.Frames(); });
    hum.Self().DestroyNow();
    return isHeard;
}

/// Returns a function that tells whether the log has named this reason for the silence since now, or any reason.
std::function<bool()> reportOfSilence(TestApp& app, const std::string& reason = "")
{
    const auto isReported = std::make_shared<bool>(false);
    app.Log.Subscribe([=](const LogEntry& entry)
                      { *isReported |= entry.Text.starts_with("The game runs without sound: " + reason); });
    return [=] { return *isReported; };
}

/// Returns the number of frames until the source stops playing, or -1 if that takes longer than 10 s.
int framesOf(TestApp& app, const SoundSource& source)
{
    for (int i = 0; i < 600; ++i, app.Frames())
        if (!source.IsPlaying())
            return i;
    return -1;
}
} // namespace

TEST(Audio, SoundsLastTheirTimeWithoutADevice)
{
    struct Case
    {
        const char* What;
        double Length;
        std::function<void(App&, SoundSource&)> Change;
        int Frames;
        int Ends = 1;
    };
    for (const Case& one :
         {Case{"plain", 0.5, [](App&, SoundSource&s) { s.Play(); }, 30},
          {"in pause", 0.5, [](App&app, SoundSource&s) { app.Time.Scale = 0, s.Play(); }, 30},
          {"late", 0.5, [](App&, SoundSource&s) { s.PlayAfter(0.25); }, 45},
          {"high", 0.5, [](App&, SoundSource&s) { s.Pitch = 2, s.Play(); }, 15},
          {"from the middle", 0.5, [](App&, SoundSource&s) { s.SetClipTime(0.4), s.Play(); }, 6},
          {"set back", 0.5,
           [](App&app, SoundSource&s) { s.Play(), static_cast<TestApp&>(app).Frames(10), s.SetClipTime(0); }, 30},
          {"resumed in place of another", 5,
           [](App&app, SoundSource&s)
           {
               s.Play(), static_cast<TestApp&>(app).Frames(10);
               s.Clip = tone(0.5), s.SetClipTime(0.4), s.Play();
           },
           6, 2},
          {"muted", 0.5, [](App&, SoundSource&s) { s.IsMuted = true, s.Play(); }, 30},
          {"faded out", 5, [](App&, SoundSource&s) { s.Play(), s.FadeOut(0.2); }, 12},
          {"empty", 0, [](App&, SoundSource&s) { s.Play(); }, 1},
          {"missing", -1, [](App&, SoundSource&s) { EXPECT_FALSE(s.Play()); }, 0},
          {"looping", 0.1, [](App&, SoundSource&s) { s.Loops = true, s.Play(); }, -1}})
    {
        TestApp app;
        SoundSource& played = source(app, one.Length < 0 ? nullptr : tone(one.Length));
        int ends = 0;
        played.Ended.Add([&] { ++ends; });
        app.Frames();
        one.Change(app, played);
        EXPECT_EQ(framesOf(app, played), one.Frames) << one.What;
        EXPECT_EQ(ends, one.Frames > 0 ? one.Ends : 0) << one.What;
    }
}

TEST(Audio, AnEndComesOnceHoweverItComes)
{
    TestApp app;
    SoundSource& played = source(app, tone(1));
    std::string ends;
    played.Ended.Add([&] { ends += played.IsPlaying() ? "!" : "."; });
    played.Play();
    played.Stop();
    played.Stop();
    EXPECT_EQ(ends, ".");
    played.Play();
    played.Play(); // ends the first one
    EXPECT_EQ(ends, "..");
    played.Self().SetActive(false);
    EXPECT_EQ(ends, "...");
    EXPECT_FALSE(played.Play());
    played.Self().SetActive(true);

    Audio& audio = app.Get<Audio>();
    played.Play();
    app.Frames(30);
    audio.Suspend();
    app.Frames(600);
    EXPECT_TRUE(played.IsPlaying());
    EXPECT_NEAR(played.ClipTime(), 0.5, 0.001);
    audio.Resume();
    EXPECT_EQ(framesOf(app, played), 30);
    EXPECT_EQ(ends, "....");
    played.Ended.Clear();
    int ended = 0;
    played.Ended.Add([&] { ++ended == 1 && played.Play(); }); // as when a speaker continues with the next sentence
    played.Play();
    played.Play();
    EXPECT_EQ(audio.PlayingCount(), 1);
    played.Stop();
    EXPECT_EQ(ended, 2);
    played.Ended.Clear();
    played.Ended.Add([&]
                     // changes the list while it is being iterated
                     { played.Self().Destroy(), source(app, tone(1)).Play(); });
    played.Play();
    app.Frames(61);
    EXPECT_EQ(audio.PlayingCount(), 1);
    EXPECT_TRUE(app.Errors.empty());
}

TEST(Audio, VoicesGoToWhoMattersMost)
{
    Recording unheard;
    TestApp app({.Sound = true});
    ASSERT_TRUE(waitForDevice(app));
    Audio& audio = app.Get<Audio>();
    app.World.Create("Ears").Add<SoundListener>();
    SoundSource& bubble = source(app, tone(1), {0, 0, 300});
    bubble.Priority = 1;
    bubble.Loops = true;
    bubble.Play();
    SoundSource& music = source(app, tone(20, 2));
    music.Spatial = 0;
    music.Play();
    std::vector<SoundSource*> crowd;
    for (int i = 0; i < 70; ++i)
    {
        crowd.push_back(&source(app, tone(2), {static_cast<float>(70 - i), 0, 0}));
        EXPECT_EQ(crowd.back()->Play(), i < 63); // the looping bubble does not use up a place
    }
    app.Frames();
    EXPECT_EQ(audio.PlayingCount(), 65);
    EXPECT_EQ(audio.HeardCount(), 32);
    for (size_t i = 32; i < 63; ++i) // the nearest
        crowd[i]->Stop();
    EXPECT_EQ(audio.HeardCount(), 2) << "only the bubble and the music had the other voices";
    for (SoundSource* near : crowd)
        near->Stop();
    app.Frames();
    EXPECT_EQ(audio.HeardCount(), 2);
    audio.SetGroupVolume("Music", 0);
    music.Group = "Music";
    app.Frames();
    EXPECT_EQ(audio.HeardCount(), 1);
    EXPECT_TRUE(music.IsPlaying());
    EXPECT_TRUE(app.Errors.empty());
}

TEST(Audio, TheDeviceGetsWhatTheEarsWouldHear)
{
    auto record = [](double length, const std::function<void(App&, SoundSource&, Object&)>& change)
    {
        TestApp app;
        Output& output = app.Get<Audio>().MixIntoMemory();
        Object& ears = app.World.Create("Ears");
        ears.Add<SoundListener>();
        SoundSource& played = source(app, tone(length), {1, 0, 0});
        change(app, played, ears);
        played.Play();
        app.Frames(2);
        return peaksOf(output);
    };
    for (double length : {1, 20}) // the short one is loaded as a whole, the long one is streamed
    {
        Vector2 right = record(length, [](App&, SoundSource&, Object&) {});
        EXPECT_GT(right.Y, 0.15f) << length;
        EXPECT_LT(right.X, right.Y / 2) << length;
    }
    Vector2 turned = record(1, [](App&, SoundSource&, Object& ears) { ears.SetEuler({0, 180, 0}); });
    EXPECT_LT(turned.Y, turned.X / 2);
    Vector2 quiet = record(1,
                           [](App& app, SoundSource& played, Object& ears)
                           {
                               played.Group = "Speech";
                               app.Get<Audio>().SetGroupVolume("Speech", 0.5f);
                               app.Get<Audio>().MasterVolume = 0.5f;
                               ears.SetPose({-1, 0, 0}, Quaternion::FromEuler({0, 180, 0}));
                           });
    EXPECT_NEAR(quiet.X / turned.X, 0.125f, 0.02f);
    EXPECT_LT(record(1, [](App&, SoundSource& played, Object&) { played.SetClipTime(1); }).Y, 0.001f);
    Vector2 handedBack = record(1,
                                [](App& app, SoundSource&, Object& ears)
                                {
                                    ears.SetEuler({0, 180, 0});
                                    Object& camera = app.World.Create("Camera of a robot that dies");
                                    camera.Add<SoundListener>();
                                    camera.DestroyNow();
                                });
    EXPECT_LT(handedBack.Y, handedBack.X / 2);
}

TEST(Audio, MusicFadesWhenItIsStoppedAtAnyFrameRate)
{
    for (const int framesASecond : {60, 20})
    {
        TestApp app;
        app.Time.FixedFrame = 1.0f / static_cast<float>(framesASecond);
        Output& output = app.Get<Audio>().MixIntoMemory();
        const auto play = [&](double length, bool loops)
        {
            SoundSource& one = source(app, tone(length));
            one.Spatial = 0;
            one.Loops = loops;
            one.Play();
            app.Frames(2);
            return &one;
        };
        SoundSource* music = play(20, true);
        const float full = peaksOf(output).X;
        ASSERT_GT(full, 0.1f);
        music->Stop();
        app.Frames(framesASecond / 4);
        peaksOf(output); // the library takes a moment to change the volume
        EXPECT_NEAR(peaksOf(output).X / full, 0.5f, 0.12f);
        app.Frames(framesASecond / 2);
        peaksOf(output);
        EXPECT_EQ(peaksOf(output).X, 0);

        // While the next level loads, everything that is ready plays to its end. It must not go on afterwards.
        music = play(20, true);
        music->Stop();
        for (int i = 0; i < 60; ++i)
            peaksOf(output);
        app.Frames();
        peaksOf(output);
        EXPECT_EQ(peaksOf(output).X, 0);

        for (const bool loops : {false, true}) // speech, and the hum of a machine
        {
            SoundSource* other = play(loops ? 2 : 20, loops);
            other->Stop();
            app.Frames();
            peaksOf(output);
            EXPECT_EQ(peaksOf(output).X, 0);
        }
    }
}

TEST(Audio, StoppedSoundsEndWithoutAClickOnFastScreensToo)
{
    TestApp app;
    app.Time.FixedFrame = 1.0f / 240;
    Output& output = app.Get<Audio>().MixIntoMemory();
    SoundSource& hum = source(app, tone(2));
    hum.Spatial = 0;
    hum.Loops = true;
    hum.Play();
    app.Frames();
    std::vector<float> samples(2 * 1024); // as many as a device computes at once, which takes it five frames
    output.Mix(samples);
    const float full = samples.back();
    ASSERT_GT(full, 0.1f);
    hum.Stop();
    app.Frames(5);
    output.Mix(samples);
    EXPECT_NEAR(samples.back(), 0, full / 10);
    for (size_t i = 2; i < samples.size(); ++i)
        ASSERT_NEAR(samples[i], samples[i - 2], full / 10) << "a click";
}

TEST(Audio, ACrowdOfSoundsStaysBelowFullScale)
{
    TestApp app;
    Output& output = app.Get<Audio>().MixIntoMemory({"Speech"});
    for (int i = 0; i < 30; ++i)
    {
        SoundSource& one = source(app, tone(5));
        one.Spatial = 0;
        one.Group = i < 10 ? "Speech" : "";
        one.Play();
    }
    app.Frames();
    const Vector2 whole = peaksOf(output), alone = peaksOf(output.Alone("Speech"));
    EXPECT_GT(whole.X, 0.8f);
    EXPECT_LE(whole.X, 1);
    EXPECT_GT(alone.X, 1.5f); // ten voices, not limited
    EXPECT_LT(alone.X, 3);
}

TEST(Audio, SoundBeginsOnceThereIsADevice)
{
    const std::string devices = testing::TempDir() + "tarnwick-devices-" + std::to_string(getpid());
    Files::WriteText(devices, "pcm.other { type null }");
    setenv("ALSA_CONFIG_PATH", devices.c_str(), 1);
    setenv("ALSOFT_DRIVERS", "alsa", 1);
    {
        TestApp app({.Sound = true});
        const auto isSilenceReported = reportOfSilence(app);
        ASSERT_TRUE(Await(isSilenceReported, [&] { app.Frames(); }));
        EXPECT_EQ(app.Get<Audio>().HeardCount(), 0);
        Files::WriteText(devices, "pcm.default { type null } pcm.other { type null }");
        EXPECT_TRUE(waitForDevice(app));
    }
    Files::Delete(devices);
}

TEST(Audio, ASoundServerThatHangsDoesNotHoldUpTheGame)
{
    const std::string address = testing::TempDir() + "tarnwick-hangs-" + std::to_string(getpid());
    sockaddr_un place{.sun_family = AF_UNIX, .sun_path = {}};
    address.copy(place.sun_path, sizeof(place.sun_path) - 1);
    const int server = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    ASSERT_EQ(bind(server, reinterpret_cast<const sockaddr*>(&place), sizeof(place)), 0);
    ASSERT_EQ(listen(server, 9), 0); // accepts connections, but never answers
    setenv("PULSE_SERVER", ("unix:" + address).c_str(), 1);
    setenv("ALSOFT_DRIVERS", "pulse", 1);
    {
        TestApp app({.Sound = true});
        const auto isSilenceReported = reportOfSilence(app, "the sound server does not respond");
        app.RunFor(6);
        EXPECT_TRUE(isSilenceReported());
    }
    close(server);                 // ends the wait of the thread that opens devices
    Output::Close(nullptr).wait(); // which must be over before the process ends
    Files::Delete(address);
}

} // namespace tarnwick
