/*
 * Checks how robots speak typed sentences and how these take turns with the commentators' prepared
 * sequences. The setup starts an endless game and then silences it, so that each test begins with
 * nobody talking. After that the tests watch from outside: they let game time pass until a
 * condition holds, then compare the texts of the subtitle labels in the world.
 */
#include "core/localization/LocalizationManager.h"
#include "engine/ui/Label.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "presentation/speech/SubtitleTextField.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/Gameplay.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
using Texts = std::vector<std::string>;

struct TypedSpeechTest : testing::Test
{
    Gameplay Game;
    RealtimeSpeechManager& Typed = *RealtimeSpeechManager::Instance();
    SpeechAudioManager& Speech = *SpeechAudioManager::Instance();

    void SetUp() override
    {
        Speech.PathsUnderResources.push_back("speech/Test");
        Speech.RefreshCommentDictionaryToMatchCurrentLanguage();
        Game.StartEndless();
        // The queue is emptied first, so nothing in it can follow the sequence that is stopped
        // next.
        Speech.ClearQueuedSequences();
        Speech.StopCurrentSequence();
        Game.RunUntil([&] { return !Speech.IsAnyoneTalking(); }); // in case the player's name is still being announced
    }
    Texts Labels() const
    {
        Texts texts;
        for (const RealtimeSubtitleLabel* each : Game.World.All<RealtimeSubtitleLabel>())
            texts.push_back(each->Label->Text);
        return texts;
    }
};
} // namespace

TEST_F(TypedSpeechTest, RobotsSayWhatSomebodyTyped)
{
    FirstPersonMover& robot = Game.Player();
    EXPECT_GT(Typed.GetRealtimeSpeechLength("Hi, there!", {}), 0.3f);
    // Text with nothing to say gives -1, not a length of 0.
    EXPECT_EQ(Typed.GetRealtimeSpeechLength("", {}), -1);

    Typed.PlayRealtimeSentenceAtTransform("Hi, there!", robot, {});
    Typed.PlayRealtimeSentenceAtTransform("Nobody translated this.", robot, {});
    EXPECT_TRUE(robot.IsSpeaking());
    // The later sentence comes first in this list. A text without a translation is shown as it was
    // typed.
    EXPECT_EQ(Labels(), (Texts{"Nobody translated this.", "My greetings."}));
    EXPECT_TRUE(Game.RunUntil([&] { return Labels().empty(); }));
    EXPECT_FALSE(robot.IsSpeaking());
    EXPECT_EQ(Game.World.All<RealtimeSpeechController>().size(), 3u) << "two speak, one measures";
    // A controller that has finished is used again, so the number stays at three.
    Typed.PlayRealtimeSentenceAtTransform("Again.", robot, {});
    EXPECT_EQ(Game.World.All<RealtimeSpeechController>().size(), 3u);
}

TEST_F(TypedSpeechTest, IsReadInItsOwnLanguage)
{
    // An English voice would say "Chinese letter" ten times.
    EXPECT_LT(Typed.GetRealtimeSpeechLength("人类，把我们的钱还给银行！", {}), 5);
    LocalizationManager::Instance()->SetCurrentLanguage("zh-CN");
    EXPECT_GT(Typed.GetRealtimeSpeechLength("Hi, there!", {}), 0.3f);
}

TEST_F(TypedSpeechTest, WaitsForTheCommentatorsAndThenTakesTurns)
{
    FirstPersonMover& robot = Game.Player();
    Speech.PlaySequence("Greeting", false, 0);
    Game.RunFor(0.2);
    Typed.PlayRealtimeSentenceAtTransform("One.", robot, {});
    Game.RunFor(0.2);
    Typed.PlayRealtimeSentenceAtTransform("Two.", robot, {});
    // This stops at whichever comes first. A label that appeared while the commentators still
    // talked would fail the next check.
    EXPECT_TRUE(Game.RunUntil([&] { return !Speech.IsAnyoneTalking() || !Labels().empty(); }));
    EXPECT_FALSE(Speech.IsAnyoneTalking()) << "nobody speaks in the pause between two sentences";
    for (const char* line : {"One.", "Two."})
    {
        EXPECT_TRUE(Game.RunUntil([&] { return !Labels().empty(); }));
        EXPECT_EQ(Labels(), Texts{line});
        // Waits for a change, not for an empty list, so it also works if the second sentence
        // follows without a gap.
        EXPECT_TRUE(Game.RunUntil([&] { return Labels() != Texts{line}; }));
    }
}

TEST_F(TypedSpeechTest, SubtitlesShowWhoSpeaks)
{
    const Label& subtitle = *Game.World.First<SubtitleTextField>()->TextField;
    EXPECT_EQ(subtitle.Text, "");
    Speech.PlaySequence("GenericVictory-0", false, 0);
    Game.RunUntil([&] { return !subtitle.Text.empty(); });
    EXPECT_EQ(subtitle.Text, Speech.GetSequence("GenericVictory-0")->Sentences[0].SpeechText);
    EXPECT_EQ(subtitle.Tint, Speech.GetSubtitleColorForSpeaker(SpeakerNames::Zerozevidizo));
    Speech.StopCurrentSequence();
    // No time passes after the stop, so the text has to be cleared by the call itself.
    EXPECT_EQ(subtitle.Text, "");
}

} // namespace tarnwick
