/*
 * Checks bodies that lose whole limbs instead of single voxels, and a bot that changes its gravity
 * as it rises and sinks. The setup spawns a robot in the sparring ring, turns its AI off so that
 * it does not act by itself, and listens for lost parts. The tests strike or burn a part, compare
 * the names that were collected, and let time run to see the pieces disappear.
 */
#include "ai/AIController.h"
#include "combat/effects/AttackManager.h"
#include "engine/physics/RigidBody.h"
#include "robot/body/MindSpaceBodyPart.h"
#include "tests/ai/SparringTest.h"

namespace tarnwick
{

namespace
{
class MindSpaceTest : public SparringTest
{
protected:
    // The ring belongs to the base class, so it exists before this member is initialised.
    FirstPersonMover& robot = ring.Spawn(EnemyType::MindSpaceAvatar, {0, 0, 30});

    void SetUp() override
    {
        ring.Frames(10);
        robot.GetAIController()->SetEnabled(false);
        robot.AddDamagedListener(
            [this](std::span<const Ref<BaseBodyPart>> lost)
            {
                // Names are added across all hits and never cleared, so a later check also sees
                // what fell earlier.
                for (const Ref<BaseBodyPart>& part : lost)
                    fallen.push_back(part->GetBodyPartID().Name);
            });
    }
    MindSpaceBodyPart& part(const std::string& name) const
    {
        return *Found<Object>(robot.GetBodyPartParent(name))->ChildNamed("Piece")->Find<MindSpaceBodyPart>();
    }
    static bool strike(MindSpaceBodyPart& part)
    {
        // The edge is one unit high and moves 2 along x, which is why the struck arm flies off in
        // that direction.
        const Vector3 at = part.Position(), way(2, 0, 0);
        return part.TryCutVolume({at, at + Vector3::Up(), at + way, at + way + Vector3::Up()}, {7}, false, nullptr,
                                 false);
    }

    std::vector<std::string> fallen;
};

TEST_F(MindSpaceTest, AnyHitTakesAWholeLimbWithAllThatHangsOnIt)
{
    MindSpaceBodyPart &arm = part("UpperArmL"), &hand = part("HandL"), &torso = part("Torso");
    EXPECT_EQ(hand.GetRootParent(), &part("Spine"));
    EXPECT_TRUE(hand.IsConnectedToRootParent(&part("Spine")));
    EXPECT_TRUE(strike(arm));
    EXPECT_FALSE(strike(arm)) << "it is off";
    // The list starts with the limb that was struck and goes outwards. The second strike added
    // nothing to it.
    EXPECT_EQ(fallen, (std::vector<std::string>{"UpperArmL", "LowerArmL", "HandL"}));
    EXPECT_TRUE(hand.IsDisconnectedFromBody());
    EXPECT_FALSE(torso.IsDisconnectedFromBody());
    EXPECT_GT(arm.Find<RigidBody>()->Velocity().X, 4);
    EXPECT_TRUE(robot.IsAlive()) << "it has its sword";
    EXPECT_TRUE(robot.IsDamaged(MechBodyPartType::LeftArm));

    // A reference becomes empty when its object is destroyed, so it can tell that the piece is
    // gone after five seconds.
    const Ref<MindSpaceBodyPart> piece = arm;
    ring.RunFor(1);
    EXPECT_TRUE(piece);
    ring.RunFor(4);
    EXPECT_FALSE(piece) << "it bursts";
}

TEST_F(MindSpaceTest, FireKnocksPiecesOffAndADeadRobotFallsApart)
{
    // No fire definition is needed, as the hand comes off at once. The lower arm that held it is
    // untouched.
    part("HandL").TrySetOnFire(robot.Position(), nullptr, DamageSourceType::Lava);
    EXPECT_EQ(fallen, std::vector<std::string>{"HandL"});
    EXPECT_EQ(part("LowerArmL").GetNumTimesCut(), 0);

    // Taken while the robot is whole. After the head is lost the chest still holds at 0.8 s, has
    // come loose by 1.3 s and is gone by 5.8 s.
    const Ref<MindSpaceBodyPart> chest = part("Torso");
    EXPECT_TRUE(strike(part("Head")));
    EXPECT_FALSE(robot.IsAlive());
    ring.RunFor(0.8);
    EXPECT_FALSE(chest->IsDisconnectedFromBody());
    ring.RunFor(0.5);
    EXPECT_TRUE(chest->IsDisconnectedFromBody());
    ring.RunFor(4.5);
    EXPECT_FALSE(chest);
}

TEST_F(MindSpaceTest, AnAnalysisBotRisesAsOthersAndSinksSlowly)
{
    FirstPersonMover& bot = ring.Spawn(EnemyType::AnalysisBot, {20, 0, 30});
    ring.Frames(10);
    bot.GetAIController()->SetEnabled(false);
    const float sinks = bot.GravityMultiplier;
    EXPECT_LT(sinks, 1);
    for (const bool isThrown : {true, false})
    {
        // Both ways of leaving the ground must give full gravity on the way up and the lower one
        // again once the bot sinks.
        isThrown ? bot.TriggerJump({0, 18, 0}) : bot.SetJumpKeyDown(true);
        ring.RunFor(0.2);
        EXPECT_EQ(bot.GravityMultiplier, 1);
        ring.RunFor(0.5);
        EXPECT_EQ(bot.GravityMultiplier, sinks);
        EXPECT_LT(bot.GetVelocity().Y, 0);
        ring.RunFor(1);
    }
    bot.SendFalling({0, 0, 1}, 1, 1, 0.5f, nullptr);
    ring.RunFor(0.1);
    EXPECT_EQ(bot.GravityMultiplier, 1) << "a kick throws it as far as others";
}
} // namespace

} // namespace tarnwick
