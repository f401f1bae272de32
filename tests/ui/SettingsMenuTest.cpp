#include "ui/settings/SettingsMenu.h"
#include "core/localization/LocalizationManager.h"
#include "core/settings/SettingsData.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Files.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "tests/support/game/GameApp.h"
#include "tests/support/game/MenusApp.h"
#include "tests/support/game/WorkshopOfTest.h"
#include "ui/GameUIRoot.h"
#include "ui/widgets/MenuHelpers.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct SettingsScreen : testing::Test
{
    MenusApp Game{Hand::Pad};
    SettingsManager& Kept = *SettingsManager::Instance();
    SettingsMenu& Menu = *Game.Root().SettingsMenu;

    std::string file() { return Files::ReadText(Game.Settings.Saves + "/SettingsData.json"); }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
};
} // namespace

TEST_F(SettingsScreen, OpeningShowsWhatIsSetAndWritesNothing)
{
    Kept.SetControllerSensitivity(1.7f); // outside a slider's default range
    Kept.SetWorkshopInEndlessPolicy(WorkshopinEndlessPolicy::OnlyWorkshop);
    Kept.SetPreferredRegion(PreferredRegion::USEast);
    const std::string before = file();
    Menu.Show();
    EXPECT_EQ(Menu.ControllerSensitivitySlider->Value(), 1.7f);
    EXPECT_EQ(Menu.WorkshopLevelPolicyDropdown->Value(), 1);
    EXPECT_EQ(Menu.RegionDropdown->Chosen()->Text, "USEast");
    EXPECT_EQ(Menu.ScreenResolutionDropDown->Chosen()->Text, "1280 x 720");
    EXPECT_EQ(Menu.GarbageSettingsDropdown->Value(), static_cast<int>(Kept.GetGarbageSettings()));
    EXPECT_EQ(file(), before);

    Menu.GarbageSettingsDropdown->SetValue(1);
    LocalizationManager::Instance()->SetCurrentLanguage("de");
    EXPECT_EQ(Menu.GarbageSettingsDropdown->Chosen()->Text, Translated("Remove Some Garbage"));
    EXPECT_EQ(Menu.QualityDropDown->Options.front().Text, "Schnell");

    Game.Kept<Screen>().Width = 1600;
    Game.Frames(2);
    EXPECT_EQ(Menu.ScreenResolutionDropDown->Chosen()->Text, "1600 x 720") << "as full screen changes it";
}

TEST_F(SettingsScreen, EachControlChangesItsOwnSetting)
{
    Menu.Show();
    auto flip = [](Toggle* toggle) { return [toggle] { toggle->SetOn(!toggle->IsOn()); }; };
    auto slide = [](Slider* slider) { return [slider] { slider->SetPortion(0.123f); }; };
    auto pick = [](Dropdown* list) { return [list] { list->SetValue(list->Value() == 1 ? 2 : 1); }; };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"MouseSensitivity", slide(Menu.MouseSensitivitySlider)},
        {"ControllerSensitivity", slide(Menu.ControllerSensitivitySlider)},
        {"GyroSensitivity", slide(Menu.GyroSensitivitySlider)},
        {"SoundVolume", slide(Menu.SoundVolume)},
        {"MusicVolume", slide(Menu.MusicVolume)},
        {"CommentatorVolume", slide(Menu.CommentatorsVolume)},
        {"InvertMouse", flip(Menu.InvertMouseToggle)},
        {"InvertController", flip(Menu.InvertControllerToggle)},
        {"IsGyroInverted", flip(Menu.InvertGyroToggle)},
        {"EqualLookRatio", flip(Menu.EqualLookRatioToggle)},
        {"VsyncOn", flip(Menu.VsyncOnToggle)},
        {"HideGameUI", flip(Menu.HideGameUIToggle)},
        {"ShowSubtitles", flip(Menu.SubtitlesToggle)},
        {"VoiceChat", flip(Menu.VoiceChatToggle)},
        {"DisableDevLiveNotifications", flip(Menu.DevIsLiveEnabledToggle)},
        {"MuteTwitchEmotes", flip(Menu.MuteEmotesToggle)},
        {"PlayerPushesGarbage", flip(Menu.PlayerPushesGarbageToggle)},
        {"ForceRelayConnection", flip(Menu.RelayToggle)},
        {"MultiplayerCrossNetworkPlayEnabled", flip(Menu.MultiplayerCrossNetworkPlayToggle)},
        {"GyroscopeWorkMode", pick(Menu.GyroscopeWrokModeDropDown)},
        {"QualityName", pick(Menu.QualityDropDown)},
        {"StoryDifficultyIndex", pick(Menu.StoryModeDifficultyDropDown)},
        {"WorkshopInEndlessPolicy", pick(Menu.WorkshopLevelPolicyDropdown)},
        {"PreferredRegion", pick(Menu.RegionDropdown)},
        {"GarbageSettings", pick(Menu.GarbageSettingsDropdown)}};
    for (const auto& [name, change] : changes)
    {
        const std::string before = file();
        change();
        const std::string after = file();
        const auto differsAt = static_cast<size_t>(std::ranges::mismatch(before, after).in1 - before.begin());
        const size_t member = before.rfind(",\"", differsAt - 1) + 2;
        EXPECT_EQ(before.substr(member, before.find('"', member) - member), name);
    }
    EXPECT_EQ(Kept.GetPreferredRegion(), PreferredRegion::Australia);
}

TEST_F(SettingsScreen, ADraggedVolumeIsHeardNowAndThen)
{
    Game.Types.Add<Ears>();
    Ears& ears = Game.World.Create("Ears").Add<Ears>();
    Menu.Show();
    for (int frame = 1; frame <= 45; ++frame)
    {
        Menu.SoundVolume->SetValue(1 - static_cast<float>(frame) / 100);
        Game.Frames();
    }
    EXPECT_EQ(ears.Heard("SoundVolumeTest"), 2);
}

TEST_F(SettingsScreen, TheFocusWalksTheVisibleControlsOfThePage)
{
    ASSERT_TRUE(Game.Choose("Front/Settings") && Game.Choose("SoundTab/Button"));
    const Interface& toolkit = Game.Get<Interface>();
    Game.Push(PadElement::Right); // from every tab, Down leads into the visible page
    for (int i = 0; i < 5; ++i)
        Game.Push(PadElement::Down);
    EXPECT_EQ(toolkit.Selected(), &Menu.SubtitlesToggle->Self()) << "nothing lies below the last row";
    Game.Push(PadElement::Up);
    Game.Push(PadElement::Up);
    EXPECT_EQ(toolkit.Selected(), &Menu.MusicVolume->Self());
    Game.Push(PadElement::Left);
    EXPECT_LT(Kept.GetMusicVolume(), Kept.DefaultMusicVolume);
    Game.Push(PadElement::Up);
    Game.Push(PadElement::Up);
    EXPECT_EQ(toolkit.Selected(), &Game.Element("SoundTab/Button"));
}

TEST_F(SettingsScreen, PlayersLevelsAreOfferedOnlyIfThereIsAServiceForThem)
{
    const auto areOffered = [&]
    {
        EXPECT_TRUE(Game.Choose("Front/Settings") && Game.Choose("GameplayTab/Button"));
        return Game.Root().SettingsMenu->WorkshopLevelPolicyDropdown->Self().IsActive();
    };
    EXPECT_FALSE(areOffered());
    WorkshopOfTest::Open();
    Game.World.LoadScene("Gameplay");
    Game.Frames(3);
    Game.RunUntil([] { return !LevelManager::Instance()->IsSpawningCurrentLevel(); });
    Game.Push(PadElement::Guide);
    EXPECT_TRUE(areOffered());
}

TEST_F(SettingsScreen, AButtonIsMappedAnewAndKept)
{
    auto jumpsWith = [&](PadElement element)
    {
        Game.SetPad(element, 1);
        Game.Frames();
        const bool jumps = Game.Get<Input>().Player().IsHeld("Jump");
        Game.SetPad(element, 0);
        Game.Frames();
        return jumps;
    };
    ASSERT_TRUE(Game.Choose("Front/Settings") && Game.Choose("EditControls/Control"));
    for (Object* row : Game.Element("ControlMapperUI/Content").Children())
        row->Name = row->ChildNamed("Name")->Find<Label>()->Text;

    // The buttons for OK and Back in menus can be assigned like any other. They have no other effect meanwhile.
    for (PadElement answer : {PadElement::South, PadElement::East, PadElement::LeftStick})
    {
        ASSERT_TRUE(Game.Choose("ControlMapperUI/Jump/Joystick"));
        EXPECT_TRUE(Game.Shows("Listening"));
        Game.Push(answer);
        EXPECT_TRUE(Game.Shows("ControlMapperUI") && !Game.Shows("Listening"));
    }
    // A finger cannot be assigned, but it can cancel.
    ASSERT_TRUE(Game.Choose("ControlMapperUI/Jump/Mouse"));
    Game.InHand = Hand::Finger;
    Game.Tap({100, 100});
    EXPECT_FALSE(Game.Shows("Listening"));
    EXPECT_EQ(Game.Element("ControlMapperUI/Jump/Mouse").FindBelow<Label>()->Text, "–");
    ASSERT_TRUE(Game.Choose("ControlMapperUI/Head/Back"));

    Game.World.LoadScene("Gameplay");
    Game.Get<Input>().Player().LoadDefaults(ControllerKind::Joystick);
    Game.Frames(3);
    EXPECT_TRUE(jumpsWith(PadElement::LeftStick));
}

TEST_F(SettingsScreen, ADoubleClickOnAControlOnlyAsksForTheNewOne)
{
    ASSERT_TRUE(Game.Choose("Front/Settings") && Game.Choose("EditControls/Control"));
    const auto mapped = [&] { return Game.Element("MappingRow/Mouse").FindBelow<Label>()->Text; };
    for (const Hand hand : {Hand::Mouse, Hand::Finger})
        for (const char* cell : {"MappingRow/Keyboard", "MappingRow/Mouse"})
        {
            Game.InHand = hand;
            const Vector2 place = Game.MiddleOf(Game.Element(cell));
            Game.Tap(place);
            Game.Tap(place + Vector2(30, 0)); // fingers are not exact
            EXPECT_TRUE(Game.Shows("Listening")) << cell;
            Game.Strike(Key::Escape);
            EXPECT_FALSE(Game.Shows("Listening")) << cell;
            EXPECT_EQ(mapped(), "–") << cell;
        }
    const Vector2 place = Game.MiddleOf(Game.Element("MappingRow/Mouse"));
    Game.Tap(place);
    Game.Click(place, 1);
    Game.Frames(4);
    EXPECT_EQ(mapped(), "Right mouse button") << "another button is an answer";
}

} // namespace tarnwick
