#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/render/Camera.h"
#include "engine/render/Environment.h"
#include "engine/render/Lines.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Occluder.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Prepared.h"
#include "engine/render/Screen.h"
#include "engine/render/Shown.h"
#include "tests/support/FullDisk.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
void expectNear(const Vector3& a, const Vector3& b)
{
    EXPECT_LT(Distance(a, b), 1e-3f) << a.X << " " << a.Y << " " << a.Z << " is not " << b.X << " " << b.Y << " "
                                     << b.Z;
}
} // namespace

TEST(Camera, AnswersWithoutAWindow)
{
    TestApp app;
    app.Kept<Screen>() = {1600, 800};
    EXPECT_EQ(Camera::Main(), nullptr);
    Object& eye = app.World.Create("Eye");
    eye.Tag = "MainCamera";
    auto& camera = eye.Add<Camera>();
    EXPECT_EQ(Camera::Main(), &camera);
    camera.FieldOfView = 90;
    eye.SetPosition({1, 2, 3});
    eye.SetEuler({0, 90, 0}); // looks along +x, so its right is -z

    expectNear(camera.ToViewport({11, 2, 3}), {0.5f, 0.5f, 10});
    expectNear(camera.ToViewport({11, 12, 3}), {0.5f, 1, 10});
    expectNear(camera.ToViewport({11, 2, -17}), {1, 0.5f, 10});
    EXPECT_LT(camera.ToViewport({-9, 2, 3}).Z, 0);
    expectNear(camera.ToPixels({11, 12, 3}), {800, 0, 10});
    Ray ray = camera.RayThroughPixel({800, 0});
    expectNear(ray.Direction, Vector3(1, 1, 0).Unit());
    EXPECT_TRUE(camera.Sees(Bounds::Around({11, 2, 3}, {1, 1, 1})));
    EXPECT_FALSE(camera.Sees(Bounds::Around({-11, 2, 3}, {1, 1, 1})));

    camera.Viewport = {0.5f, 0, 0.5f, 1};
    expectNear(camera.ToPixels({11, 2, 3}), {1200, 400, 10});
    camera.Viewport = {0, 0, 1, 1};
    camera.Orthographic = true;
    camera.HalfHeight = 4;
    expectNear(camera.ToViewport({11, 6, 3}), {0.5f, 1, 10});
    expectNear(camera.RayThroughViewport({0.5f, 1}).Direction, {1, 0, 0});

    eye.SetActive(false);
    EXPECT_EQ(Camera::Main(), nullptr);
}

TEST(Material, IsSharedUntilARendererAsksForItsOwn)
{
    TestApp app;
    auto shared = std::make_shared<Material>();
    auto mesh = Mesh::MakeBox();
    auto& one = app.World.Create("One").Add<MeshRenderer>();
    auto& other = app.World.Create("Other").Add<MeshRenderer>();
    one.Material = other.Material = shared;
    one.Mesh = other.Mesh = mesh;
    one.OwnMaterial().SetNumber("_GlowAmount", 3);
    one.OwnMaterial().SetColour("_Tint", Colour(1, 0, 0));
    one.OwnMesh().Clear();
    EXPECT_FALSE(shared->HasNumber("_GlowAmount"));
    EXPECT_EQ(one.Material->Number("_GlowAmount"), 3);
    EXPECT_EQ(other.Material, shared);
    EXPECT_FALSE(mesh->IsEmpty());
    EXPECT_TRUE(one.Mesh->IsEmpty());
    auto& copy = app.World.Instantiate(one.Self());
    copy.Find<MeshRenderer>()->OwnMaterial().SetNumber("_GlowAmount", 5);
    EXPECT_EQ(one.Material->Number("_GlowAmount"), 3);
}

TEST(Texture, RefusesPicturesThatAreTooLarge)
{
    const auto read = [](size_t width)
    {
        const std::string picture = "P5\n" + std::to_string(width) + " 1\n255\n" + std::string(width, 'x');
        return Texture::Decode({reinterpret_cast<const uint8_t*>(picture.data()), picture.size()});
    };
    EXPECT_TRUE(read(4096));
    EXPECT_FALSE(read(4097));
}

TEST(Texture, ReadsWhatItWrote)
{
    TestApp app;
    const Colour32 pixels[] = {{1, 2, 3, 4},     {250, 0, 0, 255}, {0, 250, 0, 255},
                               {0, 0, 250, 255}, {9, 9, 9, 9},     {7, 8, 9, 200}};
    const std::string file = app.Settings.Saves + "/Picture.png";
    Files::CreateFolder(app.Settings.Saves);
    Texture::Make(3, 2, pixels)->WritePng(file);
    std::shared_ptr<Texture> read = Texture::Read(file);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->Width(), 3);
    EXPECT_EQ(read->Pixel(2, 1), pixels[5]);
    EXPECT_EQ(read->Pixel(3, 1), Colour32());
    {
        const FullDisk full;
        EXPECT_THROW(Texture::Make(3, 2)->WritePng(file), std::runtime_error);
    }
    EXPECT_EQ(Texture::Read(file)->Pixel(2, 1), pixels[5]) << "the old picture stays";
    // A damaged picture keeps its size.
    Bytes bytes = Files::ReadBytes(file);
    bytes.resize(bytes.size() / 2);
    Files::WriteBytes(file, bytes);
    ASSERT_TRUE(read = Texture::Read(file));
    EXPECT_EQ(read->Width(), 3);
    EXPECT_EQ(read->Pixel(2, 1), Colour32());
    EXPECT_EQ(read->Pixels().size(), 6u);
    EXPECT_FALSE(Texture::Read(app.Settings.Saves + "/Missing.png"));
    Files::WriteText(file, "no picture");
    EXPECT_FALSE(Texture::Read(file));
}

TEST(Material, IsReadFromAFile)
{
    TestApp app;
    const std::string folder = app.Settings.Saves + "/data";
    app.Resources.Folders.push_back(folder);
    Files::WriteText(
        folder + "/Metal.material",
        R"({ "shader": "Scenery", "_Color": "#FF0000", "_Metallic": 0.5, "blend": "Added", "scale": [2, 3] })");
    Files::WriteText(folder + "/Wrong.material", R"({ "shade": "Scenery" })");
    Files::WriteText(folder + "/Post.mesh",
                     R"([{ "box": [1, 2, 1], "at": [0, 1, 0], "colour": "#00FF00" }, { "sphere": 0.5 }])");
    std::shared_ptr<Material> metal = app.Resources.Load<Material>("Metal");
    ASSERT_TRUE(metal);
    EXPECT_EQ(metal->Shader, "Scenery");
    EXPECT_EQ(metal->Colour("_Color"), Colour(1, 0, 0));
    EXPECT_EQ(metal->Number("_Metallic"), 0.5f);
    EXPECT_EQ(metal->Blend, Material::Blending::Added);
    EXPECT_EQ(metal->TextureScale(), Vector2(2, 3));
    EXPECT_FALSE(app.Resources.Load<Material>("Wrong"));
    EXPECT_EQ(app.Errors.size(), 1u);
    std::shared_ptr<Mesh> post = app.Resources.Load<Mesh>("Post");
    ASSERT_TRUE(post);
    EXPECT_EQ(post->Box().Max.Y, 2);
    EXPECT_EQ(post->Colours[0], (Colour32{0, 255, 0, 255}));
}

TEST(Mesh, FilesRepeatGroupAndShadeTheirShapes)
{
    TestApp app;
    const std::string folder = app.Settings.Saves + "/data";
    app.Resources.Folders.push_back(folder);
    Files::WriteText(folder + "/Fence.mesh", R"([{ "round": 4, "at": [0, 0, 5], "shapes": [
        { "times": 3, "step": [0, 2, 0], "box": [1, 1, 1], "colour": "#FF0000", "below": "#0000FF" } ] }])");
    Files::WriteText(folder + "/Wrong.mesh", R"([{ "box": [1, 1, 1], "color": "#FF0000" }])");
    std::shared_ptr<Mesh> fence = app.Resources.Load<Mesh>("Fence");
    ASSERT_TRUE(fence);
    EXPECT_EQ(fence->Triangles.size(), 12u * 36);
    expectNear(fence->Box().Min, {-5.5f, -0.5f, -5.5f});
    expectNear(fence->Box().Max, {5.5f, 4.5f, 5.5f});
    for (size_t i = 0; i < 24; ++i)
        EXPECT_EQ(fence->Colours[i].R, fence->Positions[i].Y > 0 ? 255 : 0);
    EXPECT_FALSE(app.Resources.Load<Mesh>("Wrong"));
}

TEST(Mesh, ShapesFaceOutward)
{
    for (const auto& mesh : {Mesh::MakeBox({1, 2, 3}), Mesh::MakeCylinder(), Mesh::MakeSphere()})
        for (size_t i = 0; i < mesh->Triangles.size(); i += 3)
        {
            const Vector3& a = mesh->Positions[mesh->Triangles[i]];
            const Vector3& b = mesh->Positions[mesh->Triangles[i + 1]];
            const Vector3& c = mesh->Positions[mesh->Triangles[i + 2]];
            EXPECT_GT(Dot(Cross(b - a, c - a), a + b + c), 0);
        }
    EXPECT_EQ(Mesh::MakeBox({1, 2, 3})->Box(), Bounds::Around({}, {1, 2, 3}));
    EXPECT_GT(Cross(Mesh::MakePlane()->Positions[1] - Mesh::MakePlane()->Positions[0],
                    Mesh::MakePlane()->Positions[2] - Mesh::MakePlane()->Positions[0])
                  .Y,
              0);
}

TEST(Mesh, IsPlainFromAfarWhereItLooksAlike)
{
    // A wall of 4 × 4 squares that faces -z. The squares alternate between two dark reds, apart from a hole, a blue
    // square and one that glows.
    auto wall = std::make_shared<Mesh>();
    const auto square = [&](int x, int y, Colour32 colour)
    {
        const auto first = static_cast<uint32_t>(wall->Positions.size());
        const auto left = static_cast<float>(x), low = static_cast<float>(y);
        for (const Vector3& corner : {Vector3(left, low, 0), Vector3(left, low + 1, 0), Vector3(left + 1, low + 1, 0),
                                      Vector3(left + 1, low, 0)})
            wall->Positions.push_back(corner), wall->Colours.push_back(colour);
        for (uint32_t corner : {0u, 1u, 2u, 0u, 2u, 3u})
            wall->Triangles.push_back(first + corner);
    };
    for (int y = 0; y < 4; ++y)
        for (int x = 0; x < 4; ++x)
            if (x != 3 || y != 3)
                square(x, y,
                       x == 0 && y == 0   ? Colour32{20, 20, 200, 255}
                       : x == 3 && y == 0 ? Colour32{100, 0, 0, 100}
                       : (x + y) % 2 == 0 ? Colour32{100, 0, 0, 255}
                                          : Colour32{130, 0, 0, 255});
    wall->Changed();

    const Prepared& ready = Prepared::Of(wall);
    ASSERT_EQ(ready.PlainSides.size(), 6u);
    float area = 0, blue = 0, glowing = 0;
    size_t count = 0;
    for (size_t i = ready.Sides.back().End; i < ready.PlainSides.back().End; i += 3, ++count)
    {
        const SolidVertex& a = ready.Vertices[ready.Indices[i]];
        const Vector3 cross = Cross(ready.Vertices[ready.Indices[i + 1]].Position - a.Position,
                                    ready.Vertices[ready.Indices[i + 2]].Position - a.Position);
        EXPECT_LT(cross.Z, 0);
        area += cross.Length() / 2;
        blue += a.Colour.B == 200 ? cross.Length() / 2 : 0;
        glowing += a.Colour.A == 100 ? cross.Length() / 2 : 0;
    }
    EXPECT_EQ(area, 15);
    EXPECT_EQ(blue, 1);
    EXPECT_EQ(glowing, 1);
    EXPECT_LE(count, 12u) << "of 30";
}

TEST(Prepared, TakesRoundThingsForAsWideAsTheyAre)
{
    const auto partsBelow = [](float width, const std::shared_ptr<Mesh>& mesh)
    {
        const auto which = std::ranges::find(Prepared::Widths, width) - Prepared::Widths.begin();
        uint32_t count = 0;
        for (const Prepared::Side& side : Prepared::Of(mesh).Sides)
            count += side.Narrow[static_cast<size_t>(which)];
        return count;
    };
    EXPECT_EQ(partsBelow(0.8f, Mesh::MakeSphere(0.5f, 12)), 0u) << "a ball";
    EXPECT_EQ(partsBelow(0.4f, Mesh::MakeCylinder(0.5f, 1, 24)), 0u) << "a barrel";
    EXPECT_GT(partsBelow(0.2f, Mesh::MakeCylinder(0.02f, 3, 8)), 0u) << "a rope";
}

TEST(Prepared, StaysClosedAndKeepsWhatIsThinForThoseFarAway)
{
    using Detail = Prepared::Detail;
    // A body of eight voxels with a plate on it and a shaft one voxel thick, at different offsets from the grid.
    for (float x : {0.0f, 0.1f})
        for (float y : {0.0f, 0.1f})
            for (Detail detail : {Detail::Plain, Detail::Far, Detail::Coarse})
            {
                auto shape = std::make_shared<Mesh>();
                shape->Add(*Mesh::MakeBox({0.8f, 0.8f, 0.8f}), Matrix{.Origin = {x + 0.4f, y + 0.4f, 0.4f}});
                shape->Add(*Mesh::MakeBox({0.4f, 0.4f, 0.4f}), Matrix{.Origin = {x + 0.4f, y + 1, 0.4f}});
                shape->Add(*Mesh::MakeBox({0.1f, 0.1f, 3}), Matrix{.Origin = {x + 0.45f, y + 0.45f, 2.3f}});
                shape->Changed();
                const Prepared& ready = Prepared::Of(shape);
                EXPECT_NEAR(ready.Grain, 0.1f, 0.001f);
                const auto [sides, first] = ready.SidesOf(detail);
                ASSERT_NE(first, 0u);
                Bounds whole;
                std::vector<Bounds> faces[6];
                uint32_t begin = first;
                for (size_t side = 0; side < 6; ++side)
                    for (; begin < sides[side].End; begin += 6)
                    {
                        Bounds& face = faces[side].emplace_back();
                        for (uint32_t i = begin; i < begin + 6; ++i)
                            face.Add(ready.Vertices[ready.Indices[i]].Position);
                        whole.Add(face.Min), whole.Add(face.Max);
                    }
                const float off = detail == Detail::Coarse ? 0.32f : 0.18f;
                EXPECT_LT(Distance(whole.Min, shape->Box().Min), off);
                EXPECT_LT(Distance(whole.Max, shape->Box().Max), off) << "no shaft";
                // From each side, the front of something must be visible before the back of anything.
                for (size_t side = 0; side < 6; ++side)
                    for (float u = 0.05f; u < 3.8f; u += 0.1f)
                        for (float v = 0.05f; v < 3.8f; v += 0.1f)
                        {
                            const int axis = static_cast<int>(side / 2);
                            const float sign = side % 2 == 0 ? 1.0f : -1.0f;
                            const auto nearest = [&](const std::vector<Bounds>& list)
                            {
                                float place = -10;
                                for (const Bounds& face : list)
                                    if (const int a = (axis + 1) % 3, b = (axis + 2) % 3;
                                        face.Min[a] < u && face.Max[a] > u && face.Min[b] < v && face.Max[b] > v)
                                        place = std::max(place, sign * face.Min[axis]);
                                return place;
                            };
                            ASSERT_GE(nearest(faces[side]), nearest(faces[side ^ 1])) << "a hole";
                        }
            }
}

TEST(Prepared, KeepsTheSidesOfABodyThatGoesOnInAnotherMesh)
{
    using Detail = Prepared::Detail;
    const Vector3 axes[]{{1, 0, 0}, {0, 1, 0}, {0, 0, 1}}, centre(0.4f, 0.4f, 0.4f);
    for (size_t open = 0; open < 6; ++open)
    {
        auto part = std::make_shared<Mesh>();
        part->Add(*Mesh::MakeBox({0.1f, 0.1f, 0.1f}), Matrix{.Origin = {0.85f, 0.85f, 0.85f}}); // a voxel at its corner
        for (size_t side = 0; side < 6; ++side)
            if (const float way = side % 2 == 0 ? 0.8f : -0.8f; side != open)
                part->Add(*Mesh::MakePlane(), Matrix{.X = axes[(side / 2 + 2) % 3] * way,
                                                     .Y = axes[side / 2] * way,
                                                     .Z = axes[(side / 2 + 1) % 3] * 0.8f,
                                                     .Origin = centre + axes[side / 2] * (way / 2)});
        part->Normals.clear();
        part->Changed();
        const Prepared& ready = Prepared::Of(part);
        for (Detail detail : {Detail::Plain, Detail::Far, Detail::Coarse})
        {
            const auto [sides, first] = ready.SidesOf(detail);
            ASSERT_NE(first, 0u);
            uint32_t i = first;
            for (size_t side = 0; side < 6; ++side)
            {
                float area = 0;
                for (; i < sides[side].End; i += 3)
                {
                    const Vector3 a = ready.Vertices[ready.Indices[i]].Position;
                    area += Cross(ready.Vertices[ready.Indices[i + 1]].Position - a,
                                  ready.Vertices[ready.Indices[i + 2]].Position - a)
                                .Length() /
                            2;
                }
                EXPECT_TRUE(side == open || area > 0.63f) << "side " << side << ", open to " << open;
            }
        }
    }
}

TEST(Occluder, HidesWhatLiesBehindItButForAnOpenHole)
{
    TestApp app;
    Object& ground = app.World.Create("Ground");
    auto& floor = ground.Add<Occluder>();
    floor.Size = {100, 100}, floor.HoleCentre = {0, 20}, floor.HoleSize = {10, 10};
    Object& deck = app.World.Create("Deck");
    deck.Add<Occluder>().Size = {10, 10};
    const auto hides = [&](const Vector3& centre, const Vector3& eye)
    {
        app.Frames();
        Occluder::Update(app.Kept<Shown>().Occluders);
        return floor.Hides(Bounds::Around(centre, {4, 4, 4}), eye);
    };
    const Vector3 eye(0, 5, 0), room(0, -5, 30);
    deck.SetPosition({0, -20, 20});
    EXPECT_TRUE(hides({0, -5, -10}, eye));
    EXPECT_TRUE(hides({0, 30, -10}, {0, -5, 0})) << "from below";
    EXPECT_FALSE(hides({0, 1, -10}, eye)) << "it stands there";
    EXPECT_FALSE(hides({0, -5, 120}, eye)) << "beyond the edge";
    EXPECT_FALSE(hides(room, eye)) << "seen through the hole";
    deck.SetPosition({0, 0, 20});
    EXPECT_TRUE(hides(room, eye));
    for (const float depth : {0.02f, 0.2f, 0.29f})
    {
        deck.SetPosition({0, -depth, 20});
        EXPECT_FALSE(hides({0, -2 - depth, 20}, eye)) << "the deck itself, " << depth << " below the floor";
    }
}

TEST(ParticleSystem, LivesWithoutAWindow)
{
    TestApp app;
    Object& holder = app.World.Create("Sparks");
    holder.SetActive(false);
    auto& sparks = holder.Add<ParticleSystem>();
    sparks.PlaysAtOnce = false;
    sparks.MaxCount = 3;
    sparks.Lifetime = {0.5f, 0.5f};
    sparks.Rate = 60;
    holder.SetActive(true);
    app.Frames(2);
    EXPECT_EQ(sparks.Count(), 0);

    sparks.Emit(
        {.Position = Vector3(1, 2, 3), .Velocity = Vector3(6, 0, 0), .Size = 0.25f, .Colour = Colour32{1, 2, 3, 4}});
    ASSERT_EQ(sparks.Count(), 1);
    EXPECT_EQ(sparks.Particles()[0].Colour, (Colour32{1, 2, 3, 4}));
    app.Frames(10);
    expectNear(sparks.Particles()[0].Position, {2, 2, 3});
    app.Frames(21);
    EXPECT_EQ(sparks.Count(), 0);

    sparks.Play();
    EXPECT_TRUE(sparks.IsPlaying());
    app.Frames(10);
    EXPECT_EQ(sparks.Count(), 3);
    sparks.Stop();
    EXPECT_TRUE(sparks.IsAlive());
    app.Frames(40);
    EXPECT_FALSE(sparks.IsAlive());
}

TEST(ParticleSystem, ThatMovesAlongDoesNotMakeUpForWaysGoneWhileEmpty)
{
    TestApp app;
    auto& flames = app.World.Create("Flames").Add<ParticleSystem>();
    flames.Rate = 0, flames.Speed = {0, 0}, flames.MovesAlong = true;
    flames.Self().SetPosition({5, 0, 0});
    app.Frames(2);
    flames.Self().SetPosition({6, 0, 0});
    flames.Emit(1);
    flames.Self().SetPosition({7, 0, 0});
    app.Frames();
    expectNear(flames.Particles().at(0).Position, {7, 0, 0});
}

TEST(TrailRenderer, FollowsAndForgets)
{
    TestApp app;
    Object& arrow = app.World.Create("Arrow");
    auto& trail = arrow.Add<TrailRenderer>();
    trail.Lifetime = 0.1f;
    for (int i = 0; i < 30; ++i)
    {
        arrow.SetPosition({static_cast<float>(i), 0, 0});
        app.Frames();
    }
    EXPECT_GE(trail.Points().size(), 5u);
    EXPECT_LE(trail.Points().size(), 8u);
    trail.Emitting = false;
    app.Frames(10);
    EXPECT_TRUE(trail.Points().empty());
}

TEST(Environment, TheLastOneCounts)
{
    TestApp app;
    EXPECT_EQ(Environment::Current(), nullptr);
    auto& first = app.World.Create("First").Add<Environment>();
    Object& second = app.World.Create("Second");
    auto& winner = second.Add<Environment>();
    EXPECT_EQ(Environment::Current(), &winner);
    second.SetActive(false);
    EXPECT_EQ(Environment::Current(), &first);
}

} // namespace tarnwick
