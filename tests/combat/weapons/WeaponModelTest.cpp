#include "combat/weapons/WeaponModel.h"
#include "combat/weapons/KickTriggerProbe.h"
#include "combat/weapons/PushCharacterIfTouchingEnvironment.h"
#include "combat/weapons/SpearWeaponModel.h"
#include "combat/weapons/SwordHitArea.h"
#include "combat/weapons/WeaponManager.h"
#include "core/input/InputManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "robot/body/MechBodyPart.h"
#include "story/garbage/GarbageManager.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/support/game/DuelGround.h"
#include "tests/support/game/Gameplay.h"
#include "ui/GameUIRoot.h"
#include "ui/mobile/MobileCtrLib.h"
#include "upgrades/UpgradeCollection.h"
#include "voxel/Volume.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
class WeaponModelTest : public testing::Test
{
protected:
    DuelGround ground;
    FirstPersonMover& robot = ground.Spawn({}, 0, {{UpgradeType::SwordUnlock}});
    const Colour green{0, 1, 0};

    void TearDown() override { EXPECT_EQ(ground.Errors, std::vector<std::string>()); }
    WeaponModel& weapon(WeaponType type) { return DuelGround::WeaponOf(robot, type); }
    static auto voxelsOf(Volume& volume)
    {
        return std::ranges::count_if(volume.GetCurrentFrame().Voxels, &Voxel::Active);
    }
    static bool glowsGreen(const WeaponModel& weapon)
    {
        return std::ranges::any_of(weapon.GetPrimaryVolume()->GetCurrentFrame().Voxels, [](const Voxel& v)
                                   { return v.Active() && v.Color.A == 0 && v.Color.G == 255 && v.Color.B < 100; });
    }
};

TEST_F(WeaponModelTest, LooksLikeWhatItDoes)
{
    const struct
    {
        WeaponType Type;
        bool Fire, Multiplayer, EMP;
        /// Empty if the model does not change.
        std::string Model;
    } steps[] = {
        {WeaponType::Sword, true, false, false, "FireSword"},  {WeaponType::Sword, true, false, false, ""},
        {WeaponType::Sword, false, true, false, "GreatSword"}, {WeaponType::Sword, true, true, false, "FireGreatSword"},
        {WeaponType::Hammer, false, false, true, "EMPHammer"}, {WeaponType::Hammer, true, false, true, "FireHammer"},
        {WeaponType::Spear, false, false, true, ""},           {WeaponType::Spear, true, false, true, "FireSpear"}};
    for (const auto& step : steps)
    {
        SCOPED_TRACE(&step - steps);
        WeaponModel& changed = weapon(step.Type);
        changed.Self().SetActive(true);
        const Ref<Object> before = changed.PartsToDrop[0];
        changed.ReplaceModelWithVariantMatching({step.Fire, step.Multiplayer, step.EMP}, green);
        ground.Frames(2);
        EXPECT_EQ(before.Get() != nullptr, step.Model.empty());
        if (!step.Model.empty())
        {
            const Object& look = ground.World.Instantiate(*ground.Resources.Template("weapons/looks/" + step.Model));
            EXPECT_EQ(voxelsOf(*changed.GetPrimaryVolume()), voxelsOf(*look.Find<Volume>()));
        }
        EXPECT_EQ(changed.PartsToDrop[0]->Parent(), &changed.Self());
        EXPECT_EQ(step.Model == "GreatSword", step.Type == WeaponType::Sword && glowsGreen(changed));
    }
}

TEST_F(WeaponModelTest, NobodyOfThePlayersSideHasABladeThatGlowsLikeAnEnemys)
{
    const auto glowOf = [&](const Colour& favourite)
    {
        FirstPersonMover& human = ground.Spawn({}, 0, {});
        human.IsPlayerTeam = true;
        WeaponModel& sword = DuelGround::WeaponOf(human, WeaponType::Sword);
        sword.ReplaceModelWithVariantMatching({}, favourite);
        for (const Voxel& voxel : sword.GetPrimaryVolume()->GetCurrentFrame().Voxels)
            if (voxel.Active() && voxel.Color.A == 0)
                return voxel.Color;
        return Colour32();
    };
    const Colour32 red = glowOf({0.85f, 0.19f, 0.17f}), own = glowOf(green);
    EXPECT_LT(red.R, red.B);
    EXPECT_LT(own.B, own.G);
}

TEST_F(WeaponModelTest, AGreatSwordCutsAsFarAsItIsLongAndClearsTheFloor)
{
    WeaponModel& sword = weapon(WeaponType::Sword);
    sword.ReplaceModelWithVariantMatching({.IsMultiplayer = true}, green);
    const Vector3 tip = sword.Self().PointToLocal(sword.FindBelow<SwordHitArea>()->EdgePoint2->Position());
    EXPECT_NEAR(Distance(tip, {0, 5, 0}), 0, 0.1f);
    for (AttackDirection direction : {AttackDirection::Forward, AttackDirection::Left, AttackDirection::Right})
    {
        ground.Strike(robot, direction);
        EXPECT_FALSE(ground.RunUntil([&] { return DuelGround::PoseOf(robot) == "Bounce"; }, 0.8));
    }
}

TEST_F(WeaponModelTest, IsDroppedOnceAndFallsToTheFloor)
{
    weapon(WeaponType::Hammer).DropWeapon(); // this weapon is hidden
    EXPECT_TRUE(weapon(WeaponType::Hammer).IsWeaponDropped());
    EXPECT_TRUE(GarbageManager::Instance()->GetAllGarbageReadyForCollection().empty());

    WeaponModel& sword = weapon(WeaponType::Sword);
    const Object& blade = *sword.PartsToDrop[0];
    sword.DropWeapon();
    sword.DropWeapon();
    EXPECT_FALSE(sword.Self().IsActive());
    EXPECT_EQ(sword.GetOwner(), nullptr);
    ASSERT_EQ(GarbageManager::Instance()->GetAllGarbageReadyForCollection().size(), 1u);
    EXPECT_EQ(blade.FindAbove<GarbageTarget>()->SortingWeaponType, WeaponType::Sword);
    EXPECT_EQ(blade.FindAbove<RigidBody>()->Velocity(), Vector3(0, 5, 0));
    ground.RunFor(3);
    EXPECT_NEAR(blade.Position().Y, 0.3f, 0.5f);
}

TEST_F(WeaponModelTest, AShieldThatWasNeverShownCanBeGivenItsOldDamage)
{
    MechBodyPart* plate = robot.GetBodyPart({"ShieldPlate", MechBodyPartType::Shield});
    ASSERT_TRUE(plate && plate->GetCurrentFrame());
    EXPECT_FALSE(plate->Self().IsActive());
}

TEST_F(WeaponModelTest, OnlyThePlayersSpearIsWidenedAndAimed)
{
    ground.AddManager<InputManager>();
    ground.AddManager<MobileCtrLib>();
    GameUIRoot& panels = ground.AddManager<GameUIRoot>();
    panels.SetEnabled(false);
    const Object& markers = *(panels.InstantiatedUIObject = ground.World.Create("Markers"));
    FirstPersonMover& spearman = ground.Spawn({20, 0, 0}, 0, {{UpgradeType::SpearUnlock}});
    const Object& hitArea = DuelGround::WeaponOf(spearman, WeaponType::Spear).MeleeImpactArea->Self();
    EXPECT_EQ(markers.ChildCount(), 0);
    EXPECT_EQ(hitArea.LocalScale().X, 1);

    spearman.SetToBeMainPlayer();
    spearman.DisableInput();
    ground.Frames(2);
    EXPECT_EQ(markers.ChildCount(), 1);
    ground.Strike(spearman);
    ground.Frames(2);
    EXPECT_EQ(markers.ChildCount(), 0);
    ground.RunFor(1);
    EXPECT_EQ(markers.ChildCount(), 1);
    EXPECT_EQ(hitArea.LocalScale().X, 5);
    spearman.SetEquippedWeaponType(WeaponType::None, false);
    ground.Frames();
    EXPECT_EQ(markers.ChildCount(), 0);
}

TEST(SpearCrossHairTest, StandsOverWhereAThrustEndsAndKeepsStillInARun)
{
    Gameplay game;
    game.StartEndless();
    game.WaitForControl();
    FirstPersonMover& player = game.Player();
    player.Find<UpgradeCollection>()->AddUpgradeIfMissing(UpgradeType::SpearUnlock, 1);
    player.RefreshUpgrades();
    player.SetEquippedWeaponType(WeaponType::Spear, false);
    game.RunFor(1);
    const Object& end = *DuelGround::WeaponOf(player, WeaponType::Spear).As<SpearWeaponModel>()->CrossHairTarget;
    const Rectangle& mark = *GameUIRoot::Instance()->InstantiatedUIObject->Children()[0]->Find<Rectangle>();
    const Vector3 seen = Camera::Main()->ToViewport(end.Position());
    const Canvas& canvas = *mark.OnCanvas();
    EXPECT_TRUE(mark.ContainsScreenPoint(canvas.ToScreen(canvas.FromViewport({seen.X, seen.Y}))));

    const Vector3 ahead = player.Self().PointToLocal(end.Position());
    game.Hold(Key::W);
    for (int i = 0; i < 5; ++i)
    {
        game.Frames(6);
        EXPECT_LT(Distance(player.Self().PointToLocal(end.Position()), ahead), 0.2f);
    }
    game.Release(Key::W);
    game.Get<Input>().MoveMouseBy({0, 150});
    game.RunFor(0.3);
    EXPECT_GT(std::abs(player.Self().PointToLocal(end.Position()).Y - ahead.Y), 0.5f);
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST_F(WeaponModelTest, AKickProbeFitsItsOwnerAndEndsWithHim)
{
    FirstPersonMover& giant = ground.Spawn({20, 0, 0}, 0, {{UpgradeType::Size}});
    for (FirstPersonMover* owner : {&robot, &giant})
    {
        Object& probe =
            ground.World.Instantiate(*ground.Resources.Template("weapons/probes/Kick"), Placement({0, 50, 0}));
        probe.Find<KickTriggerProbe>()->Initialize(*owner);
        probe.SetActive(false);
        probe.SetActive(true);
        EXPECT_EQ(probe.Find<SphereCollider>()->Radius(), owner == &giant ? 0.75f : 1);
        ground.Frames();
        EXPECT_TRUE(probe.IsActive());
        owner->Kill(nullptr, DamageSourceType::None, -1);
        ground.Frames();
        EXPECT_FALSE(probe.IsActive());
    }
}

TEST_F(WeaponModelTest, ATailInAWallPushesItsRobotOut)
{
    Object& tail = ground.World.Create("Tail", &robot.Self());
    tail.SetLocalPosition({0, 2, -4});
    tail.Add<SphereCollider>().SetTrigger(true);
    tail.Add<PushCharacterIfTouchingEnvironment>().ForwardVelocityToAdd = 60;
    ground.RunFor(0.3);
    EXPECT_NEAR(robot.Position().Z, 0, 0.001f);
    ground.Wall({0, 2, -5}, {4, 4, 3});
    ground.RunFor(1.5);
    EXPECT_NEAR(robot.Position().Z, 1.5f, 0.5f);
}
} // namespace

} // namespace tarnwick
