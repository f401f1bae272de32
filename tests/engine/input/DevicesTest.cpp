#include "engine/app/Engine.h"
#include "engine/input/Input.h"
#include "engine/input/Window.h"
#include "tests/runner/Apart.h"
#include "tests/support/ScreenDevices.h"
#include "tests/support/SdlVersion.h"
#include "tests/support/VirtualScreen.h"
#include <cstdlib>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// The numbers of keys on the screen's server, which name their places.
constexpr int aboveTab = 49, placeOfQ = 24, placeOfW = 25, rightOfL = 47;

/// Tests the way from a real server's keyboard and mouse to the game's actions.
class DevicesTest : public testing::Test
{
protected:
    void SetUp() override
    {
        if (!HasVirtualScreen())
            GTEST_SKIP() << "cannot start a virtual screen";
    }
    static void Run(const std::string& command) { ASSERT_EQ(std::system(command.c_str()), 0) << command; }
    /// Starts the game, without a picture.
    void Open()
    {
        TearDown();
        AppSettings settings;
        settings.Data = DataFolders();
        settings.IsQuiet = true;
        settings.Saves = testing::TempDir() + "tarnwick-devices-" + std::to_string(getpid());
        _app = std::make_unique<App>(settings);
        _here.emplace(*_app);
        _app->Add<Window>("Test", 640, 480);
        _app->Add<Input>();
        Until([] { return false; }, 30); // the window gets the focus
    }
    Input& In() { return _app->Get<Input>(); }
    /// The server decides when the window gets an event.
    template <class Condition>
    bool Until(Condition&& condition, int frames = 400)
    {
        for (; frames > 0; --frames, usleep(5000))
            if (_app->Frame(1.0 / 60); condition())
                return true;
        return false;
    }
    /// Returns the name of the key in this place, and stops while it is held.
    std::string Hold(int place)
    {
        Run("xdotool keydown " + std::to_string(place));
        return Until([&] { return In().AnyKeyWentDown(); })
                   ? In().Keyboard().ElementName(In().Keyboard().ButtonThatWentDown())
                   : "nothing";
    }
    bool Release(int place)
    {
        Run("xdotool keyup " + std::to_string(place));
        return Until(
            [&]
            {
                for (int key = 0; key < In().Keyboard().ElementCount(); ++key)
                    if (In().Keyboard().IsHeld(key))
                        return false;
                return true;
            });
    }

    void TearDown() override { _here.reset(), _app.reset(); }

private:
    std::unique_ptr<App> _app;
    std::optional<App::Entered> _here;
};
} // namespace

TEST_F(DevicesTest, KeysToMoveWithAreInTheSamePlaceOnEveryKeyboard)
{
    const struct
    {
        const char *Layout, *WasdAndQ, *RightOfL;
    } keyboards[] = {
        {"us", "W A S D Q", "Semicolon"},
        {"fr", "Z Q S D A", "M"},
        {"de", "W A S D Q", "Ö"},
        {"es", "W A S D Q", "Ñ"},
        {"ru", "W A S D Q", "Semicolon"},
        {"il", "W A S D Q", "Semicolon"},
        {"us dvorak", "Comma A O E Quote", "S"},
        {"fr bepo", "É A U I B", "N"},
    };
    for (const auto& keyboard : keyboards)
    {
        SCOPED_TRACE(keyboard.Layout);
        Run(std::string("setxkbmap ") + keyboard.Layout);
        Open();
        std::string inTheirPlaces;
        for (const Key key : {Key::W, Key::A, Key::S, Key::D, Key::Q})
            inTheirPlaces += (inTheirPlaces.empty() ? "" : " ") + KeyLabel(In().InPlaceOf(key));
        EXPECT_EQ(inTheirPlaces, keyboard.WasdAndQ);
        Hold(placeOfW);
        EXPECT_EQ(In().Player().Axis("Move Forward"), 1);
        EXPECT_TRUE(Release(placeOfW));
        Hold(placeOfQ);
        EXPECT_TRUE(In().Player().IsHeld("Ability"));
        EXPECT_TRUE(Release(placeOfQ));
        EXPECT_EQ(Hold(aboveTab), "Backquote");
        EXPECT_TRUE(Release(aboveTab));
        EXPECT_EQ(Hold(rightOfL), keyboard.RightOfL);
        EXPECT_TRUE(Release(rightOfL));
    }
}

TEST_F(DevicesTest, EachKeyForAnAccentIsAKeyOfItsOwn)
{
    constexpr int rightOfP = 34, twoRightOfL = 48;
    Run("setxkbmap es");
    Open();
    EXPECT_EQ(Hold(rightOfP), "Accent 47");
    EXPECT_TRUE(Release(rightOfP));
    EXPECT_EQ(Hold(twoRightOfL), "Accent 52");
    EXPECT_TRUE(Release(twoRightOfL));
}

TEST_F(DevicesTest, TheLayoutMayChangeWhileTheGameRuns)
{
    Run("setxkbmap fr");
    Open();
    EXPECT_EQ(Hold(placeOfW), "Z");
    Run("setxkbmap us");
    EXPECT_TRUE(Until([&] { return In().Layout().empty(); }));
    EXPECT_TRUE(Release(placeOfW));
    EXPECT_EQ(Hold(placeOfW), "W");
    EXPECT_EQ(In().Player().Axis("Move Forward"), 1);
    EXPECT_TRUE(Release(placeOfW));
}

TEST_F(DevicesTest, ThePlayerMaySwitchBetweenLayouts)
{
    if (IsBuiltOnSdl3())
        GTEST_SKIP() << "SDL 3 switches by itself, even while a key is held";
    Run("setxkbmap us,fr,ru");
    Open();
    EXPECT_EQ(Hold(placeOfW), "W");
    SwitchLayout(1);
    Until([] { return false; }, 20);
    EXPECT_EQ(In().Player().Axis("Move Forward"), 1) << "nobody stops walking";
    EXPECT_TRUE(Release(placeOfW));
    EXPECT_TRUE(Until([&] { return In().InPlaceOf(Key::W) == Key::Z; }));
    SwitchLayout(2);
    Until([] { return false; }, 20);
    EXPECT_EQ(In().InPlaceOf(Key::W), Key::Z) << "the keyboard still has the French letters";
    SwitchLayout(0);
    EXPECT_TRUE(Until([&] { return In().Layout().empty(); }));
    Run("setxkbmap de,ru");
    EXPECT_TRUE(Until([&] { return In().InPlaceOf(Key::Y) == Key::Z; }));
    SwitchLayout(1);
    Until([] { return false; }, 20);
    EXPECT_EQ(In().InPlaceOf(Key::Y), Key::Z);
}

TEST_F(DevicesTest, AQuickMouseLosesNoMovementAndNoneCountsTwice)
{
    Open();
    Vector2 seen;
    const auto look = [&] { return seen += In().MouseMovement(), false; };
    In().Cursor = CursorMode::Locked;
    Until(look, 5);
    seen = {};
    std::string moves;
    for (int i = 0; i < 500; ++i)
        moves += " mousemove_relative 1 0";
    for (int i = 0; i < 4; ++i)
    {
        Run("xdotool" + moves + " &");
        EXPECT_TRUE(Until([&] { return look() || seen.X >= 500 * static_cast<float>(i + 1); }, 2000));
    }
    Until(look, 10);
    EXPECT_EQ(seen, Vector2(2000, 0));
}

TEST_F(DevicesTest, AMouseMayBeUnpluggedInTheFrameInWhichItMoves)
{
    Open();
    EXPECT_TRUE(MoveAndUnplugMouse());
    Until([] { return false; }, 5); // would end the program
}

TEST_F(DevicesTest, TheMouseTurnsNothingWhileAnotherWindowHasTheFocus)
{
    Open();
    Vector2 seen;
    const auto look = [&] { return seen += In().MouseMovement(), false; };
    const std::string move = "xdotool mousemove_relative 30 0";
    In().Cursor = CursorMode::Locked;
    Until(look, 20);
    seen = {};
    Run(move);
    EXPECT_TRUE(Until([&] { return look() || seen.X == 30; }));
    Run("xdotool getwindowfocus > " + testing::TempDir() + "focus");
    Run("xdotool windowfocus $(xdotool search --maxdepth 0 '.*' | head -1)");
    Until(look, 20);
    Run(move);
    Until(look, 40);
    EXPECT_EQ(seen.X, 30);
    Run("xdotool windowfocus $(cat " + testing::TempDir() + "focus)");
    Until(look, 20);
    Run(move);
    EXPECT_TRUE(Until([&] { return look() || seen.X == 60; }));
}

} // namespace tarnwick
