#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "net/schema/ArmourEvents.h"
#include "net/schema/DamageEvents.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/ReplaceVoxelColorOnDeath.h"
#include "robot/body/SeveredBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "story/garbage/GarbageTarget.h"
#include "tests/robot/character/Ring.h"
#include "voxel/VoxelMaterialManager.h"

namespace tarnwick
{

namespace
{
using WoundedTest = RingTest;
using U = UpgradeType;

int voxelsColoured(const Volume& volume, const Colour& colour)
{
    const Colour32 wanted = colour.Bytes();
    return static_cast<int>(std::ranges::count_if(volume.GetCurrentFrame().Voxels,
                                                  [&](const Voxel& voxel) {
                                                      return voxel.Active() && voxel.Color.R == wanted.R &&
                                                             voxel.Color.G == wanted.G && voxel.Color.B == wanted.B;
                                                  }));
}

TEST_F(WoundedTest, LivesAsLongAsItCanFight)
{
    const Upgrades all = {{U::SwordUnlock}, {U::Hammer}, {U::KickUnlock}};
    const struct
    {
        const char* Name;
        Upgrades Has;
        std::vector<const char*> Cuts;
        bool Lives;
        GameMode Mode = GameMode::Endless;
        WeaponType InHand = WeaponType::None;
    } cases[] = {
        {"beheaded", {{U::SwordUnlock}}, {"Neck"}, false},
        {"cut through the chest", {{U::SwordUnlock}}, {"Torso"}, false},
        {"cut through the waist", {{U::SwordUnlock}}, {"Spine"}, false},
        {"sword arm", {{U::SwordUnlock}, {U::KickUnlock}}, {"LowerArmR"}, false},
        {"sword arm, among players",
         {{U::SwordUnlock}, {U::KickUnlock}},
         {"LowerArmR"},
         true,
         GameMode::MultiplayerDuel},
        {"left arm, with a sword", {{U::SwordUnlock}}, {"LowerArmL"}, true},
        {"left arm, with a spear", {{U::SpearUnlock}}, {"LowerArmL"}, true},
        {"left arm, with a hammer alone", {{U::Hammer}}, {"LowerArmL"}, false},
        {"one leg", {{U::SwordUnlock}}, {"LowerLegL"}, true},
        {"both legs", {{U::SwordUnlock}}, {"LowerLegL", "LowerLegR"}, false},
        {"a kicker's arms", {{U::KickUnlock}}, {"LowerArmR", "LowerArmL"}, true},
        {"a kicker's leg", {{U::KickUnlock}}, {"LowerLegR"}, false},
        {"a leg, then the hammer's arm", all, {"LowerLegR", "UpperArmL"}, true, GameMode::Endless, WeaponType::Hammer},
        {"a leg while it takes up its sword",
         all,
         {"UpperArmL", "LowerLegR"},
         true,
         GameMode::Endless,
         WeaponType::Hammer},
        {"and the other arm",
         all,
         {"UpperArmL", "LowerLegR", "LowerArmR"},
         false,
         GameMode::Endless,
         WeaponType::Hammer},
    };
    float x = 0;
    for (const auto& one : cases)
    {
        App.SetMode(GameMode::Endless);
        FirstPersonMover& robot = Spawn(one.Has, {x += 15, 0, 0});
        App.SetMode(one.Mode);
        if (one.InHand != WeaponType::None)
            robot.SetEquippedWeaponType(one.InHand, false);
        for (const char* part : one.Cuts)
            Cut(robot, part);
        EXPECT_EQ(robot.IsAlive(), one.Lives) << one.Name;
        robot.Self().Destroy();
    }
}

TEST_F(WoundedTest, OnlyWoundsLowInTheHeadKill)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}});
    Cut(robot, "Head", nullptr, 0.85f);
    EXPECT_TRUE(robot.IsAlive());
    EXPECT_EQ(Upper(robot), "HitReactionBackwards");
    Cut(robot, "Head", nullptr, 0.35f);
    EXPECT_FALSE(robot.IsAlive());
}

TEST_F(WoundedTest, TakesUpItsSwordWhenTheHammerGoesWithItsLeftArm)
{
    FirstPersonMover& robot = SpawnPlayer({{U::SwordUnlock}, {U::Hammer}, {U::BowUnlock}});
    robot.SetEquippedWeaponType(WeaponType::Hammer, false);
    const int& hints = Count(GlobalEvents::PlayerTriedToChangeToHammerWithNoArm);
    Cut(robot, "UpperArmL");
    App.Frames(2);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::None);
    EXPECT_FALSE(robot.HasWeapon(WeaponType::Hammer) || robot.HasWeapon(WeaponType::Bow));
    EXPECT_EQ(Upper(robot), "DroppedBow_SwitchToSword");
    App.RunFor(1.8);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Sword);

    // The arm is removed with the bow in its hand. Nothing brings those weapons back.
    for (SeveredBodyPart* piece : App.World.All<SeveredBodyPart>())
        piece->Self().Destroy();
    App.Frames();
    robot.RefreshUpgrades();
    robot.SetWeapon3ButtonDown(true);
    App.Frames(2);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Sword);
    EXPECT_EQ(hints, 1);
}

TEST_F(WoundedTest, HopsAndThenCrawlsAtHalfItsSpeed)
{
    Template.KillIfNoLegs = false;
    FirstPersonMover& robot = SpawnPlayer({{U::SwordUnlock}, {U::KickUnlock}});
    const int &lost = Count(GlobalEvents::PlayerSurvivedDamageButLostLeg),
              &refused = Count(GlobalEvents::PlayerTriedToKickWithLegDamage);
    robot.SetVerticalMovement(1);
    for (const auto& [leg, gait] : {std::pair{"LowerLegL", "Run_OneLeggedRight"}, {"UpperLegR", "Run_Crawling"}})
    {
        Cut(robot, leg);
        App.RunFor(1);
        const float before = robot.Position().Z;
        robot.SetSecondAttackKeyDown(true);
        App.RunFor(0.5);
        EXPECT_NEAR(robot.Position().Z - before, 3, 0.1f);
        EXPECT_EQ(Legs(robot), gait);
    }
    EXPECT_EQ(lost, 1);
    EXPECT_EQ(refused, 2);
}

TEST_F(WoundedTest, AnAttackIsFeltOnceAndOnlyNearThePlayer)
{
    SpawnPlayer({{U::SwordUnlock}});
    for (const float distance : {30.0f, 10.0f})
    {
        FirstPersonMover& robot = Spawn({{U::SwordUnlock}}, {distance, 0, 0});
        int heard = 0;
        robot.AddDamagedListener([&](auto) { ++heard; });
        for (int hit = 0; hit < 2; ++hit)
            robot.OnBodyPartsDamaged(*robot.GetBodyPart(MechBodyPartType::Torso), {}, {1, 0, 0}, 7, true, nullptr,
                                     DamageSourceType::Sword);
        EXPECT_EQ(heard, 1);
        EXPECT_EQ(App.Time.Scale, distance < 20 ? 0.7f : 1);
        EXPECT_EQ(Upper(robot), "HitReactionRight");
        App.RunFor(0.5);
        EXPECT_NEAR(robot.Position().X, distance + 1.2f, 0.21f);
        robot.Self().Destroy();
    }
}

TEST_F(WoundedTest, DiesOnceAndLeavesAWreckThatFallsOver)
{
    FirstPersonMover& killer = Spawn({}, {0, 0, 6});
    FirstPersonMover& robot = SpawnPlayer({{U::SwordUnlock}});
    const Object &wreck = robot.GetCharacterModel()->Self(), &chest = *robot.GetBodyPartParent("Torso");
    const int& deaths = Count(GlobalEvents::PlayerDied);
    int heard = 0;
    robot.AddDeathListener([&] { ++heard; });
    Cut(robot, "LowerArmR", &killer);
    robot.Kill(nullptr, DamageSourceType::Lava, 1);
    EXPECT_EQ(heard + deaths, 2);
    EXPECT_EQ(robot.GetKiller(), &killer);
    EXPECT_EQ(robot.GetKilledByDamageSourceType(), DamageSourceType::Sword);
    EXPECT_TRUE(robot.IsDetached());
    EXPECT_FALSE(robot.HasCharacterModel());
    EXPECT_EQ(wreck.Find<GarbageTarget>()->State, GarbageState::ReadyToCollect);
    EXPECT_FALSE(robot.GetPlayerCamera()->Self().IsBelow(robot.Self())); // it stays to watch
    App.RunFor(3);
    EXPECT_GT(chest.Position().Y, 0);
    EXPECT_LT(chest.Position().Y, 1.5f);
    EXPECT_LT(chest.Position().Z, -1); // away from the killer
}

TEST_F(WoundedTest, EyesFlashAndGoOutAndKeepNoMaterial)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}});
    const Ref<ReplaceVoxelColorOnDeath> eyes = robot.FindBelow<ReplaceVoxelColorOnDeath>();
    const Volume& head = *eyes->Find<Volume>();
    VoxelMaterialManager& looks = *VoxelMaterialManager::Instance();
    const std::shared_ptr<Material> usual = head.Material;
    const Colour dead = eyes->DeathColor;
    const int size = voxelsColoured(head, eyes->New);
    ASSERT_GT(size, 4);
    const auto everywhere = [&](const Colour& colour)
    {
        int sum = 0;
        for (const BaseBodyPart* part : robot.GetAllBaseBodyParts())
            sum += voxelsColoured(*part->Find<Volume>(), colour);
        return sum;
    };
    const int lamps = everywhere(eyes->New);
    ASSERT_GT(lamps, size);

    robot.ReplaceEyeColorWithEnemyColor(true);
    EXPECT_EQ(everywhere(looks.EnemyEyeColor), lamps);
    App.RunFor(0.25);
    const std::shared_ptr<Material> copy = head.Material;
    EXPECT_EQ(voxelsColoured(head, looks.EnemyEyeColor), size);
    EXPECT_NEAR(copy->Number("_GlowAmount"), usual->Number("_GlowAmount") + 10, 1);
    robot.Kill(nullptr, DamageSourceType::None, -1); // in the middle of that flash
    EXPECT_EQ(head.Material, copy);
    EXPECT_EQ(voxelsColoured(head, looks.EyeDeathColor), size);
    App.RunFor(looks.EyeDeathFlashTimeTotal + 0.1);
    EXPECT_EQ(head.Material, usual);
    EXPECT_EQ(voxelsColoured(head, dead), size);
    EXPECT_FALSE(eyes);

    FirstPersonMover& other = Spawn({}, {20, 0, 0});
    other.ReplaceEyeColorWithEnemyColor(true);
    other.Self().DestroyNow();
    EXPECT_EQ(looks.GetCachedCopyOfMaterial(usual), copy);
}

TEST_F(WoundedTest, WoundsFromOtherPeersReachThePartsThatTheyName)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}});
    const Hold<HammerImpactEvent> blow = HammerImpactEvent::Create(GlobalTargets::AllClients);
    blow->BodyPartName = "LowerLegL";
    blow->BodyPartType = static_cast<int>(MechBodyPartType::RightLeg);
    blow->ImpactDirection = Vector3(3, -9, 0);
    blow->ImpactPointX = 2, blow->ImpactPointY = 4, blow->ImpactPointZ = 2;
    blow->NumPieces = 3;
    robot.ProcessHammerImpactEvent(*blow);
    robot.ProcessFireSpreadEvent({{{"Tail", MechBodyPartType::Tail}, {}}});
    EXPECT_FALSE(robot.HasTakenDamage());
    EXPECT_EQ(robot.GetVelocity(), Vector3());
    blow->BodyPartType = static_cast<int>(MechBodyPartType::LeftLeg);
    robot.ProcessHammerImpactEvent(*blow);
    EXPECT_TRUE(robot.HasTakenDamage());
    EXPECT_EQ(robot.GetVelocity(), Vector3(20, 0, 0));

    FirstPersonMover& armoured = Spawn({{U::SwordUnlock}, {U::Armor}}, {30, 0, 0});
    ASSERT_TRUE(armoured.GetBodyPartTypesCoveredByArmor().contains(MechBodyPartType::Head));
    armoured.ProcessDestroyArmorEvent("Head", MechBodyPartType::Head, {1, 0, 0});
    EXPECT_TRUE(armoured.HasLostAnyArmor() && armoured.GetArmorPiecesShieldingPart(MechBodyPartType::Head).empty());
    EXPECT_FALSE(armoured.GetArmorPieces().empty());
    armoured.ProcessDestroyAllArmorFromEMPEvent(*AllArmorDestroyedFromEMPEvent::Create(GlobalTargets::AllClients));
    EXPECT_TRUE(armoured.GetArmorPieces().empty());
}

TEST_F(WoundedTest, ScriptsCanBurstItOrBurnItApart)
{
    for (auto explode : {&Character::ExplodeAllBodyParts, &Character::ExplodeCharacter})
    {
        FirstPersonMover& robot = Spawn({{U::SwordUnlock}}, {static_cast<float>(App.Time.Now) * 20, 0, 0});
        const size_t pieces = App.World.All<SeveredBodyPart>().size();
        (robot.*explode)();
        EXPECT_TRUE(App.RunUntil([&] { return !robot.IsAlive(); }, 3));
        App.RunFor(0.5);
        EXPECT_GT(App.World.All<SeveredBodyPart>().size(), pieces + 3);
    }
}
} // namespace

} // namespace tarnwick
