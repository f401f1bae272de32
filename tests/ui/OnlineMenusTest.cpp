#include "core/settings/SettingsManager.h"
#include "editor/LevelEditorManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/base/Files.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/TextInput.h"
#include "flow/GameModeManager.h"
#include "level/document/LevelEditorDataManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "online/Backend.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/online/DuelInviteMenu.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/online/custom/BattleRoyaleCustomGameSettingsPanel.h"
#include "ui/title/TitleScreenUI.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
struct OnlineByHand : testing::TestWithParam<Hand>
{
    MenusApp Game{GetParam()};
    BackendOfTest There;

    OnlineByHand()
    {
        There.LetIn();
        There.Answers["GetGameServerRegions"] = R"({"Regions":[]})";
        There.Answers["GetCurrentGames"] = R"({"GameCount":0})";
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }
    bool until(const std::function<bool()>& condition) { return There.ServeUntil(Game, condition); }
    std::string textAt(std::string_view path) { return Game.Element(path).FindBelow<Label>(Look::Everywhere)->Text; }
    /// Returns to the title screen, with a player whom the backend knows.
    void comeBackLoggedIn()
    {
        Game.World.LoadScene("Gameplay");
        ASSERT_TRUE(until([] { return Backend::IsLoggedIn(); }));
        There.ServeFrames(Game, 30);
        if (GetParam() == Hand::Pad)
            Game.Push(PadElement::Guide);
        ASSERT_TRUE(until([&] { return Game.Element("Front/Online").Find<Selectable>()->IsInteractable(); }));
    }
};
} // namespace

TEST(OnlineMenus, LetTheHostOfAPrivateGameSetItUpWhileTheWayThereIsShown)
{
    MenusApp game{Hand::Mouse};
    const GameUIRoot& panels = *GameUIRoot::Instance();
    MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(
        {.GameType = GameRequestType::BattleRoyaleInviteCodeCreate});
    panels.MultiplayerInviteCodeUI->ShowWithCode("AB12", true);
    ASSERT_TRUE(game.RunUntil([&] { return game.Shows("LastBotLevels"); }, 2));
    EXPECT_TRUE(game.Shows("MultiplayerConnectingScreen"));
    EXPECT_TRUE(game.Choose("LastBotLevels/Standard/Control")) << "nothing may lie above it";
    panels.MultiplayerInviteCodeUI->BattleRoyaleSettingsPanel->Hide();
    EXPECT_TRUE(game.Choose("CodeOfLastBot/Copy")) << "friends still ask for the code";
    EXPECT_TRUE(game.Choose("MultiplayerConnectingScreen/Back"));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(OnlineMenus, LeadBackFromALevelThatCannotBeTriedOutWithOthers)
{
    MenusApp game{Hand::Mouse};
    LevelEditorLevelData level;
    level.LevelType = LevelType::LastBotStanding;
    level.DifficultyConfigurations.emplace_back();
    const std::string folder = game.Settings.Saves + "/Exported";
    Files::WriteText(folder + "/LevelData.json", level.ToJson());
    WorkshopLevelManager::SetAfterSceneLoadPlaytestPath(folder, 0, "Mine");
    game.World.LoadScene("Gameplay");
    ASSERT_TRUE(game.RunUntil([&] { return game.Shows("MultiplayerConnectingScreen"); }, 5));
    EXPECT_TRUE(game.RunUntil([&] { return game.Shows("MultiplayerConnectingScreen/Retry"); }, 5));
    EXPECT_EQ(game.Element("MultiplayerConnectingScreen/Error").Find<Label>()->Text,
              "The game service cannot be reached.");
    ASSERT_TRUE(game.Choose("MultiplayerConnectingScreen/MainMenu"));
    EXPECT_TRUE(game.RunUntil([] { return GameModeManager::IsInLevelEditor(); }, 5));

    // The editor refuses a playtest that needs the service, and stays open.
    game.Frames(5);
    LevelEditorDataManager::Instance()->GetCurrentLevelData()->LevelType = LevelType::LastBotStanding;
    LevelEditorManager::GoToPlaytest(0);
    game.Frames(5);
    EXPECT_TRUE(game.Shows("MessageMenu") && GameModeManager::IsInLevelEditor());
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST(OnlineMenus, SayThatThereIsNoServiceOnlyWhenAsked)
{
    MenusApp game;
    game.Frames(12);
    ASSERT_TRUE(game.Shows("Front/Play"));
    EXPECT_FALSE(game.Shows("WhyNot"));
    game.Tap(game.MiddleOf(game.Element("Front/Online")));
    EXPECT_TRUE(game.Shows("WhyNot"));
    EXPECT_EQ(game.Errors, std::vector<std::string>());
}

TEST_P(OnlineByHand, FriendsMeetByACodeAndStrangersByQuickJoin)
{
    EXPECT_FALSE(Game.Element("Front/Online").Find<Selectable>()->IsInteractable())
        << "the player is not logged in yet";
    comeBackLoggedIn();
    EXPECT_FALSE(Game.Shows("WhyNot"));
    ASSERT_TRUE(Game.Choose("Front/Online"));
    EXPECT_FALSE(Game.Choose("Front/Settings")) << "the open menu covers the title screen's buttons";
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Shows("Multiplayer/Box"); }, 2));
    ASSERT_TRUE(Game.Choose("QuickJoin/Join"));
    EXPECT_TRUE(until([&] { return Game.Shows("QuickJoin/Join"); }));
    EXPECT_EQ(textAt("QuickJoin/Result"), "No region can be reached.");

    ASSERT_TRUE(Game.Choose("Multiplayer/MultiplayerDuel"));
    for (const char* press : {"Duel/Friends", "Duel/Join"})
        ASSERT_TRUE(Game.Choose(press)) << press;
    EXPECT_EQ(Game.Element("Duel/CodeEntry/Code").Find<TextInput>()->IsTyping(), GetParam() != Hand::Pad);
    EXPECT_EQ(textAt("Duel/CodeEntry/Code/Hint"), GetParam() == Hand::Pad ? "Needs a keyboard" : "Code");
    EXPECT_FALSE(Game.Shows("CodeEntry/Uncover"))
        << "there is nothing to uncover, because typed codes are always visible";
    Game.Element("Duel/CodeEntry/Code").Find<TextInput>()->SetText("ab12");
    ASSERT_TRUE(Game.Choose("CodeEntry/Go"));
    EXPECT_TRUE(until([&] { return textAt("CodeEntry/Go") == "Not found!"; }));
    EXPECT_NE(There.LastOf("GetCurrentGames").find(R"({"MatchID":"AB12"})"), std::string::npos);
    Game.RunFor(3.2);
    EXPECT_EQ(textAt("CodeEntry/Go"), "Go!");

    const auto answer = There.Server.Answer;
    There.Server.Answer = [&](const WebServer::Request& request)
    {
        const bool leavesItOut = request.Body.find("InProgress") != std::string::npos;
        There.Answers["GetCurrentGames"] =
            leavesItOut ? R"({"GameCount":0})"
                        : R"({"GameCount":1,"Games":[{"LobbyID":"L1","GameMode":"DuelInvite"}]})";
        return answer(request);
    };
    ASSERT_TRUE(Game.Choose("CodeEntry/Go"));
    EXPECT_TRUE(until([&] { return textAt("CodeEntry/Go") == "Already begun!"; }));
    There.Server.Answer = answer;

    There.Answers["GetCurrentGames"] =
        R"({"GameCount":1,"Games":[{"LobbyID":"L1","GameMode":"DuelInvite","MaxPlayers":2,"PlayerUserIds":["a","b"]}]})";
    Game.Element("Duel/CodeEntry/Code").Find<TextInput>()->Activate();
    Game.Strike(Key::Return);
    EXPECT_TRUE(until([&] { return textAt("CodeEntry/Go") == "Full!"; }));
    ASSERT_TRUE(Game.Choose("CodeEntry/Cancel"));
    ASSERT_TRUE(Game.Choose("Duel/Head/Back"));
    EXPECT_TRUE(Game.Shows("Multiplayer/Box"));

    ASSERT_TRUE(Game.Choose("Multiplayer/MultiplayerDuel") && Game.Choose("Duel/Friends") && Game.Choose("Duel/Join"));
    There.Answers["GetCurrentGames"] =
        R"({"GameCount":1,"Games":[{"LobbyID":"L1","GameMode":"DuelInvite","MaxPlayers":2,"PlayerUserIds":["a"]}]})";
    There.Answers["Matchmake"] = R"({"Status":"NoAvailableSlots"})";
    ASSERT_TRUE(Game.Choose("CodeEntry/Go"));
    EXPECT_TRUE(until([&] { return Game.Shows("MultiplayerConnectingScreen/Retry"); }));
    EXPECT_NE(There.LastOf("Matchmake").find(R"("LobbyId":"L1")"), std::string::npos);
    EXPECT_EQ(textAt("MultiplayerConnectingScreen/Error"), "No place is free. Try again soon.");
    There.Calls.clear();
    ASSERT_TRUE(Game.Choose("MultiplayerConnectingScreen/Retry"));
    EXPECT_TRUE(
        until([&] { return There.CountOf("Matchmake") == 1 && Game.Shows("MultiplayerConnectingScreen/Retry"); }));
    EXPECT_NE(There.LastOf("Matchmake").find(R"("LobbyId":"L1")"), std::string::npos)
        << "it must look for the friend's game again, not for one with strangers";
    ASSERT_TRUE(Game.Choose("MultiplayerConnectingScreen/Help") && Game.Choose("MessageMenu/Ok"));
    const Ref<GameUIRoot> before = Game.Root();
    ASSERT_TRUE(Game.Choose("MultiplayerConnectingScreen/MainMenu"));
    EXPECT_TRUE(until([&] { return !before && GameModeManager::IsOnTitleScreen(); }));
    comeBackLoggedIn();
    ASSERT_TRUE(Game.Choose("Front/Online"));
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Shows("Multiplayer/Box"); }, 2));
    ASSERT_TRUE(Game.Choose("Multiplayer/MultiplayerDuel") && Game.Choose("Duel/Friends") && Game.Choose("Duel/Join"));
    EXPECT_EQ(Game.Element("Duel/CodeEntry/Code").Find<TextInput>()->Text(), "AB12") << "to return to the same game";

    ChallengeManager::Instance()->JoinPublicCoopChallenge("TinSoldiersCoop");
    ASSERT_TRUE(until([&] { return Game.Shows("MultiplayerConnectingScreen/Retry"); }));
    const Ref<GameUIRoot> first = Game.Root();
    ASSERT_TRUE(Game.Choose("MultiplayerConnectingScreen/Retry"));
    ASSERT_TRUE(until([&] { return !first && Game.Shows("MultiplayerConnectingScreen"); }));
    EXPECT_EQ(MultiplayerMatchmakingManager::Instance()->CurrentRequest().ChallengeIDsToInclude,
              std::vector<std::string>{"TinSoldiersCoop"});
    GetParam() == Hand::Pad ? Game.Push(PadElement::Start) : Game.Strike(Key::Escape);
    EXPECT_TRUE(until([] { return GameModeManager::IsOnTitleScreen(); })) << "the search must end";
}

TEST_P(OnlineByHand, KeysAloneLeadToFriends)
{
    comeBackLoggedIn();
    ASSERT_TRUE(Game.Choose("Front/Online"));
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Shows("Multiplayer/Box"); }, 2));
    ASSERT_TRUE(Game.Choose("Multiplayer/MultiplayerDuel"));
    const auto isAt = [&](std::string_view path) { return Game.Get<Interface>().Selected() == &Game.Element(path); };
    for (int presses = 0; presses < 3 && !isAt("Duel/Friends"); ++presses)
        Game.Strike(Key::Down);
    ASSERT_TRUE(isAt("Duel/Friends"));
    Game.Strike(Key::Return);
    EXPECT_TRUE(isAt("Duel/Create")) << "the next press must not lead to strangers";
}

TEST_P(OnlineByHand, WhoCouldNotLogInTriesAgain)
{
    There.Refusals["LoginWithSteam"] = {"503 Oh", ""};
    const Ref<GameUIRoot> before = Game.Root();
    Game.World.LoadScene("Gameplay");
    ASSERT_TRUE(until([&] { return !before && GameUIRoot::Instance(); }));
    ASSERT_TRUE(until(
        [&]
        {
            EXPECT_TRUE(There.CountOf("LoginWithSteam") > 0 || !Game.Shows("WhyNot")) << "nothing has failed yet";
            return There.CountOf("LoginWithSteam") == 1 && Game.Shows("WhyNot/Retry");
        }));
    if (GetParam() == Hand::Pad)
        Game.Push(PadElement::Guide);
    There.ServeFrames(Game, 300);
    ASSERT_TRUE(Game.Choose("WhyNot/Retry")) << "the message must not disappear before the player has read it";
    EXPECT_TRUE(Game.Shows("Online/Blade"));
    EXPECT_FALSE(Game.Shows("WhyNot/Retry"));
    ASSERT_TRUE(until([&] { return Game.Shows("WhyNot/Retry"); }))
        << "after another failure, the player can try once more";
    EXPECT_FALSE(Game.Shows("Online/Blade"));
    There.Refusals.clear();
    ASSERT_TRUE(Game.Choose("WhyNot/Retry"));
    EXPECT_TRUE(until([&] { return Game.Shows("Multiplayer/Box"); }));
    ASSERT_TRUE(Game.Choose("Multiplayer/Box/Head/Back"));
    EXPECT_TRUE(Game.Element("Front/Online").Find<Selectable>()->IsInteractable());
    EXPECT_FALSE(Game.Shows("WhyNot"));

    There.Refusals["LoginWithSteam"] = {"503 Oh", ""};
    Game.World.LoadScene("Gameplay"); // as after a match
    ASSERT_TRUE(until([&] { return Game.Shows("WhyNot/Retry"); }));
    EXPECT_FALSE(Backend::IsLoggedIn());
    EXPECT_FALSE(Game.Element("Front/Online").Find<Selectable>()->IsInteractable());
}

TEST_P(OnlineByHand, WhoIsBannedDuringAMatchReadsThatAndNothingElse)
{
    comeBackLoggedIn();
    const auto readsFirst = [&]
    {
        Game.Root().ServerDisconnectedScreen->Show();
        EXPECT_TRUE(until([&] { return !textAt("ServerDisconnectedScreen/Reason").empty(); }));
        return textAt("ServerDisconnectedScreen/Heading") + ": " + textAt("ServerDisconnectedScreen/Reason");
    };
    EXPECT_EQ(
        readsFirst(),
        "Connection lost: The server of this match has stopped responding, or you have joined it in a second game.");
    There.Refusals["GetUserReadOnlyData"] = {
        "403 Forbidden",
        R"({"Error":"AccountBanned","ErrorDetails":{"{\"PlayerAction\":\"Insults\",\"GameMode\":5}":["Indefinite"]}})"};
    EXPECT_TRUE(readsFirst().starts_with("Banned from multiplayer: You are banned for good for what you did"));
}

TEST_P(OnlineByHand, WhoIsBannedFindsTheWayBackToTheTitleScreen)
{
    comeBackLoggedIn();
    There.Refusals["GetUserReadOnlyData"] = {"403 Forbidden", R"({"Error":"AccountBanned"})"};
    MultiplayerLoginManager::CheckForBan(Callback<bool>([](bool) {}));
    ASSERT_TRUE(until([] { return MultiplayerLoginManager::Instance()->IsBanned(); }));
    ASSERT_TRUE(Game.Choose("Front/Online"));
    ASSERT_TRUE(Game.RunUntil([&] { return Game.Shows("Banned"); }, 2));
    EXPECT_FALSE(Game.Shows("Multiplayer/Box"));
    ASSERT_TRUE(Game.Choose("Banned/Close"));
    EXPECT_FALSE(Game.Shows("Banned"));
    EXPECT_TRUE(Game.Choose("Front/Settings"));
}

INSTANTIATE_TEST_SUITE_P(Menus, OnlineByHand, testing::Values(Hand::Finger, Hand::Mouse, Hand::Pad),
                         [](const auto& run) { return std::string(EnumName(run.param)); });

TEST(OnlineMenus, ACodeFoundLateLeadsNobodyOutOfHisRun)
{
    MenusApp game;
    BackendOfTest there;
    there.Answers = {{"LoginWithSteam", R"({"PlayFabId":"me","SessionTicket":"t"})"}};
    Backend::Call("LoginWithSteam", Node::MakeRecord());
    ASSERT_TRUE(there.ServeUntil(game, [] { return Backend::IsLoggedIn(); }));
    game.Element("TitleScreenUI/Duel").SetActive(true);
    DuelInviteMenu& menu = *game.Element("TitleScreenUI/Duel").Find<DuelInviteMenu>();
    menu.Show();
    menu.DuelInviteCodeField->SetText("AB12");
    menu.OnGoInvite1v1Clicked();
    game.Frames(3);
    game.BeginRun();
    there.Answers["GetCurrentGames"] = R"({"GameCount":1,"Games":[{"LobbyID":"L1","GameMode":"DuelInvite"}]})";
    ASSERT_TRUE(there.ServeUntil(game, [&] { return there.CountOf("GetCurrentGames") == 1; }));
    there.ServeFrames(game, 60);
    EXPECT_FALSE(GameModeManager::IsMultiplayer());
}

TEST(OnlineMenus, SearchForAnyChallengeIfQuickJoinHasFoundOne)
{
    MenusApp game;
    BackendOfTest there;
    there.LetIn();
    there.Answers["GetCurrentGames"] =
        R"({"GameCount":1,"Games":[{"LobbyID":"L1","GameMode":"CoopChallenge","PlayerUserIds":["bob"],)"
        R"("Region":"Brazil"}]})";
    Backend::Call("LoginWithSteam", Node::MakeRecord());
    ASSERT_TRUE(there.ServeUntil(game, [] { return Backend::IsLoggedIn(); }));
    SettingsManager::Instance()->SetPreferredRegion(PreferredRegion::Brazil);
    game.Root().TitleScreenUI->OnMultiplayerButtonClicked();
    game.Frames(3);
    ASSERT_TRUE(game.Choose("QuickJoin/Join"));
    ASSERT_TRUE(there.ServeUntil(game, [&] { return there.CountOf("Matchmake") > 0; }));
    EXPECT_NE(there.LastOf("Matchmake").find(R"({"ChallengeID":"TinSoldiersCoop"})"), std::string::npos)
        << "if the player cannot join that game, a new one begins, and would have no challenge";
}

} // namespace tarnwick
