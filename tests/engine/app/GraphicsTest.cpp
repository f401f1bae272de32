#include "engine/app/TestApp.h"
#include "engine/input/Window.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Interface.h"
#include "tests/runner/Apart.h"
#include "tests/support/OwnWindow.h"
#include "tests/support/VirtualScreen.h"
#include <SDL2/SDL.h>
#include <cstdlib>
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

TEST(Graphics, OldDriversDrawAsOnPhones)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    setenv("MESA_GL_VERSION_OVERRIDE", "3.1", 1);
    setenv("MESA_GLSL_VERSION_OVERRIDE", "140", 1);
    TestApp app({.Window = true});
    ASSERT_TRUE(app.Find<Renderer>());
    app.World.LoadScene("Controls");
    app.Frames(10);
    const std::shared_ptr<Texture> picture = app.Get<Renderer>().ReadPixels();
    EXPECT_GT(std::ranges::count_if(picture->Pixels(), [](const Colour32& pixel) { return pixel.R > 180; }), 1000);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST(Graphics, DriversWithoutWhatTheGameNeedsAreRefused)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    setenv("MESA_GLES_VERSION_OVERRIDE", "2.0", 1);
    TestApp app;
    for (const auto& [extension, reason] : {std::pair("-GL_OES_element_index_uint", "32-bit indices"),
                                            std::pair("-GL_OES_texture_npot", "textures of every size")})
    {
        setenv("MESA_EXTENSION_OVERRIDE", extension, 1);
        try
        {
            app.Add<Renderer>(app, RendererSettings{.Width = 64, .Height = 64, .Mobile = true});
            ADD_FAILURE() << extension;
        }
        catch (const std::runtime_error& error)
        {
            EXPECT_NE(std::string(error.what()).find(reason), std::string::npos) << error.what();
        }
    }
    App game(app.Settings); // which shows the reason to the player
    EXPECT_NE(AddEngine(game, {.Window = true, .Mobile = true}).find("textures of every size"), std::string::npos);
}

TEST(Graphics, EdgesAreSmoothEvenWhereOnlyThePictureCanBeSmoothed)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    setenv("MESA_GLES_VERSION_OVERRIDE", "2.0", 1);
    TestApp app;
    auto& renderer = app.Add<Renderer>(app, RendererSettings{.Width = 200, .Height = 200, .Mobile = true});
    renderer.SetQuality(static_cast<int>(Renderer::QualityLevels().size()) - 1);
    auto& camera = app.World.Create("Eye").Add<Camera>();
    camera.Behind = Camera::Backdrop::Colour;
    camera.Background = {0, 0, 0};
    Object& box = app.World.Create("Box");
    box.SetPosition({0, 0, 3});
    box.SetEuler({0, 0, 20});
    auto& shown = box.Add<MeshRenderer>();
    shown.Mesh = Mesh::MakeBox();
    shown.Material = std::make_shared<Material>();
    shown.Material->Shader = "Unlit";
    app.Frames(2);
    const std::shared_ptr<Texture> picture = renderer.ReadPixels();
    EXPECT_GT(std::ranges::count_if(picture->Pixels(), [](const Colour32& pixel) { return pixel.R > 230; }), 1000);
    EXPECT_GT(
        std::ranges::count_if(picture->Pixels(), [](const Colour32& pixel) { return pixel.R > 40 && pixel.R < 215; }),
        100);
}

TEST(Graphics, TheInterfaceFollowsTheWindowInTheSameFrame)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    TestApp app({.Window = true});
    int frame = 0, ofWindow = 0, ofInterface = 0;
    app.Get<Window>().SizeChanged.Add([&] { ofWindow = frame; });
    app.Get<Interface>().ScreenSizeChanged.Add([&] { ofInterface = frame; });
    app.Get<Window>().SetResolution({800, 600});
    for (frame = 1; frame < 200 && ofInterface == 0; ++frame)
        app.Frames();
    EXPECT_GT(ofWindow, 0);
    EXPECT_EQ(ofInterface, ofWindow);
}

TEST(Graphics, HardlyAnythingIsDrawnWhileTheWindowIsHidden)
{
    if (!HasVirtualScreen())
        GTEST_SKIP() << "cannot start a virtual screen";
    class Player : public System
    {
        void OnFrameEnd() override
        {
            const bool hasPicture = App::Current().Get<Renderer>().ReadPixels() != nullptr;
            if (++_frames == 5)
            {
                EXPECT_FALSE(hasPicture);
                SDL_ShowWindow(OwnWindow());
            }
            else if (_frames == 10)
            {
                EXPECT_TRUE(hasPicture);
                App::Current().Quit();
            }
        }
        int _frames = 0;
    };
    TestApp app({.Window = true});
    app.Add<Player>();
    SDL_HideWindow(OwnWindow());
    RunLoop(app);
}

} // namespace tarnwick
