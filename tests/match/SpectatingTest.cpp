#include "core/foundation/GlobalEventManager.h"
#include "engine/render/Camera.h"
#include "match/MultiplayerSpectateManager.h"
#include "net/schema/ArmourEvents.h"
#include "tests/match/StageMatch.h"
#include "ui/mobile/MobileCtrLib.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// Presses an on-screen button once, before the managers process the frame.
struct Thumb : Component
{
    ButtonState MobileCtrLib::*Button = nullptr;
    void OnPhysicsStep() override
    {
        if (Button)
            MobileCtrLib::Instance()->*std::exchange(Button, nullptr) = ButtonState::Pressed;
    }
};

struct SpectatingTest : testing::Test
{
    StageMatch Match{1, GameMode::MultiplayerDuel};
    FirstPersonMover &Bea = Match.Spawn(0, "bea", {20, 0, 0}), &Cid = Match.Spawn(0, "cid", {0, 0, 60}),
                     &Ada = Match.Spawn(1, "ada", {});
    MultiplayerSpectateManager& Watch = *Match.In(1, [] { return MultiplayerSpectateManager::Instance(); });

    SpectatingTest()
    {
        Match.Until([&] { return Match.Seen(1, Bea) && Match.Seen(1, Cid) && his() && his()->HasLocalControl(); });
        Match.RunFor(0.2);
    }
    void TearDown() override { EXPECT_EQ(Match[1].Own.Errors, std::vector<std::string>()); }

    Found<FirstPersonMover> his() { return Match.Seen(1, Ada); }
    void report(const std::string& victim, const std::string& killer)
    {
        const auto event = Match.In(0, [] { return MultiplayerKillEvent::Create(GlobalTargets::AllClients); });
        Match.In(0, [&] { event->VictimPlayFabID = victim, event->KillerPlayFabID = killer; });
        Match.In(1,
                 [&]
                 {
                     MultiplayerKillEvent& heard = *event;
                     GlobalEventManager::Instance()->Dispatch(GlobalEvents::MultiplayerKillEventReceived, &heard);
                 });
    }
    void fallAndWatch()
    {
        Match.In(1, [&] { his()->Kill(nullptr, DamageSourceType::Sword, 1); });
        Match.RunFor(0.5);
        Match.In(1, [&] { Watch.EnterSpectatorMode(); });
    }
    /// True if the player sees through the eyes of that robot.
    bool sees(FirstPersonMover& robot)
    {
        return Match.In(1, [&] { return Camera::Main() && Camera::Main() == Match.Seen(1, robot)->GetPlayerCamera(); });
    }
    std::string watched() { return Watch.GetCurrentlySpectatingCharacter(); }
};
} // namespace

TEST_F(SpectatingTest, FollowsWhoeverWinsUntilThePlayerIsInARobotAgain)
{
    report("ada", "cid");
    fallAndWatch();
    EXPECT_EQ(watched(), "cid");
    EXPECT_TRUE(sees(Cid));
    Match.RunFor(1.2);
    report("bea", "ada");
    EXPECT_EQ(watched(), "cid") << "somebody else's end";
    report("cid", "bea");
    EXPECT_EQ(watched(), "bea");
    EXPECT_TRUE(sees(Bea));

    FirstPersonMover& next = Match.Spawn(1, "ada", {0, 0, -9});
    EXPECT_TRUE(Match.Until([&] { return !Watch.IsInMultiplayerSpectatorMode(); }));
    EXPECT_TRUE(Match.Until([&] { return sees(next); }));
    EXPECT_EQ(watched(), "");
}

TEST_F(SpectatingTest, LeavesAWreckAlsoWhenItsDeathIsReportedFirst)
{
    const auto falls = [&](FirstPersonMover& robot)
    { Match.In(1, [&] { Match.Seen(1, robot)->Kill(nullptr, DamageSourceType::ScriptedKill, 1); }); };
    report("ada", "cid");
    fallAndWatch();
    ASSERT_EQ(watched(), "cid");
    Match.RunFor(1.2);
    report("cid", "");
    Match.RunFor(0.1);
    falls(Cid);
    EXPECT_EQ(watched(), "bea");
    EXPECT_TRUE(sees(Bea));
}

TEST_F(SpectatingTest, AReportFromAnEarlierRoundIsForgotten)
{
    report("ada", "cid");
    fallAndWatch();
    report("cid", "");
    FirstPersonMover& next = Match.Spawn(1, "ada", {0, 0, -9}); // a new round begins before he has fallen
    ASSERT_TRUE(Match.Until([&] { return !Watch.IsInMultiplayerSpectatorMode(); }));

    const auto falls = [&](FirstPersonMover& robot)
    { Match.In(1, [&] { Match.Seen(1, robot)->Kill(nullptr, DamageSourceType::Sword, 1); }); };
    report("ada", "cid");
    falls(next);
    Match.In(1, [&] { Watch.EnterSpectatorMode(); });
    ASSERT_EQ(watched(), "cid");
    falls(Cid);
    EXPECT_EQ(watched(), "cid") << "the report that names his killer is still on its way";
    report("cid", "bea");
    EXPECT_EQ(watched(), "bea");
}

TEST_F(SpectatingTest, ThumbsStepFromOnePlayerToTheNext)
{
    fallAndWatch();
    Match.RunFor(1.2);
    Thumb* thumb = Match.In(1, [] { return &App::Current().World.Create("Thumb").Add<Thumb>(); });
    const auto press = [&](ButtonState MobileCtrLib::*button)
    {
        thumb->Button = button;
        Match.RunFor(1.2);
        return watched();
    };
    ASSERT_EQ(watched(), "bea");
    EXPECT_EQ(press(&MobileCtrLib::isAttack), "cid");
    EXPECT_EQ(press(&MobileCtrLib::isAttack), "bea") << "after the last comes the first";
    EXPECT_EQ(press(&MobileCtrLib::IsTAttack), "cid");
}

TEST_F(SpectatingTest, FliesByItselfOrFindsTheNearestWhenNobodyIsThereToFollow)
{
    fallAndWatch();
    EXPECT_EQ(watched(), "bea") << "the nearest";
    Match.RunFor(1.2);
    const Vector3 place = Match.In(1, [] { return Camera::Main()->Position(); });
    Match[1].Own.Press(Key::W);
    Match.RunFor(0.05);
    EXPECT_EQ(watched(), "");
    EXPECT_FALSE(sees(Bea));
    EXPECT_LT(Distance(Match.In(1, [] { return Camera::Main()->Position(); }), place), 2);
    Match[1].Own.HoldMouse(), Match[1].Own.ReleaseMouse();
    Match.RunFor(1.2);
    EXPECT_EQ(watched(), "bea");

    Match.In(0, [&] { Bea.Self().Destroy(); }); // that player has left
    EXPECT_TRUE(Match.Until([&] { return watched() == "cid" && sees(Cid); }));
    Match.In(0, [&] { Cid.Self().Destroy(); });
    Match.RunFor(0.5);
    EXPECT_TRUE(Match.In(1, [] { return Camera::Main(); }));
    EXPECT_EQ(watched(), "cid") << "lists go on from there";
}

} // namespace tarnwick
