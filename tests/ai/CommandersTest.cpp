#include "ai/AIController.h"
#include "combat/effects/AttackManager.h"
#include "engine/describe/EnumNames.h"
#include "robot/body/MechBodyPart.h"
#include "tests/ai/SparringTest.h"
#include "voxel/Frame.h"

namespace tarnwick
{

namespace
{
class CommandersTest : public SparringTest
{
protected:
    /// Cuts the part right through the middle.
    static void cut(MechBodyPart& part)
    {
        const Frame& frame = *part.GetCurrentFrame();
        const Vector3 size = frame.Size().ToVector3() * 0.1f;
        const float y = (static_cast<float>(frame.YSize / 2) + 0.5f) * 0.1f;
        auto at = [&](float x, float z) { return frame.Self().PointToWorld({x, y, z}); };
        part.TryCutVolume({at(0, size.Z), at(size.X, size.Z), at(0, 0), at(size.X, 0)},
                          {AttackManager::Instance()->GetNextAttackID()}, false, nullptr, true);
    }
};

TEST_F(CommandersTest, TheirArmourLeavesNothingBareButTheCoreThatTheyLiveBy)
{
    using enum MechBodyPartType;
    for (const EnemyType kind :
         {EnemyType::FleetCaptain, EnemyType::FleetCaptain6, EnemyType::FleetOverseer, EnemyType::EmperorCombat})
    {
        SCOPED_TRACE(EnumName(kind));
        FirstPersonMover& robot = ring.Spawn(kind, {0, 0, 40});
        ring.Frames(10);
        robot.GetAIController()->SetEnabled(false);
        for (const MechBodyPart* part : robot.GetAllBodyParts())
            if (part->PartType != None && part->PartType <= Spine)
            {
                EXPECT_EQ(part->IsProtectedByArmor(), part->PartType != Spine) << part->GetBodyPartID().Name;
            }
        cut(*robot.GetBodyPart(Spine));
        EXPECT_FALSE(robot.IsAlive());
        ring.Frames(10);
        robot.Self().DestroyNow();
    }
}
} // namespace

} // namespace tarnwick
