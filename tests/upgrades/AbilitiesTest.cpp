#include "ai/AIController.h"
#include "ai/behaviours/AIComposableBehaviourController.h"
#include "ai/behaviours/AttackAIBehaviour.h"
#include "combat/ProjectileManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/projectiles/ArrowProjectile.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/audio/Audio.h"
#include "robot/body/MechBodyPart.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "tests/support/game/ZoneCounter.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorPiece.h"
#include "upgrades/EnergySource.h"
#include "upgrades/UpgradeManager.h"
#include "upgrades/abilities/EnergyLaser.h"
#include "upgrades/abilities/ShootDownArrowsAbility.h"
#include "upgrades/abilities/SmashJumpAbility.h"
#include "upgrades/abilities/SummonAllyAbility.h"

namespace tarnwick
{

namespace
{
/// Real robots with the game's own abilities.
struct AbilitiesTest : RingTest
{
    using enum UpgradeType;

    FirstPersonMover& user(UpgradeType ability, const Vector3& position = {})
    {
        FirstPersonMover& robot = SpawnPlayer({{SwordUnlock}, {EnergyCapacity, 3}, {ability}}, position);
        robot.IsPlayerTeam = true;
        robot.GetEnergySource()->SetFillRateOverride(0);
        return robot;
    }
    FirstPersonMover& enemy(const Vector3& position) { return Spawn({{SwordUnlock}}, position, 180); }
    void press(FirstPersonMover& robot)
    {
        robot.SetUseAbilityButtonDown(true);
        App.Frames();
    }
    /// Returns ticks of the session, which slow motion stretches like everything else.
    int timeOfUse(const FirstPersonMover& robot)
    {
        const int start = App.Time.ServerFrame;
        App.RunUntil([&] { return !robot.IsUsingAnyAbility(); }, 20);
        return App.Time.ServerFrame - start;
    }
    static int voxels(const FirstPersonMover& robot)
    {
        int count = 0;
        for (const MechBodyPart* part : robot.Self().AllBelow<MechBodyPart>())
            for (const Voxel& voxel : part->GetMyVolume().GetCurrentFrame().Voxels)
                count += voxel.Active();
        return count;
    }
};
} // namespace

TEST_F(AbilitiesTest, AMindOfBehavioursUsesWhatItHas)
{
    auto& ai = Template.Self().Add<AIComposableBehaviourController>();
    ai.DistanceToMoveTowardsOpponent = 100;
    ai.ConstantTurnSpeed = ai.NearTurnSpeed = 0.1f;
    for (const UpgradeType ability : {FlameBreath, SmashJump})
    {
        auto& behaviour = App.World.CreateTemplate("Behaviour").Add<UseAbilityAIBehaviour>();
        behaviour.AbilityToUse = ability;
        behaviour.Cooldown = 4;
        if (ability == FlameBreath)
            behaviour.HeldDuration = {0.8f, 0.8f};
        ai.AIBehaviourTemplates.emplace_back(behaviour);
    }
    FirstPersonMover& robot = Spawn({{SwordUnlock}, {EnergyCapacity, 3}, {FlameBreath}, {SmashJump}}, {}, 90);
    ai.Destroy();
    SpawnPlayer({{SwordUnlock}}, {0, 0, 12}).IsPlayerTeam = true;
    for (const UpgradeType ability : {FlameBreath, SmashJump})
        EXPECT_TRUE(App.RunUntil([&] { return robot.IsUsingAbility(ability); }, 10)) << EnumName(ability);
}

TEST_F(AbilitiesTest, ASwordIsBluntAsSoonAsAnAbilityInterruptsTheStroke)
{
    enemy({0, 0, 30});
    for (const UpgradeType ability : {FlameBreath, EnergyLaser, SummonAlly, SmashJump})
    {
        SCOPED_TRACE(EnumName(ability));
        FirstPersonMover& robot = user(ability);
        robot.SetAttackKeyDown(true);
        ASSERT_TRUE(App.RunUntil([&] { return robot.IsWeaponDamageActive(); }, 1));
        press(robot);
        EXPECT_TRUE(robot.IsUsingAbility(ability));
        App.Frames();
        EXPECT_FALSE(robot.IsWeaponDamageActive());
        robot.Self().Destroy();
    }
}

// --- Flame breath ---

TEST_F(AbilitiesTest, AShortBreathLastsUntilItsLeastEnergyIsGone)
{
    FirstPersonMover& robot = user(FlameBreath);
    const auto& breath = *robot.GetUpgrade<FlameBreathUpgrade>(FlameBreath);
    const EnergySource& energy = *robot.GetEnergySource();
    const float full = energy.GetCurrentEnergy();
    press(robot);
    EXPECT_NEAR(timeOfUse(robot), (0.4f + breath.MinEnergy / breath.EnergyDrainPerSecond) * 60, 2);
    EXPECT_NEAR(full - energy.GetCurrentEnergy(), breath.MinEnergy, 0.05f);

    robot.SetUseAbilityButtonHeld(true);
    press(robot);
    EXPECT_GT(timeOfUse(robot), 60);
    EXPECT_LT(energy.GetCurrentEnergy(), 0.05f);
    float wanted = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::InsufficientEnergyAttempt,
                                                     Callback<float>([&](float energy) { wanted = energy; }));
    press(robot);
    EXPECT_FALSE(robot.IsUsingAnyAbility());
    EXPECT_EQ(wanted, breath.MinEnergy);
}

TEST_F(AbilitiesTest, FireIsNotHeardAnyLongerThanSeen)
{
    const auto isHeard = [&]
    {
        return std::ranges::any_of(App.Get<Audio>().Playing(), [](const Ref<SoundSource>& source)
                                   { return source->Clip->Path == "sounds/FireFlameBreath"; });
    };
    const struct
    {
        UpgradeType Ability;
        double Use;
        bool Dies;
    } cases[] = {{FlameBreath, 0.6, false}, {FlameBreath, 0.6, true}, {EnergyLaser, 1.6, true}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(EnumName(one.Ability) + (one.Dies ? ", dies" : ""));
        FirstPersonMover& robot = user(one.Ability);
        press(robot);
        App.RunFor(one.Use);
        EXPECT_TRUE(isHeard());
        if (one.Dies)
            robot.Kill(nullptr, DamageSourceType::Sword, 1);
        App.RunFor(0.8);
        EXPECT_FALSE(isHeard());
    }
}

TEST_F(AbilitiesTest, ARobotBurnsAwayInTheFlames)
{
    FirstPersonMover& robot = user(FlameBreath);
    // A guard against arrows does not help, and sends no flames back.
    const Ref<FirstPersonMover> victim = Spawn({{SwordUnlock}, {BlockSwords}, {BlockArrows, 2}}, {0, 0, 8}, 180);
    robot.SetUseAbilityButtonHeld(true);
    press(robot);
    EXPECT_TRUE(App.RunUntil([&] { return !victim || !victim->IsAlive(); }, 6));
    EXPECT_EQ(victim->GetKilledByDamageSourceType(), DamageSourceType::FlameBreath);
    EXPECT_EQ(victim->GetKiller(), &robot);
    EXPECT_TRUE(robot.IsAlive());
}

// --- Energy laser ---

TEST_F(AbilitiesTest, TheLaserCutsAWholeRow)
{
    FirstPersonMover& robot = user(EnergyLaser);
    std::vector<Ref<FirstPersonMover>> row;
    for (const float z : {7.0f, 13.0f, 19.0f})
        row.emplace_back(enemy({0, 0, z}));
    const ZoneCounter zone(App.World, {0, 0, 28});
    press(robot);
    App.RunFor(1);
    EXPECT_TRUE(std::ranges::all_of(row, [](const FirstPersonMover* one) { return !one->HasTakenDamage(); }));
    robot.SetVerticalMovement(1); // without success
    EXPECT_NEAR(timeOfUse(robot), (1.1f + 2.3f - 1) * 60, 3);
    EXPECT_LT(robot.Position().Flat().Length(), 0.1f);
    for (const FirstPersonMover* one : row)
        EXPECT_FALSE(one->IsAlive());
    EXPECT_EQ(App.World.All<tarnwick::EnergyLaser>().size(), 0u);
    EXPECT_EQ(zone.Calls(), 0) << "he has not been there";
}

TEST_F(AbilitiesTest, AShieldSavesItsBearerFromTheLaserButNobodyElse)
{
    FirstPersonMover& robot = user(EnergyLaser);
    const FirstPersonMover& bearer = Spawn({{SpearUnlock}, {ShieldSize}}, {0, 0, 7}, 180);
    const Ref<FirstPersonMover> behind = enemy({0, 0, 19});
    press(robot);
    float highest = 0;
    for (int i = 0; i < 240; ++i, App.Frames())
        highest = std::max(highest, bearer.Position().Y);
    EXPECT_TRUE(bearer.IsAlive() && bearer.HasFallenDown());
    EXPECT_GT(bearer.Position().Z, 20) << "it throws him back";
    EXPECT_LT(highest, 10) << "and not into the sky";
    EXPECT_EQ(Sounds.Heard("HammerHitShield"), 1);
    EXPECT_FALSE(behind->IsAlive());
}

TEST_F(AbilitiesTest, ABeamThatStartsInAWallReachesOutAgainWhenItIsGone)
{
    Object& wall = Ring.Block({0, 5, 0.5f}, {4, 4, 1});
    wall.Tag = "Environment";
    auto& beam = App.World.Instantiate(*App.Resources.Template<tarnwick::EnergyLaser>("effects/abilities/EnergyLaser"),
                                       Placement({0, 5, 0}, Quaternion::FromEuler({90, 0, 0})));
    beam.SetActive();
    auto length = [&] { return Distance(beam.CylinderScaleBase->Position(), beam.CylinderTip->Position()); };
    App.Frames(2);
    EXPECT_LT(length(), 0.1f);
    wall.SetPosition({0, 5, 7.5f});
    App.Frames(2);
    EXPECT_NEAR(length(), 7, 0.05f);
    beam.Self().Destroy();
}

// --- Smash jump ---

TEST_F(AbilitiesTest, TheSmashJumpComesDownOnTheNearestAndThrowsAllAroundToTheGround)
{
    FirstPersonMover& robot = user(SmashJump);
    FirstPersonMover &target = enemy({0, 0, 20}), &beside = enemy({4, 0, 24}), &far = enemy({0, 0, 45});
    press(robot);
    ASSERT_TRUE(robot.IsUsingAnyAbility());
    App.RunFor(0.5);
    EXPECT_GT(robot.Position().Y, 8);
    bool hasFallen[3] = {};
    for (int i = 0; i < 240; ++i, App.Frames())
        for (size_t who = 0; const FirstPersonMover* one : {&robot, &beside, &far})
            hasFallen[who++] |= one->HasFallenDown();
    EXPECT_TRUE(target.HasTakenDamage());
    EXPECT_TRUE(hasFallen[0] && hasFallen[1]);
    EXPECT_FALSE(hasFallen[2] || robot.IsUsingAnyAbility());
}

TEST_F(AbilitiesTest, NobodySmashesWithoutAnOpponentOrOnOneLeg)
{
    FirstPersonMover& robot = user(SmashJump);
    press(robot);
    EXPECT_FALSE(robot.IsUsingAnyAbility());
    enemy({0, 0, 20});
    robot.SetBodyPartDamaged(MechBodyPartType::LeftLeg);
    press(robot);
    EXPECT_FALSE(robot.IsUsingAnyAbility() || robot.IsJumping());
}

// --- An ally ---

TEST_F(AbilitiesTest, AnAllyIsBuiltFromItsFeetUpAndThenWakes)
{
    FirstPersonMover& robot = user(SummonAlly);
    press(robot);
    Ref<FirstPersonMover> ally;
    ASSERT_TRUE(App.RunUntil(
        [&]
        {
            for (FirstPersonMover* one : App.World.All<FirstPersonMover>())
                if (one != &robot && one->Position().Y < 10)
                    ally = one;
            return ally && voxels(*ally) == 0;
        },
        3));
    EXPECT_TRUE(ally->IsPlayerTeam);
    App.RunFor(1.2);
    const int built = voxels(*ally);
    EXPECT_GT(built, 200);
    const MechBodyPart &head = *ally->GetBodyPart(MechBodyPartType::Head),
                       &foot = *ally->GetBodyPart("FootR", MechBodyPartType::RightLeg);
    EXPECT_EQ(std::ranges::count_if(head.GetCurrentFrame()->Voxels, &Voxel::Active), 0);
    EXPECT_GT(std::ranges::count_if(foot.GetCurrentFrame()->Voxels, &Voxel::Active), 0);
    EXPECT_FALSE(ally->GetAIController()->IsEnabled());
    timeOfUse(robot);
    EXPECT_GT(voxels(*ally), built);
    EXPECT_TRUE(ally->GetAIController()->IsEnabled());
    EXPECT_GT(std::ranges::count_if(head.GetCurrentFrame()->Voxels, &Voxel::Active), 50);
}

TEST_F(AbilitiesTest, ASummonerWhoIsKickedLosesWhatHeBuilds)
{
    FirstPersonMover& robot = user(SummonAlly);
    press(robot);
    App.RunFor(2.5);
    Ref<FirstPersonMover> ally;
    for (FirstPersonMover* one : App.World.All<FirstPersonMover>())
        if (one != &robot)
            ally = one;
    ASSERT_TRUE(ally && ally->IsAlive());
    robot.SendFalling({0, 0, -1}, 1, 1, 0.5f, &enemy({0, 0, -6}));
    App.Frames(2);
    EXPECT_FALSE(robot.IsUsingAnyAbility() || (ally && ally->IsAlive()));
}

TEST_F(AbilitiesTest, WhatADeadSummonerHasBegunDiesWithHim)
{
    FirstPersonMover& robot = user(SummonAlly);
    press(robot);
    App.RunFor(2.5);
    const auto alive = [&]
    { return std::ranges::count_if(App.World.All<FirstPersonMover>(), [](auto* one) { return one->IsAlive(); }); };
    ASSERT_EQ(alive(), 2);
    robot.Kill(nullptr, DamageSourceType::Sword, 1);
    App.Frames(2);
    EXPECT_EQ(alive(), 0);
}

TEST_F(AbilitiesTest, TheCubesOfASummonerWhoIsRemovedDisappear)
{
    FirstPersonMover& robot = user(SummonAlly);
    press(robot);
    const PooledTemplate& cubes = AttackManager::Instance()->ConstructionCubePool;
    ASSERT_TRUE(App.RunUntil([&] { return cubes.GetNumActiveObjects() > 3; }, 3));
    robot.Self().Destroy(); // as when a level starts again
    App.Frames(3);
    EXPECT_EQ(cubes.GetNumActiveObjects(), 0);
}

TEST_F(AbilitiesTest, BeyondTheLimitASummonerPaysForNothing)
{
    FirstPersonMover& robot = user(SummonAlly);
    const auto& definition = *robot.GetUpgrade<SummonAllyUpgrade>(SummonAlly);
    for (int i = 0; i < definition.MaxEnemies; ++i)
    {
        robot.MaxOutCurrentEnergy();
        press(robot);
        EXPECT_TRUE(robot.IsUsingAnyAbility());
        timeOfUse(robot);
    }
    robot.MaxOutCurrentEnergy();
    const float before = robot.GetEnergySource()->GetCurrentEnergy();
    press(robot);
    EXPECT_FALSE(robot.IsUsingAnyAbility());
    EXPECT_EQ(robot.GetEnergySource()->GetCurrentEnergy(), before - definition.EnergyCost);
}

// --- Arrows ---

TEST_F(AbilitiesTest, OnlyTheNearestArrowCountsAndOnlyAnOpponents)
{
    FirstPersonMover &robot = user(ShootDownArrows), &archer = enemy({0, 0, 60});
    const auto shot = [](float distance, FirstPersonMover& by) -> ArrowProjectile&
    {
        ArrowProjectile& arrow = ProjectileManager::Instance()->CreateInactiveArrow(false);
        arrow.StartFlying({0, 4, distance}, {1, 0, 0}, false, &by);
        return arrow;
    };
    ArrowProjectile &own = shot(10, robot), &hostile = shot(20, archer);
    press(robot);
    EXPECT_FALSE(robot.IsUsingAnyAbility());
    own.DestroyProjectile();
    const Vector3 target = hostile.Position();
    press(robot);
    EXPECT_TRUE(robot.IsUsingAnyAbility());
    EXPECT_FALSE(hostile.IsFlying());
    const Object& beam = App.World.All<ShootDownArrowsLaserBeam>().at(0)->Self();
    EXPECT_LT(Distance(beam.PointToWorld({0, 0, 1}), target), 2);
    timeOfUse(robot);
    const ArrowProjectile& distant = shot(70, archer);
    press(robot);
    EXPECT_TRUE(distant.IsFlying() && !robot.IsUsingAnyAbility());
}

// --- Armour ---

TEST_F(AbilitiesTest, ArmourFliesFromTheMouthToItsPlaceOnTheAlly)
{
    FirstPersonMover& robot = user(GiveArmor);
    press(robot);
    EXPECT_FALSE(robot.IsUsingAnyAbility()); // there is no ally nearby
    FirstPersonMover& ally = Spawn({{SwordUnlock}}, {6, 0, 6});
    ally.IsPlayerTeam = true;
    const float before = robot.GetEnergySource()->GetCurrentEnergy();
    press(robot);
    ASSERT_TRUE(robot.IsUsingAnyAbility());
    EXPECT_EQ(robot.GetEnergySource()->GetCurrentEnergy(),
              before - robot.GetUpgrade<GiveArmorUpgrade>(GiveArmor)->EnergyCost);
    const std::vector<ArmorPiece*> pieces = ally.GetArmorPieces();
    ASSERT_FALSE(pieces.empty());
    EXPECT_LT(Distance(pieces[0]->Position(), robot.Position()), 6);
    timeOfUse(robot);
    App.Frames(3);
    // The position of the same piece when it is put on directly.
    FirstPersonMover& other = Spawn({{SwordUnlock}}, {-20, 0, 0});
    const ArmorPiece& same = *ArmorManager::Instance()->AddOneArmorPieceTo(other).at(0);
    EXPECT_EQ(pieces[0]->Self().LocalPosition(), same.Self().LocalPosition());
    EXPECT_EQ(pieces[0]->Self().Parent()->Name, same.Self().Parent()->Name);
}

} // namespace tarnwick
