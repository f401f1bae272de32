#include "ai/CharacterTracker.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/session/Session.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "robot/body/DamageSerializationManager.h"
#include "robot/character/FirstPersonMover.h"
#include "tests/robot/body/BodyTest.h"
#include "tests/support/game/LevelListOfTest.h"

namespace tarnwick
{

namespace
{
class WoundedRobot : public FirstPersonMover
{
public:
    std::vector<MechBodyPartType> Damaged;
    void SetBodyPartDamaged(MechBodyPartType part) override { Damaged.push_back(part); }
    /// The base class would kill a robot without a weapon.
    void OnBodyPartsDamaged(BaseBodyPart&, std::span<const Ref<BaseBodyPart>>, const Vector3&, int, bool, Character*,
                            DamageSourceType) override
    {
    }
};

struct WoundsTest : testing::Test
{
    struct Body
    {
        WoundedRobot* Robot;
        MechBodyPart *Trunk, *Arm;
    };
    BodyWorld App;
    GameFlowManager& Run = *GameFlowManager::Instance();
    GameDataManager* Runs = GameDataManager::Instance();
    DamageSerializationManager* Wounds = DamageSerializationManager::Instance();

    void SetUp() override
    {
        App.Types.Add<WoundedRobot>();
        Run.SetGameMode(GameMode::Story);
        Runs->SetNumClones(1); // otherwise the run would be lost, since there is no robot with legs
        TheSession().StartSinglePlayer();
        App.Frames(5);
    }
    /// A trunk on a foot, with an arm on top.
    Body build(bool isMainPlayer)
    {
        Object& object = App.World.Create("Robot");
        Body body;
        body.Robot = &object.Add<WoundedRobot>();
        if (isMainPlayer)
            CharacterTracker::Instance()->SetPlayer(body.Robot);
        MechBodyPart& foot = App.Block("Foot", {10, 1, 10}, {0, 0, 0}, &object);
        body.Trunk = &App.Block("Trunk", {10, 10, 10}, {0, 1, 0}, foot.Self().Parent());
        body.Arm = &App.Block("Arm", {10, 3, 10}, {0, 10, 0}, body.Trunk->Self().Parent(), MechBodyPartType::LeftArm);
        App.Connect(*body.Trunk);
        App.Connect(*body.Arm);
        App.Frames(10);
        return body;
    }
    void cut(const Body& body)
    {
        EXPECT_TRUE(BodyWorld::Cut(*body.Trunk, 5.5f));
        App.RunFor(1); // the part that was cut off is gone
    }
    void dispatch(Event<> event) { GlobalEventManager::Instance()->Dispatch(event); }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }
};
} // namespace

TEST_F(WoundsTest, ThePlayerKeepsHisToTheNextLevelAndOverARestart)
{
    const Body before = build(true);
    cut(before);
    Wounds->AddPartDamaged(*before.Robot, before.Arm->GetBodyPartID());
    const int live = BodyWorld::Live(*before.Trunk);
    ASSERT_LT(live, 1000);
    before.Robot->Self().DestroyNow();
    dispatch(GlobalEvents::LevelSpawned);
    App.RunFor(2); // wounds are not saved during a fight
    Runs->Initialize();

    const Body after = build(true);
    Wounds->ApplyDamageTo(*after.Robot);
    EXPECT_EQ(BodyWorld::Live(*after.Trunk), live);
    EXPECT_TRUE(after.Arm->HasParentConnectionBeenSevered());
    EXPECT_FALSE(after.Arm->Self().IsActive());
    EXPECT_EQ(after.Robot->Damaged, std::vector<MechBodyPartType>{MechBodyPartType::LeftArm});

    dispatch(GlobalEvents::CloneActivated);
    EXPECT_TRUE(Runs->GetPlayerBodyPartDamages().empty());
}

TEST_F(WoundsTest, WhoeverMovesIntoAnotherRobotTakesItsWoundsOver)
{
    SpawnEmptyLevel("Level", LevelTags::TransferConsciousnessToKiller);
    const Body enemy = build(false);
    cut(enemy);
    EXPECT_TRUE(Runs->GetPlayerBodyPartDamages().empty());
    Wounds->CopyDamageFromEnemyToPlayerData(*enemy.Robot);
    const Body after = build(true);
    Wounds->ApplyDamageTo(*after.Robot);
    EXPECT_EQ(BodyWorld::Live(*after.Trunk), BodyWorld::Live(*enemy.Trunk));

    // The enemy's wounds are copied only once. Those of others are forgotten with their level.
    Runs->ClearPlayerDamageData();
    Wounds->CopyDamageFromEnemyToPlayerData(*enemy.Robot);
    EXPECT_TRUE(Runs->GetPlayerBodyPartDamages().empty());
    Wounds->AddPartDetachment(*enemy.Robot, enemy.Arm->GetBodyPartID());
    dispatch(GlobalEvents::LevelSpawned);
    Wounds->CopyDamageFromEnemyToPlayerData(*enemy.Robot);
    EXPECT_TRUE(Runs->GetPlayerBodyPartDamages().empty());
}

TEST_F(WoundsTest, SomeAreForgotten)
{
    WoundedRobot& robot = App.World.Create("Robot").Add<WoundedRobot>();
    auto isRemembered = [&] { return Wounds->DamageToCharacterShouldBeSerialized(&robot); };
    EXPECT_FALSE(isRemembered());
    SpawnEmptyLevel("Level", LevelTags::TransferConsciousnessToKiller);
    EXPECT_TRUE(isRemembered());
    SpawnEmptyLevel("Level", LevelTags::None);
    CharacterTracker::Instance()->SetPlayer(&robot);
    EXPECT_TRUE(isRemembered());
    Runs->SetNumClones(0);
    EXPECT_FALSE(isRemembered());
    Runs->SetNumClones(1);
    Run.SetGameMode(GameMode::BattleRoyale);
    EXPECT_FALSE(isRemembered());
    Run.SetGameMode(GameMode::Story);
    EXPECT_TRUE(isRemembered());
    robot.Kill(nullptr, DamageSourceType::None, -1);
    EXPECT_FALSE(isRemembered());
    EXPECT_FALSE(Wounds->DamageToCharacterShouldBeSerialized(nullptr));
}

} // namespace tarnwick
