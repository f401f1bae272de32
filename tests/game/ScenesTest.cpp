#include "engine/app/TestApp.h"
#include "engine/render/Renderer.h"
#include "tests/runner/Apart.h"
#include "tests/support/VirtualScreen.h"
#include "tests/support/game/yard/YardTypes.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
constexpr int columns = 16, rows = 9, cell = 40;

/// Returns the average colours of a scene in a window, cell by cell.
std::vector<Colour> pictureOf(const char* scene, bool mobile)
{
    TestApp app({.Window = true, .Width = columns * cell, .Height = rows * cell, .Mobile = mobile});
    AddGameAndYard(app);
    app.World.LoadScene(scene);
    app.Frames(40);
    const std::shared_ptr<Texture> picture = app.Get<Renderer>().ReadPixels();
    std::vector<Colour> cells(columns * rows, Colour(0, 0, 0, 0));
    for (int y = 0; y < rows * cell; ++y)
        for (int x = 0; x < columns * cell; ++x)
        {
            Colour& sum = cells[static_cast<size_t>(y / cell * columns + x / cell)];
            sum = sum + Colour(picture->Pixel(x, y)) * (1.0f / (cell * cell));
        }
    EXPECT_EQ(app.Errors, std::vector<std::string>()) << scene;
    return cells;
}
} // namespace

TEST(Scenes, AreLitAndLookTheSameOnDesktopsAndPhones)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    for (const char* scene : {"Yard", "Senses"})
    {
        const std::vector<Colour> desktop = pictureOf(scene, false), phone = pictureOf(scene, true);
        float darkest = 1, brightest = 0, difference = 0;
        for (size_t i = 0; i < desktop.size(); ++i)
        {
            darkest = std::min(darkest, desktop[i].G), brightest = std::max(brightest, desktop[i].G);
            difference =
                std::max({difference, std::abs(desktop[i].R - phone[i].R), std::abs(desktop[i].B - phone[i].B)});
        }
        EXPECT_GT(desktop[desktop.size() - 3].B, 0.2f) << scene << ": the floor";
        EXPECT_GT(brightest - darkest, 0.25f) << scene;
        EXPECT_LT(difference, 0.04f) << scene;
    }
}

} // namespace tarnwick
