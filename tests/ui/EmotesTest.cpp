#include "ai/CharacterTracker.h"
#include "core/settings/SettingsManager.h"
#include "engine/input/Controller.h"
#include "engine/input/Input.h"
#include "engine/ui/Button.h"
#include "match/EmoteManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/match/EmoteSelectionUI.h"
#include "ui/match/EmoteSettingsUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct EmoteWheel : testing::TestWithParam<Hand>
{
    MenusApp Game{GetParam()};

    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
    void hold(bool isHeld)
    {
        if (GetParam() == Hand::Pad)
            Game.SetPad(PadElement::Left, isHeld ? 1.0f : 0.0f);
        else if (GetParam() == Hand::Mouse)
            isHeld ? Game.Hold(Key::G) : Game.Release(Key::G);
        else
            isHeld ? Game.Touch(0, button()) : Game.Lift(0);
        Game.Frames(3);
    }
    Vector2 button() const { return MenusApp::MiddleOf(*Game.World.FindNamed("MobileControls/Emote")); }
    /// A positive y points up.
    void point(Vector2 way)
    {
        if (GetParam() == Hand::Pad)
        {
            Game.SetPad(PadElement::RightX, way.X), Game.SetPad(PadElement::RightY, way.Y);
            Game.Frames(20);
            Game.SetPad(PadElement::RightX, 0), Game.SetPad(PadElement::RightY, 0);
        }
        for (int i = 1; i <= 20 && GetParam() != Hand::Pad; ++i)
        {
            const Vector2 moved(way.X * 10, -way.Y * 10);
            GetParam() == Hand::Finger ? Game.Touch(0, button() + moved * static_cast<float>(i))
                                       : Game.Get<Input>().MoveMouseBy(moved);
            Game.Frames();
        }
        Game.Frames(3);
    }
};
} // namespace

TEST_P(EmoteWheel, PlaysWhatOnePointsAt)
{
    Game.BeginRun();
    ASSERT_TRUE(Game.RunUntil([] { return CharacterTracker::Instance()->GetPlayerRobot(); }));
    Game.Frames(60);
    const FirstPersonMover& robot = *Found(CharacterTracker::Instance()->GetPlayerRobot());
    const EmoteSelectionUI& wheel = *Game.Root().EmoteSelectionUI;
    const float facing = robot.Self().LocalEuler().Y;
    hold(true);
    ASSERT_TRUE(wheel.IsActive());
    hold(false);
    EXPECT_FALSE(wheel.IsActive());
    EXPECT_EQ(robot.GetEmotePlaying(), nullptr); // no emote was selected

    hold(true);
    point({0, -1});
    hold(false);
    ASSERT_TRUE(robot.GetEmotePlaying());
    // The first emote is at the top of the wheel, the fifth at the bottom.
    EXPECT_EQ(robot.GetEmotePlaying()->EmoteID, SettingsManager::Instance()->GetSelectedEmoteIDs()[4]);
    EXPECT_NEAR(robot.Self().LocalEuler().Y, facing, 0.01f); // the view has not turned in the meantime

    // Settings for the view do not bend the arrow.
    SettingsManager::Instance()->SetEqualLookRatio(true);
    Game.RunFor(3);
    hold(true);
    point({0.2f, -0.2f});
    EXPECT_NEAR(DeltaAngle(wheel.SelectionArrow->Self().LocalEuler().Z, -45), 0, 3);
    hold(false);
}

INSTANTIATE_TEST_SUITE_P(WithEach, EmoteWheel, testing::Values(Hand::Mouse, Hand::Finger, Hand::Pad));

TEST(EmotesByTouch, AFingerChoosesTheEmoteThatItTouches)
{
    MenusApp game(Hand::Finger);
    game.BeginRun();
    ASSERT_TRUE(game.RunUntil([] { return CharacterTracker::Instance()->GetPlayerRobot(); }));
    game.Frames(60);
    const FirstPersonMover& robot = *Found(CharacterTracker::Instance()->GetPlayerRobot());
    const Vector2 button = MenusApp::MiddleOf(*game.World.FindNamed("MobileControls/Emote"));
    auto isPlaying = [&](size_t place)
    {
        game.Frames(3);
        return robot.GetEmotePlaying() &&
               robot.GetEmotePlaying()->EmoteID == SettingsManager::Instance()->GetSelectedEmoteIDs()[place];
    };
    for (const size_t place : {0u, 2u, 6u})
    {
        game.Touch(0, button);
        game.Frames(3);
        const Vector2 emote = MenusApp::MiddleOf(game.Element("EmoteSelectionUI/Icons").Child(place));
        for (int i = 1; i <= 10; ++i)
        {
            game.Touch(0, button + (emote - button) * (static_cast<float>(i) / 10));
            game.Frames();
        }
        game.Frames(3);
        game.Lift(0);
        EXPECT_TRUE(isPlaying(place)) << place;
        game.RunFor(4);
    }

    // Another finger can touch the emote, even where the stick is.
    game.Touch(0, button);
    game.Frames(3);
    game.Touch(1, MenusApp::MiddleOf(game.Element("EmoteSelectionUI/Icons").Child(2)));
    game.Frames(3);
    game.Lift(1);
    game.Frames(3);
    game.Lift(0);
    EXPECT_TRUE(isPlaying(2));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(EmoteSettings, APlaceOnTheWheelIsFoundByItsEmote)
{
    MenusApp game;
    SettingsManager& settings = *SettingsManager::Instance();
    EmoteSettingsUI& panel = *game.Root().EmoteSettingsUI;
    using List = std::vector<std::string>;
    // An emote of another version is in the list. It has no place on the wheel.
    settings.SetSelectedEmoteIDs({"Wave", "FromTheFuture", "Bow", "Laugh"});
    panel.Show();
    game.Frames(2);
    const Object& wheel = game.Element("EmoteSettingsUI/Body/Wheel");
    auto press = [&](const Object& icon)
    {
        icon.Find<Button>()->Click();
        game.Frames(2);
    };
    ASSERT_EQ(wheel.Children().size(), 3u);
    press(wheel.Child(0));
    EXPECT_TRUE(panel.IsEmoteLibraryOpen());
    press(wheel.Child(0)); // the player has changed their mind
    EXPECT_FALSE(panel.IsEmoteLibraryOpen());
    press(wheel.Child(0)), press(wheel.Child(2));
    EXPECT_EQ(settings.GetSelectedEmoteIDs(), (List{"Laugh", "FromTheFuture", "Bow", "Wave"}));

    const Object& library = game.Element("EmoteSettingsUI/Body/Library/List/Viewport/Content");
    ASSERT_EQ(library.Children().size(), 9u);
    press(wheel.Child(1));
    press(library.Child(0)); // Cheer is the first that is not locked
    EXPECT_EQ(settings.GetSelectedEmoteIDs(), (List{"Laugh", "FromTheFuture", "Cheer", "Wave"}));
    EXPECT_EQ(library.Child(0).Find<EmoteSelectionUIItem>()->GetEmoteDefinition().EmoteID, "Bow");
    press(wheel.Child(1));
    press(library.Child(8)); // locked
    EXPECT_TRUE(panel.IsEmoteLibraryOpen());
    EXPECT_EQ(settings.GetSelectedEmoteIDs()[2], "Cheer");
    panel.Hide();
    EXPECT_EQ(game.Errors, List());
}

TEST(EmoteSettings, AnotherEmoteTakesThePlaceOfAnExclusiveOneThatIsGone)
{
    MenusApp game;
    SettingsManager& settings = *SettingsManager::Instance();
    settings.SetSelectedEmoteIDs({"Wave", "Trophy"});
    game.Root().EmoteSettingsUI->Show();
    game.Frames(2);
    game.Element("EmoteSettingsUI/Body/Wheel").Child(1).Find<Button>()->Click();
    game.Frames(2);
    game.Element("EmoteSettingsUI/Body/Library/List/Viewport/Content").Child(0).Find<Button>()->Click();
    EXPECT_EQ(settings.GetSelectedEmoteIDs(), (std::vector<std::string>{"Wave", "Bow"}));
}

} // namespace tarnwick
