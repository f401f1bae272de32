#include "tools/voxels/Recipe.h"
#include "engine/base/Files.h"
#include "engine/describe/Node.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class RecipeTest : public testing::Test
{
protected:
    RecipeTest()
    {
        Files::WriteText(_folder + "/colours.voxels", "colour steel s #808080\ncolour eye e #00FFFF glow 0.5\n");
    }
    ~RecipeTest() override { Files::Delete(_folder); }
    Model read(const std::string& text)
    {
        Files::WriteText(_folder + "/model.voxels", "use colours\n" + text);
        return ReadRecipe(_folder, "model");
    }
    std::string mistake(const std::string& text)
    {
        try
        {
            read(text);
        }
        catch (const DataError& error)
        {
            return error.what();
        }
        return "none";
    }
    /// Returns a layer of a part as letters, seen from the front, with x increasing.
    static std::string layer(const Canvas& canvas, int z)
    {
        const CubelithBox bounds = canvas.Bounds();
        std::string all;
        for (int y = bounds.TopRightBack.Y; y >= bounds.BottomLeftFront.Y; --y, all += ' ')
            for (int x = bounds.BottomLeftFront.X; x <= bounds.TopRightBack.X; ++x)
            {
                const auto voxel = canvas.Voxels.find({x, y, z});
                all += voxel == canvas.Voxels.end() ? '.' : voxel->second.A == 255 ? 's' : 'e';
            }
        return all;
    }

private:
    std::string _folder =
        testing::TempDir() + "tarnwick-recipe-" + testing::UnitTest::GetInstance()->current_test_info()->name();
};
} // namespace

TEST_F(RecipeTest, InstructionsPaintVoxels)
{
    const struct
    {
        const char* Recipe;
        const char* Front;
    } cases[] = {
        {"box steel 0..3 0..3 0 // round nothing", "ssss ssss ssss ssss "},
        {"box steel 0..3 0..3 -4..4 round 1", ".ss. ssss ssss .ss. "},
        {"box steel 0..3 0..2 0\nbox none 1..2 1 0", "ssss s..s ssss "},
        {"ball steel 0..4 0..4 -2..2", ".sss. sssss sssss sssss .sss. "},
        {"box steel 0..1 0 -1..0\npaint eye 1 0 * from front", "se "},
        {"box steel 0..1 0 0..1\npaint eye 1 0 * from front", "ss "},
        {"box steel 0..2 0..1 0\nedges steel eye", "eee sss "},
        {"inside eye\nbox steel 0..3 0..2 -1..1\nbox none 2 1 1", "ssss sess ssss "},
        {"box steel 0..1 0 0\nbox eye 1 1 0\nmirror", "e..e ssss "},
        {"slab z 0 at 5 5\n  .s\n  es", ".s es "},
        {"box steel 0..1 0..1 -1..0\npicture front at 0 0\n  e.\n  #e", "es .e "},
    };
    for (const auto& c : cases)
        EXPECT_EQ(layer(read("part Test\n" + std::string(c.Recipe)).Parts[0].Voxels, 0), c.Front) << c.Recipe;
}

TEST_F(RecipeTest, PartsHaveTwinsAndShareNothing)
{
    const Model model = read("scale 0.5\npart Body at 0 1 0\n  box steel -1..0 0..2 0\n"
                             "part ArmR on Body at 1.5 2 0\n  box eye 0..3 2 0\ntwins R L\n");
    ASSERT_EQ(model.Parts.size(), 3u);
    EXPECT_EQ(model.Parts[1].Voxels.Voxels.size(), 3u); // the body keeps its voxels
    EXPECT_EQ(model.Parts[2].Name + model.Parts[2].Parent, "ArmLBody");
    EXPECT_EQ(model.Parts[2].Joint, Vector3(-1.5f, 2, 0));
    EXPECT_TRUE(model.Parts[2].Voxels.Has({-4, 2, 0}));
}

TEST_F(RecipeTest, MistakesNameTheirLine)
{
    EXPECT_EQ(mistake("part A\nbox gold 0 0 0"), "model:3: there is no colour 'gold'");
    EXPECT_EQ(mistake("part A\n\nbox steel 3..1 0 0"), "model:4: '3..1' is not a range such as -3..3");
    EXPECT_EQ(mistake("box steel 0 0 0"), "model:2: the first instruction must begin a part");
    EXPECT_EQ(mistake("part A\nbox steel 0 0"), "model:3: a word is missing at the end of the line");
    EXPECT_EQ(mistake("use model"), "model:2: 'model' uses itself");
    EXPECT_EQ(mistake("bend steel"), "model:2: there is no instruction 'bend'");
    EXPECT_EQ(mistake("part A\nbox steel 0 0 0 twice"), "model:3: unexpected word 'twice'");
}

} // namespace tarnwick
