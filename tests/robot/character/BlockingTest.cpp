#include "combat/effects/AttackManager.h"
#include "net/schema/MeleeEvents.h"
#include "robot/character/BlockingDirection.h"
#include "robot/model/CharacterModel.h"
#include "tests/robot/character/Ring.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
using U = UpgradeType;

struct BlockingTest : RingTest
{
    /// Runs until the weapon can cut. `stick` selects the kind of stroke.
    void swing(FirstPersonMover& robot, float stick = 0)
    {
        robot.SetHorizontalMovement(stick), robot.SetAttackKeyDown(true);
        App.Frames();
        robot.SetHorizontalMovement(0);
        ASSERT_TRUE(App.RunUntil([&] { return robot.IsWeaponDamageActive(); }, 1));
    }
};

TEST_F(BlockingTest, BladeMeetsBlade)
{
    using enum BlockReaction;
    struct Skill
    {
        BlockReaction Block = None, Strike = None;
        bool Continues = false;
    };
    const struct
    {
        const char* Name;
        float Stick;
        Skill Striker, Blocker;
        const char *StrikerDoes, *BlockerDoes;
        BlockingDirection Sent;
        bool BlockerSwings = false, BlockerBlocks = true;
    } cases[] = {
        {"from above, from the left", 0, {}, {}, "Bounce", "BlockUpLeft", BlockingDirection::UpLeft},
        {"from the side", 1, {}, {}, "Bounce", "BlockLeft", BlockingDirection::Left},
        {"nobody blocks", 0, {}, {}, "StrikeForward", "Idle_Sword", BlockingDirection::None, false, false},
        {"both strike", 0, {}, {}, "Bounce", "Bounce", BlockingDirection::None, true},
        {"cuts through", -1, {.Continues = true}, {}, "StrikeRight", "BlockRight", BlockingDirection::Right},
        {"parried", 0, {}, {KnockAside}, "KnockAwaySwordRight", "BlockUpLeft", BlockingDirection::UpLeft},
        {"guard broken", -1, {.Strike = KnockAside}, {}, "Bounce", "KnockAwaySwordRight", BlockingDirection::None},
        {"guard holds",
         1,
         {.Strike = SendFalling},
         {RecoverGracefully},
         "Bounce",
         "BlockLeft",
         BlockingDirection::Left},
        {"blocker felled", 0, {.Strike = SendFalling}, {}, "Bounce", "FallDown_Intro", BlockingDirection::None},
        {"striker felled", 0, {}, {SendFalling}, "FallDown_Intro", "Bounce", BlockingDirection::None, true},
    };
    const Upgrades swordsman{{U::SwordUnlock}, {U::BlockSwords}};
    float x = 0;
    for (const auto& one : cases)
    {
        SCOPED_TRACE(one.Name);
        auto skilled = [&](Upgrades upgrades, const Skill& skill, int level)
        {
            auto& definition = dynamic_cast<UnbalanceOpponentUpgrade&>(
                *UpgradeManager::Instance()->GetUpgrade(U::UnbalanceOpponentSword, level));
            definition.BlockReaction = skill.Block, definition.StrikeReaction = skill.Strike;
            definition.ContinueStrike = skill.Continues;
            upgrades.push_back({U::UnbalanceOpponentSword, level});
            return upgrades;
        };
        // They are too far apart to touch each other. The test triggers the contacts itself.
        FirstPersonMover& blocker =
            Spawn(skilled(one.BlockerBlocks ? swordsman : Upgrades{{U::SwordUnlock}}, one.Blocker, 1), {x += 20, 0, 0});
        FirstPersonMover& striker = Spawn(skilled(swordsman, one.Striker, 2), {x - 5, 0, 20}, 180);
        blocker.SetAttackKeyDown(one.BlockerSwings);
        swing(striker, one.Stick);
        const Hold<BlockSwordEvent> event = BlockSwordEvent::Create(GlobalTargets::AllClients);
        striker.OnSwordHitSword(blocker, &*event, false);
        blocker.OnSwordHitSword(striker, &*event, true);
        const bool goesOn = std::string_view(one.StrikerDoes).starts_with("Strike");
        EXPECT_EQ(striker.IsWeaponDamageActive(), goesOn);
        EXPECT_EQ(event->Player2BounceSword, !goesOn);
        EXPECT_EQ(event->Player1BounceSword, one.BlockerSwings);
        EXPECT_EQ(event->Player1BlockDirection.As<BlockingDirection>(), one.Sent);
        App.Frames(2);
        EXPECT_EQ(Upper(striker), one.StrikerDoes);
        EXPECT_EQ(Upper(blocker), one.BlockerDoes);
        striker.Self().Destroy(), blocker.Self().Destroy();
    }
}

TEST_F(BlockingTest, ClientsShowWhatTheServerHasSettled)
{
    FirstPersonMover &blocker = Spawn({{U::SwordUnlock}}), &striker = Spawn({{U::SwordUnlock}}, {20, 0, 0});
    swing(striker);
    const Hold<BlockSwordEvent> event = BlockSwordEvent::Create(GlobalTargets::AllClients);
    event->Player1BlockDirection = static_cast<int>(BlockingDirection::UpRight);
    event->Player2BounceSword = true;
    blocker.ProcessBlockEvent(*event, true), striker.ProcessBlockEvent(*event, false);
    App.Frames(2);
    EXPECT_EQ(Upper(blocker) + Upper(striker), "BlockUpRightBounce");
    event->Player1BlockDirection = 5;
    blocker.ProcessBlockEvent(*event, true);
    EXPECT_EQ(std::exchange(App.Errors, {}).size(), 1u);
}

TEST_F(BlockingTest, BrokenArmourThrowsBothApartAndStaggersItsWearer)
{
    FirstPersonMover &striker = Spawn({{U::SwordUnlock}}), &wearer = Spawn({{U::SwordUnlock}}, {0, 0, 20}, 180);
    swing(striker);
    striker.OnWeaponCollidedWithArmor({0, -3, 1}), wearer.PlayArmorShatteredAnimation({0, -3, 1});
    EXPECT_FALSE(striker.IsWeaponDamageActive());
    striker.SetMeleeWeaponDamageForcedActiveFromAnimation(true);
    EXPECT_FALSE(striker.IsWeaponDamageActive()); // too soon after a bounce
    EXPECT_EQ(Upper(wearer), "HitReactionBackwardsArmor");
    wearer.SetAttackKeyDown(true);
    App.RunFor(0.6);
    const float push = AttackManager::Instance()->ArmorBreakCharacterVelocity / 2;
    EXPECT_NEAR(striker.Position().Z, -push, 0.3f);
    EXPECT_NEAR(wearer.Position().Z, 20 + push, 0.3f);
    EXPECT_TRUE(wearer.IsUnbalanced());
    EXPECT_EQ(wearer.GetAttackCount(), 0);
    EXPECT_TRUE(App.RunUntil([&] { return !wearer.IsUnbalanced(); }, 2));
}

TEST_F(BlockingTest, StaggeringLastsAsLongInTheAirAsOnTheGround)
{
    FirstPersonMover& robot = Spawn({{U::SwordUnlock}, {U::Jetpack}});
    const auto secondsOfStagger = [&](int ticksUntilJump, float frame, bool flies)
    {
        robot.MaxOutCurrentEnergy();
        const double began = App.Time.Now;
        robot.SetJetPackKeyHeld(flies);
        robot.PlayArmorShatteredAnimation({0, 0, 1});
        App.Frames(ticksUntilJump);
        App.Time.FixedFrame = frame;
        robot.SetJumpKeyDown(!flies);
        EXPECT_TRUE(App.RunUntil([&] { return !robot.IsUnbalanced(); }, 4));
        const double seconds = App.Time.Now - began;
        App.Time.FixedFrame = 1 / 60.0f;
        robot.SetJetPackKeyHeld(false), robot.SetJumpKeyDown(false);
        App.RunFor(2);
        return seconds;
    };
    constexpr double onTheGround = 1.33;
    EXPECT_NEAR(secondsOfStagger(60, 1 / 60.0f, false), onTheGround, 0.05);
    EXPECT_NEAR(secondsOfStagger(60, 1 / 60.0f, true), onTheGround, 0.05);
    for (int ticks = 28; ticks < 36; ++ticks) // some of these jumps end in the same long frame as the staggering
        EXPECT_NEAR(secondsOfStagger(ticks, 1 / 20.0f, false), onTheGround, 0.05) << ticks;
}

TEST_F(BlockingTest, RemembersAttacksForAFifthOfASecond)
{
    FirstPersonMover& robot = Spawn({});
    robot.TrackAttackIDLanded(1), robot.TrackAttackIDDeflected(2);
    App.RunFor(0.1);
    EXPECT_TRUE(robot.AlreadyRecentlyHitLastByProjectile(1) && robot.WasAttackIDJustDeflected(2));
    EXPECT_FALSE(robot.AlreadyRecentlyHitLastByProjectile(2) || robot.WasAttackIDJustDeflected(1));
    App.RunFor(0.2);
    EXPECT_FALSE(robot.AlreadyRecentlyHitLastByProjectile(1) || robot.WasAttackIDJustDeflected(2));
}
} // namespace

} // namespace tarnwick
