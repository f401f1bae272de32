#include "engine/base/Text.h"
#include "engine/session/LocalNetwork.h"
#include "engine/session/Session.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "flow/GameFlowManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "net/schema/EntityTemplateTable.h"
#include "online/MultiplayerLoginManager.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/MenusApp.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/menus/MessageMenu.h"
#include "ui/online/BlockListMultiplayerUI.h"
#include "ui/online/BlockListSettingsUI.h"
#include "ui/online/ReportUserMenu.h"
#include "ui/title/MultiplayerButtonController.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A player at the title screen who has an account, and has blocked this many others.
class PlayersOfOthersTest : public testing::Test
{
public:
    MenusApp Game;
    BackendOfTest There;

    void LogIn(int blocked)
    {
        std::string entries;
        for (int i = 0; i < blocked; ++i)
            entries += Format(R"({0}{\"PlayfabId\":\"{1}\",\"DisplayName\":\"<b>{1}\"})", i ? "," : "", i);
        There.Answers = {{"LoginWithSteam", R"({"PlayFabId":"me","SessionTicket":"t"})"},
                         {"GetUserData", R"({"Data":{"BlockList":{"Value":"{\"BlockList\":[)" + entries + R"(]}"}}})"},
                         {"SendUserReport", "{}"}};
        list().Show();
        ASSERT_TRUE(There.ServeUntil(Game, [] { return own(); }));
    }
    void TearDown() override { EXPECT_EQ(Game.Errors, std::vector<std::string>()); }

    static const BlockListData* own() { return MultiplayerLoginManager::Instance()->GetLocalPlayerBlockList(); }
    BlockListSettingsUI& list() { return *Game.Root().BlockListSettingsUI; }
    std::string page() { return list().pageCountText->Text; }
    int rows()
    {
        int count = 0;
        for (int i = 1; i <= 10; ++i)
            count += Game.Shows("BlockListSettingsUI/Row " + std::to_string(i));
        return count;
    }
    void press(const std::string& path) { ASSERT_TRUE(Game.Choose(path)) << path; }
};
} // namespace

TEST_F(PlayersOfOthersTest, PagesHoldAsManyAsThereAreRows)
{
    LogIn(11);
    EXPECT_EQ(page(), "1/2");
    EXPECT_EQ(rows(), 10);
    EXPECT_FALSE(list().PreviousPageButton->Interactable);
    press("BlockListSettingsUI/Next");
    EXPECT_EQ(page(), "2/2");
    EXPECT_EQ(rows(), 1);
    EXPECT_FALSE(list().NextPageButton->Interactable);

    // Pressing Back means no.
    press("BlockListSettingsUI/Row 1/Blocked");
    EXPECT_EQ(Game.Element("MessageMenu/Heading").Find<Label>()->Text, "Unblock <b>10?");
    EXPECT_FALSE(Game.Element("MessageMenu/Heading").Find<Label>()->Markup);
    Game.Root().MessageMenu->OnEscapePressed();
    EXPECT_TRUE(own()->Has("10"));
    press("BlockListSettingsUI/Row 1/Blocked");
    press("MessageMenu/Disable");
    EXPECT_FALSE(own()->Has("10"));
    EXPECT_EQ(rows(), 1) << "he can be blocked again";
    press("BlockListSettingsUI/Row 1/Unblocked");
    press("MessageMenu/Disable");
    EXPECT_TRUE(own()->Has("10"));
}

TEST_F(PlayersOfOthersTest, ALoginThatFailsClosesThePage)
{
    There.Refusals["LoginWithSteam"] = {"503 Oh", ""};
    list().Show();
    EXPECT_TRUE(list().LoadingRotator->IsActive());
    EXPECT_EQ(page(), "1/1");
    ASSERT_TRUE(There.ServeUntil(Game, [&] { return Game.Shows("MessageMenu"); }));
    press("MessageMenu/Ok");
    EXPECT_FALSE(list().IsOpen());
}

TEST_F(PlayersOfOthersTest, WhoIsBannedReadsWhyBesideTheWayIntoOnlineGames)
{
    There.Refusals["LoginWithSteam"] = {
        "403 Forbidden",
        R"({"Error":"AccountBanned","ErrorDetails":{"{\"PlayerAction\":\"Cheating\"}":["Indefinite"]}})"};
    Game.Root().Self().FindBelow<MultiplayerButtonController>()->StartAuthorizeWithPlayfab(false);
    ASSERT_TRUE(There.ServeUntil(Game, [] { return MultiplayerLoginManager::Instance()->IsBanned(); }));
    Game.Frames(2);
    EXPECT_EQ(Game.Element("WhyNot/Title").Find<Label>()->Text, "Banned from multiplayer");
}

TEST_F(PlayersOfOthersTest, WhoeverIsUnblockedInTheSettingsIsSoInThePauseMenu)
{
    LogIn(1);
    list().Hide();
    const std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::BattleRoyale);
    TheSession().StartServer(network->Server(), "here");
    Game.Frames(2);
    EscMenu& menu = *Game.Root().EscMenu;
    menu.Show();
    PlayerInfoState& record =
        *TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Find<MultiplayerPlayerInfoState>()->State();
    record.PlayFabID = std::string("0"), record.DisplayName = std::string("Nought");
    Game.Frames(20);
    Object& row = menu.BlockListMultiplayerUI->BlockListEntriesContainer->Child(0);
    Game.Tap(MenusApp::MiddleOf(*row.FindNamed("Options")));
    Game.Frames(15);
    EXPECT_TRUE(row.FindNamed("Blocked")->IsActive());

    list().Show();
    press("BlockListSettingsUI/Row 1/Blocked");
    press("MessageMenu/Disable");
    list().Hide();
    Game.Frames(2);
    EXPECT_TRUE(row.FindNamed("Unblocked")->IsActive() && !row.FindNamed("Blocked")->IsActive());
    menu.Hide();
    menu.Show();
    Game.Tap(MenusApp::MiddleOf(*row.FindNamed("Options")));
    Game.Frames(15);
    Game.Tap(MenusApp::MiddleOf(*row.FindNamed("Unblocked")));
    Game.Frames(15);
    EXPECT_EQ(Game.Element("MessageMenu/Heading").Find<Label>()->Text, "Block Nought?");
}

TEST_F(PlayersOfOthersTest, WhoPlaysCanBeReportedAndBlocked)
{
    LogIn(0);
    list().Hide();
    const std::shared_ptr<LocalNetwork> network = LocalNetwork::Make();
    GameFlowManager::Instance()->StartConnectingToMultiplayerGame(GameMode::BattleRoyale);
    TheSession().StartServer(network->Server(), "here");
    Game.Frames(2);
    EscMenu& menu = *Game.Root().EscMenu;
    menu.Show();
    EXPECT_FALSE(menu.BlockListMultiplayerUI->blockListLabel->IsActive()) << "nobody else is there";

    std::vector<Ref<Object>> players;
    for (const char* id : {"a", "b", "me"})
    {
        players.emplace_back(TheSession().Instantiate(EntityTemplateTable::PlayerInfoState).Self());
        PlayerInfoState& record = *players.back()->Find<MultiplayerPlayerInfoState>()->State();
        record.PlayFabID = std::string(id), record.DisplayName = std::string("The ") + id;
    }
    Game.Frames(20);
    Object& rows = *menu.BlockListMultiplayerUI->BlockListEntriesContainer;
    ASSERT_EQ(rows.Children().size(), 2u);
    const auto pressIn = [&](size_t row, const std::string& name)
    {
        Object* button = rows.Child(row).FindNamed(name);
        Game.Tap(MenusApp::MiddleOf(*button));
        Game.Frames(15);
    };
    pressIn(1, "Options");
    pressIn(0, "Options");
    EXPECT_TRUE(rows.Child(0).FindNamed("Report")->IsActive());
    EXPECT_FALSE(rows.Child(1).FindNamed("Report")->IsActive()) << "one at a time";

    pressIn(0, "Report");
    ReportUserMenu& form = *menu.ReportUserMenu;
    EXPECT_EQ(form.ReportHeader->Text, "Report The a");
    Game.Strike(Key::Escape);
    EXPECT_FALSE(form.IsOpen());
    EXPECT_TRUE(menu.IsOpen());
    pressIn(0, "Report");
    form.CauseDropdown->SetValue(1);
    form.DescriptionText->SetText("Rude");
    press("EscMenu/Menu/Report/Send");
    ASSERT_TRUE(There.ServeUntil(Game, [&] { return There.CountOf("SendUserReport") == 1; }));
    EXPECT_EQ(There.LastOf("SendUserReport"),
              R"({"reportId":"Insults","reportDescription":"Rude","senderPlayfabId":"me","senderNickname":"The me",)"
              R"("reportTargetPlayfabId":"a","reportTargetNickname":"The a"})");
    const Button& report = *rows.Child(0).FindNamed("Report")->Find<Button>();
    EXPECT_FALSE(report.Interactable) << "once is enough";

    // The first player leaves while their row asks for confirmation. The row now belongs to the second player, but the
    // question must not.
    pressIn(0, "Unblocked");
    players[0]->Destroy();
    Game.Frames(20);
    EXPECT_EQ(rows.Child(0).FindNamed("Name")->Find<Label>()->Text, "The b");
    press("MessageMenu/Disable");
    EXPECT_TRUE(own()->Has("a"));
    EXPECT_FALSE(own()->Has("b"));
    EXPECT_TRUE(report.Interactable);
}

} // namespace tarnwick
