#include "ai/EscortSlotTracker.h"
#include "core/util/NumberUtils.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Stage.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{

/// Records the commands of the robot on its object.
class Recorder : public EntityBehaviour
{
public:
    std::vector<Hold<Command>> Commands;
    void ExecuteCommand(Command& command, bool) override { Commands.emplace_back(command); }
    const FPMoveCommand& Last() const { return Commands.back()->As<FPMoveCommand>(); }
};

class CommandsTest : public testing::Test
{
protected:
    SoloStage stage;
    TestApp& app = stage.Own;

    void TearDown() override { EXPECT_TRUE(app.Errors.empty()) << app.Errors[0]; }
    void frame(double seconds)
    {
        app.Time.FixedFrame = static_cast<float>(seconds);
        app.Frame(seconds);
        app.Time.FixedFrame = step;
    }
    std::pair<FirstPersonMover*, Recorder*> spawn()
    {
        app.Types.Add<Recorder>();
        stage.Template().Self().Add<Recorder>();
        FirstPersonMover& robot = stage.Spawn();
        return {&robot, robot.Find<Recorder>()};
    }
};

TEST_F(CommandsTest, DirectionKeysAreAStick)
{
    auto [robot, recorder] = spawn();
    auto axes = [&, recorder = recorder]
    {
        app.Frames();
        return std::pair(recorder->Last().Input.VerticalMovement.Get(),
                         recorder->Last().Input.HorizontalMovement.Get());
    };
    robot->SetUpKeyDown(true), robot->SetDownKeyDown(true), robot->SetLeftKeyDown(true), robot->SetRightKeyDown(true);
    EXPECT_EQ(axes(), std::pair(1.0f, 1.0f));
    robot->SetUpKeyDown(false), robot->SetRightKeyDown(false);
    EXPECT_EQ(axes(), std::pair(-1.0f, -1.0f));
    robot->SetDownKeyDown(false), robot->SetLeftKeyDown(false);
    EXPECT_EQ(axes(), std::pair(0.0f, 0.0f));
}

TEST_F(CommandsTest, APressIsSeenOnceHoweverFramesFall)
{
    auto [robot, recorder] = spawn();
    robot->SetAttackKeyHeld(true);
    for (double length : {step / 4.0, step / 7.0, step * 3.0, step * 1.5})
    {
        recorder->Commands.clear();
        robot->SetJumpKeyDown(true);
        robot->SetWeapon2ButtonDown(true);
        for (int i = 0; i < 12; ++i)
        {
            robot->SetHorizontalCursorMovement(0.5f);
            frame(length);
        }
        app.Frames(2);
        int jumps = 0, switches = 0;
        float looked = 0;
        for (const Hold<Command>& command : recorder->Commands)
        {
            const auto& input = command->As<FPMoveCommand>().Input;
            jumps += input.Jump, switches += input.Weapon2;
            looked += input.HorizontalCursorMovement;
            EXPECT_TRUE(input.AttackKeyHeld);
        }
        EXPECT_EQ(jumps, 1) << length;
        EXPECT_EQ(switches, 1) << length;
        EXPECT_EQ(looked, 6) << length;
    }
}

TEST_F(CommandsTest, LettingGoOfTheKeysLeavesTheWheelAndTheDirectionKeys)
{
    auto [robot, recorder] = spawn();
    robot->SetUpKeyDown(true);
    robot->SetScrollWheelDelta(3);
    robot->SetJetPackKeyHeld(true);
    robot->SetVerticalCursorMovement(5);
    robot->ResetInputKeys();
    app.Frames();
    const auto& input = recorder->Last().Input;
    EXPECT_EQ(input.VerticalMovement, 0);
    EXPECT_EQ(input.VerticalCursorMovement, 0);
    EXPECT_FALSE(input.JetpackHeld);
    EXPECT_EQ(input.ScrollWheelDelta, 3);
    robot->SetDownKeyDown(false); // the forward key is still held
    app.Frames();
    EXPECT_EQ(recorder->Last().Input.VerticalMovement, 1);
}

TEST_F(CommandsTest, TheDeadAreNeitherMovedNorSentToTheMiddleOfTheWorld)
{
    auto [robot, recorder] = spawn();
    robot->Self().SetPosition({5, 0, 7});
    robot->SetUpKeyDown(true);
    app.Frames();
    int deaths = 0;
    robot->AddDeathListener([&] { ++deaths; });
    robot->Kill(nullptr, DamageSourceType::None, 3);
    robot->Kill(nullptr, DamageSourceType::None, 4);
    EXPECT_EQ(deaths, 1);
    const size_t count = recorder->Commands.size();
    app.Frames(5);
    EXPECT_EQ(recorder->Commands.size(), count);
    FPMoveCommand& late = recorder->Commands.back()->As<FPMoveCommand>();
    late.Result.Position = Vector3();
    robot->ExecuteCommand(late, false);
    EXPECT_EQ(late.Result.Position.Get(), robot->Position());
    EXPECT_EQ(late.Result.Velocity.Get(), Vector3());
}

TEST_F(CommandsTest, LooksWhereItsDriverTurnsIt)
{
    auto [robot, recorder] = spawn();
    robot->SetHorizontalCursorMovement(-30);
    robot->SetVerticalCursorMovement(20);
    app.Frames();
    EXPECT_NEAR(robot->Self().LocalEuler().Y, 330, 0.01f);
    EXPECT_NEAR(robot->GetState()->RotationY, -30, 0.01f);
    EXPECT_NEAR(robot->GetState()->TorsoTiltX, 20, 0.01f);
    struct
    {
        float Look, Tilt;
    } cases[] = {{90, 70}, {-30, 40}, {-130, -60}, {std::nanf(""), -60}};
    for (const auto& one : cases)
    {
        robot->SetVerticalCursorMovement(one.Look);
        app.Frames();
        EXPECT_NEAR(robot->GetState()->TorsoTiltX, one.Tilt, 0.01f) << one.Look;
    }
    robot->SetVerticalAngleTarget(15);
    robot->SetVerticalCursorMovement(50);
    app.Frames();
    EXPECT_NEAR(robot->GetState()->TorsoTiltX, 15, 0.01f);
    robot->ClearVerticalAngleTarget();
    robot->SetEmoteKeyHeld(true); // the stick now controls the menu
    robot->SetHorizontalCursorMovement(50);
    app.Frames();
    EXPECT_NEAR(robot->Self().LocalEuler().Y, 330, 0.01f);
    robot->SetEmoteKeyHeld(false);
    robot->SetResetLookButtonDown(true);
    app.Frames();
    EXPECT_EQ(robot->GetState()->TorsoTiltX, 0);
}

TEST_F(CommandsTest, LegsGoWhereItWalksAndTheChestStaysAhead)
{
    auto [robot, recorder] = spawn();
    const CharacterModel& model = *robot->GetCharacterModel();
    auto legs = [&] { return NumberUtils::ClampMinus180To180(model.Self().LocalEuler().Y); };
    struct
    {
        float Vertical, Horizontal, Legs;
    } cases[] = {{1, 1, 45}, {1, -1, -45}, {0, 1, 60}, {-1, 0, 0}};
    for (const auto& one : cases)
    {
        robot->SetVerticalMovement(one.Vertical), robot->SetHorizontalMovement(one.Horizontal);
        app.Frames(120);
        EXPECT_NEAR(legs(), one.Legs, 1) << one.Vertical << " " << one.Horizontal;
        EXPECT_NEAR(DeltaAngle(model.TorsoTransform->Euler().Y, robot->Self().Euler().Y), 0, 0.1f);
    }
    robot->SetVerticalMovement(0), robot->SetHorizontalMovement(1);
    app.Frames(60);
    robot->SetHorizontalMovement(0);
    app.Frames(2);
    EXPECT_GT(legs(), 30); // the legs turn back slowly
    robot->SetHorizontalMovement(1);
    app.Frames();
    EXPECT_EQ(legs(), 0); // and start again
}

TEST_F(CommandsTest, ThePlayersViewTurnsInEveryFrame)
{
    auto [robot, recorder] = spawn();
    robot->SetToBeMainPlayer();
    EXPECT_TRUE(robot->IsMainPlayer() && robot->IsPlayerCameraActive());
    app.Frames(2);
    for (int i = 1; i <= 12; ++i)
    {
        robot->SetHorizontalCursorMovement(1);
        robot->SetVerticalCursorMovement(0.5f);
        frame(step / 4);
        EXPECT_NEAR(robot->Self().LocalEuler().Y, i, 0.01f);
        EXPECT_NEAR(robot->GetVerticalCameraTilt(), i * 0.5f, 0.01f);
    }
    // what was actually simulated
    EXPECT_NEAR(recorder->Last().Result.RotationY + recorder->Last().Result.RotationX * 2, 24, 3);
    robot->InstantlyOrientTowards(robot->Position() + Vector3(10, 0, 0));
    app.Frames(2);
    EXPECT_NEAR(robot->Self().LocalEuler().Y, 90, 0.01f);
}

TEST_F(CommandsTest, ItsPlayerFindsItFacingWhereOthersTurnedIt)
{
    auto [robot, recorder] = spawn();
    robot->SetToBeMainPlayer();
    app.Frames(2);
    robot->SetToNotBeMainPlayer(true);
    robot->SetHorizontalCursorMovement(70);
    app.Frames(2);
    robot->SetToBeMainPlayer();
    app.Frames(2);
    EXPECT_NEAR(robot->Self().LocalEuler().Y, 70, 0.01f);
}

TEST_F(CommandsTest, WhoSpinsWithAWeaponInADuelIsHeld)
{
    stage.AddWeapons({WeaponType::Sword, WeaponType::Spear});
    stage.GiveUpgrades({{UpgradeType::SwordUnlock}, {UpgradeType::SpearUnlock}});
    FirstPersonMover& robot = stage.Spawn();
    const Object& torso = *robot.GetCharacterModel()->TorsoTransform;
    struct
    {
        GameMode Mode;
        WeaponType Weapon;
        std::vector<float> Turns;
        bool IsHeld;
    } cases[] = {
        {GameMode::MultiplayerDuel, WeaponType::Sword, {-100, -100}, false},
        {GameMode::MultiplayerDuel, WeaponType::Sword, {-100, -130}, true},
        {GameMode::Endless, WeaponType::Sword, {-100, -130}, false},
        {GameMode::MultiplayerDuel, WeaponType::Spear, {-150}, true},
        {GameMode::MultiplayerDuel, WeaponType::Spear, {-20, 10}, true}, // to one side and back
        {GameMode::MultiplayerDuel, WeaponType::Spear, {}, false},       // the next stroke forgets the movement
    };
    for (const auto& one : cases)
    {
        stage.Own.SetMode(one.Mode);
        robot.SetEquippedWeaponType(one.Weapon, false);
        robot.SetAttackKeyDown(true);
        app.Frames();
        for (float turn : one.Turns)
            robot.SetHorizontalCursorMovement(turn), app.Frames();
        app.Frames(2);
        EXPECT_EQ(robot.GetState()->HasRestrictedYRotationForMeleeAttack, one.IsHeld) << &one - cases;
        const float held = torso.Euler().Y;
        if (one.IsHeld)
        {
            robot.Self().SetLocalEuler({0, robot.Self().Euler().Y + 40, 0});
            app.Frames();
            EXPECT_NEAR(DeltaAngle(held, torso.Euler().Y), 0, 0.1f) << &one - cases;
        }
        app.RunFor(1.5);
        EXPECT_NEAR(DeltaAngle(robot.Self().Euler().Y, torso.Euler().Y), 0, 0.1f) << &one - cases;
    }
}

TEST_F(CommandsTest, FourMayEscortItAndTheDeadMakeRoom)
{
    FirstPersonMover& robot = stage.Spawn();
    EXPECT_FALSE(robot.HasEscortSlotOpen());
    robot.CanBeEscorted = true;
    std::vector<FirstPersonMover*> escorts;
    while (robot.HasEscortSlotOpen() && escorts.size() < 9)
    {
        escorts.push_back(&stage.Spawn());
        robot.GetEscortSlotTracker().AddEscortingCharacter(*escorts.back());
    }
    ASSERT_EQ(escorts.size(), 4u);
    escorts[1]->Kill(nullptr, DamageSourceType::None, -1);
    EXPECT_TRUE(robot.HasEscortSlotOpen());
    EXPECT_EQ(robot.GetEscortSlotTracker().GetEscortingCharacterIndex(*escorts[3]), 2);
}

TEST_F(CommandsTest, IsSeenToMoveEvenlyAtAnyFrameRate)
{
    auto [robot, recorder] = spawn();
    robot->SetToBeMainPlayer();
    app.Hold(Key::W);
    app.RunFor(0.6);
    for (double rate : {30.0, 60.0, 75.0, 144.0, 240.0})
    {
        frame(1 / rate);
        frame(1 / rate);
        Vector3 before = robot->Self().Drawn().Origin;
        for (int i = 0; i < 100; ++i)
        {
            robot->SetHorizontalCursorMovement(0.01f); // while the player looks around
            frame(1 / rate);
            const Vector3 now = robot->Self().Drawn().Origin;
            EXPECT_NEAR(Distance(now, before), Stage::Speed / rate, 0.001f) << rate << " frame " << i;
            before = now;
        }
    }
}
} // namespace

} // namespace tarnwick
