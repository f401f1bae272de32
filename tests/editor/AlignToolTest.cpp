#include "editor/tools/AlignTool.h"
#include "engine/render/Camera.h"
#include "tests/level/PlacedObjectsTest.h"

namespace tarnwick
{

namespace
{
struct AlignToolTest : PlacedObjectsTest
{
    void Stand(const std::string& recipe, const Vector3& view)
    {
        Edit(recipe);
        Eye = Game.World.Instantiate(*Game.Resources.Template("robots/GameCamera"));
        Eye->SetEuler(view);
        for (const char* name : {"a", "b", "c"})
            if (Root->ChildNamed(name))
                Placement().Select(The(name));
    }
    const AlignTool::Objects& Selected() const { return Placement().GetSelectedSceneObjects(); }
    std::vector<int> Tenths(int axis)
    {
        std::vector<int> places;
        for (const auto& placed : Selected())
            places.push_back(RoundToInt(placed->CalculateGlobalBounds().Centre()[axis] * 10));
        return places;
    }
    Ref<Object> Eye;
};
using Ints = std::vector<int>;
constexpr const char* threeBlocks =
    "Block as a at 10 0 size 2 1 1\nBlock as b at 5 0 size 1 1 1\nBlock as c at 0 0 3 size 3 1 1";
} // namespace

TEST_F(AlignToolTest, ChainsTouchAndBeginAtTheChosenSideOfTheScreen)
{
    Stand(threeBlocks, {0, 0, 0});
    AlignTool::Chain::ChainObjects(ChainDirection::Right);
    EXPECT_EQ(Tenths(0), Ints({100, 85, 65}));
    AlignTool::Chain::ChainObjects(ChainDirection::Left);
    EXPECT_EQ(Tenths(0), Ints({100, 85, 65})) << "they touch already";
    EXPECT_EQ(Tenths(2), Ints({0, 0, 30}));
    Eye->SetEuler({90, 180, 0});
    The("c").Self().SetPosition({-20, 0, 3});
    AlignTool::Chain::ChainObjects(ChainDirection::Right);
    EXPECT_EQ(Tenths(0), Ints({-150, -165, -185})) << "seen from behind, right is where x is low";
}

TEST_F(AlignToolTest, AlignsSidesAndMiddlesAndSpreadsEvenly)
{
    Stand("Block as a at 2 0 size 2 1 1\nBlock as b at 6 0 size 2 1 1\nBlock as c at 4 0 5 size 2 1 1", {0, 0, 0});
    AlignTool::Distribute::ToDirection({0, 0, 1}, Selected());
    EXPECT_EQ(Tenths(2), Ints({0, 25, 50}));
    AlignTool::Align::ToDirection({1, 0, 0}, Selected());
    EXPECT_EQ(Tenths(0), Ints({60, 60, 60}));
    The("a").Self().SetPosition({0, 0, 0});
    AlignTool::Align::ToCenter({1, 0, 0}, Selected());
    EXPECT_EQ(Tenths(0), Ints({43, 43, 43}));
}

} // namespace tarnwick
