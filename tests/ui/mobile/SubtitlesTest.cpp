#include "ai/CharacterTracker.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selectable.h"
#include "flow/records/MetagameProgressManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "presentation/speech/SubtitleTextField.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/match/CurrentlySpectatingUI.h"
#include "ui/menus/EscMenu.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/mobile/TouchButton.h"
#include "ui/upgrades/UpgradeUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// The part of the screen that the text covers.
Rect lettersOf(const Label& line)
{
    Rect place = line.Find<Rectangle>()->OnScreen();
    const float height = line.PreferredHeight() * place.Height / line.Find<Rectangle>()->Height();
    place.Y += (place.Height - height) / 2;
    place.Height = height;
    return place;
}

bool overlap(const Rect& one, const Rect& other)
{
    return one.X < other.X + other.Width && other.X < one.X + one.Width && one.Y < other.Y + other.Height &&
           other.Y < one.Y + one.Height;
}
} // namespace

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
        const Rect place = lettersOf(line);
        EXPECT_TRUE(place.Y > 0 && place.Y + place.Height < 720) << language;
        for (const TouchButton* button : controls.Self().AllBelow<TouchButton>())
            EXPECT_FALSE(overlap(place, button->Find<Rectangle>()->OnScreen()))
                << language << ": " << button->Self().Path();
    }
    const Label& line = *game.World.First<SubtitleTextField>()->TextField;
    SettingsManager::Instance()->SetShouldShowSubtitles(false);
    game.Frames(2);
    EXPECT_EQ(line.Text, "");
}

TEST(Subtitles, CanBeReadWhileThePlayerChoosesUpgrades)
{
    MenusApp game(Hand::Mouse, MenusApp::ForPictures());
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P12_DefeatedStoryMode); // the largest tree
    game.BeginRun();
    // With a lost arm, there is a repair in the middle, below all others.
    MechBodyPart& arm =
        *CharacterTracker::Instance()->GetPlayerRobot()->GetBodyPart("LowerArmL", MechBodyPartType::LeftArm);
    const auto at = [&](float x, float z) { return arm.Self().PointToWorld({x, -0.25f, z}); };
    ASSERT_TRUE(arm.TryCutVolume({at(-1, -1), at(1, -1), at(-1, 1), at(1, 1)}, {1}, false, nullptr, true));
    game.RunFor(1.5);
    LocalizationManager::Instance()->SetCurrentLanguage("de");
    const Label& line = *game.World.First<SubtitleTextField>()->TextField;
    SpeechAudioManager::Instance()->PlaySequence("LevelIntro-tag_FirstGreatsword-0", false, 0);
    ASSERT_TRUE(game.RunUntil([&] { return line.Text.size() > 100; }, 60)); // the longest sentence about an arena
    game.RunFor(0.6);
    const Rect usual = line.Find<Rectangle>()->OnScreen();
    UpgradeUI& upgrades = *game.Root().UpgradeUI;
    upgrades.Show(); // in the middle of the sentence
    game.RunFor(0.5);
    game.TakePicture("Subtitle-Upgrades");
    const Rect place = line.Find<Rectangle>()->OnScreen();
    EXPECT_LE(line.TextArea().Height, line.Find<Rectangle>()->Height());
    EXPECT_GE(line.ShownSize(), 20);
    EXPECT_TRUE(place.X > 0 && place.Y + place.Height < 720);
    for (const Selectable* button : upgrades.Self().AllBelow<Selectable>())
        EXPECT_FALSE(overlap(place, button->Find<Rectangle>()->OnScreen())) << button->Self().Path();
    for (const Label* other : upgrades.Self().AllBelow<Label>())
        EXPECT_FALSE(overlap(place, other->Find<Rectangle>()->OnScreen())) << other->Text;
    EXPECT_EQ(game.Get<Interface>().Drawn().Vertices.back().Tint, line.Tint.Bytes()) << "something covers it";
    game.Root().EscMenu->Show();
    game.RunFor(0.5);
    game.TakePicture("Subtitle-Pause");
    EXPECT_NE(game.Get<Interface>().Drawn().Vertices.back().Tint, line.Tint.Bytes()) << "it covers the pause menu";
    game.Root().EscMenu->Hide();
    upgrades.Hide();
    game.Frames(2);
    game.TakePicture("Subtitle-Closed");
    const Rect again = line.Find<Rectangle>()->OnScreen();
    EXPECT_TRUE(again.X == usual.X && again.Y == usual.Y && again.Width == usual.Width);
    EXPECT_EQ(line.ShownSize(), line.Size);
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
