#include "combat/effects/GlobalFireParticleSystem.h"
#include "combat/weapons/SwordHitArea.h"
#include "combat/weapons/WeaponModel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/physics/Collider.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "robot/body/MechBodyPart.h"
#include "robot/body/SeveredBodyPart.h"
#include "robot/character/RidableCharacter.h"
#include "tests/support/game/DuelGround.h"
#include "upgrades/ArmorManager.h"
#include "upgrades/ArmorPiece.h"
#include <gtest/gtest.h>
#include <set>

namespace tarnwick
{

namespace
{
using Arms = std::vector<UpgradeTypeAndLevel>;
const Arms sword{{UpgradeType::SwordUnlock}, {UpgradeType::BlockSwords}};
const Arms hammer{{UpgradeType::Hammer}};
const Arms spear{{UpgradeType::SpearUnlock}};
const Arms shield{{UpgradeType::SpearUnlock}, {UpgradeType::ShieldSize}, {UpgradeType::BlockSwords}};
const Arms twoWeapons{{UpgradeType::DualWieldingSwordHammer}};

/// Complete robots with their real weapons and clips. Each fight has a place of its own.
class BlowsTest : public testing::Test
{
protected:
    DuelGround ground;
    Ears& ears = ground.AddManager<Ears>();
    Vector3 place{-150, 0, 0};
    FirstPersonMover *striker = nullptr, *target = nullptr;

    void TearDown() override { EXPECT_EQ(ground.Errors, std::vector<std::string>()); }
    /// `turn` is how far the target has turned to its right, in degrees.
    void meet(const Arms& strikers, const Arms& targets, float distance, float turn = 0)
    {
        place.X += 25;
        target = &ground.Place(place + Vector3(0, 0, distance), 180 + turn, targets);
        striker = &ground.Spawn(place, 0, strikers);
    }
    /// Returns every state that the striker's upper body has played during the strike.
    std::set<std::string> strike(AttackDirection direction = AttackDirection::Forward, double seconds = 0.8)
    {
        std::set<std::string> poses;
        ground.Strike(*striker, direction);
        for (int i = 0; i < seconds * 60; ++i)
        {
            ground.Frames();
            poses.insert(DuelGround::PoseOf(*striker));
        }
        return poses;
    }
};

TEST_F(BlowsTest, ABladeStopsAStrikeOnlyWhereItIsInTheWay)
{
    const struct
    {
        AttackDirection Direction;
        float Turn;
        bool IsParried;
    } cases[] = {{AttackDirection::Right, 0, true},
                 {AttackDirection::Left, -30, false},
                 {AttackDirection::Forward, 0, false},
                 {AttackDirection::Forward, -50, true}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Turn);
        meet(sword, sword, 3.6f, one.Turn);
        const Wounds wounds(*target);
        const int clangs = ears.Heard("SwordBlocks");
        EXPECT_EQ(strike(one.Direction).contains("Bounce"), one.IsParried);
        EXPECT_EQ(wounds.OfBody() == 0, one.IsParried);
        EXPECT_EQ(ears.Heard("SwordBlocks") - clangs, one.IsParried ? 1 : 0);
    }
}

TEST_F(BlowsTest, NobodyIsSafeBehindABladeThatCannotParry)
{
    meet(sword, {{UpgradeType::SwordUnlock}}, 3, 90);
    const Wounds wounds(*target);
    EXPECT_FALSE(strike(AttackDirection::Right).contains("Bounce"));
    EXPECT_GT(wounds.OfBody(), 0);
}

TEST_F(BlowsTest, SomeBladesPassSomeWeapons)
{
    meet(sword, sword, 3.6f);
    DuelGround::WeaponOf(*striker, WeaponType::Sword).MeleeImpactArea->BypassBlockAreaForType = WeaponType::Sword;
    const Wounds wounds(*target);
    EXPECT_FALSE(strike(AttackDirection::Right).contains("Bounce"));
    EXPECT_GT(wounds.OfBody(), 0);
}

TEST_F(BlowsTest, AShieldIsCutInPlaceOfItsBearer)
{
    for (const Arms* arms : {&sword, &spear})
    {
        meet(*arms, shield, 4.6f);
        const Wounds wounds(*target);
        EXPECT_TRUE(strike().contains("Bounce"));
        EXPECT_GT(wounds.OfShield(), 0);
        EXPECT_EQ(wounds.OfBody(), 0);
        EXPECT_FALSE(target->HasFallenDown());
    }
}

TEST_F(BlowsTest, AShieldAlsoStopsABlowFromAboveByAnOpponentWhoStandsClose)
{
    for (float distance = 3.2f; distance < 4; distance += 0.1f)
    {
        SCOPED_TRACE(distance);
        meet(sword, shield, distance);
        ground.Frames(30); // until the bearer holds the shield still
        const Wounds wounds(*target);
        strike();
        EXPECT_GT(wounds.OfShield(), 0);
        EXPECT_EQ(wounds.OfBody(), 0);
    }
}

TEST_F(BlowsTest, AHammerIsStoppedByAShieldAloneAndFellsItsBearer)
{
    meet(hammer, shield, 4.6f);
    const Wounds behindShield(*target);
    EXPECT_TRUE(strike(AttackDirection::Left).contains("Bounce"));
    EXPECT_EQ(behindShield.OfBody(), 0);
    EXPECT_TRUE(target->HasFallenDown());
    EXPECT_EQ(target->GetCharacterWhoKickedUsServer(), striker);
    EXPECT_EQ(ears.Heard("HammerHitShield"), 1);

    meet(hammer, sword, 3.6f);
    const Wounds behindBlade(*target);
    EXPECT_FALSE(strike(AttackDirection::Right).contains("Bounce"));
    EXPECT_GT(behindBlade.OfBody(), 0);
    EXPECT_EQ(ears.Heard("HammerImpacts"), 1);
}

TEST_F(BlowsTest, AStrikeHitsWheneverInAJumpItBegins)
{
    for (int ticks = 4; ticks < 52; ticks += 4) // a jump takes 49
    {
        SCOPED_TRACE(ticks);
        meet(hammer, sword, 3.4f);
        const Wounds wounds(*target);
        striker->SetJumpKeyDown(true);
        ground.Frames();
        striker->SetJumpKeyDown(false);
        ground.Frames(ticks);
        strike(AttackDirection::Forward, 1);
        EXPECT_GT(wounds.OfBody(), 0);
        EXPECT_FALSE(striker->IsWeaponDamageActive());
    }
}

TEST_F(BlowsTest, AStrikeFromAJumpEndsEvenIfSomethingElseMovesTheArms)
{
    const struct
    {
        int TicksAfterJump;
        std::function<void()> Happens;
    } cases[] = {{20, [&] { striker->PlayGrabbedForUpgradeAnimation(); }},
                 {44, [&] { striker->PlayGrabbedForUpgradeAnimation(); }},
                 {20, [&] { striker->SetManualUpperAnimationEnabled(true); }},
                 {44, [&] { striker->SetManualUpperAnimationEnabled(true); }},
                 {44, [&] { striker->PlayVictoryAnimation("Emote_Cheer"); }},
                 {44, [&] { striker->SetGrabbedByGarbageBot(); }},
                 {20, [&] { striker->StartRiding(target->Self().Add<RidableCharacter>()); }}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(&one - cases);
        meet(twoWeapons, {}, 15);
        striker->SetJumpKeyDown(true);
        ground.Frames();
        striker->SetJumpKeyDown(false);
        ground.Frames(one.TicksAfterJump);
        ground.Strike(*striker);
        ASSERT_TRUE(ground.RunUntil([&] { return striker->IsWeaponDamageActive(); }));
        one.Happens();
        ground.Frames(60);
        EXPECT_FALSE(striker->IsWeaponDamageActive());
    }
}

TEST_F(BlowsTest, WallsThrowWeaponsBackButForTwoAtOnce)
{
    const struct
    {
        const Arms* Weapons;
        const char* Sound;
        bool Bounces;
    } cases[] = {{&sword, "SwordBlocks", true},
                 {&spear, "SwordBlocks", true},
                 {&hammer, "HammerHitEnvironment", true},
                 {&twoWeapons, "SwordBlocks", false}};
    for (const auto& one : cases)
    {
        meet(*one.Weapons, sword, 30);
        const int before = ears.Heard(one.Sound);
        EXPECT_FALSE(strike(AttackDirection::Right, 1).contains("Bounce")) << "the floor is not in the way";
        ground.Wall(striker->Position() + Vector3(0, 4, 5.2f), {12, 8, 3});
        ground.RunUntil([&] { return !striker->IsSwingingMeleeWeapon(); });
        EXPECT_EQ(ears.Heard(one.Sound), before) << "only a swing is heard";
        EXPECT_EQ(strike(AttackDirection::Right, 1).contains("Bounce"), one.Bounces);
        EXPECT_EQ(ears.Heard(one.Sound), before + 1);
    }
}

TEST_F(BlowsTest, InADashAndInFlightOnlyWallsStopAThrust)
{
    const std::pair<UpgradeType, float> lowestWalls[] = {{UpgradeType::Dash, 1.5f}, {UpgradeType::Jetpack, 3.0f}};
    for (const auto& [engine, height] : lowestWalls)
        for (const bool isWallBetween : {false, true})
            for (const int ticksBefore : {4, 6, 8})
            {
                SCOPED_TRACE(testing::Message() << EnumName(engine) << " " << isWallBetween << " " << ticksBefore);
                meet({{UpgradeType::SpearUnlock}, {engine}}, {}, 6);
                if (isWallBetween)
                    ground.Wall(place + Vector3(0, height / 2, 4), {12, height, 0.5f});
                const Wounds wounds(*target);
                const int clangs = ears.Heard("SwordBlocks");
                ground.Strike(*striker);
                ground.Frames(ticksBefore);
                striker->SetJetPackKeyHeld(true);
                ground.RunFor(0.8);
                EXPECT_EQ(wounds.OfBody() == 0, isWallBetween);
                EXPECT_EQ(ears.Heard("SwordBlocks") - clangs, isWallBetween ? 1 : 0);
            }
}

TEST_F(BlowsTest, AThrustIntoTheGroundAtOnesFeetStrikesSparks)
{
    meet(spear, {}, 20);
    striker->SetVerticalCursorMovement(30 / striker->CursorRotationSpeedVertical);
    EXPECT_TRUE(strike().contains("Bounce"));
    EXPECT_EQ(ears.Heard("SwordBlocks"), 1);
}

TEST_F(BlowsTest, AWallProtectsOnlyWhoIsBehindItFromWhatIsAlreadyInIt)
{
    for (const bool isBetween : {true, false})
    {
        const Vector3 wall = isBetween ? Vector3(0, 4, 1.25f) : Vector3(1.4f, 4, 0),
                      size = isBetween ? Vector3(12, 8, 1) : Vector3(1, 8, 12);
        for (const Arms* arms : {&sword, &twoWeapons})
        {
            meet(*arms, {}, 2.6f);
            ground.Wall(place + wall, size);
            const Wounds wounds(*target);
            strike(AttackDirection::Right, 1.3);
            EXPECT_EQ(wounds.OfBody() == 0, isBetween);
        }
        meet({{UpgradeType::SwordUnlock}, {UpgradeType::KickUnlock}}, {}, 2.6f);
        ground.Wall(place + wall, size);
        striker->SetSecondAttackKeyDown(true);
        ground.RunFor(0.5);
        EXPECT_NE(target->HasFallenDown(), isBetween);
    }
    for (const Vector3& size : {Vector3(0.3f, 8, 0.3f), Vector3(12, 3, 0.3f)})
        for (const bool isKick : {false, true})
        {
            meet(isKick ? Arms{{UpgradeType::SwordUnlock}, {UpgradeType::KickUnlock}} : twoWeapons, {}, 2.6f);
            ground.Wall(place + Vector3(0, size.Y / 2, 1.25f), size);
            const Wounds wounds(*target);
            isKick ? striker->SetSecondAttackKeyDown(true) : ground.Strike(*striker);
            ground.RunFor(1.3);
            EXPECT_TRUE(isKick ? target->HasFallenDown() : wounds.OfBody() > 0)
                << "neither a post nor a low wall protects anybody";
        }
}

TEST_F(BlowsTest, EveryBlowOfEveryWeaponReachesWhoStandsThereAndEnds)
{
    using enum AttackDirection;
    const struct
    {
        const Arms* Weapons;
        AttackDirection Direction;
        float Distance;
    } cases[] = {{&sword, Left, 4.6f},       {&sword, Right, 4.6f},        {&sword, Forward, 5.4f},
                 {&hammer, Left, 2.3f},      {&hammer, Right, 4.4f},       {&hammer, Forward, 5},
                 {&spear, Forward, 2.6f},    {&spear, Forward, 6.5f},      {&twoWeapons, Left, 4},
                 {&twoWeapons, Right, 4.5f}, {&twoWeapons, Forward, 4.5f}, {&twoWeapons, Back, -4.5f}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(&one - cases);
        meet(*one.Weapons, {}, one.Distance);
        const Wounds wounds(*target), own(*striker);
        strike(one.Direction, one.Weapons == &twoWeapons ? 1.3 : 0.8);
        EXPECT_GT(wounds.OfBody(), 0);
        EXPECT_EQ(own.OfBody(), 0);
        EXPECT_FALSE(striker->IsWeaponDamageActive());
        for (FirstPersonMover* robot : {striker, target})
            robot->Self().Destroy();
    }
}

TEST_F(BlowsTest, WhatIsCutOffFliesTheWayTheBladeWent)
{
    for (AttackDirection direction : {AttackDirection::Left, AttackDirection::Right})
    {
        meet(sword, {}, 3.6f);
        const size_t before = ground.World.All<SeveredBodyPart>().size();
        strike(direction, 0.9);
        float flown = 0;
        const std::vector<SeveredBodyPart*> pieces = ground.World.All<SeveredBodyPart>();
        ASSERT_GT(pieces.size(), before);
        for (const SeveredBodyPart* piece : pieces)
            if (const float aside = piece->Position().X - place.X; std::abs(aside) < 12)
                flown += aside / static_cast<float>(pieces.size() - before);
        EXPECT_GT(direction == AttackDirection::Left ? -flown : flown, 1);
    }
}

TEST_F(BlowsTest, AHammerBreaksABlockBeforeWhatIsSolidInItStopsIt)
{
    Object& object = ground.World.Instantiate(*ground.Resources.Template("LevelObjects/Hazards/BreakableBlock"));
    object.SetPosition({0, 0, 8});
    FirstPersonMover& smith = ground.Spawn({0, 0, 0}, 0, hammer);
    ground.Strike(smith);
    ground.RunFor(1.5);
    EXPECT_TRUE(object.Find<LevelEditorDestructibleBlock>()->IsDestroyed());
}

TEST_F(BlowsTest, ABladeCutsAControlRodFromEverySide)
{
    for (const AttackDirection direction : {AttackDirection::Left, AttackDirection::Right, AttackDirection::Forward})
        for (int side = 0; side < 4; ++side)
            for (const float distance : {2.5f, 3.5f, 4.5f})
            {
                Object& rod = ground.World.Instantiate(*ground.Resources.Template("LevelObjects/Hazards/ControlRod"));
                const Vector3 away =
                    Quaternion::AroundAxis(static_cast<float>(side) * 90, Vector3::Up()) * Vector3(0, 0, distance);
                rod.SetPosition(Vector3(0, 0, 30) + away);
                FirstPersonMover& striker = ground.Spawn({0, 0, 30}, static_cast<float>(side) * 90, sword);
                ground.Strike(striker, direction);
                ground.RunFor(1);
                EXPECT_TRUE(rod.Find<LevelEditorDestructibleBlock>()->IsDestroyed())
                    << EnumName(direction) << " " << side << " " << distance;
                striker.Self().DestroyNow();
                rod.DestroyNow();
            }
}

TEST_F(BlowsTest, EveryWeaponBreaksWhatItsBearerLeansOnOrStandsBefore)
{
    using enum AttackDirection;
    const std::pair<const char*, const Arms*> weapons[] = {
        {"sword", &sword}, {"hammer", &hammer}, {"spear", &spear}, {"shield", &shield}, {"two weapons", &twoWeapons}};
    const auto isBroken =
        [&](const std::string& thing, const Arms& arms, AttackDirection direction, float side, float gap)
    {
        Object& object = ground.World.Instantiate(*ground.Resources.Template("LevelObjects/" + thing));
        object.SetPosition({0, 0, 9});
        object.SetEuler({0, side, 0});
        striker = &ground.Spawn({0, 0, 0}, 0, arms);
        for (int i = 0; i < 60; ++i)
        {
            striker->SetUpKeyDown(true);
            ground.Frames();
        }
        striker->Self().SetPosition(striker->Position() - Vector3(0, 0, gap));
        strike(direction, 1.2);
        const bool isDestroyed = object.Find<LevelEditorDestructibleBlock>()->IsDestroyed();
        striker->Self().DestroyNow();
        object.DestroyNow();
        return isDestroyed;
    };
    for (const char* thing : {"Hazards/Fence", "Hazards/CastleGate", "Hazards/BreakableBlock", "Hazards/BreakableCube",
                              "Hazards/Egg", "Hazards/ControlRod", "Props/Stage/Ribbon", "Props/Stage/Gift",
                              "Props/Giants/Vase", "Props/Giants/ChessPawn", "Props/Giants/BowlingPin"})
        for (const auto& [weapon, arms] : weapons)
            for (const AttackDirection direction : {Forward, Left, Right})
                for (const float side : {0.0f, 90.0f})
                    for (const float gap : {0.0f, 1.0f})
                        EXPECT_TRUE(isBroken(thing, *arms, direction, side, gap))
                            << thing << ", " << weapon << ", " << EnumName(direction) << ", " << side << ", " << gap;
}

TEST_F(BlowsTest, ArmourTakesTheBlowAndAHammerFellsItsWearer)
{
    const struct
    {
        Arms Weapons;
        bool Falls, IsStunned;
    } cases[] = {
        {sword, false, false}, {hammer, true, false}, {{{UpgradeType::Hammer}, {UpgradeType::EmpHammer}}, true, true}};
    for (const auto& one : cases)
    {
        SCOPED_TRACE(&one - cases);
        meet(one.Weapons, {}, 4);
        ArmorManager::Instance()->ApplyArmorTo(*target, true);
        const size_t pieces = target->GetArmorPieces().size();
        const Wounds wounds(*target);
        EXPECT_TRUE(strike(AttackDirection::Left).contains("Bounce"));
        EXPECT_EQ(wounds.OfBody(), 0);
        EXPECT_LT(target->GetArmorPieces().size(), pieces);
        EXPECT_EQ(target->HasFallenDown(), one.Falls);
        EXPECT_EQ(target->GetArmorPieces().empty(), one.IsStunned);
        EXPECT_EQ(target->GetState()->IsStunned.Get(), one.IsStunned);
    }
}

TEST_F(BlowsTest, ABladeOfTheLevelThatArmourStopsIsHeardOf)
{
    meet(sword, {}, 4);
    ArmorManager::Instance()->ApplyArmorTo(*target, true);
    DuelGround::WeaponOf(*striker, WeaponType::Sword).MeleeImpactArea->IsEnvironmentBlade = true;
    int times = 0;
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::EnvironmentBladeFailedToCut,
                                                     Callback<>(*striker, [&] { ++times; }));
    strike(AttackDirection::Left);
    EXPECT_EQ(times, 1);
}

TEST_F(BlowsTest, AHammersShockTakesOneMorePieceOfANeighbouringLimb)
{
    using enum MechBodyPartType;
    meet(hammer, {}, 30);
    ArmorManager::Instance()->ApplyArmorTo(*target, true);
    const auto piecesOn = [&](MechBodyPartType type) { return target->GetArmorPiecesShieldingPart(type).size(); };
    std::map<MechBodyPartType, size_t> before;
    for (const ArmorPiece* piece : target->GetArmorPieces())
        ++before[piece->ShieldingBodyPart];
    MeleeImpactArea& head = *DuelGround::WeaponOf(*striker, WeaponType::Hammer).MeleeImpactArea;
    head.SetDamageActive(true);
    for (MechBodyPart* part : target->Self().AllBelow<MechBodyPart>())
        if (part->PartType == LeftLeg && part->IsProtectedByArmor())
            for (Collider* collider : part->Self().AllBelow<Collider>())
                head.OnTriggerEnter(*collider);
    head.OnPhysicsStep();
    std::set<MechBodyPartType> broken;
    for (const auto& [type, pieces] : before)
        if (piecesOn(type) < pieces)
            broken.insert(type);
    EXPECT_TRUE(broken == (std::set{LeftLeg, RightLeg}) || broken == (std::set{LeftLeg, LeftArm}))
        << testing::PrintToString(broken);
}

TEST_F(BlowsTest, ABurningBladeSetsOnFireWhatItCuts)
{
    meet({{UpgradeType::SwordUnlock}, {UpgradeType::FireSword}}, {}, 4);
    strike();
    EXPECT_GT(GlobalFireParticleSystem::Instance()->FireSystem->Count(), 0);
    for (const char* sound : {"FireSwordImpacts", "FireSwordImpactsCrunch", "FireSwordImpactsSecondary"})
        EXPECT_GE(ears.Heard(sound), 1) << sound;
}

TEST_F(BlowsTest, AKickFellsWhoIsInReachOfTheFoot)
{
    for (float distance : {2.8f, 6.5f})
    {
        meet({{UpgradeType::SwordUnlock}, {UpgradeType::KickUnlock}}, sword, distance);
        striker->SetSecondAttackKeyDown(true);
        ground.RunFor(0.5);
        EXPECT_EQ(target->HasFallenDown(), distance < 3);
    }
}

/// Returns which voxels the target has left after a swing at this many frames per second.
std::vector<bool> voxelsLeftAt(double rate, const Arms& arms, AttackDirection direction)
{
    /// Replays the keys tick by tick, because a frame can have no ticks or several.
    struct Keys : Component
    {
        FirstPersonMover* Robot = nullptr;
        float Aside = 0;
        int Tick = 0;
        std::vector<MechBodyPart*> Parts;
        std::vector<bool> Left;

        void OnPhysicsStep() override
        {
            ++Tick;
            Robot->SetHorizontalMovement(Tick < 8 ? Aside : 0);
            Robot->SetVerticalMovement(Tick >= 8 && Tick < 12 ? 1 : 0);
            Robot->SetAttackKeyDown(Tick == 3);
            if (Tick != 45)
                return;
            for (const MechBodyPart* part : Parts)
                for (const Voxel& voxel : part->GetCurrentFrame()->Voxels)
                    Left.push_back(IsLive(voxel));
        }
    };
    DuelGround ground;
    const FirstPersonMover& target = ground.Place({0, 0, 4.2f}, 170, {});
    FirstPersonMover& striker = ground.Spawn({}, 0, arms);
    Keys& keys = ground.AddManager<Keys>();
    keys.Robot = &striker;
    keys.Aside = direction == AttackDirection::Left ? 1.0f : direction == AttackDirection::Right ? -1.0f : 0;
    keys.Parts = target.Self().AllBelow<MechBodyPart>();
    const Wounds wounds(target);
    while (keys.Left.empty())
        ground.Frame(1 / rate);
    EXPECT_GT(wounds.OfBody(), 0);
    return keys.Left;
}

TEST(RecordedSwingTest, TakesTheSameVoxelsAtAnyRateOfFrames)
{
    for (const auto& [arms, direction] : {std::pair{&sword, AttackDirection::Forward},
                                          {&sword, AttackDirection::Left},
                                          {&spear, AttackDirection::Forward}})
    {
        const std::vector<bool> usual = voxelsLeftAt(60, *arms, direction);
        for (double rate : {30.0, 144.0})
            EXPECT_TRUE(voxelsLeftAt(rate, *arms, direction) == usual) << rate << " " << static_cast<int>(direction);
    }
}
} // namespace

} // namespace tarnwick
