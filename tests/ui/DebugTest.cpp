#include "ai/CharacterTracker.h"
#include "engine/session/Connection.h"
#include "engine/session/GlobalListener.h"
#include "level/movers/MoveGroupMember.h"
#include "level/sections/SectionMember.h"
#include "net/schema/PlayerEvents.h"
#include "tests/net/schema/Peers.h"
#include "tests/support/game/MenusApp.h"
#include "ui/ErrorWindow.h"
#include "ui/GameUIRoot.h"
#include "ui/debug/DebugManager.h"
#include "ui/debug/DebugMenu.h"
#include "upgrades/UpgradeManager.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct ServerLogEar : GlobalListener, Listener<DebugServerLogEvent>
{
    std::vector<std::string> Lines;
    void OnEvent(DebugServerLogEvent& event) override { Lines.push_back(event.Message); }
};
} // namespace

TEST(Debug, AServerObeysAdministratorsAloneAndNeverStops)
{
    Game match(
        [](Peer& peer)
        {
            peer.Own.Types.Add<DebugManager, ServerLogEar>();
            Object& tools = peer.Own.World.Create("Tools");
            tools.Add<DebugManager>();
            tools.Add<ServerLogEar>();
        },
        1);
    DebugManager& server = *match.Server.Own.World.First<DebugManager>();
    const std::vector<std::string>& heard = match[1].Own.World.First<ServerLogEar>()->Lines;
    auto command = [&](BattleRoyaleAdminCommandType type)
    {
        match[1].In([&] { BattleRoyaleAdminCommandEvent::Post(GlobalTargets::OnlyServer, type); });
        match.Ticks(10);
    };
    match.Server.In([&] { server.TryLogServerDebugMessage("too early"); });
    command(BattleRoyaleAdminCommandType::TurnOnServerLogging);
    EXPECT_FALSE(server.IsServerLoggingEnabled());

    server.SetAdministratorTest([](const Connection&) { return true; });
    command(BattleRoyaleAdminCommandType::TurnOnServerLogging);
    command(BattleRoyaleAdminCommandType::MakeServerCrash);
    match.Ticks(60);
    for (const char* line : {"one", "two", "three"})
        match.Server.In([&] { server.TryLogServerDebugMessageThrottled(line); });
    match.Ticks(10);
    EXPECT_EQ(heard, (std::vector<std::string>{"Server logging enabled!", "one"}));
    EXPECT_EQ(match.Server.Own.Errors, std::vector<std::string>());
}

TEST(Debug, ACommandTakesEveryObjectOutOfItsSectionsAndItsMoveGroup)
{
    MenusApp game;
    Object& crate = game.World.Create("Crate");
    crate.SetActive(false);
    const std::string& sections = crate.Add<SectionMember>().Sections = "top,bottom";
    const std::string& group = crate.Add<MoveGroupMember>().MoveGroup = "raft";
    DebugManager::Instance()->RemoveAllSectionsAndMoveGroups();
    EXPECT_EQ(sections + group, "");
}

TEST(Debug, TheMenusButtonsWorkInARun)
{
    MenusApp game;
    game.BeginRun();
    game.Strike(Key::F1);
    EXPECT_FALSE(game.Shows("DebugMenu")) << "not for players";
    auto press = [&](const std::string& button)
    {
        game.Root().DebugMenu->Show();
        game.Frames();
        ASSERT_TRUE(game.Choose("DebugMenu/" + button));
    };
    const int points = UpgradeManager::Instance()->GetAvailableSkillPoints();
    press("IncreaseSkillPoints");
    EXPECT_GT(UpgradeManager::Instance()->GetAvailableSkillPoints(), points);
    press("CrashServer");
    const CharacterTracker& robots = *CharacterTracker::Instance();
    ASSERT_TRUE(robots.GetClosestLivingEnemyCharacter({}));
    press("KillAllEnemies");
    EXPECT_FALSE(robots.GetClosestLivingEnemyCharacter({}) || game.Shows("DebugMenu"));
    EXPECT_EQ(game.Errors, std::vector<std::string>());

    press("ThrowError");
    game.Strike(Key::Escape);
    EXPECT_TRUE(game.Shows("ErrorWindow") && !game.Shows("EscMenu"));
    game.Strike(Key::Down);
    game.Strike(Key::Return);
    EXPECT_TRUE(game.Shows("ErrorWindow")) << "nobody has seen it yet";
    game.RunFor(1);
    game.Tap({30, 30}); // takes the focus from the window's button
    game.Strike(Key::Return);
    EXPECT_FALSE(game.Shows("ErrorWindow"));
    EXPECT_EQ(game.Errors.size(), 1u);
}

} // namespace tarnwick
