#include "ai/AIManager.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "ai/WeaponAITuningManager.h"
#include "ai/paths/AIPathfindingLink.h"
#include "ai/paths/PathfindingManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/navigation/NavigationMesh.h"
#include "flow/GameFlowManager.h"
#include "flow/LevelHazard.h"
#include "flow/records/MetagameProgressManager.h"
#include "robot/model/CharacterModel.h"
#include "tests/ai/SparringTest.h"
#include "tests/support/game/GameApp.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
class FightersTest : public SparringTest
{
protected:
    /// A first-rank swordsman who never strikes.
    AISwordsmanController& walker(const Vector3& position)
    {
        auto& ai = *ring.Spawn(EnemyType::Swordsman1, position).Find<AISwordsmanController>();
        ai.MaxRangeToAttack = 0;
        return ai;
    }
    float gap(const Component& robot) const { return Distance(robot.Position(), ring.Player->Position()); }
    void movePlayer(const Vector3& position) { ring.Player->Self().SetPosition(position); }
    void usePaths()
    {
        GameFlowManager::Instance()->SetGameMode(GameMode::Story);
        MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P5_DestroyedAlphaCentauri);
        NavigationMesh& mesh = PathfindingManager::Instance()->GetMesh();
        mesh.ForcedBounds = Bounds::Around({}, {100, 40, 100});
        for (Routine scan = mesh.Scan(); scan.Advance();)
            ;
    }
};

TEST_F(FightersTest, TheFirstRankKillsAPlayerWhoStandsStill)
{
    ring.Spawn(EnemyType::Swordsman1, {10, 0, 25});
    EXPECT_TRUE(ring.RunUntil([&] { return !ring.Player->IsAlive(); }, 15));
}

TEST_F(FightersTest, NeitherAWallNorABladeAtRestSavesWhoStandsStill)
{
    // The second number places a wall in front of the player, behind them, or nowhere.
    const std::pair<EnemyType, float> cases[] = {{EnemyType::Swordsman1, 0.0f},
                                                 {EnemyType::Swordsman1, 1.05f},
                                                 {EnemyType::Swordsman1, -1.05f},
                                                 {EnemyType::Spear1, 0.0f},
                                                 {EnemyType::ArmorBot, 1.05f}};
    for (const auto& [type, wall] : cases)
        for (const float side : {-25.0f, 0.0f, 25.0f})
        {
            SparringFloor room;
            if (wall != 0)
                room.Block({0, 6, wall + Sign(wall)}, {80, 12, 2});
            room.Spawn(type, {side, 0, side != 0 ? 0.0f : wall < 0 ? 13.0f : -13.0f});
            EXPECT_TRUE(room.RunUntil([&] { return !room.Player->IsAlive(); }, 15))
                << static_cast<int>(type) << " " << wall << " " << side;
        }
}

TEST_F(FightersTest, NobodyIsSafeOnAHayBale)
{
    using enum EnemyType;
    for (const EnemyType type : {Swordsman1, Hammer1, Spear1, KickBot})
        for (const float side : {-12.0f, 3.0f, 20.0f})
        {
            SparringFloor yard;
            yard.World.Instantiate(*yard.Resources.Template("LevelObjects/Props/Cargo/HayBale"));
            yard.Frames(2);
            yard.Player->Self().SetPosition({0, 3.1f, 0});
            yard.Spawn(type, {side, 0, 25});
            EXPECT_TRUE(
                yard.RunUntil([&] { return yard.Player->HasTakenDamage() || yard.Player->IsOnFloorFromKick(); }, 20))
                << static_cast<int>(type) << " " << side;
        }
}

TEST_F(FightersTest, SoDoesALookoutWhoseArrowsAllComeTheSameWay)
{
    ring.Spawn(EnemyType::Bowman1, {0, 0, 14});
    EXPECT_TRUE(ring.RunUntil([&] { return !ring.Player->IsAlive(); }, 150))
        << "they fly through the hole in his chest";
}

TEST_F(FightersTest, NobodyIsSpearedThroughAWall)
{
    ring.Block({0, 6, 2.6f}, {80, 12, 1});
    const FirstPersonMover& robot = ring.Spawn(EnemyType::Spear2, {0, 0, 14});
    EXPECT_FALSE(ring.RunUntil([&] { return ring.Player->HasTakenDamage(); }, 8));
    EXPECT_GT(robot.GetAttackCount(), 2);
}

TEST_F(FightersTest, ALookoutShootsOverHisBattlementButNotThroughAWallThatHisBowIsIn)
{
    const struct
    {
        float Height, Thickness;
        bool IsHit;
    } cases[] = {{10, 0.5f, false}, {10, 5, false}, {3, 1, true}};
    for (const auto& one : cases)
    {
        SparringFloor yard;
        yard.Block({0, one.Height / 2, 12.4f - one.Thickness / 2}, {40, one.Height, one.Thickness});
        yard.Spawn(EnemyType::Bowman1, {0, 0, 14});
        EXPECT_EQ(yard.RunUntil([&] { return yard.Player->HasTakenDamage(); }, 12), one.IsHit)
            << one.Height << " " << one.Thickness;
    }
}

TEST_F(FightersTest, ItTurnsAtOnceButWalksOnlyAfterItsTargetHasComeNear)
{
    AISwordsmanController& ai = walker({0, 0, 14});
    ai.PlayerRangeToStartMove = 10;
    movePlayer({14, 0, 14});
    ring.RunFor(2);
    EXPECT_LT(Distance(ai.Position(), {0, 0, 14}), 0.2f);
    EXPECT_NEAR(YawOf(ai.Forward()), 90, 3);

    movePlayer({8, 0, 14});
    ring.Frames(2);
    movePlayer({25, 0, 14});
    ring.RunFor(4);
    EXPECT_NEAR(gap(ai), ai.RunForwardUntilRange, 0.7f);
}

TEST_F(FightersTest, ItsLegsTakeStepsWhenItFollowsSomebodySlow)
{
    const AISwordsmanController& ai = walker({0, 0, 5});
    Animator& legs = *ai.Find<FirstPersonMover>()->GetCharacterModel()->LegsAnimator;
    int starts = 0;
    for (int tick = 0; tick < 120; ++tick)
    {
        movePlayer({0, 0, -0.05f * tick});
        const bool ran = legs.IsIn("Run");
        ring.Frames();
        starts += !ran && legs.IsIn("Run");
    }
    EXPECT_EQ(starts, 1);
}

TEST_F(FightersTest, ItsStepsDoNotRattleWhenItStrikesAtSomebodyWhoWalksAway)
{
    ring.Types.Add<Ears>();
    Ears& ears = ring.World.Create("Ears").Add<Ears>();
    ring.Spawn(EnemyType::Spear2, {0, 0, 8});
    ring.Player->MakeImmuneToDamage();
    constexpr int seconds = 10;
    for (int tick = 0; tick < 60 * seconds; ++tick)
    {
        movePlayer({0, 0, -0.05f * tick});
        ring.Frames();
    }
    EXPECT_LT(ears.Heard("FootstepRobot"), 5 * seconds);
}

TEST_F(FightersTest, ThoseWhoComeTogetherMakeRoomForOneAnother)
{
    for (const bool keepApart : {false, true})
    {
        AISwordsmanController &left = walker({-1.2f, 0, 40}), &right = walker({1.2f, 0, 40});
        if (!keepApart)
            left.KeepDistanceFromAllies = right.KeepDistanceFromAllies = -1;
        ring.RunFor(1.5);
        EXPECT_EQ(Distance(left.Position(), right.Position()) > 4, keepApart);
        left.Self().DestroyNow();
        right.Self().DestroyNow();
    }
}

TEST_F(FightersTest, KickedOverItGetsUpOnlyTheWayItMay)
{
    AISwordsmanController& ai = walker({0, 0, 30});
    FirstPersonMover& robot = *ai.Find<FirstPersonMover>();
    ai.GetUpForward = ai.GetUpBack = ai.GetUpLeft = ai.GetUpRight = false;
    ai.AllowMovingTowardsPlayer = false;
    ring.Frames(5);
    robot.SendFalling({0, 0, 1}, 1, 0.2f, 0.3f, nullptr);
    ring.RunFor(3);
    EXPECT_TRUE(robot.HasFallenDown());
    ai.GetUpLeft = true;
    EXPECT_TRUE(ring.RunUntil([&] { return !robot.HasFallenDown(); }, 3));
}

TEST_F(FightersTest, AKickerWalksRoundItsFallenOpponentToHaveTheHazardBehindHim)
{
    Object& hazard = ring.World.Create("Saw");
    hazard.SetPosition({-40, 0, 0});
    hazard.Add<LevelHazard>();
    FirstPersonMover& kicker = ring.Spawn(EnemyType::KickBot, {0, 0, 8});
    ring.Player->KickedTimeToStayDown = 10;
    ASSERT_TRUE(ring.RunUntil([&] { return ring.Player->IsOnFloorFromKick(); }));
    const AIRoute& route = kicker.Find<AISwordsmanController>()->GetRoute();
    ASSERT_TRUE(ring.RunUntil([&] { return route.IsWaitingOnPlayerToGetUp(); }, 5));
    EXPECT_LT(AngleBetween(ring.Player->Position() - kicker.Position(), hazard.Position() - ring.Player->Position()),
              35);
    ASSERT_TRUE(ring.RunUntil([&] { return !kicker.IsKicking(); }, 1)); // the kick that knocked the player down
    EXPECT_FALSE(ring.RunUntil([&] { return kicker.IsKicking(); }, 3)) << "nobody is kicked while he is down";
}

TEST_F(FightersTest, AChargeRunsPastAndEndsAndSoDoesOneThatLosesItsTarget)
{
    FirstPersonMover& robot = ring.Spawn(EnemyType::KickBot2, {0, 0, 30});
    auto& ai = *robot.Find<AISwordsmanController>();
    ai.AllowStrafing = ai.DriveByUsesKick = false;
    ai.MaxRangeToKick = 0;
    ai.DriveByDistanceFromPlayer = 4;
    ai.DriveByDistanceToDisengage = 6;
    ai.DriveByTimeToRunAfterPassingPlayer = 0.7f;
    ai.WaitBetweenDriveBys = {0.5f, 0.5f};
    ai.SetEnabled(false);
    ai.SetEnabled(true);
    ASSERT_TRUE(ring.RunUntil([&] { return robot.IsJetpackEngaged(); }, 1));
    ASSERT_TRUE(ring.RunUntil([&] { return !robot.IsJetpackEngaged(); }, 4));
    EXPECT_LT(robot.Position().Z, -3);

    ASSERT_TRUE(ring.RunUntil([&] { return robot.IsJetpackEngaged(); }, 2));
    ai.PlayerRangeToStartMove = 0.1f;
    EXPECT_TRUE(ring.RunUntil([&] { return !robot.IsJetpackEngaged(); }, 1));
}

TEST_F(FightersTest, AChargeEndsAtAnObstacle)
{
    ring.Block({0, 15, 8}, {100, 30, 2});
    FirstPersonMover& robot = ring.Spawn(EnemyType::KickBot2, {0, 0, 25});
    auto& ai = *robot.Find<AISwordsmanController>();
    ai.AllowStrafing = false;
    ai.WaitBetweenDriveBys = {0.5f, 0.5f};
    ai.SetEnabled(false);
    ai.SetEnabled(true);
    ASSERT_TRUE(ring.RunUntil([&] { return robot.IsJetpackEngaged(); }, 1));
    EXPECT_TRUE(ring.RunUntil([&] { return !robot.IsJetpackEngaged(); }, 4));
}

TEST_F(FightersTest, ItDashesOnlyIntoStrokesFromAfar)
{
    ring.Player->MakeImmuneToDamage();
    for (const float distance : {5.0f, 12.0f})
    {
        FirstPersonMover& robot = ring.Spawn(EnemyType::JetpackSpear1, {0, 0, distance});
        ASSERT_TRUE(ring.RunUntil([&] { return robot.GetAttackCount() > 0; }));
        ring.Frames(3);
        EXPECT_EQ(robot.IsJetpackEngaged(), distance > 10);
        robot.Self().DestroyNow();
    }
}

TEST_F(FightersTest, ItTakesTheHammerWhenNearAndItsOwnWeaponWhenSwitchedOff)
{
    AISwordsmanController& ai = walker({0, 0, 20});
    FirstPersonMover& robot = *ai.Find<FirstPersonMover>();
    robot.Find<PreconfiguredUpgradeCollection>()->Upgrades.push_back({UpgradeType::Hammer});
    ai.AllowSwitchingWeapons = true;
    ai.RangeToSwitchToSwords = 12;
    ring.Frames(10);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Sword);
    EXPECT_TRUE(ring.RunUntil([&] { return robot.GetEquippedWeaponType() == WeaponType::Hammer; }, 3));
    EXPECT_NEAR(gap(ai), 11.6f, 0.6f);
    ai.SetEnabled(false);
    ring.RunFor(0.5);
    EXPECT_EQ(robot.GetEquippedWeaponType(), WeaponType::Sword);
    EXPECT_FALSE(robot.IsAnyMovementKeyDown());
}

TEST_F(FightersTest, OnlyRobotsWithAPlayersUpgradesAreTunedToTheirWeapon)
{
    AISwordsmanController& enemy = walker({0, 0, 20});
    AISwordsmanController& ally = *ring.Player->Find<AISwordsmanController>();
    ally.SetEnabled(true);
    ring.Frames(2);
    for (AISwordsmanController* ai : {&enemy, &ally})
    {
        ai->Find<FirstPersonMover>()->SetEquippedWeaponType(WeaponType::None, false);
        ai->MaxRangeToAttack = 0;
        ai->Find<FirstPersonMover>()->SetEquippedWeaponType(WeaponType::Sword, false);
    }
    EXPECT_EQ(enemy.MaxRangeToAttack, 0);
    EXPECT_EQ(ally.MaxRangeToAttack, WeaponAITuningManager::Instance()->SwordAITuning.MaxRangeToAttack);
}

TEST_F(FightersTest, AnAllyFollowsThePlayerFightsWhoIsNearAndGoesWhereItIsSent)
{
    AISwordsmanController& ally = walker({-15, 0, 0});
    ally.Find<Character>()->IsPlayerTeam = true;
    ally.MaxEnemyTargetDistance = 10;
    FirstPersonMover& dummy = ring.Spawn(EnemyType::PlayerDummy, {20, 0, 0});
    ring.RunFor(2.5);
    EXPECT_EQ(ally.GetTargetAllyCharacter(), ring.Player);
    EXPECT_NEAR(gap(ally), ally.AllyFollowDistance, 1);

    dummy.Self().SetPosition({-5, 0, 8});
    ring.RunFor(2.1);
    EXPECT_EQ(ally.GetTargetOpponentCharacter(), &dummy);
    EXPECT_EQ(AIManager::Instance()->GetNumEnemiesTargetingCharacter(dummy), 1);

    Object& exit = ring.World.Create("Exit");
    exit.SetPosition({-15, 0, -5});
    AIManager::Instance()->SetPlayerTeamOverrideMoveTarget(&exit);
    EXPECT_TRUE(ring.RunUntil([&] { return Distance(ally.Position(), exit.Position()) < 3.2f; }, 6));
    EXPECT_EQ(AIManager::Instance()->GetNumEnemiesTargetingCharacter(dummy), 0);

    AIManager::Instance()->SetPlayerTeamOverrideMoveTarget(nullptr);
    dummy.Self().SetPosition({50, 0, 0});
    ring.RunFor(2.1);
    EXPECT_EQ(ally.GetTargetAllyCharacter(), ring.Player);
    movePlayer({0, -30, 40}); // to the rooms below
    ring.RunFor(2.1);
    EXPECT_FALSE(ally.GetTargetAllyCharacter()) << "it would jump down the lift's shaft";
    EXPECT_FALSE(ally.Find<Character>()->IsAnyMovementKeyDown());
}

TEST_F(FightersTest, AnAllyDoesNotStrikeThroughThePlayer)
{
    ring.Chance.Seed(1); // now and then, it steps aside first, and its blade grazes the player
    FirstPersonMover& ally = ring.Spawn(EnemyType::Swordsman3, {0, 0, -2.5f});
    ally.IsPlayerTeam = true;
    ring.Spawn(EnemyType::PlayerDummy, {0, 0, 2.5f});
    ring.RunFor(5);
    EXPECT_FALSE(ring.Player->HasTakenDamage());
    movePlayer(ally.Position() - ally.Forward() * 4);
    EXPECT_TRUE(ring.RunUntil([&] { return ally.GetAttackCount() > 0; }, 3));
}

TEST_F(FightersTest, AnAllyDoesNotShootThroughThePlayer)
{
    FirstPersonMover& ally = ring.Spawn(EnemyType::Bowman2_Stationary, {0, 0, -12});
    ally.IsPlayerTeam = true;
    const FirstPersonMover& dummy = ring.Spawn(EnemyType::PlayerDummy, {0, 0, 8});
    const auto draws = [&] { return ally.IsArrowNocked(); };
    EXPECT_FALSE(ring.RunUntil(draws, 6));

    movePlayer({8, 0, 0});
    ASSERT_TRUE(ring.RunUntil(draws, 6));
    movePlayer({});
    ring.RunFor(0.1);
    EXPECT_FALSE(draws()) << "it lowers the bow";
    ring.RunFor(2);
    EXPECT_FALSE(ring.Player->HasTakenDamage());

    movePlayer({8, 0, 0});
    EXPECT_TRUE(ring.RunUntil([&] { return dummy.HasTakenDamage(); }, 8));
}

TEST_F(FightersTest, OverridesDecideWhomAnEnemyGoesFor)
{
    FirstPersonMover& decoy = ring.Spawn(EnemyType::PlayerDummy, {});
    decoy.IsPlayerTeam = true;
    const struct
    {
        bool Player, Ally;
        float DecoyAt;
        Character* Target;
    } cases[] = {{false, false, 20, &decoy},
                 {true, false, 20, ring.Player},
                 {false, false, -20, ring.Player},
                 {true, true, -20, &decoy}};
    for (const auto& one : cases)
    {
        decoy.Self().SetPosition({0, 0, one.DecoyAt});
        AISwordsmanController& ai = walker({0, 0, 30});
        ai.SetTargetOverrides(one.Player, one.Ally);
        ring.Frames(2);
        EXPECT_EQ(ai.GetTargetOpponentCharacter(), one.Target) << one.Player << one.Ally << one.DecoyAt;
        ai.Self().DestroyNow();
    }
}

TEST_F(FightersTest, WhereTheModeUsesPathsItGoesRoundAWall)
{
    ring.Block({0, 4, 10}, {30, 8, 2});
    AISwordsmanController& ai = walker({0, 0, 20});
    EXPECT_FALSE(ring.RunUntil([&] { return gap(ai) < 5; }, 4)) << "elsewhere it walks straight";
    usePaths();
    EXPECT_TRUE(ring.RunUntil([&] { return gap(ai) < 5; }, 10));
}

TEST_F(FightersTest, AndDownALink)
{
    // A roof with a parapet on the player's side, and a link that leads off its side.
    ring.Block({0, 3, 30}, {20, 6, 20});
    ring.Block({0, 9, 21}, {20, 6, 2});
    Object& link = ring.World.Instantiate(*ring.Resources.Template("LevelObjects/Triggers/AIPathfindingLink"),
                                          Placement({8, 6, 32}));
    auto& settings = *link.Find<AIPathfindingLink>();
    settings.EndX = 9, settings.EndY = -6, settings.EndZ = 0;
    ring.Frames();
    usePaths();
    AISwordsmanController& ai = walker({-4, 6, 30});
    EXPECT_TRUE(ring.RunUntil([&] { return ai.GetRoute().GetForceNextNodeTarget() == settings.EndNode.Get(); }, 4));
    EXPECT_TRUE(ring.RunUntil([&] { return gap(ai) < 5; }, 10));
}

TEST_F(FightersTest, AScanThatIsAskedForDuringAnotherFollowsIt)
{
    PathfindingManager& paths = *PathfindingManager::Instance();
    NavigationMesh& mesh = paths.GetMesh();
    const Bounds large = Bounds::Around({}, {100, 40, 100});
    mesh.ForcedBounds = large;
    DispatchEvent(GlobalEvents::SectionMadeVisible);
    ring.Frames(2);
    EXPECT_EQ(mesh.ForcedBounds, large) << "nobody follows paths in this mode";

    mesh.Start(mesh.Scan());
    paths.Start(paths.RefreshMesh());
    ring.Frames(5);
    EXPECT_EQ(mesh.ForcedBounds, large);
    ring.RunFor(1);
    EXPECT_NEAR(mesh.ForcedBounds.Size().X, 1 + mesh.WalkableHeight, 0.01f) << "the box of a level without objects";
}
} // namespace

} // namespace tarnwick
