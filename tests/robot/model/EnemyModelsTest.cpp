#include "engine/animation/Animator.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "tests/support/game/GameApp.h"
#include "voxel/Frame.h"
#include "voxel/Volume.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
/// Returns how many voxels are not connected to the first one of the part by faces. They would fall off at the first
/// scratch.
int voxelsApart(const Volume& volume)
{
    const Frame& frame = volume.GetCurrentFrame();
    std::set<std::array<int, 3>> left;
    for (int x = 0; x < volume.XSize; ++x)
        for (int y = 0; y < volume.YSize; ++y)
            for (int z = 0; z < volume.ZSize; ++z)
                if (frame.Grid().IsVoxelAt(x, y, z))
                    left.insert({x, y, z});
    for (std::vector reached{left.extract(left.begin()).value()}; !reached.empty();)
    {
        const std::array<int, 3> at = reached.back();
        reached.pop_back();
        for (size_t way = 0; way < 6; ++way)
        {
            std::array<int, 3> next = at;
            next[way / 2] += way % 2 ? 1 : -1;
            if (left.erase(next))
                reached.push_back(next);
        }
    }
    return static_cast<int>(left.size());
}
} // namespace

TEST(EnemyModelsTest, EachHasABodyOfItsOwnThatHangsTogether)
{
    GameApp app;
    const std::vector<std::string> bodies = app.Resources.List("bodies/enemies", ".template");
    ASSERT_FALSE(bodies.empty());
    for (const std::string& body : bodies)
    {
        const std::string kind = body.substr(body.rfind('/') + 1);
        SCOPED_TRACE(kind);
        const CharacterModel* model = app.Resources.Template<CharacterModel>("robots/enemies/" + kind + "Model");
        ASSERT_TRUE(model);
        EXPECT_EQ(model->UpperAnimator.Get(), model->Self().FindNamed("Aim")->Find<Animator>());

        Object& shown = app.World.Instantiate(*app.Resources.Template(body));
        for (const MechBodyPart* part : shown.AllBelow<MechBodyPart>(Look::Everywhere))
        {
            const std::string& name = part->Self().Parent()->Name;
            const Volume& own = *part->Find<Volume>();
            const Volume& worn = *model->Self().FindNamed(name)->ChildNamed("Voxels")->Find<Volume>();
            EXPECT_EQ(std::tie(worn.XSize, worn.YSize, worn.ZSize), std::tie(own.XSize, own.YSize, own.ZSize)) << name;
            EXPECT_TRUE(name == "Spine" || !part->ParentConnection.PositionsInChild.empty()) << name;
            EXPECT_EQ(voxelsApart(own), 0) << kind << " " << name;
        }
        shown.DestroyNow();
    }
}

} // namespace tarnwick
