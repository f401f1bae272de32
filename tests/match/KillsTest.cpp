#include "core/foundation/GlobalEventManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "net/schema/ArmourEvents.h"
#include "tests/match/StageMatch.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A server with two registered players, and what one of them learns about kills.
struct KillsTest : testing::Test
{
    StageMatch Match{2, GameMode::MultiplayerDuel};
    std::vector<std::string> Heard;

    KillsTest()
    {
        Match.In(0,
                 []
                 {
                     const std::vector<Connection*> players = TheSession().Connections();
                     MultiplayerPlayerInfoManager::Instance()->AddPlayer(*players[0], {"ada", "Ada"});
                     MultiplayerPlayerInfoManager::Instance()->AddPlayer(*players[1], {"bob", "Bob"});
                 });
        Match.In(2,
                 [&]
                 {
                     GlobalEventManager::Instance()->AddEventListener(
                         GlobalEvents::MultiplayerKillEventReceived,
                         Callback<MultiplayerKillEvent*>(
                             [&](MultiplayerKillEvent* kill)
                             {
                                 Heard.push_back(kill->KillerName.Get() + (kill->WasKicked ? " kicks " : " beats ") +
                                                 kill->VictimName.Get() + " " +
                                                 EnumName(kill->DamageType.As<DamageSourceType>()));
                             }));
                 });
    }
    void TearDown() override
    {
        for (int peer : {0, 1, 2})
            EXPECT_EQ(Match[peer].Own.Errors, std::vector<std::string>());
    }
};

TEST_F(KillsTest, EverybodyHearsWhoHasBeatenWhomAndTheKillerIsCredited)
{
    FirstPersonMover& ada = Match.Spawn(1, "ada", {0, 0, 0});
    struct Case
    {
        bool IsByAda, IsKicked;
        const char* Victim;
        DamageSourceType Damage;
        const char* Told;
        int Kills;
    };
    const Case cases[] = {{true, false, "bob", DamageSourceType::Sword, "Ada beats Bob Sword", 1},
                          {true, false, "", DamageSourceType::Arrow, "Ada beats [Knight] Arrow", 2},
                          {false, false, "bob", DamageSourceType::Lava, " beats Bob Lava", 2},
                          {false, true, "bob", DamageSourceType::Lava, "Ada kicks Bob Lava", 3},
                          {false, true, "bob", DamageSourceType::None, "Ada kicks Bob None", 4},
                          {true, true, "bob", DamageSourceType::Hammer, "Ada beats Bob Hammer", 5}};
    for (const Case& c : cases)
    {
        FirstPersonMover& victim = Match.Spawn(*c.Victim ? 2 : 0, c.Victim, {8, 0, 0});
        Match.RunFor(0.3);
        Match.In(0,
                 [&]
                 {
                     victim.CharacterName = "Knight";
                     if (c.IsKicked)
                         victim.SendFalling({1, 0, 0}, 1, 1, 0.5f, &ada);
                 });
        Match.RunFor(0.1);
        Match.In(0, [&] { victim.Kill(c.IsByAda ? &ada : nullptr, c.Damage, -1); });
        Match.RunFor(0.2);
        EXPECT_EQ(std::exchange(Heard, {}), std::vector<std::string>{c.Told});
        Match.In(0,
                 [&]
                 {
                     EXPECT_EQ(MultiplayerPlayerInfoManager::Instance()->GetKillCount("ada"), c.Kills) << c.Told;
                     victim.Self().Destroy();
                 });
    }
}

TEST_F(KillsTest, NobodyIsCreditedForDestroyingHimselfButWhoeverHasKickedHim)
{
    FirstPersonMover& ada = Match.Spawn(1, "ada", {0, 0, 0});
    for (const bool isKicked : {false, true})
    {
        FirstPersonMover& bob = Match.Spawn(2, "bob", {8, 0, 0});
        Match.RunFor(0.3);
        if (isKicked)
            Match.In(0, [&] { bob.SendFalling({1, 0, 0}, 1, 1, 0.5f, &ada); });
        Match.RunFor(0.1);
        Match.In(0, [&] { bob.Kill(&bob, DamageSourceType::Arrow, -1); });
        Match.RunFor(0.2);
        EXPECT_EQ(std::exchange(Heard, {}),
                  std::vector<std::string>{isKicked ? "Ada kicks Bob Arrow" : " beats Bob Arrow"});
        Match.In(0,
                 [&]
                 {
                     EXPECT_EQ(MultiplayerPlayerInfoManager::Instance()->GetKillCount("bob"), 0);
                     bob.Self().Destroy();
                 });
    }
}
} // namespace

} // namespace tarnwick
