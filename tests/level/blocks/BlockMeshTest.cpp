#include "engine/physics/Collider.h"
#include "engine/render/MeshRenderer.h"
#include "level/blocks/PlainConstructors.h"
#include "level/blocks/TiledConstructors.h"
#include "level/blocks/WedgeConstructors.h"
#include "net/schema/GameMode.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

class BlockMeshTest : public testing::Test
{
protected:
    GameApp app;

    /// Creates a block that has not started yet.
    Object& block(const std::string& builder, const Vector3& scale)
    {
        Object& object = app.World.Create(builder);
        object.SetLocalScale(scale);
        object.Add<MeshRenderer>();
        object.Add(*app.Types.Find(builder + "Constructor"));
        return object;
    }
    const Mesh& meshOf(const Object& object)
    {
        app.Frames();
        return *object.Find<MeshRenderer>()->Mesh;
    }
};

constexpr Vector3 oddScale{1.3f, 1.7f, 2.6f};

TEST_F(BlockMeshTest, EveryKindIsClosedFacesOutwardsAndHasItsCounts)
{
    const struct
    {
        const char* Builder;
        Vector3 Scale;
        size_t Corners, Indices;
        float Volume;
    } cases[] = {{"TileTop", oddScale, 64, 180, 26.2144f},      {"Ramp", {0.3f, 1, 0.5f}, 42, 96, 26.2144f},
                 {"Ramp", {0.2f, 1, 0.3f}, 24, 36, 26.2144f},   {"Platform", {0.5f, 0.5f, 0.5f}, 54, 144, 262.144f},
                 {"Platform", {2, 1, 1}, 96, 324, 262.144f},    {"Platform", {0, -1, 1}, 64, 180, 262.144f},
                 {"TileFull", {0.5f, 1, 1}, 52, 132, 26.2144f}, {"Wedge", {1, 1, 1}, 38, 60, 196.608f},
                 {"Wedge", {0.5f, 1, 1}, 34, 48, 196.608f},     {"Wedge", {1, 0.5f, 1}, 22, 36, 196.608f},
                 {"Wedge", {1, 1, 0.6f}, 22, 36, 196.608f},     {"Wedge", {0, 0, 0}, 18, 24, 196.608f},
                 {"WedgeCorner", {1, 1, 1}, 20, 30, 196.608f},  {"WedgeCorner", {1, 0.25f, 1}, 16, 18, 196.608f},
                 {"Lava", {1, 1, 1}, 24, 36, 209.7152f},        {"Conveyor", {2, 1, 3}, 24, 36, 209.7152f}};
    for (const auto& [builder, scale, corners, indices, volume] : cases)
    {
        SCOPED_TRACE(testing::Message() << builder << " " << scale.X << " " << scale.Y << " " << scale.Z);
        const Mesh& mesh = meshOf(block(builder, scale));
        ASSERT_EQ(mesh.Positions.size(), corners);
        ASSERT_EQ(mesh.Uvs.size(), corners);
        ASSERT_EQ(mesh.Triangles.size(), indices);
        float enclosed = 0; // relative to a point that is in none of the faces
        for (size_t i = 0; i < indices; i += 3)
        {
            auto corner = [&](size_t k) { return mesh.Positions[mesh.Triangles[i + k]] + Vector3(1, 2, 3); };
            enclosed += Dot(corner(0), Cross(corner(1), corner(2))) / 6;
        }
        EXPECT_NEAR(enclosed, volume, 0.01f);
        for (const Vector2& uv : mesh.Uvs)
            EXPECT_TRUE(std::isfinite(uv.X + uv.Y));
    }
}

TEST_F(BlockMeshTest, PicturesRepeatWithTheScale)
{
    const struct
    {
        const char* Builder;
        Vector3 Scale;
        size_t Corner;
        Vector2 Uv;
    } cases[] = {{"TileTop", oddScale, 21, {0.2188f, 2.7475f}},
                 {"TileTop", oddScale, 19, {2, 3}},
                 {"TileTop", {1, 1, 1}, 16, {0, 2}},
                 {"Ramp", {0.3f, 1, 0.5f}, 13, {0.05f, 0.5f}},
                 {"Ramp", {0.3f, 1, 0.5f}, 37, {0.1094f, 0.2188f}},
                 {"Platform", {0.5f, 0.5f, 0.5f}, 26, {0.5f, 0.1667f}},
                 {"TileFull", oddScale, 19, {2, 3}},
                 {"TileMulti", oddScale, 21, {0.2188f, 2.7812f}},
                 {"Wedge", {1, 1, 1}, 18, {0.6667f, 1}},
                 {"Wedge", {2, 2, 2}, 3, {0.5f, 3}},
                 {"WedgeCorner", {1, 1, 1}, 7, {0.6167f, 0.7817f}},
                 {"WedgeCorner", {1, 1, 1}, 16, {0.5f, 0.639f}},
                 {"Conveyor", {2, 1, 3}, 21, {2, 3}},
                 {"Plane", {1, 1, 1}, 2, {0, 1}}};
    for (const auto& [builder, scale, corner, uv] : cases)
        EXPECT_LT(Distance(meshOf(block(builder, scale)).Uvs.at(corner), uv), 0.0002f) << builder << " " << corner;

    for (const auto& [exactly, end] : {std::pair(true, 0.65f), std::pair(false, 1.0f)})
    {
        auto& tile = *block("TileFull", oddScale).Find<TileFullConstructor>();
        tile.Scale = 2, tile.DontStretch = exactly;
        EXPECT_FLOAT_EQ(meshOf(tile.Self()).Uvs[19].X, end);
    }
}

TEST_F(BlockMeshTest, BordersKeepTheirWidthWhenTheEditorStretchesABlock)
{
    for (const GameMode mode : {GameMode::LevelEditor, GameMode::Endless})
    {
        app.SetMode(mode);
        Object& platform = block("Platform", {1, 1, 1});
        const Mesh* first = &meshOf(platform);
        platform.SetLocalScale({1.0005f, 1, 1});
        EXPECT_EQ(&meshOf(platform), first);
        platform.SetLocalScale({2, 1, 1});
        EXPECT_NEAR(meshOf(platform).Positions[1].X, mode == GameMode::LevelEditor ? 1.0667f : 2.1333f, 0.001f);
    }
}

TEST_F(BlockMeshTest, EqualBlocksShareTheirMeshButEachPoolOfLavaHasItsOwn)
{
    for (const auto& [builder, isShared] : {std::pair("Platform", true), std::pair("Lava", false)})
    {
        Object &one = block(builder, oddScale), &equal = block(builder, oddScale), &longer = block(builder, {1, 1, 5});
        EXPECT_EQ(&meshOf(one) == &meshOf(equal), isShared) << builder;
        EXPECT_NE(&meshOf(one), &meshOf(longer)) << builder;
    }
}

TEST_F(BlockMeshTest, AFramedTileLeavesItsMiddlesToItsChildAndAWedgeIsSolid)
{
    Object& tile = app.World.Instantiate(*app.Resources.Template("LevelObjects/Blocks/FramedTile"));
    Object& wedge = app.World.Instantiate(*app.Resources.Template("LevelObjects/Blocks/Wedge"));
    tile.SetLocalScale({1.3f, 17, 2.6f});
    wedge.SetLocalScale({2, 0.5f, 1});
    EXPECT_EQ(meshOf(tile).Triangles.size(), 288u);
    EXPECT_EQ(meshOf(tile.Child(0)).Triangles.size(), 36u);
    EXPECT_LT(Distance(wedge.Find<Collider>()->Box().Max, {12.8f, 3.2f, 9.6f}), 0.1f);
}

TEST_F(BlockMeshTest, LavaCreepsOnTopAndRunsDownTheSides)
{
    Object& pool = block("Lava", {1, 1, 1});
    app.Frames(59);
    const Mesh& mesh = meshOf(pool);
    EXPECT_LT(Distance(mesh.Uvs[21], {0.251f, 0.251f}), 0.0002f);
    EXPECT_LT(Distance(mesh.Uvs[6], {0.256f, 0.0056f}), 0.0004f);
    pool.Find<LavaConstructor>()->scrollSpeed = 0.5f;
    app.RunFor(2.5);
    EXPECT_NEAR(mesh.Uvs[2].X, 0.245f, 0.01f);
}

} // namespace

} // namespace tarnwick
