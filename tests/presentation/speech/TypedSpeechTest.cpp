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
struct TypedSpeechTest : testing::Test
{
    Gameplay Game;
    RealtimeSpeechManager& Typed = *RealtimeSpeechManager::Instance();

    std::vector<std::string> Labels() const
    {
        std::vector<std::string> texts;
        for (const RealtimeSubtitleLabel* each : Game.World.All<RealtimeSubtitleLabel>())
            texts.push_back(each->Label->Text);
        return texts;
    }
};
} // namespace

TEST_F(TypedSpeechTest, RobotsSayWhatSomebodyTyped)
{
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.PathsUnderResources.push_back("speech/Test");
    speech.RefreshCommentDictionaryToMatchCurrentLanguage();
    Game.StartEndless();
    FirstPersonMover& robot = Game.Player();
    EXPECT_GT(Typed.GetRealtimeSpeechLength("Hi, there!", {}), 0.3f);
    EXPECT_EQ(Typed.GetRealtimeSpeechLength("", {}), -1);

    Typed.PlayRealtimeSentenceAtTransform("Hi, there!", robot, {});
    Typed.PlayRealtimeSentenceAtTransform("Nobody translated this.", robot, {});
    EXPECT_TRUE(robot.IsSpeaking());
    EXPECT_EQ(Labels(), (std::vector<std::string>{"Nobody translated this.", "My greetings."}));
    EXPECT_TRUE(Game.RunUntil([&] { return Labels().empty(); }));
    EXPECT_FALSE(robot.IsSpeaking());
    EXPECT_EQ(Game.World.All<RealtimeSpeechController>().size(), 3u) << "two speak, one measures";
    Typed.PlayRealtimeSentenceAtTransform("Again.", robot, {});
    EXPECT_EQ(Game.World.All<RealtimeSpeechController>().size(), 3u);
}

TEST_F(TypedSpeechTest, SubtitlesShowWhoSpeaks)
{
    Game.StartEndless();
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.StopCurrentSequence();
    speech.ClearQueuedSequences();
    const Label& subtitle = *Game.World.First<SubtitleTextField>()->TextField;
    EXPECT_EQ(subtitle.Text, "");
    speech.PlaySequence("GenericVictory-0", false, 0);
    Game.RunUntil([&] { return !subtitle.Text.empty(); }); // the player's name may still be announced
    EXPECT_EQ(subtitle.Text, speech.GetSequence("GenericVictory-0")->Sentences[0].SpeechText);
    EXPECT_EQ(subtitle.Tint, speech.GetSubtitleColorForSpeaker(SpeakerNames::Zerozevidizo));
    speech.StopCurrentSequence();
    EXPECT_EQ(subtitle.Text, "");
}

} // namespace tarnwick
