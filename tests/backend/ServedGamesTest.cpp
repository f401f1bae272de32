#include "editor/WorkshopLevelManager.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "flow/LevelManager.h"
#include "level/document/LevelEditorLevelData.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "online/Backend.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "tests/backend/BackendRig.h"
#include "tests/runner/Apart.h"
#include "tests/support/Await.h"
#include "tests/support/game/MenusApp.h"
#include "twitch/VersionNumberManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/online/BlockListMultiplayerUI.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include "ui/online/QuickJoinMenu.h"
#include "ui/online/ReportUserMenu.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/online/custom/BattleRoyaleCustomGameSettingsPanel.h"
#include "ui/title/TitleScreenUI.h"
#include <chrono>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sqlite3.h>
#include <thread>

EACH_TEST_RUNS_APART;

namespace tarnwick
{

namespace
{
/// Two players at their title screens, and the programs that serve them.
class ServedGamesTest : public testing::Test
{
protected:
    template <class F>
    static auto as(MenusApp& player, F&& call)
    {
        App::Entered here(player);
        return call();
    }

    MenusApp ada, bob;
    std::string url, folder;
    std::unique_ptr<BackendProcess> backend;

    void SetUp() override
    {
        {
            const BackendRig free; // finds a free port, which it releases at once
            url = free.Server->Url();
            folder = free.Folder + "-served";
        }
        // Other tests start game servers at the same time, so the ports must differ. As in many homes, the servers
        // cannot reach the backend at the address for players.
        Files::WriteText(settings(),
                         R"({"Host": "127.0.0.2", "FirstGamePort": )" + url.substr(url.rfind(':') + 1) + "}");
        const std::string version = VersionNumberManager::Instance()->GetVersionString();
        backend = std::make_unique<BackendProcess>(
            std::vector<std::string>{"--settings", settings(), "--listen", url.substr(7), "--data", folder, "--games",
                                     BuiltProgram("game/tarnwick-server"), "--build", version});
        ASSERT_TRUE(Await([this] { return AskBackend(url, "GetTitleData", "", "{}").Status != 0; }, [] {}));
        for (MenusApp* player : {&ada, &bob})
            as(*player,
               [this]
               {
                   App::Current().Preferences.Set("online.backend", url);
                   MultiplayerLoginManager::Instance()->AuthorizeWithPlayfab(false);
               });
        EXPECT_TRUE(soon([] { return Backend::IsLoggedIn(); }));
    }
    void TearDown() override
    {
        killGameServers();
        backend.reset();
        Files::Delete(folder);
        Files::Delete(settings());
        for (const MenusApp* player : {&ada, &bob})
            EXPECT_EQ(player->Errors, std::vector<std::string>());
    }
    std::string settings() const { return folder + ".json"; }
    /// Waits until the condition is true for both players. Servers run in real time, so the players do, too.
    bool soon(const std::function<bool()>& condition, double seconds = 30)
    {
        auto next = std::chrono::steady_clock::now();
        for (int left = static_cast<int>(seconds * 60); left > 0; --left)
        {
            bool isTrue = true;
            for (MenusApp* player : {&ada, &bob})
                as(*player,
                   [&]
                   {
                       player->Frames();
                       isTrue &= condition();
                   });
            if (isTrue)
                return true;
            std::this_thread::sleep_until(next += std::chrono::microseconds(16'667));
        }
        return false;
    }
    static void search(MenusApp& player, const GameRequest& request)
    {
        as(player, [&] { MultiplayerMatchmakingManager::Instance()->FindAndJoinMatch(request); });
    }
    static bool isInMatchOfTwo()
    {
        return MultiplayerMatchmakingManager::IsConnected() &&
               MultiplayerPlayerInfoManager::Instance()->GetPlayerCount() == 2;
    }
    void expireLogins() const
    {
        sqlite3* database = nullptr;
        ASSERT_EQ(sqlite3_open((folder + "/backend.db").c_str(), &database), SQLITE_OK);
        EXPECT_EQ(sqlite3_exec(database, "UPDATE sessions SET expires = 5", nullptr, nullptr, nullptr), SQLITE_OK);
        sqlite3_close(database);
    }
    /// Kills the game servers that this backend has started.
    int killGameServers() const
    {
        int killed = 0;
        for (const auto& process : std::filesystem::directory_iterator("/proc"))
            if (const std::optional<int> number = ToInt(process.path().filename().string()))
            {
                std::string command; // stays empty if the process has just ended
                std::getline(std::ifstream(process.path() / "cmdline"), command);
                if (command.find("--secret=" + folder) != std::string::npos)
                    killed += kill(*number, SIGKILL) == 0;
            }
        return killed;
    }
};
} // namespace

TEST_F(ServedGamesTest, TwoMeetInAPublicGameWhichOutlivesTheBackendButNotItsServer)
{
    search(ada, {.GameType = GameRequestType::RandomBattleRoyale});
    search(bob, {.GameType = GameRequestType::RandomBattleRoyale});
    ASSERT_TRUE(soon(isInMatchOfTwo)) << as(
        ada, [] { return MultiplayerMatchmakingManager::Instance()->GetConnectionErrorMessage(); });
    backend->Kill();
    EXPECT_FALSE(soon([] { return !isInMatchOfTwo(); }, 3));
    EXPECT_EQ(killGameServers(), 1);
    // On a busy machine, responses are slow, and then the transport waits longer for a silent server.
    EXPECT_TRUE(soon([] { return GameUIRoot::Instance()->ServerDisconnectedScreen->IsOpen(); }, 60));
}

TEST_F(ServedGamesTest, FriendsMeetByACode)
{
    search(ada, {.GameType = GameRequestType::BattleRoyaleInviteCodeCreate});
    std::string code, lobbyID;
    ASSERT_TRUE(soon(
        [&] {
            return !(code += as(ada, [] { return MultiplayerMatchmakingManager::Instance()->GetLastInviteCode(); }))
                        .empty();
        }));
    expireLogins(); // Bob has left the game open since yesterday
    as(bob,
       [&]
       {
           MultiplayerMatchmakingManager::Instance()->FindWithInviteCode(
               GameRequestType::BattleRoyaleInviteCodeJoin, code.substr(0, 4),
               Callback<const GameInfo&>([&](const GameInfo& game) { lobbyID = game.LobbyID; }),
               Matchmaking::OnError([](const BackendAnswer& error) { ADD_FAILURE() << error.ErrorText(); }));
       });
    ASSERT_TRUE(soon([&] { return !lobbyID.empty(); }));
    search(bob, {.GameType = GameRequestType::BattleRoyaleInviteCodeJoin, .LobbyID = lobbyID});
    EXPECT_TRUE(soon(isInMatchOfTwo));
}

TEST_F(ServedGamesTest, AnAuthorTriesOutHisLevelWithFriends)
{
    const std::string exported = folder + "-exported";
    as(ada,
       [&]
       {
           Files::WriteText(exported + "/LevelData.json",
                            LevelEditorLevelData::LoadBuiltIn("lastbot/Caldera")->ToJson());
           WorkshopLevelManager::SetAfterSceneLoadPlaytestPath(exported, 0, "Mine");
           WorkshopLevelManager::Instance()->StartAfterSceneLoadPlaytest();
       });
    const auto isInIt = [] { return MultiplayerMatchManager::Instance()->HasLoadedCurrentLevel(); };
    EXPECT_TRUE(soon([&] { return as(ada, isInIt); }));
    as(ada,
       []
       {
           EXPECT_EQ(LevelManager::Instance()->GetLastSpawnedLevelID(), "0") << "one that was never published";
           EXPECT_FALSE(GameUIRoot::Instance()->MultiplayerInviteCodeUI->BattleRoyaleSettingsPanel->IsOpen());
           EXPECT_FALSE(WorkshopLevelManager::Instance()->HasAfterSceneLoadPlaytest());
       });
    Files::Delete(exported);
}

TEST_F(ServedGamesTest, OneReportsAndBlocksTheOther)
{
    search(ada, {.GameType = GameRequestType::RandomBattleRoyale});
    search(bob, {.GameType = GameRequestType::RandomBattleRoyale});
    ASSERT_TRUE(soon(isInMatchOfTwo));
    const auto idOf = [](MenusApp& player)
    { return as(player, [] { return MultiplayerLoginManager::Instance()->GetLocalPlayFabID(); }); };
    const auto wait = [this](double seconds) { soon([] { return false; }, seconds); };
    const auto pressInRow = [&](const char* name)
    {
        as(ada,
           [&]
           {
               const Object& rows = *ada.Root().EscMenu->BlockListMultiplayerUI->BlockListEntriesContainer;
               ada.Tap(MenusApp::MiddleOf(*rows.Child(0).FindNamed(name)));
           });
        wait(0.5);
    };
    as(ada, [this] { ada.Root().EscMenu->Show(); });
    wait(0.5);
    pressInRow("Options");
    pressInRow("Report");
    as(ada,
       [this]
       {
           ada.Root().EscMenu->ReportUserMenu->DescriptionText->SetText("He took my sword");
           EXPECT_TRUE(ada.Choose("EscMenu/Menu/Report/Send"));
       });
    pressInRow("Unblocked");
    as(ada, [this] { EXPECT_TRUE(ada.Choose("MessageMenu/Disable")); });
    wait(MultiplayerLoginManager::SecondsBeforeSaving + 1);

    const std::string anybody = LogInAt(url, "cleo").Text("SessionTicket");
    const RigAnswer list = AskBackend(url, "GetUserData", anybody, R"({"PlayFabId":")" + idOf(ada) + "\"}");
    EXPECT_NE(WriteJson(list.Body).find(idOf(bob)), std::string::npos) << WriteJson(list.Body);
    const std::string kept = Files::ReadText(folder + "/backend.db") + Files::ReadText(folder + "/backend.db-wal");
    EXPECT_NE(kept.find("He took my sword"), std::string::npos);
}

TEST_F(ServedGamesTest, AStrangerComesByQuickJoin)
{
    search(ada, {.GameType = GameRequestType::RandomBattleRoyale});
    ASSERT_TRUE(soon([this] { return as(ada, [] { return MultiplayerMatchmakingManager::IsConnected(); }); }));
    as(bob,
       [this]
       {
           bob.Root().TitleScreenUI->OnMultiplayerButtonClicked();
           bob.Frames(3);
           EXPECT_TRUE(bob.Choose("QuickJoin/Join"));
       });
    EXPECT_TRUE(soon(isInMatchOfTwo, 50))
        << as(bob,
              [this]
              {
                  return bob.Root().TitleScreenUI->FindBelow<QuickJoinMenu>(Look::Everywhere)->ResultsLabel->Text +
                         " / " + MultiplayerMatchmakingManager::Instance()->GetConnectionErrorMessage();
              });
}

} // namespace tarnwick
