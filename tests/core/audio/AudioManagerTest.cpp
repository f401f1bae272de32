#include "core/audio/AudioManager.h"
#include "ai/CharacterTracker.h"
#include "core/CoreTypes.h"
#include "core/audio/AudioLibrary.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/TimeManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/audio/Audio.h"
#include "engine/physics/BoxCollider.h"
#include "engine/physics/Contact.h"
#include "presentation/effects/PlaySoundOnHitGround.h"
#include "robot/character/Character.h"
#include "tests/support/game/GameApp.h"
#include <complex>
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
AudioClipDefinition clip(double seconds, float variation = 0)
{
    return {Sound::Make(1, 8000, std::vector<int16_t>(static_cast<size_t>(seconds * 8000))), "", variation};
}

struct AudioManagerTest : testing::Test
{
    GameApp App;
    AudioManager* Manager = AudioManager::Instance();
    SoundSource* Music = nullptr;
    SettingsManager* Settings = SettingsManager::Instance();
    AudioClipDefinition Hum = clip(300);

    void SetUp() override
    {
        Settings->SetSoundVolume(1);
        Settings->SetMusicVolume(0.8f);
        Settings->SetCommentatorVolume(0.5f);
        Music = Manager->MusicAudioSource;
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
    void playUpTo(int count)
    {
        while (Manager->GetNumSoundsPlaying() < count)
            ASSERT_TRUE(Manager->GetNumSoundsPlaying() % 2 ? Manager->PlayClipGlobal(Hum)
                                                           : Manager->PlayClipAtPosition(Hum, Vector3(), 0, true));
    }
    /// Returns whether a sound would start, and stops it at once.
    bool starts(float distance, bool loop = false)
    {
        WorldAudioSource* source = Manager->PlayClipAtPosition(Hum, {0, 0, distance}, 0, loop);
        if (source)
            source->StopPlaying();
        return source;
    }
};
} // namespace

TEST_F(AudioManagerTest, TheMoreSoundsTheNearerOneMustBe)
{
    playUpTo(16);
    EXPECT_TRUE(Manager->ShouldPlayLowPrioritySound());
    playUpTo(17);
    EXPECT_FALSE(Manager->ShouldPlayLowPrioritySound());
    playUpTo(18);
    EXPECT_TRUE(starts(5000));
    playUpTo(20);
    EXPECT_TRUE(starts(160));
    EXPECT_FALSE(starts(161));
    playUpTo(30);
    EXPECT_TRUE(starts(80));
    EXPECT_FALSE(starts(80.5f));
    EXPECT_TRUE(starts(5000, true));
    playUpTo(35);
    Object& here = App.World.Create("Here");
    EXPECT_FALSE(starts(0, true));
    EXPECT_FALSE(Manager->PlayClipAtPosition(std::vector{Hum}, Vector3()));
    EXPECT_FALSE(Manager->PlayClipAtTransform(Hum, here));
    EXPECT_FALSE(Manager->PlayClipAtTransform(std::vector{Hum}, here));
    EXPECT_FALSE(Manager->PlayClipGlobal(Hum, 0, true));
    EXPECT_FALSE(Manager->PlayClipGlobal(std::vector{Hum}));
    EXPECT_EQ(Manager->GetNumSoundsPlaying(), 35);
}

TEST_F(AudioManagerTest, ASoundEndsOnceAndItsObjectServesTheNext)
{
    int done = 0;
    auto count = [&] { ++done; };
    Object& robot = App.World.Create("Robot");
    WorldAudioSource* source = Manager->PlayClipAtTransform(clip(0.5), robot, 0.5f);
    source->SetDoneCallback(count);
    SoundSource& engine = *source->Self().Find<SoundSource>();
    source->SetDopplerLevel(0);
    source->SetMinDistance(0.5f);
    EXPECT_EQ(engine.MinDistance, 0.5f);
    EXPECT_EQ(engine.Doppler, 0);
    robot.SetPosition({3, 0, 0});
    App.Frames();
    EXPECT_EQ(source->Position(), Vector3(3, 0, 0));
    robot.DestroyNow();
    App.RunFor(0.8);
    EXPECT_EQ(Manager->GetNumSoundsPlaying(), 1);
    EXPECT_EQ(source->Position(), Vector3(3, 0, 0));
    App.RunFor(0.3);
    EXPECT_EQ(Manager->GetNumSoundsPlaying(), 0);
    EXPECT_EQ(done, 1);

    ASSERT_EQ(Manager->PlayClipAtPosition(Hum, Vector3()), source);
    EXPECT_EQ(engine.MinDistance, 20); // the previous sound's own settings are gone
    EXPECT_EQ(engine.Doppler, 0.3f);
    source->SetDoneCallback(count);
    source->StopPlaying();
    App.Frames(3);
    EXPECT_EQ(done, 2);
    EXPECT_EQ(Manager->GetNumSoundsPlaying(), 0);
}

TEST_F(AudioManagerTest, ASoundIsWhereItsCauseIsSeen)
{
    /// Makes a footstep in each tick, and stamps once.
    class Walker : public Component
    {
    public:
        AudioClipDefinition Step = clip(1);
        Ref<WorldAudioSource> Stamp;
        void OnPhysicsStep() override
        {
            Self().SetPosition(Position() + Vector3(1, 0, 0));
            if (!Stamp)
                Stamp = AudioManager::Instance()->PlayClipAtPosition(Step, {0, 0, 5});
        }
    };
    Walker& walker = App.World.Create("Walker").Add<Walker>();
    WorldAudioSource* hum = Manager->PlayClipAtTransform(Hum, walker.Self());
    WorldAudioSource* used = Manager->PlayClipAtPosition(Hum, Vector3());
    used->StopPlaying();
    App.Time.FixedFrame = 1.5 / 60;
    App.Frames();
    ASSERT_EQ(walker.Stamp.Get(), used);
    EXPECT_EQ(used->Self().Drawn().Origin, Vector3(0, 0, 5));
    EXPECT_NEAR(hum->Self().Drawn().Origin.X, 0.5f, 0.01f);
}

TEST_F(AudioManagerTest, FadesFollowGameTime)
{
    int done = 0;
    WorldAudioSource* source = Manager->PlayClipGlobal(Hum);
    source->SetDoneCallback([&] { ++done; });
    source->FadeOut(1);
    App.RunFor(0.5);
    float half = source->Self().Find<SoundSource>()->Volume;
    EXPECT_NEAR(half, 0.5f, 0.02f);
    App.Time.Scale = 0;
    App.RunFor(2);
    EXPECT_EQ(source->Self().Find<SoundSource>()->Volume, half);
    App.Time.Scale = 1;
    App.RunFor(0.6);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(Manager->GetNumSoundsPlaying(), 0);
}

TEST_F(AudioManagerTest, StartTimesAndPitchesKeepTheirBounds)
{
    auto started = [&](const AudioClipDefinition& clip, float pitch, float startTime)
    { return Manager->PlayClipGlobal(clip, 0, false, pitch, startTime)->Self().Find<SoundSource>(); };
    EXPECT_NEAR(started(Hum, 1, 5)->ClipTime(), 0.99, 0.001);
    EXPECT_EQ(started(Hum, 1, -2)->ClipTime(), 0);
    EXPECT_EQ(started(clip(9, 0.00005f), 2, 0)->Pitch, 2);
    float least = 10, most = 0;
    for (int i = 0; i < 30; ++i)
    {
        float pitch = started(clip(9, 0.2f), 2, 0)->Pitch;
        least = std::min(least, pitch), most = std::max(most, pitch);
    }
    EXPECT_GE(least, 1.6f);
    EXPECT_LE(most, 2.4f);
    EXPECT_GT(most - least, 0.4f);
}

TEST_F(AudioManagerTest, ATrackMakesWayForAnotherAndGoesOnWhereItWas)
{
    AudioClipDefinition fight = clip(120), photo = clip(60);
    Manager->PlayMusicClip(fight);
    App.RunFor(3);
    Manager->PlayMusicClip(fight); // no effect, since it is already playing
    EXPECT_NEAR(Music->ClipTime(), 3, 0.1);
    Manager->OverrideMusicClip(photo);
    EXPECT_EQ(Music->Clip, photo.Clip);
    EXPECT_EQ(Music->Group, "Music");
    App.RunFor(5);
    Manager->RestoreMusic();
    EXPECT_EQ(Music->Clip, fight.Clip);
    EXPECT_NEAR(Music->ClipTime(), 3, 0.1);

    // A track resumes at least a second before its end.
    Manager->PlayMusicClip(Hum);
    Music->SetClipTime(200);
    Music->Clip = fight.Clip;
    Manager->OverrideMusicClip(photo);
    Manager->RestoreMusic();
    EXPECT_NEAR(Music->ClipTime(), 119, 0.01);

    // If the music is stopped in the meantime, it stays silent. When the track is requested again, it starts from the
    // beginning.
    Manager->OverrideMusicClip(photo);
    Manager->StopMusic();
    Manager->RestoreMusic();
    EXPECT_TRUE(Music->IsMuted);
    Manager->PlayMusicClip(Music->Clip, "Other");
    EXPECT_FALSE(Music->IsMuted);
    EXPECT_EQ(Music->ClipTime(), 0);
    EXPECT_EQ(Music->Group, "Other");
    Manager->RestoreMusic(); // there is nothing to restore
    EXPECT_TRUE(Music->IsMuted);

    Manager->WaitThenPlayMusic(photo, 2);
    App.RunFor(1.9);
    EXPECT_NE(Music->Clip, photo.Clip);
    App.RunFor(0.2);
    EXPECT_EQ(Music->Clip, photo.Clip);
}

TEST_F(AudioManagerTest, MusicFadesFromAndToTheSetVolume)
{
    Manager->PlayMusicClip(Hum);
    EXPECT_EQ(Music->Volume, 0.8f);
    Manager->FadeInMusic(0);
    Manager->FadeOutMusic(-1);
    App.Frames(10);
    EXPECT_EQ(Music->Volume, 0.8f);
    Manager->FadeOutMusic(2);
    App.RunFor(1);
    EXPECT_NEAR(Music->Volume, 0.4f, 0.01f);
    App.RunFor(1.1);
    EXPECT_EQ(Music->Volume, 0);
    EXPECT_TRUE(Music->IsPlaying());
    Manager->FadeInMusic(1);
    App.RunFor(0.5);
    EXPECT_NEAR(Music->Volume, 0.4f, 0.01f);
    Manager->FadeOutMusic(3); // stops the fade-in
    App.RunFor(0.3);
    Manager->PlayMusicClip(clip(9)); // stops the fade-out
    App.Frames(10);
    EXPECT_EQ(Music->Volume, 0.8f);

    const AudioClipDefinition title = clip(60), fight = clip(60);
    for (const bool isInterrupted : {false, true})
    {
        Manager->PlayMusicClip(Hum);
        Manager->FadeOutMusic(2, title);
        App.RunFor(1.9);
        EXPECT_EQ(Music->Clip, Hum.Clip);
        if (isInterrupted)
            Manager->PlayMusicClip(fight);
        App.RunFor(0.3);
        EXPECT_EQ(Music->Clip, isInterrupted ? fight.Clip : title.Clip);
        EXPECT_TRUE(Manager->IsMusicPlaying());
    }
    Manager->FadeOutMusic(1);
    App.RunFor(1.1);
    EXPECT_FALSE(Manager->IsMusicPlaying());
}

TEST_F(AudioManagerTest, OfAllLoopsOnlyMusicPlaysOnDuringAPause)
{
    Manager->PlayMusicClip(Hum);
    const SoundSource& engine = *Manager->PlayClipGlobal(Hum, 0, true)->Find<SoundSource>();
    for (const bool isPaused : {false, true, false})
    {
        isPaused ? TimeManager::Instance()->OnGamePaused() : TimeManager::Instance()->OnGameUnPaused();
        App.Frames(2);
        EXPECT_EQ(engine.HeardVolume() > 0, !isPaused);
        EXPECT_GT(Music->HeardVolume(), 0);
    }
}

TEST_F(AudioManagerTest, VolumesFollowTheSettings)
{
    SoundSource& commentator = App.World.Create("Commentator").Add<SoundSource>();
    Manager->CommentatorAudioSources.push_back(commentator);
    Settings->SetSoundVolume(0.3f);
    Settings->SetMusicVolume(0.2f);
    Settings->SetCommentatorVolume(0.1f);
    EXPECT_EQ(App.Get<Audio>().MasterVolume, 0.3f);
    EXPECT_EQ(Music->Volume, 0.2f);
    EXPECT_EQ(commentator.Volume, 0.1f);
}

TEST_F(AudioManagerTest, FallingThingsAreHeardWhenTheyHitTheLevel)
{
    Character& player = App.World.Create("Player").Add<Character>();
    player.Self().SetPosition({0, 0, 5});
    CharacterTracker::Instance()->SetPlayer(&player);
    Collider& floor = App.World.Create("Floor").Add<BoxCollider>();
    floor.Self().Tag = "Environment";
    Object& limb = App.World.Create("Limb");
    PlaySoundOnHitGround& sound = limb.Add<PlaySoundOnHitGround>();
    sound.SetClip(std::vector{clip(0.01)});
    /// Waits, and returns whether a sound plays when the limb then hits the floor at `x`.
    auto hits = [&](double seconds, float x, const char* tag = "Environment")
    {
        App.RunFor(seconds);
        floor.Self().Tag = tag;
        limb.SetPosition({x, 0, 0});
        sound.OnContactBegin(Contact{floor, floor, nullptr, {}});
        return Manager->GetNumSoundsPlaying() > 0;
    };
    EXPECT_FALSE(hits(1, 0, "Untagged"));
    EXPECT_TRUE(hits(1, 0));
    EXPECT_FALSE(hits(0.2, 5));
    EXPECT_FALSE(hits(0.3, 0.3f)); // it is only sliding
    EXPECT_FALSE(hits(0.3, 0.6f));
    EXPECT_TRUE(hits(0.3, 1));
    player.Self().SetPosition({2, 0, 13});
    EXPECT_FALSE(hits(0.5, 2));
    CharacterTracker::Instance()->SetPlayer(nullptr);
    EXPECT_TRUE(hits(0.5, 3));
}

TEST_F(AudioManagerTest, SoundsArePlayedByName)
{
    Object& robot = App.World.Create("Robot");
    SoundSource* blow = Manager->PlayOn("SwordImpacts", robot);
    ASSERT_TRUE(blow);
    const auto& takes = AudioLibrary::Instance()->SwordImpacts;
    EXPECT_TRUE(std::any_of(takes.begin(), takes.end(), [&](const auto& take) { return take.Clip == blow->Clip; }));
    EXPECT_EQ(Manager->PlayAt("JumpUp", {1, 2, 3}, 0.5f, 2)->Clip, AudioLibrary::Instance()->JumpUp.Clip);
    EXPECT_FALSE(Manager->PlayAt("Jumpup", {}));
}

TEST(AudioLibrary, FindsItsMembersByName)
{
    TestApp app;
    AudioLibrary& library = app.World.CreateTemplate("Library").Add<AudioLibrary>();
    library.CombatMusic = {clip(1), clip(2)};
    library.SwordImpacts = {clip(3)};
    library.JumpUp = clip(4);
    AudioLibrary& made = *app.World.Instantiate(library.Self()).Find<AudioLibrary>();
    EXPECT_EQ(AudioLibrary::Instance(), &made);
    EXPECT_EQ(made.GetAudioClip("CombatMusic")->Clip->Length(), 1);
    EXPECT_FALSE(made.GetAudioClips("CombatMusic"));
    EXPECT_EQ(made.GetAudioClip("JumpUp"), &made.JumpUp);
    EXPECT_FALSE(made.GetAudioClip("SwordImpacts"));
    EXPECT_EQ(made.GetAudioClips("SwordImpacts"), &made.SwordImpacts);
    EXPECT_TRUE(made.GetAudioClips("Welding")->empty());
    EXPECT_FALSE(made.GetAudioClip("Nothing"));
    EXPECT_FALSE(made.GetAudioClips("Nothing"));
    EXPECT_EQ(made.GetMusicClipNames().size(), 34u); // two track lists are empty
    EXPECT_EQ(made.GetMusicClipNames().front(), "CombatMusic");
    EXPECT_EQ(made.GetAudioClipNames().size(), 153u);
    const std::vector<std::string>& names = made.GetAudioClipNames();
    EXPECT_EQ(names.front(), "AchievementRewardedSound");
    EXPECT_LT(std::ranges::find(names, "BowDraw"), std::ranges::find(names, "BRRoundStart1"));
}

TEST(AudioLibrary, AllMusicSoundsFullOnASingleLoudspeaker)
{
    TestApp app;
    AddCoreTypes(app.Types);
    AudioLibrary::Load();
    std::set<const Sound*> tracks;
    for (const std::string& name : AudioLibrary::Instance()->GetMusicClipNames())
        tracks.insert(AudioLibrary::Instance()->GetAudioClip(name)->Clip.get());
    for (const Sound* track : tracks)
    {
        const std::vector<float> samples = track->Samples();
        float heard = 0, cancelled = 0; // a single loudspeaker only plays what both sides have in common
        for (size_t i = 0; i < samples.size(); i += 2)
        {
            const float both = samples[i] + samples[i + 1], apart = samples[i] - samples[i + 1];
            heard += both * both;
            cancelled += apart * apart;
        }
        EXPECT_GT(heard, cancelled * 3) << track->Path;
    }
}

TEST(AudioLibrary, HasACleanSoundForEveryName)
{
    TestApp app;
    AddCoreTypes(app.Types);
    AudioLibrary::Load();
    AudioLibrary& library = *AudioLibrary::Instance();
    AudioLibrary::Load(); // does nothing, since there is one already
    EXPECT_EQ(AudioLibrary::Instance(), &library);
    const std::set<std::string> loops{"AudienceCheering", "BattleCruiserGatlingFireLoop", "BattleCruiserMissileLock",
                                      "JetpackLoop", "LaserOnIdle"};
    for (const std::string& name : library.GetAudioClipNames())
    {
        const std::vector<AudioClipDefinition>* takes = library.GetAudioClips(name);
        EXPECT_TRUE(!takes || !takes->empty()) << name;
        for (const AudioClipDefinition& take : takes ? *takes : std::vector{*library.GetAudioClip(name)})
        {
            ASSERT_TRUE(take.Clip) << name;
            const std::vector<float> samples = take.Clip->Samples();
            float peak = 0, steepest = 0;
            for (size_t i = 1; i < samples.size(); ++i)
            {
                peak = std::max(peak, std::abs(samples[i]));
                steepest = std::max(steepest, std::abs(samples[i] - samples[i - 1]));
            }
            EXPECT_TRUE(peak > 0.03f && peak < 0.99f) << name << " reaches " << peak;
            if (loops.contains(name))
                EXPECT_LT(std::abs(samples.front() - samples.back()), steepest / 2) << name << " has a seam";
            else
                EXPECT_EQ(samples.back(), 0) << name << " ends with a click";
        }
    }
    EXPECT_EQ(library.GetMusicClipNames().size(), 36u);
    for (const std::string& name : library.GetMusicClipNames())
        EXPECT_TRUE(library.GetAudioClip(name)->Clip) << name;
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST(AudioLibrary, TheWhistleInTheUpgradeRoomIsInTune)
{
    TestApp app;
    AddCoreTypes(app.Types);
    AudioLibrary::Load();
    const Sound& tune = *AudioLibrary::Instance()->UpgradeRoomMusic.back().Clip;
    const std::vector<float> samples = tune.Samples();
    const int rate = tune.Rate();
    // The tune's seventh bar begins with a long F. In some sound fonts, the whistle plays an A flat there.
    const auto powerOf = [&](double frequency)
    {
        std::complex<double> sum;
        for (int i = rate * 134 / 10; i < rate * 141 / 10; ++i)
            sum += std::polar(1.0, 6.2832 * frequency * i / rate) *
                   static_cast<double>(samples[static_cast<size_t>(i) * 2]);
        return std::norm(sum);
    };
    constexpr double f = 349.2, aFlat = 207.7;
    EXPECT_GT(powerOf(f), powerOf(aFlat) * 100);
}

TEST(AudioLibrary, TheTonesOfACountdownRise)
{
    TestApp app;
    AddCoreTypes(app.Types);
    AudioLibrary::Load();
    float last = 0;
    for (const char* name : {"BRUpgradeDropCountdown1", "BRUpgradeDropCountdown2", "BRUpgradeDropCountdown3",
                             "BRUpgradeDropCountdown4", "BRUpgradeDropCountdown5"})
    {
        const std::vector<float> samples = AudioLibrary::Instance()->GetAudioClip(name)->Clip->Samples();
        float power = 0, change = 0; // the higher a tone, the more it changes from sample to sample
        for (size_t i = 1; i < samples.size(); ++i)
        {
            power += samples[i] * samples[i];
            change += (samples[i] - samples[i - 1]) * (samples[i] - samples[i - 1]);
        }
        EXPECT_GT(change / power, last * 1.05f) << name;
        last = change / power;
    }
}

TEST(AudioLibrary, ASoundReachesItsClimaxWhenItsSceneDoes)
{
    TestApp app;
    AddCoreTypes(app.Types);
    AudioLibrary::Load();
    const std::map<std::string, double> climaxes{{"BrassmothRiser", 0.95},        // the sword cuts through the title
                                                 {"PushEnergy", 0.25},            // a robot flies out of the workshop
                                                 {"ForcefieldOverload", 3},       // the force field disappears
                                                 {"RandomUpgradeSelection", 1.6}, // chance has chosen an upgrade
                                                 {"Vozadizara7000MachineGunChargeUp", 0.9}}; // the first bullet
    for (const auto& [name, climax] : climaxes)
    {
        const Sound& sound = *AudioLibrary::Instance()->GetAudioClip(name)->Clip;
        const std::vector<float> samples = sound.Samples();
        const size_t moment = static_cast<size_t>(sound.Rate()) / 20;
        std::vector<float> powers(samples.size() / moment + 1);
        for (size_t i = 0; i < samples.size(); ++i)
            powers[i / moment] += samples[i] * samples[i];
        // Quieter sounds may come before it, and only its echo after it.
        const float loud = *std::ranges::max_element(powers) / 4;
        while (powers.back() < loud)
            powers.pop_back();
        EXPECT_NEAR(static_cast<double>(powers.size()) / 20, climax, 0.11) << name;
    }
}

TEST_F(AudioManagerTest, MusicStepsBackForSpeechAndKeepsToOneOfItsTracks)
{
    const std::vector<AudioClipDefinition> victory{clip(60), clip(60), clip(60), clip(60)};
    Manager->PlayMusicClip(victory);
    const std::shared_ptr<Sound> first = Music->Clip;
    for (int i = 0; i < 20; ++i)
        Manager->PlayMusicClip(victory);
    EXPECT_EQ(Music->Clip, first);
    App.RunFor(1);
    const float usual = Music->HeardVolume();

    SoundSource& speaker = App.World.Create("Speaker").Add<SoundSource>();
    speaker.Group = "Speech";
    speaker.Spatial = 0;
    speaker.Clip = clip(2).Clip;
    speaker.Play();
    App.RunFor(1);
    EXPECT_LT(Music->HeardVolume(), usual * 0.5f);
    App.RunFor(3);
    EXPECT_EQ(Music->HeardVolume(), usual);

    Settings->SetSoundVolume(0.1f); // applies to everything, including music
    speaker.Play();
    App.RunFor(1);
    EXPECT_LT(Music->HeardVolume(), usual * 0.05f);
}

TEST_F(AudioManagerTest, AFrameBeginsThreeOfAKind)
{
    const std::vector<AudioClipDefinition>& blows = AudioLibrary::Instance()->SwordImpacts;
    const auto begun = [&]
    {
        int count = 0;
        for (int i = 0; i < 9; ++i)
            count += Manager->PlayClipAtPosition(blows, {}) != nullptr;
        return count;
    };
    EXPECT_EQ(begun(), 3);
    EXPECT_TRUE(Manager->PlayClipGlobal(AudioLibrary::Instance()->JumpUp));
    App.Frames();
    EXPECT_EQ(begun(), 3);
    App.Frames();
    for (const float distance : {90, 95, 100, 105})
        Manager->PlayClipAtPosition(blows, {0, 0, distance});
    EXPECT_TRUE(Manager->PlayClipAtPosition(blows, {0, 0, 2})) << "those far away do not take its place";
}

} // namespace tarnwick
