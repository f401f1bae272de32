#include "engine/render/Material.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/OverrideBodyPartMaterials.h"
#include "robot/model/DanglingAppendage.h"
#include "robot/model/FourLeggedBalancer.h"
#include "robot/model/ShowIfBodyPartDamaged.h"
#include "tests/robot/body/BodyWorld.h"
#include "tests/robot/character/Ring.h"

namespace tarnwick
{

namespace
{
using BodyReactionsTest = RingTest;

TEST(FourLegsTest, StandLevelAndLeanOnWhatIsLeftOfALeg)
{
    BodyWorld app;
    Object& root = app.World.Create("Robot");
    TestRobot& robot = root.Add<TestRobot>();
    Object& model = app.World.Create("Model", &root);
    MechBodyPart& trunk = app.Block("Trunk", {24, 2, 24}, {-12, 20, -12}, &model);
    Ref<FourLeggedBalancer> balancer = model.Add<FourLeggedBalancer>();
    const std::pair<std::vector<Ref<MechBodyPart>>*, CubelithPoint> legs[] = {
        {&balancer->FrontRightLegParts, {22, -10, 22}},
        {&balancer->FrontLeftLegParts, {0, -10, 22}},
        {&balancer->BackRightLegParts, {22, -10, 0}},
        {&balancer->BackLeftLegParts, {0, -10, 0}}};
    for (const auto& [parts, place] : legs)
    {
        const std::string name = std::to_string(place.X) + "," + std::to_string(place.Z);
        MechBodyPart& leg = app.Block(name, {2, 10, 2}, place, trunk.Self().Parent());
        app.Connect(leg);
        parts->emplace_back(leg);
    }
    balancer->CharacterModelTransform = model;
    balancer->MaxAngleToRotate = 10;
    balancer->RotationMultiplierAfterDamage = 8, balancer->WaitBeforeReturningToidle = 2;
    app.RunFor(0.5);
    EXPECT_EQ(root.LocalEuler(), Vector3());
    EXPECT_NEAR(balancer->BackLeftLegParts[0]->GetWorldPositionOfMinLocalY()->Y, -0.1f, 0.01f);

    for (const auto* leg : {&balancer->FrontRightLegParts, &balancer->FrontLeftLegParts})
        BodyWorld::Cut(*leg->front(), 7.5f);
    app.RunFor(1);
    EXPECT_NEAR(root.LocalEuler().X, 10, 0.01f); // tips onto its nose, and no further
    EXPECT_NEAR(root.LocalEuler().Z, 0, 0.5f);
    robot.Kill(nullptr, DamageSourceType::None, -1);
    app.Frames();
    EXPECT_FALSE(balancer);
    EXPECT_EQ(app.Errors, std::vector<std::string>());
}

TEST_F(BodyReactionsTest, AnAppendageSwingsWithinItsLimitsAndSettles)
{
    Object& carrier = App.World.Create("Carrier");
    auto& tail = App.World.Create("Tail", &carrier).Add<DanglingAppendage>();
    tail.ZRotationPerMoveX = -30, tail.MinZRotation = -20, tail.MaxZRotation = 40, tail.DownRotationPerSec = 6;
    carrier.SetEuler({0, 90, 0});
    App.Frames();
    carrier.SetPosition(carrier.Right() * 5);
    App.Frames();
    EXPECT_NEAR(DeltaAngle(0, tail.Self().LocalEuler().Z), -20, 0.01f);
    App.RunFor(1);
    EXPECT_NEAR(DeltaAngle(0, tail.Self().LocalEuler().Z), 0, 0.1f);
}

TEST_F(BodyReactionsTest, SomethingShowsFromTheLossOfTheSecondArmUntilDeath)
{
    FirstPersonMover& robot = Spawn({{UpgradeType::KickUnlock}});
    const Object& sign = robot.FindBelow<ShowIfBodyPartDamaged>(Look::Everywhere)->Self();
    EXPECT_FALSE(sign.IsActive());
    for (const auto& [arm, shows] : {std::pair{"UpperArmL", false}, {"LowerArmR", true}})
    {
        Cut(robot, arm);
        App.Frames(3);
        EXPECT_EQ(sign.IsActive(), shows);
    }
    robot.Kill(nullptr, DamageSourceType::None, -1);
    EXPECT_FALSE(sign.IsActive());
}

TEST_F(BodyReactionsTest, APartsOwnMaterialsWinOverThoseOfTheBody)
{
    FirstPersonMover& robot = Spawn({});
    MechBodyPart &head = *robot.GetBodyPart(MechBodyPartType::Head),
                 &spine = *robot.GetBodyPart(MechBodyPartType::Spine);
    auto paint = [&](Object& object)
    {
        auto& materials = object.Add<OverrideBodyPartMaterials>();
        materials.NotTakingDamage = std::make_shared<Material>(), materials.TakingDamage = std::make_shared<Material>();
        return materials.NotTakingDamage;
    };
    const std::shared_ptr<Material> ofHead = paint(head.Self()), ofBody = paint(robot.Self());
    App.Frames(10);
    EXPECT_EQ(head.GetMyVolume().Material, ofHead);
    EXPECT_EQ(spine.GetMyVolume().Material, ofBody);
}
} // namespace

} // namespace tarnwick
