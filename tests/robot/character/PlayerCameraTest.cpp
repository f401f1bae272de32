#include "ai/EnemyFactory.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/DamageSourceType.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/util/DrawnThings.h"
#include "core/util/FadedThings.h"
#include "core/util/PhysicsManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Texture.h"
#include "presentation/effects/ScrollMaterial.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/CameraShaker.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/character/PlayerCameraMover.h"
#include "robot/character/TemporaryPlayerCamera.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/PlayerTest.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
struct PlayerCameraTest : PlayerTest
{
    Object* Eye = nullptr;

    void SetUp() override
    {
        PlayerTest::SetUp();
        Eye = &Robot->GetPlayerCamera()->Self();
        // The yard is fenced in like an arena, with walls that are too large to fade out.
        for (const float side : {-62.5f, 62.5f})
            putBlock({0, 10, side}, {125, 20, 5}), putBlock({side, 10, 0}, {5, 20, 125});
        App.Frames(2);
    }
    /// True if a ball around the camera touches level geometry.
    bool isInWall()
    {
        const Vector3 eye = Eye->Position();
        const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
        return App.Get<Physics>().First(Cast::Along(eye, Vector3::Up(), 0.001f).Ball(0.25f).In(walls)).Who;
    }
    /// True if the player would see nothing but that thing. Faded things do not count.
    bool isInsideSomething()
    {
        DrawnThings drawn;
        drawn.Gather(Bounds::Around(Eye->Position(), Vector3::One() * 40), ~0u, &Robot->Self());
        return drawn.IsInside(Eye->Position());
    }
    /// A box that nobody bumps into.
    Ref<MeshRenderer> draw(const Vector3& at, const Vector3& size)
    {
        Object& box = App.World.Create("Box");
        box.SetPosition(at);
        auto& renderer = box.Add<MeshRenderer>();
        renderer.Mesh = Mesh::MakeBox(size);
        renderer.Material = std::make_shared<Material>();
        return renderer;
    }
    Ref<MeshRenderer> putBlock(const Vector3& at, const Vector3& size)
    {
        const Ref<MeshRenderer> renderer = draw(at, size);
        Object& block = renderer->Self();
        block.Tag = "Environment";
        block.SetLayer(App.World.FindNamed("Yard/Deck")->Layer());
        block.Add<BoxCollider>().SetSize(size);
        return renderer;
    }
};
} // namespace

TEST_F(PlayerCameraTest, NeverSeesFromInsideAWall)
{
    EXPECT_EQ(Eye->LocalPosition(), Vector3()); // there is nothing nearby
    const Vector3 places[] = {{0, 0, -58.75f}, {-58.75f, 0, -58.75f}, {58.75f, 0, 0}};
    float mostPull = 0;
    for (const Vector3& place : places)
    {
        Place(place, 0);
        for (int i = 0; i < 240; ++i)
        {
            // Turns the view in circles, and up and down, faster than anybody could follow.
            App.Get<Input>().MoveMouseBy({170, i % 60 < 30 ? 90.0f : -90.0f});
            App.Frames();
            ASSERT_FALSE(isInsideSomething()) << "at " << place.X << " " << place.Z << " frame " << i;
            mostPull = std::max(mostPull, Eye->LocalPosition().Z);
        }
    }
    EXPECT_GT(mostPull, 5);

    // In the open, the camera moves back smoothly, and stays there.
    Place({0, 0, -30}, 0);
    Robot->InstantlySetTorsoTiltX(0);
    App.RunFor(3);
    EXPECT_EQ(Eye->LocalPosition(), Vector3());
    // Looking straight down, every line of sight passes through the robot.
    Robot->GetCameraMover()->CameraRoot->SetLocalEuler({84, 0, 0});
    App.Get<Input>().Interrupt();
    App.Time.Scale = 0;
    App.Frames();
    EXPECT_EQ(Eye->LocalPosition(), Vector3());
}

TEST_F(PlayerCameraTest, AWallAtItsSidePushesItOverAndNotIn)
{
    Place({0, 0, -59}, 90);
    App.RunFor(0.8);
    EXPECT_FALSE(isInWall());
    EXPECT_LT(Eye->LocalPosition().X, -0.75f);
    EXPECT_NEAR(Eye->LocalPosition().Z, 0, 0.05f);
}

TEST_F(PlayerCameraTest, DoesNotStepBehindTheCornerOfADoor)
{
    // The robot has gone through a door, and the door's edge is where the camera looks over its shoulder.
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 eye = Eye->Position(), robot = Robot->GetHeadTransform()->Position();
    const float side = eye.X > robot.X ? 1 : -1;
    putBlock({robot.X + side * 4.6f, 0, (eye.Z + robot.Z) / 2}, {8, 20, 0.5f});
    App.RunFor(0.8);
    EXPECT_FALSE(isInWall());
    EXPECT_LT(std::abs(Eye->Position().X - robot.X), std::abs(eye.X - robot.X));
    const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    const Vector3 sight = Eye->Position() - robot;
    EXPECT_FALSE(App.Get<Physics>().First(Cast::Along(robot, sight, sight.Length()).In(walls)).Who);
}

TEST_F(PlayerCameraTest, DoesNotStayBehindTheFloorThroughWhichItsRobotSinks)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 eye = Eye->Position(), head = Robot->GetHeadTransform()->Position();
    putBlock({head.X, Lerp(head, eye, 0.4f).Y - 4.75f, Lerp(head, eye, 0.6f).Z}, {20, 10, 4});
    App.RunFor(0.8);
    EXPECT_FALSE(PhysicsManager::FindWallOrFloor(Cast::Between(head, Eye->Position())).Who);
    EXPECT_GT(Distance(Eye->Position(), head), 4.3f);
}

TEST_F(PlayerCameraTest, WithItsBackAtAWallTheRobotStaysInThePicture)
{
    const Camera& camera = *Robot->GetPlayerCamera();
    const float usualView = camera.FieldOfView;
    const auto isSeen = [&](const Vector3& point)
    {
        const Vector3 at = Eye->PointToLocal(point);
        return at.Z > 0 && std::abs(at.Y / at.Z) < std::tan(camera.FieldOfView / 2 * DegreesToRadians);
    };
    for (float z : {-52.0f, -55.0f, -57.0f, -59.0f})
    {
        Place({0, 0, z}, 0);
        App.RunFor(0.5);
        EXPECT_TRUE(isSeen(Robot->GetHeadTransform()->Position())) << z;
        EXPECT_TRUE(isSeen(Robot->GetCenterOfChestPosition())) << z;
        EXPECT_TRUE(isSeen(Robot->Position() + Vector3(0, 4, 12))) << z << ": whoever comes";
    }
    Robot->SendFalling({0, 0.3f, -1}, 1, 3, 0.5f, nullptr);
    App.RunFor(1.5);
    ASSERT_TRUE(Robot->HasFallenDown());
    const Vector3 lying = Eye->PointToLocal(Robot->GetCenterOfChestPosition());
    EXPECT_LT(-lying.Y / lying.Z, 0.7f * std::tan(camera.FieldOfView / 2 * DegreesToRadians)) << "not only its feet";
    App.RunFor(6);
    Place({0, 0, -30}, 0);
    App.RunFor(3);
    EXPECT_EQ(camera.FieldOfView, usualView);
    EXPECT_EQ(Eye->LocalRotation(), Quaternion());
}

TEST_F(PlayerCameraTest, AnArchersArrowFliesIntoTheMiddleOfThePictureWhateverIsBehindHim)
{
    for (const UpgradeType upgrade : {UpgradeType::BowUnlock, UpgradeType::Jetpack, UpgradeType::EnergyCapacity})
        Robot->Find<UpgradeCollection>()->AddUpgradeIfMissing(upgrade, 1);
    Robot->RefreshUpgrades();
    Robot->SetEquippedWeaponType(WeaponType::Bow, false);
    putBlock({0, 10, -33}, {20, 20, 1}); // can fade out, unlike the fence
    putBlock({2.2f, 5, 20}, {2, 10, 40});
    for (const auto& [name, z, tilt, flies] : {std::tuple("close to the fence", -59.0f, 0.0f, false),
                                               {"at the fence, looking up", -57.0f, -15.0f, false},
                                               {"in front of a thin wall", -30.0f, 5.0f, false},
                                               {"beside a wall", 20.0f, 0.0f, false},
                                               {"in flight", 0.0f, 0.0f, true}})
    {
        Place({30.0f * flies, 0, z}, 0);
        Robot->InstantlySetTorsoTiltX(tilt);
        if (flies)
            App.Hold(Key::LeftShift), App.RunFor(0.4);
        App.HoldMouse();
        App.RunFor(0.8);
        App.ReleaseMouse();
        App.Frames(2);
        App.Release(Key::LeftShift);
        const ArrowProjectile* arrow = ProjectileManager::Instance()->GetClosestArrow({});
        ASSERT_TRUE(arrow) << name;
        EXPECT_LT(AngleBetween(arrow->GetVelocity(), Eye->Forward()), 1) << name;
        const Vector3 seen = Eye->PointToLocal(arrow->Position());
        EXPECT_LT(Vector3(seen.X, seen.Y, 0).Length(), 0.2f) << name;
        App.RunFor(3);
    }
}

TEST_F(PlayerCameraTest, GlidesWhenTheRobotDashesOrFiresItsLaserWithAnyWeapon)
{
    for (const UpgradeType upgrade : {UpgradeType::Dash, UpgradeType::EnergyLaser, UpgradeType::SpearUnlock,
                                      UpgradeType::BowUnlock, UpgradeType::EnergyCapacity})
        Robot->Find<UpgradeCollection>()->AddUpgradeIfMissing(upgrade, 1);
    Robot->RefreshUpgrades();
    Robot->GetEnergySource()->HasInfiniteEnergy = true;
    const Object& boom = *Eye->Parent();
    for (const WeaponType weapon : {WeaponType::Sword, WeaponType::Spear, WeaponType::Bow})
        for (const Key key : {Key::LeftShift, Key::Q})
        {
            Place({0, 0, -30}, 0);
            Robot->SetEquippedWeaponType(weapon, false);
            App.RunFor(1);
            const bool dashes = key == Key::LeftShift;
            const std::string what = std::to_string(static_cast<int>(weapon)) + (dashes ? " dash" : " laser");
            const Vector3 before = boom.LocalPosition();
            const float mostTurn = dashes && weapon == WeaponType::Bow ? 0.1f : 2; // players aim while they dash
            float farthest = 0;
            App.Hold(key);
            for (int i = 0; i < (dashes ? 60 : 270); ++i)
            {
                const Vector3 place = boom.LocalPosition(), direction = boom.Forward();
                App.Frames();
                farthest = std::max(farthest, Distance(boom.LocalPosition(), before));
                ASSERT_LT(Distance(boom.LocalPosition(), place), 0.6f) << what << " frame " << i;
                ASSERT_LT(AngleBetween(boom.Forward(), direction), mostTurn) << what << " frame " << i;
            }
            App.Release(key);
            EXPECT_GT(farthest, 0.5f) << what;
        }
}

TEST_F(PlayerCameraTest, SeesWhoeverIsAheadOfARobotWithTheLargestHammer)
{
    Robot->Find<UpgradeCollection>()->AddUpgradeIfMissing(UpgradeType::Hammer, 3);
    Robot->RefreshUpgrades();
    Robot->SetEquippedWeaponType(WeaponType::Hammer, false);
    const auto lookAhead = [&](const std::string& what)
    {
        for (int i = 0; i < 40; ++i)
        {
            App.Frames();
            DrawnThings drawn;
            drawn.Gather(Bounds::Around(Robot->Position(), Vector3::One() * 14), ~0u);
            for (const float distance : {9.0f, 14.0f, 20.0f})
                for (const float aside : {-1.0f, 0.0f, 1.0f})
                    ASSERT_FALSE(drawn.IsHidden(Robot->Self().PointToWorld({aside, 3, distance}), Eye->Position()))
                        << what << ", frame " << i << ", at " << aside << ", " << distance;
        }
    };
    for (const double seconds : {0.0, 0.15, 0.5}) // steps to the left move the hammer to the left
    {
        Place({0, 0, -30}, 0);
        App.Hold(Key::A), App.RunFor(seconds), App.Release(Key::A);
        App.RunFor(0.6);
        lookAhead("standing after " + std::to_string(seconds) + " s");
    }
    for (const Key key : {Key::W, Key::Space})
    {
        Place({0, 0, -30}, 0);
        App.Hold(key), App.RunFor(0.1);
        lookAhead(key == Key::W ? "running" : "jumping");
        App.Release(key), App.RunFor(1);
    }
}

TEST_F(PlayerCameraTest, StaysBelowALowCeiling)
{
    Place({0, 0, -30}, 0);
    putBlock({0, 5.375f, -30}, {30, 1.25f, 30});
    for (float tilt : {-50.0f, 0.0f})
    {
        Robot->InstantlySetTorsoTiltX(tilt);
        App.RunFor(0.8);
        EXPECT_LT(Eye->Position().Y, 4.5f) << tilt;
        EXPECT_GT(Eye->Position().Y, 0.25f) << tilt;
    }
}

TEST_F(PlayerCameraTest, LooksThroughADoorFromBelowItsLintel)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const float usual = Eye->Position().Y;
    const Vector3 head = Robot->GetHeadTransform()->Position();
    Object& lintel = App.World.Create("Lintel");
    lintel.Tag = "Environment";
    lintel.SetLayer(App.World.FindNamed("Yard/Deck")->Layer());
    lintel.SetPosition({head.X, head.Y + 6.2f, head.Z - 1.5f});
    lintel.Add<BoxCollider>().SetSize({20, 10, 1});
    App.RunFor(0.5);
    EXPECT_FALSE(isInWall());
    EXPECT_GT(Distance(Eye->Position(), head), 7) << "not on its neck";
    const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    EXPECT_FALSE(App.Get<Physics>().First(Cast::Between(head, Eye->Position()).In(walls)).Who);
    const Ref<MeshRenderer> door = putBlock(head - Vector3(0, 0, 2), {8, 8, 0.5f});
    for (int i = 0; i < 60; ++i)
    {
        App.Frames();
        ASSERT_GT(Distance(Eye->Position(), head), 4.3f) << i << " frames after a door has closed behind its robot";
        ASSERT_FALSE(isInsideSomething()) << "frame " << i;
    }
    door->Self().SetPosition({0, 50, 0});
    lintel.SetPosition({0, 50, 0});
    App.RunFor(2);
    EXPECT_EQ(Eye->Position().Y, usual);
}

TEST_F(PlayerCameraTest, GlidesUnderARoofAndBackOut)
{
    Place({0, 0, -20}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position();
    const Ref<MeshRenderer> roof = putBlock(head + Vector3(0, 6, -20), {20, 6, 10});
    const float usual = Eye->Position().Y;
    float lowest = usual, longestStep = 0;
    // The edge of the roof comes closer and goes away again, as if its robot walked backwards and forwards.
    for (int i = 0; i < 120; ++i)
    {
        const Vector3 before = Eye->Position();
        roof->Self().SetPosition(roof->Position() + Vector3(0, 0, i < 60 ? 0.25f : -0.25f));
        App.Frames();
        longestStep = std::max(longestStep, Distance(before, Eye->Position()));
        lowest = std::min(lowest, Eye->Position().Y);
        ASSERT_FALSE(isInsideSomething()) << "frame " << i;
    }
    EXPECT_LT(lowest, head.Y + 3) << "it looks at its robot from below the roof";
    EXPECT_LT(longestStep, 1.4f);
}

TEST_F(PlayerCameraTest, GoesRoundASignThatHasNoCollider)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position(), usual = Eye->Position();
    Object& sign = App.World.Create("Sign");
    sign.SetLayer(App.World.FindNamed("Yard/Deck")->Layer());
    auto& board = sign.Add<MeshRenderer>();
    board.Mesh = Mesh::MakeBox({26, 12, 1.2f});
    board.Material = std::make_shared<Material>();
    const auto isHidden = [&]
    {
        DrawnThings drawn;
        drawn.Gather(Bounds::Around(head, Vector3::One() * 40), 1u << sign.Layer());
        return drawn.IsHidden(head, Eye->Position()) || drawn.IsInside(Eye->Position());
    };
    for (const float way : {0.5f, 1.0f}) // between the robot and the camera, and around the camera
    {
        sign.SetPosition(Lerp(head, usual, way));
        App.Frames(2);
        if (way == 0.5f)
        {
            EXPECT_TRUE(isHidden()) << "who only runs past it is not drawn in";
        }
        App.RunFor(0.4);
        EXPECT_FALSE(isHidden()) << way;
    }
}

TEST_F(PlayerCameraTest, ThingsThatHideTheRobotEverywhereFadeOutAndComeBack)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position();
    Object& bush = App.World.Create("Bush");
    auto& leaves = bush.Add<MeshRenderer>();
    const auto look = leaves.Material = std::make_shared<Material>();
    for (const float width : {6.0f, 80.0f}) // every place outside the robot's neck is inside it, too
    {
        bush.SetPosition(head);
        leaves.Mesh = Mesh::MakeBox({width, 8, 6});
        App.RunFor(0.6);
        ASSERT_NE(leaves.Material, look) << width;
        EXPECT_EQ(leaves.Material->Blend, Material::Blending::Mixed);
        EXPECT_LT(leaves.Material->Colour("_Color").A, 0.5f) << width;
        bush.SetPosition(head + Vector3(0, 80, 0));
        App.RunFor(1);
        EXPECT_EQ(leaves.Material, look) << width;
    }
}

TEST_F(PlayerCameraTest, LooksThroughTheWallWhereOnlyItsRobotsNeckHasRoom)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position();
    putBlock(head + Vector3(0, 2.4f, 0), {8, 1, 3.2f}); // a low roof
    const Ref<MeshRenderer> wall = putBlock(head - Vector3(0, 0, 2.2f), {20, 12, 1});
    wall->Self().Add<ScrollMaterial>(); // changes its material in every frame
    for (int i = 0; i < 30; ++i)
    {
        App.Frames();
        ASSERT_GT(Distance(Eye->Position(), head), 2) << "in its head, frame " << i;
    }
    EXPECT_GT(Distance(Eye->Position(), head), 4);
    EXPECT_FALSE(isInWall());
    EXPECT_EQ(wall->Material->Blend, Material::Blending::Mixed);
    EXPECT_LT(wall->Material->Colour("_Color").A, 0.5f);
}

TEST_F(PlayerCameraTest, LooksOverTheRoofOfAHouseBehindARobotThatLooksUp)
{
    Place({0, 0, -20}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position();
    putBlock({head.X, 2.8f, head.Z - 14.5f}, {50, 5.6f, 26}); // a solid house
    putBlock({head.X, 5.2f, head.Z + 3.5f}, {6, 0.5f, 10});   // a bridge to its roof
    Robot->InstantlySetTorsoTiltX(-30);
    App.RunFor(0.5);
    for (int i = 0; i < 60; ++i)
    {
        App.Frames();
        ASSERT_GT(Distance(Eye->Position(), head), 4) << "frame " << i;
    }
    EXPECT_FALSE(isInWall());
    const Vector3 chest = Robot->GetPlayerCamera()->ToViewport(Robot->GetCenterOfChestPosition());
    EXPECT_GT(chest.Z, 0);
    EXPECT_GT(chest.Y, 0);
    EXPECT_LT(chest.Y, 1);
}

TEST_F(PlayerCameraTest, DoesNotStayAboveARobotBetweenTwoWalls)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position();
    const Ref<MeshRenderer> behind = putBlock(head - Vector3(0, 0, 2), {20, 20, 1});
    putBlock(head + Vector3(0, 0, 3), {80, 20, 1});
    for (int i = 0; i < 60; ++i)
    {
        const Vector3 before = Eye->LocalPosition();
        App.Frames();
        EXPECT_LT(Distance(before, Eye->LocalPosition()), 2) << "it jumps in frame " << i;
    }
    EXPECT_GT(Distance(Eye->Position().Flat(), head.Flat()), 3);
    EXPECT_EQ(behind->Material->Blend, Material::Blending::Mixed);
}

TEST_F(PlayerCameraTest, InALiftThePlayerSeesWhatLiesOnItsFloorEvenBehindTheRobot)
{
    const Object& lift = App.World.Instantiate(*App.Resources.Template("LevelObjects/Story/ExplodingElevator"),
                                               Placement({0, 0.1f, -30}, {}));
    Place({0, 0.2f, -30}, 0);
    App.RunFor(0.7);
    const float inPassing = PitchOf(Eye->Forward());
    App.RunFor(0.8);
    EXPECT_GT(PitchOf(Eye->Forward()), inPassing + 5) << "it does not sink in locks and doorways";
    Place({-3, 0.2f, -30}, 90); // with its back to a side wall
    const auto grenade = [&]
    { return Robot->GetPlayerCamera()->ToViewport(Robot->Position() - Robot->Forward() * 1.5f).Y; };
    App.RunFor(1.5);
    constexpr float aboveSubtitles = 0.2f;
    EXPECT_GT(grenade(), aboveSubtitles);
    int faded = 0;
    for (const MeshRenderer* part : lift.AllBelow<MeshRenderer>())
    {
        const bool isFaded = part->Material && FadedThings::IsFaded(*part->Material);
        faded += isFaded;
        EXPECT_FALSE(isFaded && part->Box().Min.Y < 0) << "the floor";
    }
    EXPECT_GT(faded, 0) << "the wall behind it";

    // Arrows fly towards the middle of the picture, so the view does not sink with a bow.
    Robot->SetCameraAnimatorEnabled(false);
    Eye->Parent()->SetLocalEuler({});
    Eye->Parent()->SetLocalPosition({2.5f, 1, -4});
    App.RunFor(1.5);
    EXPECT_NEAR(Eye->Forward().Y, 0, 0.01f);
}

TEST_F(PlayerCameraTest, WithItsBackAtAWallThePlayerCanLookUp)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    putBlock(Robot->GetHeadTransform()->Position() - Vector3(0, 0, 2), {20, 20, 1});
    Robot->InstantlySetTorsoTiltX(-50);
    App.RunFor(1);
    EXPECT_GT(Eye->Forward().Y, 0);
}

TEST_F(PlayerCameraTest, AWallHasFadedBeforeAQuickTurnTakesTheCameraThroughIt)
{
    Place({0, 0, -30}, 180);
    const Ref<MeshRenderer> wall = putBlock({0, 10, -32.5f}, {40, 20, 0.5f});
    App.RunFor(0.3);
    EXPECT_FALSE(FadedThings::IsFaded(*wall->Material)) << "the player looks at it";
    int behind = 0;
    for (int i = 0; i < 60; ++i)
    {
        App.Get<Input>().MoveMouseBy({170, 0});
        App.Frames();
        if (Eye->Position().Z > -32.75f)
            continue;
        ASSERT_TRUE(FadedThings::IsFaded(*wall->Material)) << "frame " << i;
        ASSERT_LT(wall->Material->Colour("_Color").A, 0.6f) << "frame " << i;
        ++behind;
    }
    EXPECT_GT(behind, 5);
}

TEST_F(PlayerCameraTest, ARampBelowARobotStaysSolidAlthoughItFillsThePicture)
{
    const Ref<MeshRenderer> ramp = draw({0, 100, 0}, {20, 1, 40});
    ramp->Self().SetEuler({25, 0, 0});
    const auto above = [&](float height, float z) { return ramp->Self().PointToWorld({0, 0.5f + height, z}); };
    Object& eye = App.World.Create("Eye");
    eye.SetPose(above(1.2f, -6), Quaternion::FromEuler({35, 0, 0}));
    const Camera& camera = eye.Add<Camera>();
    const Vector3 parts[] = {above(4, 0), above(1.7f, 0), above(3, 0), above(2.5f, 0)};
    DrawnThings drawn;
    drawn.CountsFaded = true;
    drawn.Gather(Bounds::Around(above(0, 0), Vector3::One() * 40), ~0u);
    ClearSight sight;
    for (int i = 0; i < 30; ++i)
    {
        App.Frames();
        sight.Keep(drawn, camera, parts, false, eye.Position());
        ASSERT_FALSE(FadedThings::IsFaded(*ramp->Material)) << "frame " << i;
    }
}

TEST_F(PlayerCameraTest, SeesTheFightThroughAWallOfManyPiecesInsideARoom)
{
    Object& eye = App.World.Create("Eye");
    eye.SetPosition({0, 104, -10});
    const Camera& camera = eye.Add<Camera>();
    const Ref<MeshRenderer> room[] = {draw({0, 99.5f, 0}, {30, 1, 30}), draw({0, 108, 0}, {30, 1, 30}),
                                      draw({-7.5f, 104, 0}, {1, 9, 30}), draw({7.5f, 104, 0}, {1, 9, 30})};
    const Vector3 parts[] = {{0, 103.6f, 0}, {0, 101.5f, 0}, {0.8f, 102.8f, 0}, {-0.8f, 102.8f, 0}};
    // The small wall does not fill the picture, so a veil remains.
    for (const auto& [width, rows, opacity] : {std::tuple(4.0f, 2, 0.0f), {1.6f, 1, 0.15f}})
    {
        std::vector<Ref<MeshRenderer>> wall;
        for (const float x : {-width, 0.0f, width}) // only the lower one in the middle hides the robot
            for (int row = 0; row < rows; ++row)
                wall.push_back(draw({x, 102 + static_cast<float>(row) * 4, -3.5f}, {width, 4, 1}));
        DrawnThings drawn;
        drawn.CountsFaded = true;
        drawn.Gather(Bounds::Around({0, 104, 0}, Vector3::One() * 40), ~0u);
        ClearSight sight;
        for (int i = 0; i < 30; ++i)
        {
            App.Frames();
            sight.Keep(drawn, camera, parts, false, eye.Position());
        }
        for (const MeshRenderer* piece : wall)
            EXPECT_TRUE(FadedThings::IsFaded(*piece->Material) && piece->Material->Colour("_Color").A == opacity)
                << width << ": " << piece->Position().X << " " << piece->Position().Y;
        for (const MeshRenderer* side : room)
            EXPECT_FALSE(FadedThings::IsFaded(*side->Material))
                << width << ": " << side->Position().X << " " << side->Position().Y;
        for (const MeshRenderer* piece : wall)
            piece->Self().Destroy();
    }
}

TEST_F(PlayerCameraTest, AThinPostInFrontOfItsRobotFadesAndReturnsWhenItIsWellOutOfTheWay)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 middle = Lerp(Robot->GetHeadTransform()->Position(), Eye->Position(), 0.5f);
    const Ref<MeshRenderer> wood = draw(middle, {0.4f, 20, 0.4f});
    const ParticleSystem& flames = App.World.Create("Fire", &wood->Self()).Add<ParticleSystem>();
    for (const auto& [side, isFaded] : {std::pair(0.65f, false), {0.0f, true}, {0.65f, true}, {2.0f, false}})
    {
        wood->Self().SetPosition(middle + Vector3(side, 0, 0));
        App.RunFor(1);
        EXPECT_EQ(FadedThings::IsFaded(*wood->Material), isFaded) << side;
        EXPECT_EQ(flames.DrawnSize < 0.2f, isFaded) << side;
    }
}

TEST_F(PlayerCameraTest, AWallBehindItsRobotReturnsAsSoonAsThePlayerTurnsToIt)
{
    Place({0, 0, -30}, 0);
    const Ref<MeshRenderer> wall = putBlock({0, 10, -32.5f}, {40, 20, 2});
    App.RunFor(1);
    EXPECT_TRUE(FadedThings::IsFaded(*wall->Material));
    Place({0, 0, -30}, 180);
    App.RunFor(1);
    EXPECT_FALSE(FadedThings::IsFaded(*wall->Material));
}

TEST_F(PlayerCameraTest, WhatFadesTogetherWithAWallIsNeverTheWeaponOrArmourOfAnotherRobot)
{
    Place({0, 0, -30}, 0);
    putBlock({0, 10, -32.5f}, {40, 20, 2});
    App.RunFor(1);
    const Vector3 besideTheRobot =
        Lerp(Eye->Position(), Robot->GetHeadTransform()->Position(), 0.8f) - Vector3(2.5f, 0, 0);
    Object* swordsman = EnemyFactory::Instance()->SpawnEnemy(EnemyType::Swordsman1, {50, 0, 50}, {});
    swordsman->Find<FirstPersonMover>()->DisableAI();
    for (const bool isCarried : {false, true})
    {
        const Ref<MeshRenderer> plate = draw(besideTheRobot, {2, 2, 0.5f});
        if (isCarried)
            plate->Self().SetParent(swordsman);
        App.RunFor(1);
        EXPECT_EQ(FadedThings::IsFaded(*plate->Material), !isCarried);
        plate->Self().Destroy();
    }
}

TEST_F(PlayerCameraTest, AWallInFrontOfItsRobotStaysEvenIfTheCameraHasLittleRoom)
{
    putBlock({0, 10, -34}, {125, 20, 2}); // too large to fade
    for (const bool isWall : {true, false})
    {
        const Ref<MeshRenderer> block = putBlock({0, 6, -28}, {isWall ? 40.0f : 12.0f, 12, 2});
        Place({0, 0, -30}, 0);
        App.RunFor(1);
        EXPECT_EQ(FadedThings::IsFaded(*block->Material), !isWall);
        block->Self().Destroy();
    }
}

TEST_F(PlayerCameraTest, OnlyWhatFillsThePictureVanishesWithoutAVeil)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 way = Robot->GetHeadTransform()->Position() - Eye->Position();
    for (const bool fills : {true, false})
    {
        const Ref<MeshRenderer> board =
            draw(Eye->Position() + way * (fills ? 0.2f : 0.7f), {fills ? 12.0f : 2.0f, 6, 0.2f});
        App.RunFor(1);
        ASSERT_TRUE(FadedThings::IsFaded(*board->Material));
        EXPECT_EQ(board->Material->Colour("_Color").A == 0, fills);
        board->Self().Destroy();
    }
}

TEST_F(PlayerCameraTest, AWallThatCannotFadeHidesNeitherTheRobotsChestNorHasAFrameInFrontOfIt)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    const Vector3 head = Robot->GetHeadTransform()->Position();
    const auto isWallBetween = [&]
    { return PhysicsManager::FindWallOrFloor(Cast::Between(Robot->GetCenterOfChestPosition(), Eye->Position())).Who; };
    const Ref<MeshRenderer> wall = putBlock(head + Vector3(0, -4.6f, -2), {80, 10, 1}); // only the head is above it
    App.RunFor(0.8);
    EXPECT_FALSE(isWallBetween());
    wall->Mesh = Mesh::MakeBox({80, 1, 1}); // the rest is a window
    wall->Self().Find<BoxCollider>()->SetSize({80, 20, 1});
    wall->Self().SetPosition(head - Vector3(0, 3, 2));
    App.RunFor(0.8);
    EXPECT_FALSE(isWallBetween());
}

TEST_F(PlayerCameraTest, StairsDoNotShakeIt)
{
    Place({0, 0, 0}, 0);
    App.Hold(Key::W);
    ASSERT_TRUE(App.RunUntil([&] { return Robot->Position().Y > 2.25f; }, 2));
    while (Robot->Position().Y < 4.5f)
    {
        const float before = Eye->Position().Y;
        App.Frames();
        ASSERT_NEAR(Eye->Position().Y - before, 0.089f, 0.043f) << "the slope of the stairs, and not their steps";
    }
}

TEST_F(PlayerCameraTest, StandsStillBehindItsRobotAtAnyRateOfFrames)
{
    Place({-50, 0, -58.5f}, 45); // along a wall that pulls the camera closer
    App.Hold(Key::W), App.Hold(Key::D);
    App.RunFor(1);
    for (float rate : {144.0f, 60.0f, 40.0f})
    {
        App.Time.FixedFrame = 1 / rate;
        App.RunFor(0.5);
        std::optional<Vector3> first;
        for (int i = 0; i < 40; ++i)
        {
            App.Frames();
            const Vector3 offset = Eye->Drawn().Origin - Robot->Self().Drawn().Origin;
            if (!first)
                first = offset;
            EXPECT_NEAR(Distance(offset, *first), 0, 0.003f) << rate << " frame " << i;
        }
        EXPECT_GT(Eye->LocalPosition().Z, 5);
    }
}

TEST_F(PlayerCameraTest, ShakesForAMomentAndRestsExactly)
{
    PlayerCameraManager::Instance()->ShakeCamera(0.15f, 0.3f);
    App.Time.Scale = 0; // also during a pause
    App.Time.FixedFrame = 1 / 60.0f;
    App.Frames(2);
    EXPECT_NE(Eye->LocalPosition(), Vector3());
    EXPECT_LT(Eye->LocalPosition().Length(), 0.25f);
    App.Frames(20);
    EXPECT_EQ(Eye->LocalPosition(), Vector3());
    EXPECT_EQ(Eye->LocalRotation(), Quaternion());
}

TEST_F(PlayerCameraTest, BelowALowCeilingPlayersWhoLookDownStillSeeTheirRobot)
{
    putBlock({0, 7.5f, -30}, {125, 2, 60});
    const float edge = std::tan(Robot->GetPlayerCamera()->FieldOfView / 2 * DegreesToRadians);
    for (const float tilt : {20.0f, 40.0f})
    {
        Place({0, 0, -30}, 0);
        Robot->InstantlySetTorsoTiltX(tilt);
        App.RunFor(1);
        const Vector3 head = Eye->PointToLocal(Robot->GetHeadTransform()->Position());
        EXPECT_LT(head.Y / head.Z, 0.6f * edge) << tilt;
    }
}

TEST_F(PlayerCameraTest, SeesThroughTheRibsOfTheWidestHull)
{
    Object& rib = App.World.Instantiate(*App.Resources.Template("LevelObjects/Props/Ships/ShipRib"));
    rib.SetLocalScale({1.5f, 1.3f, 1}); // as on the bridge of the story's cruiser
    const auto parts = rib.AllBelow<MeshRenderer>();
    EXPECT_FALSE(parts.empty());
    for (const MeshRenderer* part : parts)
        EXPECT_TRUE(ClearSight::MayFade(*part)) << part->Self().Path();
}

TEST_F(PlayerCameraTest, IsLentAndComesBack)
{
    Object& crane = App.World.Create("Crane");
    crane.SetPosition({12.5f, 20, -12.5f});
    bool arrived = false;
    Robot->ReparentCamera(crane, 0.5f, true, Callback<>([&] { arrived = true; }));
    EXPECT_TRUE(Robot->IsCameraChildOf(crane));
    App.RunFor(0.25);
    EXPECT_NEAR(Distance(Eye->Position(), crane.Position()), Distance(Robot->Position(), crane.Position()) / 2, 3.75f);
    EXPECT_FALSE(arrived);
    App.RunFor(0.3);
    EXPECT_TRUE(arrived);
    EXPECT_EQ(Eye->Position(), crane.Position());
    EXPECT_FALSE(Robot->GetCameraMover()->IsEnabled());
    Robot->MovePlayerCameraBackNextFrame(0);
    App.Frames(2);
    EXPECT_EQ(Eye->LocalPosition(), Vector3());
    EXPECT_TRUE(Robot->GetCameraMover()->IsEnabled());

    // Another camera is active, so the view moves from there.
    Robot->SetPlayerCameraEnabled(false);
    crane.Tag = "MainCamera";
    auto& other = crane.Add<Camera>();
    Robot->DisableAnyMainCameraAndMovePlayerCameraBack(0.5f);
    EXPECT_FALSE(other.IsEnabled());
    EXPECT_EQ(PlayerCameraManager::Instance()->GetMainCamera(), Robot->GetPlayerCamera());
    EXPECT_NEAR(Distance(Eye->Position(), crane.Position()), 0, 0.01f);
    App.RunFor(0.6);
    EXPECT_EQ(Eye->LocalPosition(), Vector3());

    // The view also moves from one body to another, at any speed of the game.
    bool isThere = false;
    auto& old = crane.Add<PlayerCameraMover>();
    App.Time.Scale = 0.02f;
    Robot->GetCameraMover()->FlyFrom(old, Callback<>([&] { isThere = true; }));
    App.Frames();
    EXPECT_NEAR(Distance(Eye->Position(), crane.Position()), 0, 0.5f);
    App.Frames(61);
    EXPECT_TRUE(isThere);
    EXPECT_NEAR(Eye->LocalPosition().Length(), 0, 0.01f);
}

TEST_F(PlayerCameraTest, FliesToTheViewThatANewBodyHasWithItsBackToAWall)
{
    Place({0, 0, -58.75f}, 0);
    auto& old = App.World.Create("Old").Add<PlayerCameraMover>();
    old.Self().SetPosition({10, 8, 20});
    bool isThere = false;
    Robot->GetCameraMover()->FlyFrom(old, Callback<>([&] { isThere = true; }));
    Vector3 last = old.Position();
    float longestStep = 0;
    for (int i = 0; i < 80; ++i)
    {
        App.Frames();
        longestStep = std::max(longestStep, Distance(Eye->Position(), std::exchange(last, Eye->Position())));
    }
    EXPECT_TRUE(isThere);
    EXPECT_LT(longestStep, 3); // 78 metres in a second, at twice that speed in the middle
}

TEST_F(PlayerCameraTest, TurnsToATargetAndBackTheShorterWay)
{
    const Object& holder = *Robot->GetCameraMover()->CameraRoot;
    Object& target = App.World.Create("Target");
    target.SetPosition(Robot->Position() + Vector3(-12.5f, 0, -5)); // behind its left shoulder
    Robot->SetCameraLookAtTarget(&target);
    App.Frames(10);
    EXPECT_LT(DeltaAngle(0, holder.LocalEuler().Y), -30);
    App.RunFor(2);
    EXPECT_NEAR(DeltaAngle(0, holder.LocalEuler().Y), -111.8f, 1);
    Robot->SendFalling({}, 0, 1, 0.5f, nullptr);
    App.Frames(20);
    EXPECT_NEAR(DeltaAngle(0, holder.LocalEuler().Y), -111.8f, 1) << "A fall does not turn the view away.";
    Robot->ClearCameraLookAtTarget();
    App.RunFor(3);
    EXPECT_EQ(holder.LocalEuler().Y, 0);
}

TEST_F(PlayerCameraTest, SwingsRoundWhenTheRobotIsKnockedDown)
{
    const Object& holder = *Robot->GetCameraMover()->CameraRoot;
    for (const float framesPerSecond : {144.0f, 60.0f, 20.0f})
    {
        Place({0, 0, -30}, 0);
        Robot->InstantlySetTorsoTiltX(25);
        App.Time.FixedFrame = 1 / framesPerSecond;
        for (int blow = 0; blow < 2; ++blow) // at once, from behind
            Robot->SendFalling({0, 0, 1}, 0.5f, 1, 0.5f, nullptr);
        for (int i = 0; i < static_cast<int>(framesPerSecond); ++i)
        {
            const Vector3 direction = holder.Drawn().Z;
            App.Frames();
            ASSERT_LT(AngleBetween(holder.Drawn().Z, direction) * framesPerSecond, 600) << "frame " << i;
        }
        App.Time.FixedFrame = 1.0f / 60;
        EXPECT_NEAR(Yaw(), 180, 0.1f) << "The robot looks to where the blow came from.";
        EXPECT_EQ(holder.LocalEuler().Y, 0);
        EXPECT_NEAR(holder.LocalEuler().X, 25, 0.1f) << "The player looks as far down as before.";
        Robot->ResetKnockbackVelocity();
    }

    Robot->SetPlayerCameraEnabled(false); // as on a server, where the player's arrows fly in this direction
    Robot->SendFalling({1, 0, 0}, 0.5f, 1, 0.5f, nullptr);
    App.Frames(3);
    EXPECT_NEAR(Yaw(), 270, 0.1f);
    EXPECT_EQ(holder.LocalEuler().Y, 0);
}

TEST_F(PlayerCameraTest, StaysBehindInTheLevelWhenThePlayerDies)
{
    Ref<Object> holder = Robot->GetCameraMover()->CameraRoot;
    EXPECT_TRUE(Robot->ReparentCameraAndAnimateForDeath(nullptr));
    EXPECT_NE(holder->Parent(), &Robot->Self());
    const float yaw = holder->Euler().Y;
    App.RunFor(1);
    EXPECT_NEAR(DeltaAngle(yaw, holder->Euler().Y), 20, 1);
    DispatchEvent(GlobalEvents::DestroyTemporaryPlayerCameras);
    App.Frames();
    EXPECT_FALSE(holder);
}

TEST_F(PlayerCameraTest, CirclesADeadPlayerInFrontOfTheWallsEvenAfterTheRobotIsGone)
{
    Place({0, 0, -58.75f}, 180);
    Ref<Object> holder = Robot->GetCameraMover()->CameraRoot;
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    Robot->Self().Destroy();
    const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    for (int i = 0; i < 18 * 60; ++i)
    {
        App.Frames();
        ASSERT_FALSE(App.Get<Physics>().First(Cast::Between(holder->Position(), Eye->Position()).In(walls)).Who)
            << "frame " << i;
    }
}

TEST_F(PlayerCameraTest, SeesTheWholeWreckOfADeadPlayerBesideTheArenasWall)
{
    putBlock({0, 4.5f, -34}, {50, 9, 4}); // as high as in the arena
    Place({0, 0, -30.6f}, 180);
    std::vector<Ref<MeshRenderer>> parts;
    for (MeshRenderer* part : Robot->GetCharacterModel()->Self().AllBelow<MeshRenderer>())
        if (part->FindAbove<MechBodyPart>())
            parts.emplace_back(part);
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    App.RunFor(2);
    const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    const auto isHidden = [&](const Ref<MeshRenderer>& part)
    {
        const Vector3 at = part->Box().Centre() + Vector3(0, 0.2f, 0);
        return App.Get<Physics>().First(Cast::Between(Eye->Position(), at).In(walls)).Who != nullptr;
    };
    int covered = 0;
    for (int i = 0; i < 18 * 60; ++i) // a full circle
    {
        App.Frames();
        std::erase_if(parts, [](const Ref<MeshRenderer>& part) { return !part; });
        covered += std::ranges::count_if(parts, isHidden) * 8 > std::ssize(parts);
    }
    EXPECT_GT(parts.size(), 5u);
    EXPECT_LT(covered, 150); // while the camera passes the top of the wall
}

TEST_F(PlayerCameraTest, AWreckThatLeansOnTheArenasWallIsNotAtTheEdgeOfThePicture)
{
    putBlock({0, 4.5f, -34}, {50, 9, 4});
    Place({0, 0, -30.6f}, 0);
    const Ref<Object> torso = &Robot->GetCharacterModel()->TorsoBodyPart->Self();
    const Ref<Camera> camera = Robot->GetPlayerCamera();
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    App.RunFor(1.5);
    for (int i = 0; i < 240; ++i)
    {
        App.Frames();
        ASSERT_GT(camera->ToViewport(torso->Position()).Y, 0.2f) << "frame " << i;
    }
}

TEST_F(PlayerCameraTest, SeesTheWreckOfADeadPlayerBesideAContainer)
{
    Place({0, 0, -30}, 0);
    App.Frames(2);
    putBlock(Robot->Position() + Vector3(4, 2.5f, 0), {4.6f, 5, 24});
    const Ref<Object> torso = &Robot->GetCharacterModel()->TorsoBodyPart->Self();
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    App.RunFor(1.5);
    const auto walls = static_cast<uint32_t>(PhysicsManager::GetEnvironmentLayerMask());
    int hidden = 0;
    for (int i = 0; i < 18 * 60; ++i)
    {
        App.Frames();
        hidden += App.Get<Physics>().First(Cast::Between(torso->Position(), Eye->Position()).In(walls)).Who != nullptr;
    }
    EXPECT_LT(hidden, 30);
}

TEST_F(PlayerCameraTest, FollowsTheWreckOfADeadPlayerWithoutJumping)
{
    Place({0, 0, -30}, 0);
    Robot->InstantlySetTorsoTiltX(-40);
    App.RunFor(1);
    const Vector3 grave = Robot->Position();
    putBlock(grave + Vector3(-6, 5, -6), {1, 10, 1}); // will be between them
    const Ref<Object> torso = &Robot->GetCharacterModel()->TorsoBodyPart->Self();
    const Ref<Object> wreck = &Robot->GetCharacterModel()->Self();
    const Ref<Camera> camera = Robot->GetPlayerCamera();
    Robot->Kill(nullptr, DamageSourceType::Hammer, 1);
    const auto watch = [&](double seconds)
    {
        for (int i = 0; i < seconds * 60; ++i)
        {
            const Vector3 before = Eye->Position();
            App.Frames();
            ASSERT_LT(Distance(before, Eye->Position()), 1.5f) << "frame " << i;
            const Vector3 seen = camera->ToViewport(torso->Position());
            ASSERT_TRUE(seen.Z > 0 && seen.X > 0 && seen.X < 1 && seen.Y > 0 && seen.Y < 1) << "frame " << i;
        }
    };
    watch(18);
    wreck->Find<RigidBody>()->SetVelocity({20, 10, 0});
    watch(4);
    EXPECT_GT(Distance(torso->Position(), grave), 12);
}

TEST_F(PlayerCameraTest, StaysAboveTheFloorWhenTheWreckFallsBelowItOrBurnsUp)
{
    Place({0, 0, -30}, 0);
    App.RunFor(1);
    const Ref<Object> wreck = &Robot->GetCharacterModel()->Self();
    const float height = Eye->Position().Y;
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    App.RunFor(1);
    const Vector3 grave = wreck->Position();
    wreck->SetPosition(grave - Vector3(0, 60, 0));
    App.RunFor(2);
    EXPECT_GT(Eye->Position().Y, height - 4) << "it has fallen";

    wreck->Find<RigidBody>()->SetVelocity({});
    wreck->SetPosition(grave);
    App.RunFor(1);
    for (MechBodyPart* part : wreck->AllBelow<MechBodyPart>())
        part->Lose(part->GetLivingVoxels(), {}, {});
    App.RunFor(3);
    EXPECT_GT(Eye->Position().Y, height - 4) << "it has burnt up";
}

TEST_F(PlayerCameraTest, DoesNotJumpWhenThePlayerDiesUnderALintel)
{
    Place({0, 0, -30}, 0);
    putBlock(Robot->Position() + Vector3(0, 8, -5), {20, 3, 3});
    App.RunFor(1);
    ASSERT_GT(Eye->LocalPosition().Length(), 0.5f); // gives way to it
    Vector3 before = Eye->Position();
    Robot->Self().SetEuler({0, 30, 0}); // in a match, the server may have seen it in another pose
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    for (int i = 0; i < 120; ++i)
    {
        App.Frames();
        ASSERT_LT(Distance(before, Eye->Position()), 1.2f) << "frame " << i;
        before = Eye->Position();
    }
}

TEST_F(PlayerCameraTest, LooksAfterAPlayerWhoFallsOutOfTheLevel)
{
    Place({200, 0, 200}, 0);
    App.RunFor(1);
    const Ref<Object> torso = &Robot->GetCharacterModel()->TorsoBodyPart->Self();
    const Ref<Camera> camera = Robot->GetPlayerCamera();
    const float height = Eye->Position().Y;
    Robot->Kill(nullptr, DamageSourceType::ScriptedKill, 1);
    for (int i = 0; i < 180; ++i)
    {
        App.Frames();
        const Vector3 seen = camera->ToViewport(torso->Position());
        ASSERT_TRUE(seen.Z > 0 && seen.Y > 0 && seen.Y < 1) << "frame " << i;
    }
    EXPECT_GT(Eye->Position().Y, height - 5); // does not fall itself
}

TEST_F(PlayerCameraTest, NothingFadesWhereThePlayerDies)
{
    Place({0, 0, -30}, 0);
    Object& ground = App.World.Create("Ground");
    ground.SetPosition(Robot->Position() - Vector3(0, 0.5f, 0));
    auto& soil = ground.Add<MeshRenderer>();
    soil.Mesh = Mesh::MakeBox({50, 1, 50});
    soil.Material = std::make_shared<Material>();
    Robot->Kill(nullptr, DamageSourceType::Sword, 1);
    for (int i = 0; i < 90; ++i)
    {
        App.Frames();
        for (const MeshRenderer* thing : App.World.All<MeshRenderer>())
            ASSERT_FALSE(thing->Material && FadedThings::IsFaded(*thing->Material)) << thing->Self().Path();
    }
}

TEST_F(PlayerCameraTest, LooksAreKnownByNumberAndByPlace)
{
    using Id = ColorGradingLutTextureID;
    const PlayerCameraManager& looks = *PlayerCameraManager::Instance();
    const auto usual = looks.GetColorGradingLutTexture(Id::Default),
               blue = looks.GetColorGradingLutTexture(Id::GhostBlue);
    ASSERT_TRUE(usual && blue);
    EXPECT_EQ(usual->Pixel(16 * 4 + 2, 9), (Colour32{2 * 17, 9 * 17, 4 * 17, 255})); // with all colours unchanged
    EXPECT_NE(blue->Pixels(), usual->Pixels());
    EXPECT_EQ(looks.GetColorGradingLutTexture(static_cast<Id>(4)), nullptr);
    EXPECT_EQ(looks.GetColorGradingLutTexture(1), blue);
    for (int beyond : {-1, static_cast<int>(looks.LutTextures.size())})
        EXPECT_EQ(looks.GetColorGradingLutTexture(beyond), usual);
}

} // namespace tarnwick
