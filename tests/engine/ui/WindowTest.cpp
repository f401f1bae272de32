#include "engine/input/Window.h"
#include "engine/app/TestApp.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "tests/runner/Apart.h"
#include "tests/support/VirtualScreen.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// Tests the whole chain: a pointer on a screen, a window, the panel with all controls, and the resulting picture.
class WindowTest : public testing::Test
{
protected:
    void SetUp() override
    {
        if (!HasVirtualScreen())
            GTEST_SKIP() << "cannot start a virtual screen";
        App.emplace(EngineOptions{.Window = true});
        ASSERT_TRUE(App->Find<Renderer>());
        App->World.LoadScene("Controls");
        App->Frames(10);
    }
    void Point(const std::string& commands)
    {
        ASSERT_EQ(std::system(("xdotool " + commands).c_str()), 0);
        // The display server decides when the window receives the event.
        for (int i = 0; i < 8; ++i)
        {
            usleep(5000);
            App->Frames();
        }
    }
    /// Returns how much of an area is orange, 0 to 1.
    float Orange(int left, int top, int width, int height)
    {
        std::shared_ptr<Texture> picture = App->Get<Renderer>().ReadPixels();
        int count = 0;
        for (int y = top; y < top + height; ++y)
            for (int x = left; x < left + width; ++x)
                count += picture->Pixel(x, y).R > 180 && picture->Pixel(x, y).B < 90;
        return static_cast<float>(count) / static_cast<float>(width * height);
    }
    std::optional<TestApp> App;
};
} // namespace

TEST_F(WindowTest, ShowsColouredLettersOfEveryScript)
{
    Label& label = *App->World.FindNamed("Title")->Find<Label>();
    const Rect place = label.Frame()->OnScreen();
    auto ink = [&](const std::string& text)
    {
        label.Text = text;
        App->Frames();
        return Orange(static_cast<int>(place.X), static_cast<int>(place.Y), 48, 48);
    };
    EXPECT_EQ(ink("W"), 0);
    // If the fonts lacked these letters, each would be drawn as the same box, with the same amount of ink.
    for (auto [light, heavy] :
         {std::pair("i", "W"), std::pair("一", "钢"), std::pair("ノ", "ぼ"), std::pair("ㅣ", "뷁")})
    {
        const float little = ink(std::string("<color=orange>") + light + "</color>");
        EXPECT_GT(little, 0.005f) << light;
        EXPECT_GT(ink(std::string("<color=#FF8000>") + heavy + "</color>"), little * 1.5f) << heavy;
    }
}

TEST_F(WindowTest, APointerPressesAButtonAndDragsASlider)
{
    auto& button = *App->World.FindNamed("Fight")->Find<Button>();
    auto& slider = *App->World.FindNamed("Volume")->Find<Slider>();
    int clicks = 0;
    button.Clicked.Add([&] { ++clicks; });
    Rect face = slider.Find<Rectangle>()->OnScreen(), plate = button.Find<Rectangle>()->OnScreen();
    auto part = [](float f) { return static_cast<int>(f); };
    auto plateIsOrange = [&]
    { return Orange(part(plate.X) + 20, part(plate.Y) + 15, 60, part(plate.Height) - 35) > 0.9f; };
    EXPECT_TRUE(plateIsOrange());
    std::string middle =
        std::to_string(part(plate.X + plate.Width / 2)) + " " + std::to_string(part(plate.Y + plate.Height / 2));
    Point("mousemove " + middle + " mousedown 1");
    EXPECT_TRUE(button.IsPressed());
    EXPECT_FALSE(plateIsOrange()); // it gets darker while it is pressed
    Point("mouseup 1");
    EXPECT_EQ(clicks, 1);

    float before = Orange(part(face.X), part(face.Y + face.Height / 2) - 3, part(face.Width), 6);
    Rect handle = slider.Handle->OnScreen();
    std::string row = " " + std::to_string(part(handle.Y + handle.Height / 2));
    Point("mousemove " + std::to_string(part(handle.X + handle.Width / 2)) + row + " mousedown 1");
    Point("mousemove " + std::to_string(part(face.X + 60)) + row);
    Point("mouseup 1 mousemove 5 5");
    EXPECT_LT(slider.Value(), 0.2f);
    EXPECT_GT(before, 0.4f);
    EXPECT_LT(Orange(part(face.X), part(face.Y + face.Height / 2) - 3, part(face.Width), 6), 0.25f);
    EXPECT_EQ(App->Errors, std::vector<std::string>());
}

TEST_F(WindowTest, AMouseButtonThatIsReleasedOutsideIsReleased)
{
    App->Get<Window>().SetResolution({640, 360}); // in the middle of the screen
    App->Frames(10);
    const Input& input = App->Get<Input>();
    Point("mousemove 640 360 mousedown 1");
    EXPECT_TRUE(input.IsMouseHeld(0));
    Point("mousemove 1270 10");
    EXPECT_TRUE(input.IsMouseHeld(0)) << "one may drag beyond the edge";
    Point("mouseup 1");
    EXPECT_FALSE(input.IsMouseHeld(0));
}

} // namespace tarnwick
