#include "engine/ui/Atlas.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
std::shared_ptr<Sprite> square(const Colour& colour)
{
    auto sprite = std::make_shared<Sprite>();
    sprite->Size = {100, 100};
    SpriteShape shape;
    shape.Kind = ShapeKind::Box;
    shape.Fill = colour;
    sprite->Shapes.push_back(shape);
    return sprite;
}

Colour32 middleOf(const Atlas& atlas, const Atlas::Region& region)
{
    const auto& sheet = static_cast<const Sheet&>(*atlas.Page());
    const int x = static_cast<int>((region.Uv.X + region.Uv.Width / 2) * static_cast<float>(sheet.Across)),
              y = static_cast<int>((region.Uv.Y + region.Uv.Height / 2) * static_cast<float>(sheet.Down));
    return sheet.Row(y)[x];
}

TEST(AtlasTest, KeepsWhatIsSeenWhenItIsFull)
{
    Atlas atlas;
    const std::shared_ptr<Sprite> red = square({1, 0, 0});
    std::vector<std::shared_ptr<Sprite>> others;
    const auto fill = [&]
    {
        int rounds = 0;
        do
        {
            atlas.Picture(red, 60, 60, true);
            others.push_back(square({0, 0, 1}));
            atlas.Picture(others.back(), 700, 700, true);
        } while (atlas.Finish() && ++rounds < 20);
        return rounds;
    };
    EXPECT_EQ(fill(), 2); // both fit side by side
    fill();
    EXPECT_EQ(fill(), 4); // it was full again so soon that it doubled its height
    for (int again = 0; again < 2; ++again)
    {
        EXPECT_EQ(middleOf(atlas, atlas.Picture(red, 60, 60, true)), (Colour32{255, 0, 0, 255}));
        EXPECT_EQ(middleOf(atlas, atlas.Picture(others.back(), 700, 700, true)), (Colour32{0, 0, 255, 255}));
        EXPECT_TRUE(atlas.Finish());
    }
}

TEST(AtlasTest, WhatMovesMakesDoWithAboutItsSize)
{
    Atlas atlas;
    const std::shared_ptr<Sprite> red = square({1, 0, 0});
    atlas.Picture(red, 100, 100, true);
    EXPECT_EQ(atlas.Picture(red, 80, 80, false).Width, 100);
    EXPECT_EQ(atlas.Picture(red, 80, 80, true).Width, 80);
    EXPECT_EQ(atlas.Picture(red, 300, 300, false).Width, 300);
}

TEST(AtlasTest, OnlyWhatIsNewIsSent)
{
    Sheet sheet(2048, 2048);
    const std::vector<Colour32> pixels(20 * 20);
    const auto write = [&](int x, int y) { sheet.Write(x, y, 20, 20, pixels.data()); };
    const auto sent = [&](bool all = false)
    {
        int area = 0;
        for (const Sheet::Part& part : sheet.TakeChanges(all))
            area += part.Area();
        return area;
    };
    write(10, 10), write(1800, 1900);
    EXPECT_EQ(sent(), 2 * 400);
    EXPECT_EQ(sent(), 0);
    write(10, 40), write(31, 40); // adjacent areas are sent together
    EXPECT_EQ(sheet.TakeChanges(false).size(), 1u);
    EXPECT_EQ(sent(true), 2048 * 1920);
}
} // namespace

} // namespace tarnwick
