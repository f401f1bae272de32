#include "core/input/InputManager.h"
#include "engine/base/Text.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "robot/character/PlayerInputController.h"
#include "tests/robot/character/PlayerTest.h"
#include "tests/support/game/MenusApp.h"
#include "ui/mobile/MobileCtrLib.h"
#include "upgrades/Ability.h"
#include "upgrades/UpgradeCollection.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
struct PlayerInputTest : PlayerTest
{
    const Vector2 Stick{184, 544}, Free{700, 250};

    /// Returns how far the robot moves in half a second, relative to the direction it faces.
    Vector3 walk()
    {
        const Vector3 start = Robot->Position();
        App.RunFor(0.5);
        return Robot->Self().DirectionToLocal(Robot->Position() - start);
    }
    /// Returns how many degrees it turns until the next frame.
    float turn()
    {
        const float before = Yaw();
        App.Frames();
        return DeltaAngle(before, Yaw());
    }
};
} // namespace

TEST_F(PlayerInputTest, EveryDeviceWalksJumpsAndTurns)
{
    const struct
    {
        const char* Name;
        std::function<void()> Push, LetGo, Jump, Look;
    } devices[] = {
        {"keyboard and mouse", [&] { App.Hold(Key::D); }, [&] { App.Release(Key::D); }, [&] { App.Press(Key::Space); },
         [&] {
             App.Get<Input>().MoveMouseBy({60, 0});
         }},
        {"controller", [&] { App.SetPad(PadElement::LeftX, 1); },
         [&] { App.SetPad(PadElement::LeftX, 0), App.SetPad(PadElement::RightX, 0); },
         [&] { App.SetPad(PadElement::South, 1), App.SetPad(PadElement::South, 0); },
         [&] { App.SetPad(PadElement::RightX, 1); }},
        {"fingers",
         [&]
         {
             App.Touch(0, Stick);
             App.Frames();
             App.Touch(0, Stick + Vector2(60, 0));
         },
         [&] { App.Lift(0); },
         [&] {
             App.Touch(1, {1004, 514}), App.Lift(1);
         },
         [&]
         {
             App.Touch(2, Free);
             App.Frames();
             App.Touch(2, Free + Vector2(40, 0));
         }},
    };
    for (const auto& device : devices)
    {
        Place({0, 0, -30}, 0);
        device.Push();
        App.Frames(); // takes effect in the tick of this same frame
        EXPECT_GT(Robot->Position().X, 0) << device.Name;
        const Vector3 way = walk();
        EXPECT_GT(way.X, 2.6f) << device.Name;
        EXPECT_NEAR(way.Z, 0, 0.1f) << device.Name;
        device.LetGo();
        App.Frames(3);
        EXPECT_NEAR(walk().Length(), 0, 0.01f) << device.Name;
        device.Jump();
        EXPECT_TRUE(App.RunUntil([&] { return Robot->Position().Y > 1.25f; }, 1)) << device.Name;
        EXPECT_TRUE(App.RunUntil([&] { return Robot->Position().Y < 0.01f; }, 2)) << device.Name;
        device.Look();
        EXPECT_GT(turn(), 0.5f) << device.Name; // in the very next frame
        device.LetGo();
        App.Frames(3);
        EXPECT_NEAR(turn(), 0, 0.001f) << device.Name;
    }
}

TEST_F(PlayerInputTest, EveryDeviceKicksDashesChangesWeaponsAndUsesAnAbility)
{
    struct Knack : Ability
    {
        int Uses = 0;
        void TryActivateAbility(int) override { ++Uses; }
    };
    App.Types.Add<Knack>();
    dynamic_cast<AbilityUpgrade&>(*UpgradeManager::Instance()->GetUpgrade(UpgradeType::FlameBreath, 1))
        .AbilityTemplate = App.World.CreateTemplate("Knack").Add<Knack>();
    for (UpgradeType type : {UpgradeType::KickUnlock, UpgradeType::Dash, UpgradeType::Hammer, UpgradeType::FlameBreath})
        Robot->Find<UpgradeCollection>()->AddUpgradeIfMissing(type, 1);
    Robot->RefreshUpgrades();
    const Knack& knack = *Robot->GetAbility<Knack>();

    using Button = std::function<void(bool isDown)>;
    auto key = [&](Key key) -> Button { return [&, key](bool isDown) { App.Get<Input>().SetKey(key, isDown); }; };
    auto pad = [&](PadElement element) -> Button { return [&, element](bool isDown) { App.SetPad(element, isDown); }; };
    auto finger = [&](Vector2 place) -> Button
    { return [&, place](bool isDown) { isDown ? App.Touch(1, place) : App.Lift(1); }; };
    const struct
    {
        const char* Name;
        Button Strike, Kick, Dash, Weapon, Ability;
    } devices[] = {
        {"keyboard and mouse", [&](bool isDown) { App.Get<Input>().SetMouseButton(0, isDown); },
         [&](bool isDown) { App.Get<Input>().SetMouseButton(1, isDown); }, key(Key::LeftShift), key(Key::R),
         key(Key::Q)},
        {"controller", pad(PadElement::RightTrigger), pad(PadElement::LeftTrigger), pad(PadElement::East),
         pad(PadElement::North), pad(PadElement::RightShoulder)},
        {"fingers", finger({1142, 586}), finger({998, 636}), finger({184, 348}), finger({1218, 440}),
         finger({1108, 434})},
    };
    for (const auto& device : devices)
        for (const auto& [frames, rate] : {std::pair(4, 60), {1, 60}, {1, 20}, {0, 20}})
        {
            SCOPED_TRACE(Format("{0}, held for {1} frames at {2} a second", device.Name, frames, rate));
            App.Time.FixedFrame = 1 / static_cast<float>(rate);
            const auto tap = [&, frames = frames](const Button& button)
            { button(true), App.Frames(frames), button(false), App.Frames(2); };
            Place({0, 0, -40}, 0);
            Robot->MaxOutCurrentEnergy();
            const int strikes = Robot->GetAttackCount();
            tap(device.Strike);
            EXPECT_GT(Robot->GetAttackCount(), strikes);
            App.RunFor(1.5);
            tap(device.Kick);
            EXPECT_TRUE(Robot->IsKicking());
            App.RunFor(0.7);
            Place({0, 0, -40}, 0);
            Robot->MaxOutCurrentEnergy();
            tap(device.Dash);
            App.RunFor(0.4);
            EXPECT_GT(Robot->Position().Z, -32);
            App.RunFor(1);
            const WeaponType weapon = Robot->GetEquippedWeaponType();
            tap(device.Weapon);
            EXPECT_NE(Robot->GetEquippedWeaponType(), weapon);
            const int uses = knack.Uses;
            tap(device.Ability);
            EXPECT_EQ(knack.Uses, uses + 1);
        }
}

TEST_F(PlayerInputTest, SlowFramesNeitherLoseNorPileUpAnything)
{
    auto swipe = [&](float frame)
    {
        App.Time.FixedFrame = frame;
        const float before = Yaw();
        App.Touch(0, Free);
        App.Frames();
        for (float x : {20.0f, 60.0f, 100.0f})
        {
            App.Touch(0, Free + Vector2(x, 0));
            App.Frames();
        }
        App.Lift(0);
        App.Frames(4);
        return DeltaAngle(before, Yaw());
    };
    const float turned = swipe(1 / 60.0f);
    EXPECT_NEAR(turned, 30, 0.1f);
    for (float frame : {1 / 144.0f, 1 / 30.0f, 0.2f})
        EXPECT_NEAR(swipe(frame), turned, 0.1f) << frame;

    // The stick is released in the frame in which the finger leaves, however long that frame was.
    App.Touch(1, Stick);
    App.Frames();
    App.Touch(1, Stick + Vector2(0, -60));
    App.Frames(3);
    EXPECT_GT(Velocity().Z, 5.2f);
    App.Lift(1);
    App.Frames(2);
    EXPECT_NEAR(Velocity().Z, 0, 0.01f);

    // A controller's stick turns the view at the same speed at any frame rate.
    App.SetPad(PadElement::RightX, 1);
    float fast = 0, slow = 0;
    App.Time.FixedFrame = 1 / 60.0f;
    App.Frames(2);
    for (int i = 0; i < 30; ++i)
        fast += turn();
    App.Time.FixedFrame = 1 / 20.0f;
    App.Frames(2);
    for (int i = 0; i < 10; ++i)
        slow += turn();
    EXPECT_GT(fast, 45);
    EXPECT_NEAR(slow, fast, fast * 0.05f);

    // A long frame neither makes the view jump nor stops the legs.
    App.SetPad(PadElement::LeftY, 1);
    App.Time.FixedFrame = 0.5f;
    App.Frames(3);
    EXPECT_LT(std::abs(turn()), fast / 4);
    EXPECT_GT(Velocity().Length(), 5.2f);
}

TEST_F(PlayerInputTest, AQuickSwipeTurnsTheViewAsFarAsASlowOne)
{
    constexpr float reportsASecond = 120, way = 100;
    for (const float rate : {60.0f, 30.0f, 20.0f, 12.0f})
        for (const float seconds : {0.03f, 0.06f, 0.12f, 0.5f})
        {
            App.Time.FixedFrame = 1 / rate;
            const float before = Yaw();
            App.Touch(0, Free);
            float nextFrame = 0.003f; // the finger comes down at any moment of a frame
            for (float time = 0; time < seconds; time += 1 / reportsASecond)
            {
                App.Touch(0, Free + Vector2(way * time / seconds, 0));
                for (; nextFrame <= time; nextFrame += 1 / rate)
                    App.Frames();
            }
            App.Touch(0, Free + Vector2(way, 0));
            App.Lift(0);
            App.Frames(5);
            EXPECT_NEAR(DeltaAngle(before, Yaw()), 30, 1) << seconds << " s at " << rate << " frames a second";
        }
}

TEST_F(PlayerInputTest, TheLaserTurnsAsFastInLongFrames)
{
    for (const auto& [upgrade, level] : {std::pair(UpgradeType::EnergyCapacity, 3), {UpgradeType::EnergyLaser, 1}})
        Robot->Find<UpgradeCollection>()->AddUpgradeIfMissing(upgrade, level);
    Robot->RefreshUpgrades();
    const auto turnedAt = [&](float rate)
    {
        App.Time.FixedFrame = 1 / rate;
        Place({0, 0, -40}, 0);
        Robot->MaxOutCurrentEnergy();
        App.Press(Key::Q);
        EXPECT_TRUE(App.RunUntil([&] { return Robot->IsUsingAbility(UpgradeType::EnergyLaser); }, 1));
        const float before = Yaw();
        for (int i = 0; i < static_cast<int>(rate); ++i)
            App.Get<Input>().MoveMouseBy({3000 / rate, 0}), App.Frames();
        const float turned = DeltaAngle(before, Yaw());
        App.RunUntil([&] { return !Robot->IsUsingAnyAbility(); });
        return turned;
    };
    const float usual = turnedAt(60);
    EXPECT_GT(usual, 5);
    for (const float rate : {30.0f, 20.0f})
        EXPECT_NEAR(turnedAt(rate), usual, usual * 0.1f) << rate;
}

TEST_F(PlayerInputTest, InLongFramesRobotsStrikeWhereTheirPlayersLookNow)
{
    struct Witness : Component
    {
        float YawInTick = 0;
        void OnPhysicsStep() override { YawInTick = Self().Parent()->Euler().Y; }
    };
    App.Types.Add<Witness>();
    const Witness& witness = App.World.Create("Witness", &Robot->Self()).Add<Witness>();
    App.Get<Input>().MoveMouseBy({10, 0}); // from now on, the player uses the mouse
    App.Frames(2);
    for (const float rate : {30.0f, 20.0f})
    {
        App.Time.FixedFrame = 1 / rate;
        Place({0, 0, -40}, 0);
        App.Get<Input>().MoveMouseBy({200, 0});
        App.Hold(Key::Q);
        App.Frames();
        EXPECT_NEAR(witness.YawInTick, 30, 0.1f) << rate;
        EXPECT_TRUE(Robot->IsUseAbilityButtonHeld()) << rate; // otherwise, the later ticks would see a release
        App.Release(Key::Q);
    }
}

TEST_F(PlayerInputTest, WhoeverStopsHammeringSoonStopsStriking)
{
    const Vector2 attack = MenusApp::MiddleOf(*MobileCtrLib::Instance()->Self().FindNamed("Attack"));
    const struct
    {
        const char* Name;
        std::function<void()> Press;
    } devices[] = {{"finger", [&] { App.Touch(1, attack), App.Lift(1); }},
                   {"mouse", [&] { App.HoldMouse(), App.ReleaseMouse(); }}};
    for (const auto& device : devices)
    {
        App.Time.FixedFrame = 1 / 12.0f;
        const int before = Robot->GetAttackCount();
        for (int frame = 0; frame < 60; ++frame)
        {
            device.Press();
            App.Frames();
        }
        EXPECT_GT(Robot->GetAttackCount(), before + 3) << device.Name;
        App.Frames(6);
        const int after = Robot->GetAttackCount();
        App.Frames(36);
        EXPECT_EQ(Robot->GetAttackCount(), after) << device.Name;
    }
}

TEST_F(PlayerInputTest, AStickAimsFinelyNearItsMiddle)
{
    auto turnAt = [&](float push)
    {
        App.SetPad(PadElement::RightX, push);
        App.Frames(2);
        return turn();
    };
    const float full = turnAt(1), gentle = turnAt(0.3f);
    EXPECT_GT(gentle, 0);
    EXPECT_LT(gentle, full * 0.2f);
}

TEST_F(PlayerInputTest, ThePictureMovesEvenlyAtAnyRateOfFrames)
{
    const Object& eye = Robot->GetPlayerCamera()->Self();
    for (float rate : {30.0f, 45.0f, 60.0f, 144.0f})
    {
        App.Time.FixedFrame = 1 / rate;
        Place({0, 0, -40}, 0);
        App.Hold(Key::D);
        App.Frames(10);
        for (int i = 0; i < 20; ++i)
        {
            const Vector3 before = eye.Drawn().Origin;
            App.Frames();
            ASSERT_NEAR(Distance(eye.Drawn().Origin, before) * rate, Robot->MaxSpeed, 0.05f) << rate << " frame " << i;
        }
        App.Release(Key::D);
        for (int i = 0; i < 20; ++i)
        {
            auto shownYaw = [&] { return YawOf(eye.Drawn().Point(Vector3::Forward()) - eye.Drawn().Origin); };
            const float before = shownYaw();
            App.Get<Input>().MoveMouseBy({10, 0});
            App.Frames();
            ASSERT_NEAR(DeltaAngle(before, shownYaw()), 1.5f, 0.02f) << rate << " frame " << i;
        }
    }
}

TEST_F(PlayerInputTest, WhoeverLeavesTheGameLetsGoOfItsKeys)
{
    auto run = [&]
    {
        App.Hold(Key::W);
        App.Touch(0, Stick);
        App.Frames();
        App.Touch(0, Stick + Vector2(0, -60));
        App.Frames(10);
        EXPECT_GT(Velocity().Z, 5.2f);
    };
    auto stands = [&]
    {
        App.Frames(3);
        return std::abs(Velocity().Z) < 0.01f;
    };
    auto letGo = [&] { App.Release(Key::W), App.Lift(0), App.Frames(2); };

    run();
    App.Get<Input>().Interrupt();
    EXPECT_TRUE(stands());
    letGo();

    run();
    InputManager::Instance()->SetCursorEnabled(true); // opens a menu
    EXPECT_TRUE(stands());
    App.Press(Key::Space);
    App.Frames(2);
    InputManager::Instance()->SetCursorEnabled(false);
    App.Frames(5);
    EXPECT_GT(Velocity().Z, 5.2f); // the player never released the key
    EXPECT_NEAR(Robot->Position().Y, 0, 0.01f);

    const Canvas& layer = *MobileCtrLib::Instance()->CtrUI;
    EXPECT_TRUE(layer.IsEnabled());
    Robot->DisableInput();
    EXPECT_TRUE(stands());
    EXPECT_FALSE(layer.IsEnabled());
    letGo();
    Robot->EnablePlayerInput();
    EXPECT_TRUE(layer.IsEnabled());
}

TEST_F(PlayerInputTest, WaitsHalfASecondForAPlayerWhoHasJustCome)
{
    Object& object = App.World.Create("Newcomer");
    auto& robot = object.Add<Character>();
    object.Add<PlayerInputController>();
    App.Hold(Key::W);
    App.RunFor(0.45);
    EXPECT_FALSE(robot.IsAnyMovementKeyDown());
    App.RunFor(0.1);
    EXPECT_TRUE(robot.IsAnyMovementKeyDown());
    object.DestroyNow();
}

} // namespace tarnwick
