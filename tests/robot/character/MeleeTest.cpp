#include "engine/session/Session.h"
#include "robot/body/MechBodyPart.h"
#include "robot/character/AttackDirection.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/PlayerTest.h"

namespace tarnwick
{

namespace
{
struct MeleeTest : PlayerTest
{
    void click()
    {
        App.HoldMouse();
        App.Frames();
        App.ReleaseMouse();
    }
    std::string stroke() const
    {
        const std::string& state = Robot->GetCharacterModel()->UpperAnimator->State();
        return state.substr(state.rfind('.') + 1);
    }
    static int lost(const Object& robot)
    {
        int voxels = 0;
        for (const MechBodyPart* part : robot.AllBelow<MechBodyPart>(Look::Everywhere))
            voxels += part->GetNumDestroyedVoxels();
        return voxels;
    }
};

TEST_F(MeleeTest, AClickCutsWhoStandsInFront)
{
    Place({0, 0, -30}, 0);
    const Object* plan = App.Resources.Template("bodies/YardDummy");
    const Object& victim = App.World.Instantiate(*plan, Placement({0, 0, -26.75f}));
    const Object& bystander = App.World.Instantiate(*plan, Placement({0, 0, -20}));
    App.Frames(10);
    click();
    App.RunFor(0.2);
    EXPECT_TRUE(Robot->IsWeaponDamageActive());
    App.RunFor(0.5);
    EXPECT_FALSE(Robot->IsWeaponDamageActive());
    EXPECT_GT(lost(victim), 50);
    EXPECT_EQ(lost(bystander), 0);
    EXPECT_EQ(lost(Robot->Self()), 0);
    EXPECT_EQ(Robot->GetAttackCount(), 1);
}

TEST_F(MeleeTest, StrikesAgainstItsWay)
{
    struct
    {
        std::vector<Key> Keys;
        const char* Stroke;
        AttackDirection Direction;
    } cases[] = {{{}, "StrikeForward", AttackDirection::Forward},
                 {{Key::D}, "StrikeLeft", AttackDirection::Left},
                 {{Key::A}, "StrikeRight", AttackDirection::Right},
                 {{Key::W, Key::D}, "StrikeLeft", AttackDirection::Left},
                 {{Key::Space}, "StrikeAirCleave", AttackDirection::AirCleave}};
    for (const auto& one : cases)
    {
        for (Key key : one.Keys)
            App.Hold(key);
        App.Frames(10);
        click();
        App.Frames(2);
        EXPECT_EQ(stroke(), one.Stroke);
        EXPECT_EQ(Robot->GetState()->AttackDirection, static_cast<int>(one.Direction)) << one.Stroke;
        for (Key key : one.Keys)
            App.Release(key);
        App.RunFor(1.5);
    }
}

TEST_F(MeleeTest, ACleaveLastsUntilItLands)
{
    App.Press(Key::Space);
    App.Frames(12);
    click();
    App.RunFor(0.2);
    EXPECT_TRUE(Robot->IsWeaponDamageActive());
    const float yaw = Yaw();
    Robot->SetHorizontalCursorMovement(90);
    while (Robot->Position().Y > 0.75f)
    {
        EXPECT_TRUE(Robot->IsWeaponDamageActive());
        App.Frames();
    }
    EXPECT_NEAR(Yaw(), yaw, 0.1f); // the robot does not turn in the meantime
    App.Frames(10);
    EXPECT_FALSE(Robot->IsWeaponDamageActive());
    EXPECT_FALSE(Robot->GetState()->IsAirCleaving);
}

TEST_F(MeleeTest, AnAnimationCanKeepTheBladeSharpWhateverTheArmsDo)
{
    for (const char* state : {"Idle_Sword", "Emote_Flex"})
    {
        Robot->GetCharacterModel()->PlayUpper(state);
        for (int i = 0; i < 20; ++i)
        {
            Robot->SetMeleeWeaponDamageForcedActiveFromAnimation(true);
            App.Frames();
            EXPECT_TRUE(Robot->IsWeaponDamageActive()) << state;
        }
    }
    App.Frames();
    EXPECT_FALSE(Robot->IsWeaponDamageActive());
}

TEST_F(MeleeTest, RestsAfterAStroke)
{
    Robot->SetAttackKeyDown(true);
    App.Frames(2);
    const int first = Robot->GetState()->LatestAttackServerFrame;
    while (Robot->GetState()->LatestAttackServerFrame == first && App.Time.ServerFrame < first + 100)
    {
        Robot->SetAttackKeyDown(true);
        App.Frames();
    }
    EXPECT_EQ(Robot->GetState()->LatestAttackServerFrame, first + 37);
}

TEST_F(MeleeTest, ABounceAtTheEndOfAStrokeDoesNotStopTheNextOne)
{
    Robot->SetAttackKeyDown(true);
    App.Frames(35);
    Robot->OnWeaponCollidedWithEnvironment();
    App.Frames(3);
    Robot->SetAttackKeyDown(true);
    EXPECT_TRUE(App.RunUntil([&] { return Robot->IsWeaponDamageActive(); }, 0.5));
}
} // namespace

} // namespace tarnwick
