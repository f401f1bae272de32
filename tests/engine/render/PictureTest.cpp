#include "engine/app/TestApp.h"
#include "engine/render/Camera.h"
#include "engine/render/Effects.h"
#include "engine/render/Environment.h"
#include "engine/render/Light.h"
#include "engine/render/Lines.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "tests/runner/Apart.h"
#include "tests/support/VirtualScreen.h"
#include <gtest/gtest.h>

namespace tarnwick
{

EACH_TEST_RUNS_APART;

namespace
{
/// A sunlit white floor seen from above, with a red box floating over it. If the parameter is true, it is drawn as on
/// phones.
class PictureTest : public testing::TestWithParam<bool>
{
protected:
    static constexpr int Width = 320, Height = 240;

    void SetUp() override
    {
        if (!HasVirtualScreen())
            GTEST_SKIP() << "cannot start a virtual screen";
        App.emplace();
        Draws = &App->Add<Renderer>(*App, RendererSettings{.Width = Width, .Height = Height, .Mobile = GetParam()});
        Object& eye = App->World.Create("Eye");
        eye.SetPosition({0, 10, 0});
        eye.SetEuler({90, 0, 0}); // looks down; +z is up in the picture
        View = &eye.Add<Camera>();
        View->Orthographic = true;
        View->HalfHeight = 3; // 40 pixels per unit
        View->Behind = Camera::Backdrop::Colour;
        View->Background = {0, 0, 0};
        Object& sun = App->World.Create("Sun");
        sun.SetEuler({45, 90, 0}); // shines downwards and along +x
        Sun = &sun.Add<Light>();
        Sun->Kind = Light::Form::Sun, Sun->ShadowStrength = 1;
        Show("Floor", Mesh::MakePlane(6, 6), Paint({0.8f, 0.8f, 0.8f}));
        Box = &Show("Box", Mesh::MakeBox(), Paint({1, 0.1f, 0.1f}));
        Box->Self().SetPosition({-1, 1.5f, 0});
    }
    void TearDown() override
    {
        if (App)
        {
            EXPECT_TRUE(App->Errors.empty()) << App->Errors.front();
        }
    }

    static std::shared_ptr<Material> Paint(const Colour& colour)
    {
        auto material = std::make_shared<Material>();
        material->SetColour("_Tint", colour);
        return material;
    }
    MeshRenderer& Show(const char* name, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material)
    {
        auto& renderer = App->World.Create(name).Add<MeshRenderer>();
        renderer.Mesh = std::move(mesh);
        renderer.Material = std::move(material);
        return renderer;
    }
    Light& AddLamp(const Vector3& at, float intensity, float range)
    {
        Object& holder = App->World.Create("Lamp");
        holder.SetPosition(at);
        auto& lamp = holder.Add<Light>();
        lamp.Intensity = intensity, lamp.Range = range;
        return lamp;
    }
    /// Returns the average colour around a point of the world, given by x and z, in the next frame.
    Colour At(float x, float z)
    {
        App->Frames();
        std::shared_ptr<Texture> picture = Draws->ReadPixels();
        return Mean(*picture, Width / 2 + static_cast<int>(x * 40), Height / 2 - static_cast<int>(z * 40));
    }
    static Colour Mean(const Texture& picture, int x, int y)
    {
        Colour sum(0, 0, 0, 0);
        for (int dy = -2; dy <= 2; ++dy)
            for (int dx = -2; dx <= 2; ++dx)
                sum = sum + Colour(picture.Pixel(x + dx, y + dy)) * (1 / 25.0f);
        return sum;
    }

    std::optional<TestApp> App;
    Renderer* Draws = nullptr;
    Camera* View = nullptr;
    Light* Sun = nullptr;
    MeshRenderer* Box = nullptr;
};

void expectRed(const Colour& colour, const char* what = "")
{
    EXPECT_GT(colour.R, 0.4f) << what;
    EXPECT_LT(colour.G, 0.3f) << what;
}
} // namespace

TEST_P(PictureTest, ShowsThingsWhereTheyAreAndTheirShadows)
{
    // at 45 degrees, the shadow moves as far to the right as the box is high
    const Colour lit = At(2.5f, 0), shaded = At(0.5f, 0);
    expectRed(At(-1, 0));
    EXPECT_GT(lit.G, 0.4f);
    EXPECT_LT(shaded.G, lit.G * 0.6f);
    App->World.FindNamed("Floor")->Find<MeshRenderer>()->ReceivesShadows = false;
    EXPECT_NEAR(At(0.5f, 0).G, lit.G, 0.05f);
    App->World.FindNamed("Floor")->Find<MeshRenderer>()->ReceivesShadows = true;
    EXPECT_LT(At(0.5f, 0).G, lit.G * 0.6f);
    Sun->ShadowStrength = 0;
    EXPECT_NEAR(At(0.5f, 0).G, lit.G, 0.05f);

    Box->Self().SetPosition({-1, 1.5f, 2});
    expectRed(At(-1, 2));
    Box->OwnMaterial().SetColour("_Tint", {0.1f, 0.1f, 1});
    EXPECT_GT(At(-1, 2).B, 0.4f);
    Object& holder = App->World.Create("Holder");
    Box->Self().SetParent(&holder);
    holder.DestroyChildren();
    EXPECT_NEAR(At(-1, 2).G, lit.G, 0.05f) << "the doomed are gone at once";
    Box = &Show("Next", Mesh::MakeBox(), Paint({1, 0, 0}));
    Box->Self().SetPosition({-1, 1.5f, 2});
    expectRed(At(-1, 2));
    Box->OwnMesh().Clear();
    Box->OwnMesh().Changed();
    EXPECT_NEAR(At(-1, 2).G, lit.G, 0.05f);
    View->Layers = 0;
    EXPECT_LT(At(2.5f, 0).G, 0.02f);
}

TEST_P(PictureTest, ManyNewThingsInOneFrameLeaveTheOthersWhole)
{
    expectRed(At(-1, 0));
    auto crowd = std::make_shared<Mesh>();
    for (int i = 0; i < 150; ++i)
        crowd->Add(*Mesh::MakeBox({0.1f, 0.1f, 0.1f}),
                   Matrix::Of({static_cast<float>(i) * 0.01f, 0, 0}, {}, Vector3::One()));
    // Each of them makes the vertex buffer grow.
    for (int i = 0; i < 4; ++i)
        Show("Crowd", crowd, Paint({0.1f, 0.1f, 1})).Self().SetPosition({0, 0.5f, 1 + static_cast<float>(i) * 0.2f});
    expectRed(At(-1, 0));
    EXPECT_GT(At(2.5f, 0).G, 0.4f);
    EXPECT_GT(At(0.5f, 1.4f).B, 0.4f);
    EXPECT_LT(At(0.5f, 1.4f).R, 0.3f);
}

TEST_P(PictureTest, ManyEqualThingsCanStillDiffer)
{
    const auto tile = Mesh::MakeBox({0.5f, 0.1f, 0.5f}), same = Mesh::MakeBox({0.5f, 0.1f, 0.5f});
    const auto red = Paint({1, 0.1f, 0.1f});
    std::vector<MeshRenderer*> tiles;
    for (int i = 0; i < 144; ++i) // more than fit into one draw call
    {
        tiles.push_back(&Show("Tile", tile, red));
        tiles.back()->Self().SetPosition(
            {static_cast<float>(i % 12) * 0.5f - 2.75f, 2.5f, static_cast<float>(i / 12) * 0.5f - 2.75f});
    }
    for (const float z : {-2.75f, 0.25f, 2.75f})
        expectRed(At(2.75f, z));
    tiles[0]->Self().SetPosition({0, -5, 0});
    tiles[1]->OwnMesh().Clear(), tiles[1]->OwnMesh().Changed();
    tiles[2]->Material = Paint({0.1f, 0.1f, 1});
    EXPECT_GT(At(-2.75f, -2.75f).G, 0.3f) << "moved";
    EXPECT_GT(At(-2.25f, -2.75f).G, 0.3f) << "without a shape";
    EXPECT_GT(At(-1.75f, -2.75f).B, 0.4f) << "painted";
    expectRed(At(-1.25f, -2.75f));
    tile->Clear(), tile->Changed();
    EXPECT_GT(At(2.75f, 2.75f).G, 0.3f) << "all of them have changed";
    tile->Add(*same, Matrix::Of({}, {}, Vector3::One())), tile->Changed();
    expectRed(At(2.75f, 2.75f));
}

TEST_P(PictureTest, TheFirstShadowOfAllIsThereAtOnce)
{
    Object& floor = *App->World.FindNamed("Floor");
    floor.SetActive(false), Box->Self().SetActive(false);
    App->Frames(3); // does not read the pictures, so the last frame is not finished yet
    floor.SetActive(true), Box->Self().SetActive(true);
    const Colour shaded = At(0.5f, 0);
    EXPECT_LT(shaded.G, At(2.5f, 0).G * 0.6f);
}

TEST_P(PictureTest, ShowsMirroredSeeThroughAndLampLitThings)
{
    Box->Self().SetLocalScale({-1, 1, 1});
    expectRed(At(-1, 0), "mirrored");

    Box->Self().SetLocalScale({1, 0, 1});
    expectRed(At(-1, 0), "flattened");

    const Colour floor = At(2, 2);
    auto veil = std::make_shared<Material>();
    veil->Shader = "Unlit";
    veil->Blend = Material::Blending::Mixed;
    veil->SetColour("_Color", {0, 0, 1, 0.5f});
    Show("Veil", Mesh::MakePlane(1, 1), veil).Self().SetPosition({2, 1, 2});
    const Colour seen = At(2, 2);
    EXPECT_NEAR(seen.G, floor.G / 2, 0.06f);
    EXPECT_GT(seen.B, seen.G + 0.3f);

    Sun->Intensity = 0;
    const Colour dark = At(2, -2);
    Object& holder = App->World.Create("Lamp");
    holder.SetPosition({2, 1, -2});
    auto& lamp = holder.Add<Light>();
    lamp.Colour = {0, 1, 0};
    lamp.Intensity = 2;
    lamp.Range = 4;
    EXPECT_GT(At(2, -2).G, dark.G + 0.1f);
    lamp.Kind = Light::Form::Spot; // shines along +z
    EXPECT_NEAR(At(2, -2).G, dark.G, 0.05f);
}

TEST_P(PictureTest, SparksDoNotPutOutTheLampsOfALargeObject)
{
    Sun->Intensity = 0;
    const float dark = At(2, 2).G;
    AddLamp({2, 1, 2}, 1, 4);
    for (int i = 0; i < 3; ++i)
        AddLamp({-2, 1, -2}, 2, 4);
    const float lit = At(2, 2).G;
    EXPECT_GT(lit, dark + 0.1f);
    Light& sparks = AddLamp({-2, 0.1f, -2}, 100, 1);
    EXPECT_LT(At(2, 2).G, lit - 0.1f) << "only four lamps light an object";
    sparks.IsBrief = true;
    EXPECT_NEAR(At(2, 2).G, lit, 0.02f);
}

TEST_P(PictureTest, WhatComesIntoViewDoesNotPutOutTheLampsOfOthers)
{
    Sun->Intensity = 0;
    AddLamp({2, 1, 2}, 1, 4);
    // It is drawn together with the floor, because it looks the same. Its lamps are stronger, but do not reach the
    // floor.
    Show("Path", Mesh::MakePlane(1, 9), Paint({0.8f, 0.8f, 0.8f})).Self().SetPosition({0, 0, -7.9f});
    for (int i = 0; i < 4; ++i)
        AddLamp({0, 1, -11}, 40, 4);
    const float before = At(2, 2).G;
    View->Self().SetPosition({0, 10, -0.7f});
    EXPECT_NEAR(At(2, 2.7f).G, before, 0.02f);
}

TEST_P(PictureTest, LampsCastShadowsIfTheyWantTo)
{
    Sun->Intensity = 0;
    Box->Self().SetPosition({0, 1, 0});
    Box->Self().SetLocalScale({0.4f, 0.4f, 0.4f}); // casts a shadow that extends half a unit in each direction
    Object& holder = App->World.Create("Lamp");
    holder.SetPose({0, 2, 0}, Quaternion::FromEuler({90, 0, 0}));
    auto& lamp = holder.Add<Light>();
    lamp.Intensity = 1.5f, lamp.Range = 100, lamp.SpotAngle = 110; // nearby lamps count regardless of their range
    // Uses small tiles, since lighting may be calculated only at vertices.
    auto tiles = std::make_shared<Mesh>();
    for (int i = 0; i < 400; ++i)
        tiles->Add(*Mesh::MakePlane(0.3f, 0.3f),
                   Matrix::Of({static_cast<float>(i % 20) * 0.3f - 2.85f, 0, static_cast<float>(i / 20) * 0.3f - 2.85f},
                              {}, Vector3::One()));
    App->World.FindNamed("Floor")->Find<MeshRenderer>()->Mesh = tiles;
    const std::shared_ptr<Material> look = Paint({0.8f, 0.8f, 0.8f});
    look->SetColour("_Color", {0.8f, 0.8f, 0.8f});
    for (const char* floor : {"Voxel", "Scenery"})
        for (const Light::Form kind : {Light::Form::Point, Light::Form::Spot})
        {
            look->Shader = floor;
            App->World.FindNamed("Floor")->Find<MeshRenderer>()->Material = std::make_shared<Material>(*look);
            lamp.Kind = kind, lamp.ShadowStrength = 0;
            const Colour under = At(0.35f, 0), beside = At(0.8f, 0), behind = At(0, -0.8f);
            lamp.ShadowStrength = 1;
            EXPECT_LT(At(0.35f, 0).G, under.G * 0.8f) << floor;
            EXPECT_LT(At(0, -0.35f).G, under.G * 0.8f) << floor;
            EXPECT_NEAR(At(0.8f, 0).G, beside.G, 0.03f) << floor;
            EXPECT_NEAR(At(0, -0.8f).G, behind.G, 0.03f) << floor;
            holder.SetPose({0, -12, 0}, Quaternion::FromEuler({-90, 0, 0}));
            const Colour fromBelow = At(0.8f, 0);
            lamp.Intensity = 0;
            EXPECT_NEAR(At(0.8f, 0).G, fromBelow.G, 0.01f) << floor << " lets no light through, however thin it is";
            lamp.Intensity = 1.5f;
            holder.SetPose({0, 2, 0}, Quaternion::FromEuler({90, 0, 0}));
            Draws->SetQuality(0);
            EXPECT_GT(At(0.35f, 0).G, under.G * 0.8f) << floor;
            Draws->SetQuality(1);
        }

    Box->SetEnabled(false);
    const Colour wide = At(0, 0);
    lamp.SpotAngle = 10;
    EXPECT_NEAR(At(0, 0).G, wide.G, 0.05f) << "the middle of a narrow beam is as bright";
}

TEST_P(PictureTest, ShadowsStandStillWhileTheCameraMoves)
{
    Object& eye = App->World.Create("Witness");
    eye.SetPosition({0.7f, 3, 0});
    eye.SetEuler({90, 0, 0});
    auto& witness = eye.Add<Camera>();
    witness.Target = Texture::MakeTarget(128, 128);
    witness.FieldOfView = 40;
    Box->Self().SetEuler({0, 30, 0});
    App->Frames();
    const std::vector<Colour32> before = Draws->ReadPixels(*witness.Target)->Pixels();
    int changed = 0;
    for (int step = 1; step <= 5; ++step)
    {
        View->Self().SetPosition({0.0137f * static_cast<float>(step), 10, 0.0071f * static_cast<float>(step)});
        App->Frames();
        const std::vector<Colour32> now = Draws->ReadPixels(*witness.Target)->Pixels();
        for (size_t i = 0; i < now.size(); ++i)
            changed += std::abs(now[i].G - before[i].G) > 12;
    }
    EXPECT_LT(changed, 40);
    int shades = 0;
    for (const Colour32& pixel : before)
        shades += pixel.G < 130;
    EXPECT_GT(shades, 500) << "there is a shadow";
}

TEST_P(PictureTest, DrawsTheInterfaceOverEverything)
{
    const Colour32 green[] = {{0, 255, 0, 255}};
    OverlayFrame frame;
    frame.Vertices = {{{10, 20}, {0, 0}, {255, 255, 255, 255}},
                      {{110, 20}, {1, 0}, {255, 255, 255, 255}},
                      {{110, 60}, {1, 1}, {255, 255, 255, 255}},
                      {{10, 60}, {0, 1}, {255, 255, 255, 255}}};
    frame.Indices = {0, 1, 2, 0, 2, 3};
    frame.Commands = {{{0, 0, 60, 240}, Texture::Make(1, 1, green), 0, 6}};
    App->Frames();
    Draws->SetOverlay(frame); // must follow the frame, in which the game's interface sets its own overlay
    std::shared_ptr<Texture> picture = Draws->ReadPixels();
    EXPECT_GT(Mean(*picture, 50, 40).G, 0.95f);
    EXPECT_LT(Mean(*picture, 50, 40).R, 0.05f);
    EXPECT_GT(Mean(*picture, 80, 40).R, 0.3f) << "clipped there: the floor";
    EXPECT_GT(Mean(*picture, 50, 100).R, 0.3f);

    Draws->SetQuality(0); // its cameras draw directly into the window
    View->Viewport = {0.5f, 0, 0.5f, 1};
    App->Frames();
    Draws->SetOverlay(frame);
    picture = Draws->ReadPixels();
    EXPECT_GT(Mean(*picture, 50, 40).G, 0.95f) << "also outside the camera's part";
    EXPECT_LT(Mean(*picture, 200, 40).G, 0.95f);
}

TEST_P(PictureTest, DrawsIntoATextureThatAWallShows)
{
    auto screen = Texture::MakeTarget(64, 64);
    Object& eye = App->World.Create("Second");
    eye.SetPosition({-4, 1.5f, 0});
    eye.SetEuler({0, 90, 0});
    auto& second = eye.Add<Camera>();
    second.Target = screen;
    second.FieldOfView = 10;
    second.Behind = Camera::Backdrop::Colour;
    second.Background = {0, 0, 0, 0};
    auto look = std::make_shared<Material>();
    look->Shader = "Unlit";
    look->SetTexture("_MainTex", screen);
    Show("Wall", Mesh::MakePlane(1, 1), look).Self().SetPosition({2, 2, -2});
    App->Frames();
    expectRed(At(2, -2));
    EXPECT_GT(Mean(*Draws->ReadPixels(*screen), 32, 32).A, 0.98f);

    eye.SetEuler({0, 270, 0});
    App->Frames();
    EXPECT_LT(Mean(*Draws->ReadPixels(*screen), 32, 32).A, 0.02f) << "nothing there, so nothing covers";
    eye.SetEuler({0, 90, 0});
    second.DrawsEachFrame = false;
    App->Frames();
    EXPECT_LT(Mean(*Draws->ReadPixels(*screen), 32, 32).A, 0.02f);
    second.Draw();
    App->Frames();
    EXPECT_GT(Mean(*Draws->ReadPixels(*screen), 32, 32).A, 0.98f);
}

TEST_P(PictureTest, AScreenThatComesIntoViewSpoilsNoFrame)
{
    const Colour floor = At(2, 2);
    auto look = std::make_shared<Material>();
    look->Shader = "Voxel"; // drawn before the floor
    look->SetTexture("_MainTex", Texture::MakeTarget(64, 64));
    Show("Screen", Mesh::MakePlane(1, 1), look).Self().SetPosition({-2, 9, -2});
    EXPECT_NEAR(At(2, 2).G, floor.G, 0.02f);
}

TEST_P(PictureTest, SplitsTheScreen)
{
    App->Frames();
    View->Viewport = {0, 0, 0.5f, 1};
    Object& eye = App->World.Create("Second");
    auto& second = eye.Add<Camera>();
    second.Viewport = {0.5f, 0.5f, 0.5f, 0.5f};
    second.Behind = Camera::Backdrop::Colour;
    second.Background = {0, 0, 1};
    second.Layers = 0;
    App->Frames();
    std::shared_ptr<Texture> picture = Draws->ReadPixels();
    EXPECT_GT(Mean(*picture, 150, 120).G, 0.4f);
    EXPECT_GT(Mean(*picture, 240, 60).B, 0.9f);
    EXPECT_LT(Mean(*picture, 240, 60).G, 0.1f);
    EXPECT_LT(Mean(*picture, 240, 180).G, 0.02f) << "nothing is left where no camera draws";
}

TEST_P(PictureTest, ABeltScrollsInGameTime)
{
    const Colour32 halves[] = {{255, 0, 0, 255}, {0, 255, 0, 255}};
    auto belt = std::make_shared<Material>();
    belt->Shader = "Scenery";
    belt->SetTexture("_MainTex", Texture::Make(2, 1, halves));
    belt->Texture()->Filtering = Texture::Filter::Nearest;
    belt->ScrollSpeed = {3, 0};
    Show("Belt", Mesh::MakePlane(2, 1), belt).Self().SetPosition({2, 0.1f, 2});
    expectRed(At(1.5f, 2));
    App->Frames(8);
    expectRed(At(2.5f, 2), "half a picture further");
    App->Time.Scale = 0;
    App->Frames(9);
    expectRed(At(2.5f, 2), "paused");
}

TEST_P(PictureTest, TexturesHaveTheSameColoursInEveryQuality)
{
    const auto compare = [&](float sunlight, const Colour32& rock)
    {
        auto look = std::make_shared<Material>();
        look->Shader = "Scenery";
        look->SetTexture("_MainTex", Texture::Make(1, 1, &rock));
        App->World.FindNamed("Floor")->Find<MeshRenderer>()->Material = look;
        Sun->Intensity = sunlight;
        Draws->SetQuality(1);
        const Colour good = At(2, 2);
        Draws->SetQuality(0);
        const Colour fast = At(2, 2);
        EXPECT_NEAR(fast.R, good.R, 0.1f) << sunlight;
        EXPECT_NEAR(fast.G, good.G, 0.1f) << sunlight;
        EXPECT_NEAR(fast.B, good.B, 0.1f) << sunlight;
    };
    compare(0.5f, {200, 130, 80, 255});
    compare(3, {200, 130, 80, 255});
    compare(0, {200, 130, 80, 100}); // glows in the dark
}

TEST_P(PictureTest, EveryQualityDrawsSkyAndFog)
{
    View->Orthographic = false;
    View->Behind = Camera::Backdrop::Sky;
    View->Self().SetPose({0, 1, -8}, {});
    auto& around = App->World.Create("Around").Add<Environment>();
    around.Sky = std::make_shared<Material>();
    around.FogEnabled = true, around.FogColour = {0, 1, 0}, around.FogStart = 0, around.FogEnd = 4;
    const Colour32 blue{0, 0, 255, 255};
    around.Sky->SetTexture("_MainTex", Texture::Make(1, 1, &blue));
    around.Sky->SetColour("_Color1", blue), around.Sky->SetColour("_Color2", blue);
    for (int quality = 0; const char* sky : {"SkyGradient", "SkyPicture", "SkySun"})
    {
        Draws->SetQuality(quality++);
        around.Sky->Shader = sky;
        const Colour above = At(0, 2.8f), floor = At(0, -0.8f);
        EXPECT_GT(above.B, above.R + 0.2f) << sky;
        EXPECT_GT(floor.G, floor.R + 0.5f) << sky;
    }
}

TEST_P(PictureTest, DrawsCrowdsParticlesLinesAndTrails)
{
    Box->Self().SetActive(false);
    auto red = Paint({1, 0.1f, 0.1f});
    std::vector<Matrix> places;
    for (int i = 0; i < 300; ++i) // more than fit into one draw call
        places.push_back(Matrix::Of({2, 1, -2 + static_cast<float>(i) / 150}, {}, {0.5f, 0.1f, 0.1f}));
    Draws->DrawCrowd(Mesh::MakeBox(), red, places);
    expectRed(At(2, -0.5f), "the crowd");
    EXPECT_GT(At(2, -0.5f).G, 0.4f) << "only for one frame";

    Object& holder = App->World.Create("Effects");
    auto& sparks = holder.Add<ParticleSystem>();
    sparks.EmissionOn = false;
    sparks.Look = ParticleSystem::Form::Solid;
    sparks.Emit({.Position = Vector3(0, 2, 2),
                 .Velocity = Vector3(),
                 .Size = 0.6f,
                 .Lifetime = 9,
                 .Colour = Colour32{255, 20, 20, 255}});
    auto& line = holder.Add<LineRenderer>();
    line.Points = {{-2, 2, -2}, {0, 2, -2}};
    line.StartWidth = line.EndWidth = 0.5f;
    line.Material = std::make_shared<Material>();
    line.Material->SetColour("_Color", {1, 0, 0});
    auto& trail = holder.Add<TrailRenderer>();
    trail.StartWidth = trail.EndWidth = 0.5f;
    trail.StartColour = trail.EndColour = {1, 0, 0};
    holder.SetPosition({-2.5f, 2, 2.5f});
    App->Frames();
    holder.SetPosition({-1, 2, 2.5f});
    expectRed(At(-2, 2.5f), "the trail");
    expectRed(At(0, 2), "the particle");
    expectRed(At(-1, -2), "the line");

    View->Orthographic = false;
    sparks.Emit({.Position = Vector3(0, 9.2f, 0),
                 .Velocity = Vector3(),
                 .Size = 0.6f,
                 .Lifetime = 9,
                 .Colour = Colour32{255, 20, 20, 255}});
    expectRed(At(0, 0), "a particle right in front of the camera");
    EXPECT_GT(At(1, 0).G, 0.3f) << "it does not fill the picture";
}

TEST_P(PictureTest, ALabelInTheWorldIsSeenOnlyFromItsFront)
{
    Box->Self().SetActive(false);
    OverlayFrame label;
    const Colour32 red{255, 0, 0, 255};
    label.Vertices = {{{-0.5f, 0.5f}, {0, 0}, red}, {{0.5f, 0.5f}, {1, 0}, red}, {{0.5f, -0.5f}, {1, 1}, red}};
    label.Indices = {0, 1, 2};
    label.Commands = {{{}, nullptr, 0, 3}};
    View->FieldOfView = 2 * std::atan(3.0f / 9) * RadiansToDegrees; // sees as much of it as the parallel view
    for (const bool isParallel : {true, false})
    {
        View->Orthographic = isParallel;
        const auto labelAt = [&](float tilt, float z)
        {
            Draws->DrawInWorld(label, Matrix::Of({0, 1, 0}, Quaternion::FromEuler({tilt, 0, 0}), Vector3::One()));
            return At(0.3f, z);
        };
        expectRed(labelAt(90, 0.3f), "from above");
        EXPECT_GT(labelAt(-90, -0.3f).G, 0.4f) << "from below, it would be mirrored";
    }
}

TEST_P(PictureTest, GlowsAndGrades)
{
    Box->OwnMaterial().SetNumber("_GlowAmount", 3);
    for (Colour32& colour : Box->OwnMesh().Colours)
        colour.A = 0;
    Box->OwnMesh().Changed();
    View->Layers = 2;
    Box->Self().SetLayer(1);
    const Colour dark = At(-0.35f, 0);
    auto& glow = View->Self().Add<Glow>();
    EXPECT_GT(At(-0.35f, 0).R, dark.R + 0.05f);
    glow.SetEnabled(false);

    // One colour table keeps all colours, the other swaps red and blue.
    std::vector<Colour32> same, swapped;
    for (int green = 0; green < 16; ++green)
        for (int i = 0; i < 256; ++i)
        {
            const auto low = static_cast<uint8_t>(i % 16 * 17), high = static_cast<uint8_t>(i / 16 * 17);
            same.push_back({low, static_cast<uint8_t>(green * 17), high, 255});
            swapped.push_back({high, static_cast<uint8_t>(green * 17), low, 255});
        }
    auto& grading = View->Self().Add<ColourGrading>();
    for (int time = 0; time < 2; ++time)
    {
        grading.Lookup = Texture::Make(256, 16, same.data());
        expectRed(At(-1, 0));
        grading.Lookup = Texture::Make(256, 16, swapped.data());
        grading.Lookup->Repeats = false;
        EXPECT_GT(At(-1, 0).B, 0.6f);
    }
    grading.Blend = 1;
    expectRed(At(-1, 0));
}

INSTANTIATE_TEST_SUITE_P(Systems, PictureTest, testing::Values(false, true),
                         [](const auto& info) { return info.param ? "Mobile" : "Desktop"; });

TEST(RendererTest, IsOneToAProcess)
{
    if (!HasVirtualScreen())
        GTEST_SKIP();
    TestApp app, other;
    {
        App::Entered here(app);
        app.Add<Renderer>(app, RendererSettings{.Width = 64, .Height = 64});
    }
    EXPECT_THROW(other.Add<Renderer>(other, RendererSettings{.Width = 64, .Height = 64}), std::runtime_error);
}

} // namespace tarnwick
