#include "engine/input/Window.h"
#include "engine/app/Engine.h"
#include "engine/base/Files.h"
#include "engine/input/Input.h"
#include "tests/runner/Apart.h"
#include "tests/support/OwnWindow.h"
#include "tests/support/ScreenDevices.h"
#include "tests/support/SdlVersion.h"
#include "tests/support/VirtualScreen.h"
#include <SDL2/SDL.h>
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>
#include <unistd.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// Gives the focus to the game's window, to another one, and back.
void changeFocus(const std::function<void(bool hasFocus)>& whenChanged)
{
    setenv("DBUS_SESSION_BUS_ADDRESS", "none", 1); // a developer's own desktop would answer
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    App app(settings);
    App::Entered here(app);
    app.Add<Window>("Test", 640, 480);
    SDL_Window* const other = SDL_CreateWindow("Other", 0, 0, 100, 100, SDL_WINDOW_SHOWN);
    for (const std::string front : {"Test", "Other", "Test"})
    {
        // Some versions of SDL only ask a window manager for the focus, and there is none here.
        EXPECT_EQ(std::system(("xdotool search --name " + front + " windowfocus").c_str()), 0);
        const auto hasFocus = [&] { return SDL_GetWindowTitle(SDL_GetKeyboardFocus()) == front; };
        for (int tries = 0; tries < 500 || (!hasFocus() && tries < 10'000); ++tries)
            app.Frame(1.0 / 60), usleep(1000);
        whenChanged(front == "Test");
    }
    SDL_DestroyWindow(other);
}
} // namespace

/// Sends real events of the library, without a screen.
TEST(Window, HearsDevicesAndInterruptions)
{
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_JOYSTICK_ALLOW_BACKGROUND_EVENTS", "1", 1); // without a screen, no window has the focus
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    App app(settings); // without the engine, since nothing can be drawn here
    App::Entered here(app);
    auto frames = [&](int count = 1)
    {
        while (count--)
            app.Frame(1.0 / 60);
    };
    Window* window = &app.Add<Window>("Test", 1280, 720);
    EXPECT_EQ(window->Width(), 1280);
    EXPECT_EQ(window->NativeHandle(), "");
    Input& input = app.Add<Input>();
    frames();
    const size_t others = input.Player().Joysticks().size(); // a developer's own

    int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                           SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(device, 0);
    frames();
    ASSERT_EQ(input.Player().Joysticks().size(), others + 1);
    SDL_Joystick* joystick = SDL_JoystickOpen(device);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTX, 32767);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, -32768);
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_A, 1);
    frames(2);
    EXPECT_EQ(input.Player().Axis("Move Forward"), 1);
    EXPECT_EQ(input.Player().Axis("Move Sideways"), 1) << "ships only roll at the end of the stick's way";
    EXPECT_TRUE(input.Player().IsHeld("Jump"));
    EXPECT_TRUE(input.IsControllerActive());
    const auto look = [&](float right, float up)
    {
        SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_RIGHTX, static_cast<int16_t>(right * 32767));
        SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_RIGHTY, static_cast<int16_t>(-up * 32767));
        frames(2);
        return Vector2(input.Player().Axis("Look Sideways"), input.Player().Axis("Look Up"));
    };
    EXPECT_EQ(look(0.14f, -0.14f), Vector2()) << "a worn stick may rest there";
    const Vector2 gentle = look(0.25f, 0.15f), full = look(1, 0.6f);
    EXPECT_NEAR(gentle.Y / gentle.X, full.Y / full.X, 0.01f) << "both go where the stick points";
    EXPECT_EQ(look(1, 0.12f), Vector2(1, 0)) << "a quick turn stays level";
    SDL_JoystickClose(joystick);
    SDL_JoystickDetachVirtual(device);
    frames(2);
    EXPECT_EQ(input.Player().Joysticks().size(), others);
    EXPECT_FALSE(input.Player().IsHeld("Jump"));

    auto key = [](uint32_t type, SDL_Keycode code)
    {
        SDL_Event event{};
        event.type = type;
        event.key.keysym.sym = code;
        event.key.keysym.scancode = SDL_GetScancodeFromKey(code);
        SDL_PushEvent(&event);
    };
    auto windowEvent = [](uint8_t what)
    {
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = what;
        SDL_PushEvent(&event);
    };
    key(SDL_KEYDOWN, SDLK_LSHIFT);
    key(SDL_KEYDOWN, SDLK_w);
    frames();
    EXPECT_TRUE(input.WentDown(Key::LeftShift));
    EXPECT_TRUE(input.WentDown(Key::W));
    int lost = 0;
    window->FocusLost.Add([&] { ++lost; });
    windowEvent(SDL_WINDOWEVENT_FOCUS_LOST); // the key-up event will never arrive
    frames();
    EXPECT_EQ(lost, 1);
    EXPECT_TRUE(input.WentUp(Key::W));

    SDL_Event finger{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.fingerId = 7'000'000'000; // some screens use such large ids
    finger.tfinger.x = 0.5f, finger.tfinger.y = 0.25f;
    SDL_PushEvent(&finger);
    frames();
    ASSERT_EQ(input.Touches().size(), 1u);
    EXPECT_EQ(input.Touches()[0].Finger, 0);
    EXPECT_EQ(input.Touches()[0].Position, Vector2(640, 180));
    EXPECT_TRUE(input.HasTouchScreen);
    finger.type = SDL_FINGERUP;
    SDL_PushEvent(&finger);
    frames(2);
    EXPECT_TRUE(input.Touches().empty());
    const auto hearsLetters = [] { return SDL_EventState(SDL_TEXTINPUT, SDL_QUERY) == SDL_ENABLE; };
    EXPECT_TRUE(hearsLetters()) << "the tap may have selected a text field";
    frames(2);

    const auto mouse = [](uint32_t type, int x, int y)
    {
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION)
            event.motion.x = x, event.motion.y = y;
        else
            event.button.button = SDL_BUTTON_LEFT, event.button.x = x, event.button.y = y;
        SDL_PushEvent(&event);
    };
    EXPECT_FALSE(hearsLetters());
    mouse(SDL_MOUSEBUTTONDOWN, 100, 50);
    mouse(SDL_MOUSEBUTTONUP, 100, 50);
    mouse(SDL_MOUSEMOTION, 700, 300);
    frames();
    EXPECT_TRUE(input.MouseWentDown(0));
    EXPECT_EQ(input.MousePosition(), Vector2(100, 50)) << "not where it went afterwards";
    frames();
    EXPECT_TRUE(input.MouseWentUp(0));
    EXPECT_TRUE(hearsLetters()) << "the click may have selected a text field";
    EXPECT_EQ(input.MousePosition(), Vector2(100, 50));
    frames();
    EXPECT_EQ(input.MousePosition(), Vector2(700, 300));
    input.Cursor = CursorMode::Locked; // in a fight
    frames(3);
    for (const uint32_t type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP, SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP})
        mouse(type, 640, 360);
    key(SDL_KEYDOWN, SDLK_w);
    frames();
    EXPECT_TRUE(input.MouseWentDown(0));
    EXPECT_TRUE(input.WentDown(Key::W)) << "fast clicks do not delay keys";
    EXPECT_FALSE(hearsLetters());

    SDL_Event quit{};
    quit.type = SDL_QUIT;
    SDL_PushEvent(&quit);
    frames();
    EXPECT_TRUE(app.Quits());
}

/// A laptop with a touch screen counts as a phone only while the player uses fingers.
TEST(Window, KeysAndMouseHideTheControlsForFingersUntilOneComesDown)
{
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_MOUSE_TOUCH_EVENTS", "1", 1); // this also makes the mouse a touch screen
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    App app(settings);
    App::Entered here(app);
    app.Add<Window>("Test", 1280, 720);
    const Input& input = app.Add<Input>();
    app.Frame(1.0 / 60);
    EXPECT_TRUE(input.HasTouchScreen);
    const auto showsAfter = [&](uint32_t type, auto... details)
    {
        SDL_Event event{};
        event.type = type;
        (details(event), ...);
        SDL_PushEvent(&event);
        app.Frame(1.0 / 60);
        return input.HasTouchScreen;
    };
    const auto key = [](SDL_Scancode place) { return [=](SDL_Event& event) { event.key.keysym.scancode = place; }; };
    const auto of = [](SDL_TouchID screen) { return [=](SDL_Event& event) { event.tfinger.touchId = screen; }; };
    EXPECT_FALSE(showsAfter(SDL_MOUSEMOTION));
    EXPECT_FALSE(showsAfter(SDL_FINGERDOWN, of(SDL_MOUSE_TOUCHID)));
    EXPECT_TRUE(showsAfter(SDL_FINGERDOWN, of(1)));
    EXPECT_TRUE(showsAfter(SDL_MOUSEMOTION)) << "the pointer follows the finger";
    EXPECT_TRUE(showsAfter(SDL_FINGERUP, of(1)));
    EXPECT_TRUE(showsAfter(SDL_KEYDOWN, key(SDL_SCANCODE_VOLUMEUP))) << "phones have this key";
    if (!IsBuiltOnSdl3()) // it loses this key if a program sends it
    {
        EXPECT_TRUE(showsAfter(SDL_KEYDOWN, key(SDL_SCANCODE_AC_BACK)));
    }
    EXPECT_FALSE(showsAfter(SDL_KEYDOWN, key(SDL_SCANCODE_W)));
}

TEST(Window, OpensAsThePlayerLeftItIfTheScreenAllowsIt)
{
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    settings.Saves = std::filesystem::temp_directory_path() / ("tarnwick-window-" + std::to_string(getpid()));
    const auto open = [&](const std::function<void(Window&)>& use)
    {
        App app(settings);
        App::Entered here(app);
        use(app.Add<Window>("Test", 640, 480));
    };
    const auto expectSize = [](const Window& window, int width, int height)
    { EXPECT_EQ(std::pair(window.Width(), window.Height()), std::pair(width, height)); };
    open(
        [&](Window& window)
        {
            expectSize(window, 640, 480);
            window.SetResolution({800, 600});
        });
    open(
        [&](Window& window)
        {
            expectSize(window, 800, 600);
            window.SetFullScreen(true);
        });
    Resolution screen;
    open(
        [&](Window& window)
        {
            EXPECT_TRUE(window.FullScreen());
            screen = window.Resolutions().at(0);
            expectSize(window, screen.Width, screen.Height);
            window.SetFullScreen(false);
        });
    open(
        [&](Window& window)
        {
            EXPECT_FALSE(window.FullScreen());
            expectSize(window, 800, 600);
            window.SetResolution({screen.Width + 1, screen.Height});
        });
    open([&](Window& window) { expectSize(window, 640, 480); });
    std::filesystem::remove_all(settings.Saves);
}

TEST(Window, KnowsItsSizeWhereItCannotChangeIt)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    settings.Saves = std::filesystem::temp_directory_path() / ("tarnwick-tiled-" + std::to_string(getpid()));
    {
        App app(settings);
        App::Entered here(app);
        Window& window = app.Add<Window>("Test", 640, 480);
        const auto manager = KeepWindowsAsTheyAre();
        window.SetResolution({800, 600});
        app.Frame(1.0 / 60);
        EXPECT_EQ(std::pair(window.Width(), window.Height()), std::pair(640, 480));
    }
    std::filesystem::remove_all(settings.Saves);
}

TEST(Window, KeepsTheScreenOnOnlyWhileItHasTheFocus)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    changeFocus([](bool hasFocus) { EXPECT_EQ(TurnsScreenOff(hasFocus ? 2 : 20), !hasFocus); });
}

TEST(Window, PrintsNothingWhereItCannotKeepTheScreenOn)
{
    if (!HasVirtualScreen("MIT-SCREEN-SAVER")) // as on Wayland desktops
        GTEST_SKIP() << "cannot start a virtual screen";
    testing::internal::CaptureStderr();
    changeFocus([](bool) {});
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "");
}

TEST(Window, ComesBackIfItsMonitorIsTurnedOffDuringFullScreen)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    settings.Saves = std::filesystem::temp_directory_path() / ("tarnwick-monitor-" + std::to_string(getpid()));
    {
        App app(settings);
        App::Entered here(app);
        Window& window = app.Add<Window>("Test", 640, 480);
        SDL_Window* const own = OwnWindow();
        for (const auto& [before, after] : {std::pair(700, 700), {1500, 20}}) // the screen ends at 1280
        {
            SDL_SetWindowPosition(own, before, 100);
            window.SetFullScreen(true);
            EXPECT_TRUE(AskForMonitorThatIsOff()) << "as SDL does when full screen ends";
            window.SetFullScreen(false);
            int x, y;
            SDL_GetWindowPosition(own, &x, &y);
            EXPECT_EQ(x, after);
        }
    }
    std::filesystem::remove_all(settings.Saves);
}

TEST(Window, KeepsTheResolutionOfAMonitorBesideAnother)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    ASSERT_TRUE(PutMonitorToTheRight());
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    settings.Saves = std::filesystem::temp_directory_path() / ("tarnwick-beside-" + std::to_string(getpid()));
    {
        App app(settings);
        App::Entered here(app);
        Window& window = app.Add<Window>("Test", 320, 240);
        const std::vector<Resolution> sizes = window.Resolutions();
        EXPECT_GT(sizes.size(), 1u) << "a window can have any size";
        window.SetFullScreen(true);
        for (const Resolution& size : sizes)
            window.SetResolution(size);
        const std::vector<Resolution> offered = window.Resolutions();
        ASSERT_EQ(offered.size(), 1u) << "with any other, the monitor would stay off after the game";
        EXPECT_EQ(offered[0].Width, 640);
        EXPECT_EQ(app.Preferences.Int("fullScreen.width"), 640) << "even if another one is chosen";
    }
    std::filesystem::remove_all(settings.Saves);
}

TEST(Window, TellsWhereNoBrowserStarts)
{
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    App app(settings);
    App::Entered here(app);
    Window& window = app.Add<Window>("Test", 1280, 720);
    const std::string folder =
        std::filesystem::temp_directory_path() / ("tarnwick-browser-" + std::to_string(getpid()));
    Files::CreateFolder(folder);
    const std::string opener = folder + "/xdg-open";
    setenv("PATH", folder.c_str(), 1);
    const auto opens = [&](const std::string& address)
    {
        bool hasFailed = false;
        window.OpenAddress(address, [&] { hasFailed = true; });
        for (int tries = 0; tries < 200 && !hasFailed; ++tries)
            app.Frame(1.0 / 60), usleep(1000);
        return !hasFailed;
    };
    EXPECT_FALSE(opens("https://example.org")) << "nothing there can start one";
    for (const int status : {0, 3})
    {
        Files::WriteText(opener, "#!/bin/sh\necho \"$1\" > \"" + folder + "/opened\"\nexit " + std::to_string(status));
        std::filesystem::permissions(opener, std::filesystem::perms::owner_all);
        EXPECT_EQ(opens("https://example.org/a;b"), status == 0);
        EXPECT_EQ(Files::ReadText(folder + "/opened"), "https://example.org/a;b\n");
    }
    std::filesystem::remove_all(folder);
}

TEST(Window, CanBeDrawnIntoEvenIfPlayersChooseWaylandForAllTheirGames)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    setenv("SDL_VIDEODRIVER", "wayland", 1);
    AppSettings settings;
    settings.Data = DataFolders();
    settings.IsQuiet = true;
    App app(settings);
    App::Entered here(app);
    EXPECT_NE(app.Add<Window>("Test", 640, 480).NativeHandle(), "");
}

} // namespace tarnwick
