#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "presentation/speech/SubtitleTextField.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/TouchButton.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(Subtitles, StayClearOfAPhonesButtons)
{
    MenusApp game(Hand::Finger, MenusApp::ForPictures());
    game.BeginRun();
    const MobileCtrLib& controls = *MobileCtrLib::Instance();
    ASSERT_TRUE(controls.AreButtonsShown());
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    for (const char* language : {"de", "zh-CN"})
    {
        LocalizationManager::Instance()->SetCurrentLanguage(language);
        speech.PlaySequence("StoryC3Intro", false, 0); // the longest sentence of all
        const Label& line = *game.World.First<SubtitleTextField>()->TextField;
        ASSERT_TRUE(game.RunUntil([&] { return line.Text.size() > 100; }, 60)) << language;
        game.RunFor(1);
        game.TakePicture(std::string("Subtitle-") + language);
        Rect place = line.Find<Rectangle>()->OnScreen();
        const float height = line.PreferredHeight() * place.Height / line.Find<Rectangle>()->Height();
        place.Y += (place.Height - height) / 2;
        place.Height = height;
        EXPECT_TRUE(place.Y > 0 && place.Y + place.Height < 720) << language;
        for (const TouchButton* button : controls.Self().AllBelow<TouchButton>())
        {
            const Rect other = button->Find<Rectangle>()->OnScreen();
            EXPECT_FALSE(place.X < other.X + other.Width && other.X < place.X + place.Width &&
                         place.Y < other.Y + other.Height && other.Y < place.Y + place.Height)
                << language << ": " << button->Self().Path();
        }
    }
    const Label& line = *game.World.First<SubtitleTextField>()->TextField;
    SettingsManager::Instance()->SetShouldShowSubtitles(false);
    game.Frames(2);
    EXPECT_EQ(line.Text, "");
}

TEST(Subtitles, MakeRoomAtOnceForWhoeverBeginsToWatchOthers)
{
    MenusApp game;
    game.BeginRun();
    const Rectangle& line = *game.World.First<SubtitleTextField>()->Find<Rectangle>();
    CurrentlySpectatingUI& panel = *game.Root().CurrentlySpectatingUI;
    const Rect usual = line.OnScreen();
    panel.Show();
    game.RunFor(0.5);
    EXPECT_LE(line.OnScreen().Y + line.OnScreen().Height, panel.Find<Rectangle>()->OnScreen().Y);
    panel.Hide();
    game.Frames(2);
    EXPECT_EQ(line.OnScreen().Y, usual.Y);
}

} // namespace tarnwick
