#include "ai/AICutsceneFollowController.h"
#include "ai/AIManager.h"
#include "ai/ClearAllyTargetOnCollide.h"
#include "ai/behaviours/AIComposableBehaviourController.h"
#include "ai/behaviours/AttackAIBehaviour.h"
#include "ai/behaviours/MovementBehaviours.h"
#include "engine/physics/BoxCollider.h"
#include "story/ExplodingElevator.h"
#include "tests/ai/SparringTest.h"

namespace tarnwick
{

namespace
{
class BehavioursTest : public SparringTest
{
protected:
    void SetUp() override { ring.Player->MakeImmuneToDamage(); }

    template <class T>
    T& behaviour()
    {
        return ring.World.CreateTemplate("Behaviour").Add<T>();
    }
    /// A swordsman with these behaviours instead of its own AI.
    FirstPersonMover& robotWith(const Vector3& position, std::vector<Ref<AIBehaviour>> behaviours, float stopsAt = 100)
    {
        FirstPersonMover& robot = ring.Spawn(EnemyType::Swordsman1, position);
        robot.GetAIController()->DestroyNow();
        robot.Self().SetActive(false);
        auto& ai = robot.Self().Add<AIComposableBehaviourController>();
        ai.ConstantTurnSpeed = 4;
        ai.NearTurnSpeed = 0.2f;
        ai.DistanceToMoveTowardsOpponent = stopsAt;
        ai.DontUnsetAllyWhenTargetingOpponent = true;
        ai.AIBehaviourTemplates = std::move(behaviours);
        robot.Self().SetActive(true);
        return robot;
    }
};

TEST_F(BehavioursTest, ByItselfItWalksUpAndSoDoesOneThatHasNoPlaceToCircleIn)
{
    FirstPersonMover& robot = robotWith({20, 0, 0}, {behaviour<CircleAroundAllyBehaviour>()}, 8);
    robot.Self().SetEuler({0, 30, 0});
    robot.Find<AIController>()->SetTargetAllyCharacter(&ring.Spawn(EnemyType::PlayerDummy, {40, 0, 40}));
    ring.RunFor(4);
    EXPECT_NEAR(robot.Position().Length(), 7.5f, 0.7f);
    EXPECT_LT(AngleBetween(robot.Forward(), -robot.Position()), 2);
}

TEST_F(BehavioursTest, AnAttackWaitsForItsRangeItsHeightAndItsTime)
{
    const struct
    {
        const char* Why;
        float MinRange, MaxRange, MinRotationX, WaitBeforeFirstUse;
        int Strokes;
    } cases[] = {{"in range", 8, 12, 0, 0, 1},
                 {"too far", -1, 9, 0, 0, 0},
                 {"too near", 11, -1, 0, 0, 0},
                 {"not high enough", -1, -1, 30, 0, 0},
                 {"too early", -1, -1, 0, 1, 0}};
    for (const auto& one : cases)
    {
        auto& attack = behaviour<AttackAIBehaviour>();
        attack.MinRange = one.MinRange, attack.MaxRange = one.MaxRange;
        attack.HasMinRotationX = one.MinRotationX > 0, attack.MinRotationX = one.MinRotationX;
        attack.WaitBeforeFirstUse = one.WaitBeforeFirstUse;
        FirstPersonMover& robot = robotWith({0, 0, 10}, {attack});
        ring.RunFor(0.5);
        EXPECT_EQ(robot.GetAttackCount(), one.Strokes) << one.Why;
        robot.Self().DestroyNow();
    }
}

TEST_F(BehavioursTest, TwoAttacksTakeTurnsEachWithItsOwnStep)
{
    auto &first = behaviour<AttackAIBehaviour>(), &second = behaviour<AttackAIBehaviour>();
    first.InitialMoveDirection = FacingDirection::Left;
    second.InitialMoveDirection = FacingDirection::BackRight;
    for (AttackAIBehaviour* attack : {&first, &second})
        attack->Cooldown = 2.5f, attack->InitialMoveDuration = 0.3f, attack->DelayBeforeAttack = 0.2f;
    ring.RunFor(2.5);
    FirstPersonMover& robot = robotWith({0, 0, 15}, {first, second});
    std::vector<AttackDirection> strokes;
    while (strokes.size() < 3 && ring.RunUntil([&] { return robot.GetAttackCount() > std::ssize(strokes); }, 2))
        strokes.push_back(static_cast<AttackDirection>(robot.GetState()->AttackDirection.Get()));
    EXPECT_EQ(strokes, (std::vector{AttackDirection::Right, AttackDirection::Left, AttackDirection::Right}));
}

TEST_F(BehavioursTest, EscortsSpreadRoundTheirLeaderAndCloseRanks)
{
    const FirstPersonMover& leader = ring.Spawn(EnemyType::PlayerDummy, {0, 0, 30});
    auto& assign = behaviour<AssignClosestAllyToFollowBehaviour>();
    assign.FollowType = EnemyType::Hammer1;
    assign.DontFollowType = EnemyType::Swordsman1;
    auto& circle = behaviour<CircleAroundAllyBehaviour>();
    circle.FollowRadius = 8, circle.RotationSpeedRad = 0.2f, circle.DistanceToScaleVelocity = 1;
    std::vector<FirstPersonMover*> escorts;
    for (const Vector3& place : {Vector3(9, 0, 30), Vector3(-5, 0, 38), Vector3(-5, 0, 22)})
        escorts.push_back(&robotWith(place, {assign, circle}));
    const auto apart = [&](int a, int b)
    { return AngleBetween(escorts[a]->Position() - leader.Position(), escorts[b]->Position() - leader.Position()); };
    ring.RunFor(3);
    EXPECT_NEAR(apart(0, 1), 120, 10);
    EXPECT_NEAR(apart(1, 2), 120, 10);
    EXPECT_NEAR(Distance(escorts[0]->Position(), leader.Position()), 8, 1);
    escorts[1]->Kill(nullptr, DamageSourceType::None, -1);
    ring.RunFor(3);
    EXPECT_NEAR(apart(0, 2), 180, 10);
}

TEST_F(BehavioursTest, RobotsThatFollowTheirAlliesDoNotFollowOneAnother)
{
    auto& assign = behaviour<AssignClosestAllyToFollowBehaviour>();
    auto& circle = behaviour<CircleAroundAllyBehaviour>();
    circle.FollowRadius = 5, circle.RotationSpeedRad = 0.5f, circle.DistanceToScaleVelocity = 1;
    std::vector<const FirstPersonMover*> robots;
    for (const float x : {-6.0f, 0.0f, 6.0f})
        robots.push_back(&robotWith({x, 0, 40}, {assign, circle}, 8));
    ring.RunFor(6);
    for (const FirstPersonMover* robot : robots)
        EXPECT_LT(Distance(robot->Position(), ring.Player->Position()), 20) << "one leads, and the others come with it";
}

TEST_F(BehavioursTest, AJumperJumpsAtOnceAndThenRests)
{
    auto& jump = behaviour<JumpOccasionallyBehaviour>();
    jump.CooldownRange = {2, 2};
    FirstPersonMover& robot = robotWith({0, 0, 15}, {jump});
    const auto jumps = [&] { return robot.IsJumping(); };
    ring.RunFor(1.9);
    EXPECT_FALSE(jumps());
    EXPECT_TRUE(ring.RunUntil(jumps, 0.3));
}

TEST_F(BehavioursTest, AnActorWalksToItsMarkAndStaysFacingItsWay)
{
    FirstPersonMover& robot = ring.Spawn(EnemyType::Swordsman1, {0, 0, 25});
    robot.DisableAI();
    Object& mark = ring.World.Create("Mark");
    mark.SetPose({0, 0, 10}, Quaternion::FromEuler({0, 90, 0}));
    robot.Self().Add<AICutsceneFollowController>().SetTargetTransform(&mark);
    ring.RunFor(7);
    EXPECT_LT(Distance(robot.Position(), mark.Position()), 3);
    EXPECT_NEAR(YawOf(robot.Forward()), 90, 3);
}

TEST_F(BehavioursTest, TheTeamIsFreedByItsAllyButNotByThePlayerAlone)
{
    Object& volume = ring.World.Create("Volume");
    volume.SetPosition({0, 2, 0});
    volume.SetLocalScale({10, 4, 10});
    volume.Add<BoxCollider>().SetTrigger(true);
    auto& elevator = volume.Add<ExplodingElevator>();
    elevator.AfterExplosionAllyTarget = &volume;
    volume.Add<ClearAllyTargetOnCollide>().ExplodingElevator = elevator;
    AIManager& manager = *AIManager::Instance();
    manager.SetPlayerTeamOverrideMoveTarget(&volume);
    ring.Spawn(EnemyType::PlayerDummy, {3, 0, 3});
    ring.Spawn(EnemyType::Swordsman1, {0, 0, -15}).IsPlayerTeam = true;
    ring.Frames(10);
    EXPECT_TRUE(manager.HasPlayerTeamOverrideMoveTarget());
    EXPECT_TRUE(ring.RunUntil([&] { return !manager.HasPlayerTeamOverrideMoveTarget(); }, 3));
}
} // namespace

} // namespace tarnwick
