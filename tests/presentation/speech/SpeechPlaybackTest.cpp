#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Worker.h"
#include "engine/render/Material.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "presentation/speech/CommentatorAnimator.h"
#include "presentation/speech/DynamicCommentaryManager.h"
#include "presentation/speech/EnemySpeaker.h"
#include "presentation/speech/PlaySpeechSequence.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/SparringFloor.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;

/// The game's speakers, with lines written for the test. Each line takes a second.
struct PlaybackTest : testing::Test
{
    GameApp App;
    SpeechAudioManager& Speech = *SpeechAudioManager::Instance();
    Texts Heard;

    void SetUp() override
    {
        Speech.PathsUnderResources = {"speech/Test"};
        Speech.AllSpeak = {Sound::Make(1, 22050, std::vector<int16_t>(22050, 9000))};
        Speech.TimeToWaitBetweenQueuedSequences = 0.5f;
        Speech.Initialize();
        GlobalEventManager& events = *GlobalEventManager::Instance();
        events.AddEventListener(GlobalEvents::SpeechSequenceStarted,
                                Callback<Component*>([this](Component*) { Heard.push_back("started"); }));
        events.AddEventListener(GlobalEvents::SpeechSentenceStarted,
                                Callback<>([this] { Heard.push_back(Speech.GetCurrentSentence()->SpeechText); }));
        for (const auto& [event, word] : {std::pair{GlobalEvents::LastSpeechSentenceInSequenceStarted, "last"},
                                          std::pair{GlobalEvents::SpeechSentenceCancelled, "cancelled"},
                                          std::pair{GlobalEvents::SpeechSequenceFinished, "finished"}})
            events.AddEventListener(event, Callback<>([this, word] { Heard.push_back(word); }));
    }
    /// Waits, and returns what has been reported since the last call.
    Texts After(double seconds)
    {
        App.RunFor(seconds);
        return std::exchange(Heard, {});
    }
    /// One that plays until it is stopped.
    LevelEditorAnimation& Animation()
    {
        LevelEditorAnimation& animation = App.World.Create("Animation").Add<LevelEditorAnimation>();
        animation.Looping = true;
        App.Frames();
        animation.Play();
        return animation;
    }
};
} // namespace

TEST_F(PlaybackTest, SpeaksSentenceAfterSentenceAndTellsEverybody)
{
    Speech.PlaySequence("Greeting", false, 0.2f);
    EXPECT_EQ(After(0.1), (Texts{"cancelled", "started"}));
    EXPECT_EQ(After(0.9), Texts{"Hello, bolts."});
    EXPECT_TRUE(Speech.IsSpeaking(SpeakerNames::AnalysisBot));
    EXPECT_FALSE(Speech.IsAnyoneElseSpeaking(SpeakerNames::AnalysisBot));
    EXPECT_NEAR(Speech.GetTimeRemainingOfCurrentSentence(), 0.2f, 0.15f);
    EXPECT_EQ(After(0.5), Texts()) << "the pause between them counts from the end of the first";
    EXPECT_EQ(After(0.6), (Texts{"Good evening.", "last"}));
    EXPECT_EQ(Speech.GetCurrentSentence(), nullptr);
    EXPECT_EQ(After(0.7), Texts{"finished"}) << "nobody waits after the last one";
    EXPECT_FALSE(Speech.IsAnyoneSpeaking());
}

TEST_F(PlaybackTest, NoFrameWaitsWhileALevelIsReadFromASlowDisk)
{
    std::promise<void> disk;
    Worker::QuickHelper().DoSoon([end = disk.get_future().share()] { end.wait_for(std::chrono::seconds(10)); });
    App.Time.FixedFrame = 0;
    Speech.PlaySequence("Short", false, 0);
    App.RunFor(0.5);
    EXPECT_EQ(Speech.GetTimeRemainingOfCurrentSentence(), 0);
    disk.set_value();
    Worker::QuickHelper().Do([] {});
    App.Frames();
    EXPECT_GT(Speech.GetTimeRemainingOfCurrentSentence(), 0);
}

TEST_F(PlaybackTest, InterruptsOrWaitsForItsTurn)
{
    Speech.PlaySequence("Greeting", false, 0);
    After(0.5);
    Speech.PlaySequence("Short", false, 0);
    EXPECT_EQ(After(0.1), (Texts{"cancelled", "started", "Done.", "last"}));
    Speech.PlaySequence("Nobody says this", true, 0);
    Speech.PlaySequence("Line", true, 0);
    EXPECT_EQ(After(1.2), (Texts{"finished", "cancelled", "cancelled", "started"})) << "an unknown one holds up nobody";
    EXPECT_EQ(After(0.6).size(), 2u);
    Speech.PlaySequence("Nobody says this", false, 0);
    EXPECT_FALSE(Speech.IsAnyoneSpeaking());
}

TEST_F(PlaybackTest, NobodyTalksOverAnAnnouncement)
{
    Speech.PlaySequence("Greeting", false, 0);
    App.RunFor(0.9);
    Speech.PlayOneOffAudioClip("Short", 0.3f);
    After(0);
    EXPECT_EQ(After(1), Texts()) << "the second sentence waits";
    EXPECT_EQ(After(0.7), (Texts{"Good evening.", "last"}));

    EnemySpeaker& robot = App.World.Create("Enemy").Add<EnemySpeaker>();
    App.RunFor(2);
    robot.PlaySpeech("Short");
    App.Frames(2);
    EXPECT_FALSE(EnemySpeechManager::Instance()->IsGoodTimeToSpeak());
    Speech.PlaySequence("Greeting", false, 5);
    App.RunFor(0.5);
    Speech.StopCurrentSequence();
    EXPECT_TRUE(EnemySpeechManager::Instance()->IsGoodTimeToSpeak()) << "it falls silent for the commentators";
    Speech.PlaySequence("Greeting", false, 0);
    App.Frames(2);
    const int playing = AudioManager::Instance()->GetNumSoundsPlaying();
    robot.PlaySpeech("Short"); // as when somebody hits it
    EXPECT_EQ(AudioManager::Instance()->GetNumSoundsPlaying(), playing);
    Speech.StopCurrentSequence();
    Speech.PlayOneOffAudioClip("Short", 0);
    App.Frames(2);
    EXPECT_FALSE(EnemySpeechManager::Instance()->IsGoodTimeToSpeak()) << "and waits for announcements";
}

TEST_F(PlaybackTest, CommentatorsWaitForNobodyWhoNeverStops)
{
    Object& player = App.World.Create("Player who emotes all the time");
    for (int i = 0; i < 24; ++i)
    {
        Speech.PlayClipAtTransform("Short", player, 0, 1, nullptr);
        App.RunFor(0.5);
        if (i == 1)
            Speech.PlaySequence("Short", false, 0);
    }
    EXPECT_TRUE(std::ranges::count(Heard, "Done."));
}

TEST_F(PlaybackTest, SaysWhatWasHeardLeast)
{
    std::map<std::string, int> heard;
    for (int i = 0; i < 6; ++i)
    {
        ++heard[Speech.GetSequence("Line")->SequenceName];
        Speech.PlaySequence("Line", false, 0);
    }
    EXPECT_EQ(Speech.GetMinListenCountOfSequence("Line"), 2);
    EXPECT_EQ(Speech.GetPlayCount("Line-7"), 2);
    EXPECT_FALSE(Speech.HasUnheardSpeechWithNameVariant("Line"));
    EXPECT_TRUE(Speech.HasUnheardSpeechWithNameVariant("Greeting"));
    EXPECT_EQ(Speech.GetSpeechKey("Line-7"), "Line");
    EXPECT_EQ(Speech.GetSpeechKey("Short"), "Short");
    Speech.Initialize();
    EXPECT_EQ(Speech.GetPlayCount("Line-7"), 2) << "kept for the next game";
    Speech.ClearPlayCounts();
    EXPECT_EQ(Speech.GetPlayCount("Line-7"), 0);
}

/// Otherwise, whoever has played for years hears nothing else for weeks.
TEST_F(PlaybackTest, ANewVariantIsHeardFirstButNotOverAndOver)
{
    for (const char* old : {"Line-0", "Line-1"})
        for (int i = 0; i < 8; ++i)
            Speech.PlaySequence(old, false, 0);
    EXPECT_EQ(Speech.GetSequence("Line")->SequenceName, "Line-7");
    Speech.PlaySequence("Line", false, 0);
    std::set<std::string> next;
    for (int i = 0; i < 3; ++i)
    {
        next.insert(Speech.GetSequence("Line")->SequenceName);
        Speech.PlaySequence(*next.rbegin(), false, 0);
    }
    EXPECT_EQ(next.size(), 3u);
}

TEST_F(PlaybackTest, EndsWhatCannotBeHeard)
{
    Speech.AllSpeak.clear();
    EXPECT_EQ(Speech.GetPlayTimeOfSentence("Short", 0), -1);
    Speech.PlaySequence("Short", false, 0);
    EXPECT_EQ(After(0.2), (Texts{"cancelled", "started", "Done.", "last", "finished"}));
    Speech.PlaySequence("Empty", false, 0);
    EXPECT_EQ(After(0.2), (Texts{"cancelled", "started", "finished"}));
}

TEST_F(PlaybackTest, FollowsTheKeyframesOfALevel)
{
    PlaySpeechSequence& speaker = App.World.Create("Speaker").Add<PlaySpeechSequence>();
    LevelEditorAnimation& scene = Animation();
    for (const char* faulty : {"", "Greeting", "Greeting|0|1", "Greeting|first", "Greeting|-1", "Greeting|2", "No|0"})
        speaker.PlaySentenceFromKeyframeData(faulty, "", scene);
    EXPECT_EQ(After(0.1), Texts());

    speaker.PlaySentenceFromKeyframeData("Greeting|0", "Greeting|1", scene);
    EXPECT_EQ(After(1.5), (Texts{"cancelled", "started", "Hello, bolts."}));
    EXPECT_TRUE(Speech.IsAnyoneSpeaking()) << "it waits for the next keyframe";
    speaker.PlaySentenceFromKeyframeData("Greeting|1", "", scene);
    EXPECT_EQ(After(1.5), (Texts{"cancelled", "Good evening.", "last", "finished"}));

    speaker.OnlyPlayLanguage = "DE";
    speaker.PlaySentenceFromKeyframeData("Greeting|0", "", scene);
    EXPECT_EQ(After(0.1), Texts());
    speaker.OnlyPlayLanguage = "EN";
    speaker.PlaySentenceFromKeyframeData("Greeting|0", "", scene);
    EXPECT_EQ(After(0.1).size(), 3u);
}

TEST_F(PlaybackTest, ADialogueEndsWithItsAnimation)
{
    PlaySpeechSequence& speaker = App.World.Create("Speaker").Add<PlaySpeechSequence>();
    const std::function<void(LevelEditorAnimation&)> endings[] = {
        [](LevelEditorAnimation& scene) { scene.StopPlaying(); },
        [](LevelEditorAnimation& scene) { scene.Self().SetActive(false); }, // as a part of the level is hidden
        [](LevelEditorAnimation& scene) { scene.Self().Destroy(); }};
    for (const auto& end : endings)
    {
        LevelEditorAnimation& scene = Animation();
        speaker.PlaySentenceFromKeyframeData("Greeting|0", "Greeting|1", scene);
        After(0.5);
        end(scene);
        EXPECT_EQ(After(0.3), Texts()) << "the present sentence is spoken to its end";
        EXPECT_EQ(After(0.5), Texts{"finished"});
    }

    LevelEditorAnimation &first = Animation(), &second = Animation();
    speaker.PlaySentenceFromKeyframeData("Short|0", "Short|1", first);
    After(0.1);
    speaker.PlaySentenceFromKeyframeData("Greeting|0", "Greeting|1", second);
    first.StopPlaying();
    After(1.5);
    EXPECT_TRUE(Speech.IsAnyoneSpeaking()) << "the other one still has something to say";
}

TEST_F(PlaybackTest, CommentatorsMoveAsTheySpeak)
{
    const auto& zero =
        *Speech.GetSpeakerDefinition(SpeakerNames::Zerozevidizo).SpeechAnimator->As<CommentatorAnimator>();
    const Vector3 closed = zero.JawAnimator->Self().LocalPosition();
    Speech.PlaySequence("Greeting", false, 0);
    App.RunFor(0.5);
    EXPECT_LT(zero.JawAnimator->Self().LocalPosition().Y, closed.Y);
    EXPECT_GT(zero.EyeGlowMaterial->Number("_GlowAmount"), zero.EyeGlowBase);
    App.RunFor(3);
    EXPECT_NEAR(zero.JawAnimator->Self().LocalPosition().Y, closed.Y, 0.01f);
    EXPECT_EQ(zero.EyeGlowMaterial->Number("_GlowAmount"), zero.EyeGlowBase);
}

TEST(LoudnessOfVoices, IsOneMeanForEachPeriod)
{
    GameApp app;
    std::vector<int16_t> samples(44100 * 2);
    std::fill(samples.begin(), samples.begin() + 8820, int16_t{16384});
    EXPECT_EQ(GetAudioSampleDataAverages(*Sound::Make(1, 44100, samples), 0.1f).size(), 20u);
    const std::vector<float> stereo = GetAudioSampleDataAverages(*Sound::Make(2, 44100, samples), 0.1f);
    ASSERT_EQ(stereo.size(), 10u);
    EXPECT_NEAR(stereo[0], 0.5f, 0.01f);
    EXPECT_EQ(stereo[1], 0);
    EXPECT_TRUE(GetAudioSampleDataAverages(*Sound::Make(1, 44100, std::vector<int16_t>(900)), 0.1f).empty());
}

TEST_F(PlaybackTest, EnemiesTakeTurns)
{
    auto enemy = [&](const std::string& line)
    {
        EnemySpeaker& speaker = App.World.Create("Enemy").Add<EnemySpeaker>();
        speaker.IdleSpeechName = line;
        speaker.WaitBetweenIdleSpeak = {1, 1};
        return &speaker;
    };
    const EnemySpeechManager& turns = *EnemySpeechManager::Instance();
    EnemySpeaker* first = enemy("Short");
    App.RunFor(0.5);
    EXPECT_TRUE(turns.IsGoodTimeToSpeak());
    App.RunFor(0.7);
    EXPECT_FALSE(turns.IsGoodTimeToSpeak());
    App.RunFor(1);
    EXPECT_TRUE(turns.IsGoodTimeToSpeak());
    first->Self().Destroy();
    enemy("Nobody says this");
    App.RunFor(1.5);
    EXPECT_TRUE(turns.IsGoodTimeToSpeak()) << "a line that nobody hears is over at once";
    Speech.PlaySequence("Greeting", false, 0);
    EXPECT_FALSE(turns.IsGoodTimeToSpeak());
}

TEST(AnalysisRobots, MutterWhileTheyLive)
{
    for (const EnemyType kind : {EnemyType::AnalysisBot, EnemyType::FleetAnalysisBot2})
    {
        SparringFloor floor;
        FirstPersonMover& robot = floor.Spawn(kind, {0, 0, 30});
        floor.Player->MakeImmuneToDamage(), robot.MakeImmuneToDamage();
        const auto speaks = [&] { return robot.IsSpeaking(); };
        EXPECT_TRUE(floor.RunUntil(speaks, 30)) << EnumName(kind);
        EXPECT_TRUE(floor.RunUntil([&] { return !speaks(); }, 10)) << EnumName(kind);
        EXPECT_EQ(floor.Errors, std::vector<std::string>());
    }
}

TEST_F(PlaybackTest, RemarksOnUselessSawbladesOnceALevel)
{
    Speech.PathsUnderResources = {"speech/Announcements"};
    Speech.Initialize();
    auto fails = [&]
    {
        DispatchEvent(GlobalEvents::EnvironmentBladeFailedToCut);
        const bool isRemarked = Speech.IsAnyoneSpeaking();
        Speech.StopCurrentSequence();
        return isRemarked;
    };
    App.Frames();
    EXPECT_TRUE(fails());
    EXPECT_FALSE(fails());
    DispatchEvent(GlobalEvents::LevelSpawned);
    EXPECT_TRUE(fails());
}

} // namespace tarnwick
