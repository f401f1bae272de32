#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Files.h"
#include "flow/LevelManager.h"
#include "net/schema/LoginTicket.h"
#include "online/BanOrWarningMessage.h"
#include "online/MultiplayerLoginManager.h"
#include "online/PlayFabPlayerDataManager.h"
#include "online/PlayFabPlayerStatsManager.h"
#include "online/PlayfabLevelDownloadManager.h"
#include "online/SteamAuthTicketVerifier.h"
#include "tests/support/MemberOf.h"
#include "tests/support/game/BackendOfTest.h"
#include "tests/support/game/GameApp.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
/// A player at the title screen, and a backend that knows them as "me".
class AccountTest : public testing::Test
{
public:
    GameApp App;
    BackendOfTest There;
    std::vector<std::string> Events;

    AccountTest()
    {
        There.LetIn();
        There.Answers["UpdateUserData"] = "{}";
        for (Event<> name : {GlobalEvents::PlayfabLoginSuccess, GlobalEvents::PlayfabLoginFail,
                             GlobalEvents::PlayfabPlayerBanOrWarningFound, GlobalEvents::PlayfabPlayerDataLoaded,
                             GlobalEvents::PlayfabTitleDataDownloaded})
            events().AddEventListener(name, Callback<>([this, name] { Events.emplace_back(name.Name); }));
        events().AddEventListener(GlobalEvents::MultiplayerLoginError,
                                  Callback<const MultiplayerLoginErrorData&>([this](const MultiplayerLoginErrorData&)
                                                                             { Events.emplace_back("Error"); }));
    }
    void TearDown() override { EXPECT_EQ(App.Errors, std::vector<std::string>()); }

    static GlobalEventManager& events() { return *GlobalEventManager::Instance(); }
    static MultiplayerLoginManager& login() { return *MultiplayerLoginManager::Instance(); }
    bool has(Event<> event) const { return std::ranges::count(Events, event.Name) > 0; }
    bool until(const std::function<bool()>& condition) { return There.ServeUntil(App, condition); }
    void logIn(Event<> outcome = GlobalEvents::PlayfabLoginSuccess)
    {
        Events.clear();
        login().AuthorizeWithPlayfab(false);
        ASSERT_TRUE(until([&] { return has(outcome); }));
    }
    void block(const std::string& id)
    {
        login().GetLocalPlayerBlockList()->BlockList.push_back({id, "The " + id, 5});
        login().UpdateLocalPlayerBlockList(false, 3);
    }
    void unblock(const std::string& id)
    {
        std::erase_if(login().GetLocalPlayerBlockList()->BlockList,
                      [&](const auto& one) { return one.PlayfabId == id; });
        login().UpdateLocalPlayerBlockList(false, 3);
    }
    static std::string storedList(const std::string& entries)
    {
        return R"({"Data":{"BlockList":{"Value":"{\"BlockList\":[)" + entries + R"(]}"}}})";
    }
    /// Returns the ids in the list that was last written.
    std::string written() const
    {
        std::string ids;
        const Node call = ParseJson(There.LastOf("UpdateUserData")),
                   list = ParseJson(MemberOf(MemberOf(call, "Data"), "BlockList").Text());
        for (const Node& entry : MemberOf(list, "BlockList").Items())
            ids += MemberOf(entry, "PlayfabId").Text() + " ";
        return ids;
    }
};
} // namespace

TEST_F(AccountTest, TheLoginBringsAllThatBelongsToThePlayer)
{
    There.Answers["GetUserData"] =
        storedList(R"({\"PlayfabId\":\"foe\",\"DisplayName\":\"Foe\",\"PlatformId\":6},{\"PlayfabId\":\"b\"})");
    There.Answers["GetUserReadOnlyData"] =
        R"({"Data":{"exclusiveEmotes":{"Value":"Bow,,Wave,"},"banOrWarningMessage":{"Value":
            "{\"IsWarning\":true,\"PlayerAction\":\"Cheating\",\"GameMode\":\"BattleRoyale\",\"NumDays\":2}"}}})";
    There.Answers["GetPlayerStatistics"] =
        R"({"Statistics":[{"StatisticName":"LastBotStandingWinsLive","Value":7,"Version":1}]})";
    EXPECT_EQ(login().GetLocalPlayerBlockList(), nullptr);
    logIn();
    EXPECT_EQ(login().GetLocalPlayFabID(), "me");
    ASSERT_EQ(login().GetLocalPlayerBlockList()->BlockList.size(), 2u) << "before anybody hears of the login";
    EXPECT_EQ(login().GetLocalPlayerBlockList()->Find("foe")->PlatformId, 6);
    ASSERT_TRUE(until([&] { return has(GlobalEvents::PlayfabPlayerDataLoaded); }));
    const auto& data = *PlayFabPlayerDataManager::Instance();
    EXPECT_EQ(data.GetBanOrWarningMessage()->GetTranslatedBanMessage(),
              "You were reported in Last Bot Standing: Cheating. Please stop: the next time you will be banned.");
    EXPECT_EQ(BanOrWarningMessage{.IsWarning = true}.GetTranslatedBanMessage(),
              "You were reported. Please keep to the rules: the next time you will be banned.");
    EXPECT_TRUE(data.IsPlayerExclusiveEmoteUnlocked("Wave"));
    EXPECT_FALSE(data.IsPlayerExclusiveEmoteUnlocked("wave"));
    EXPECT_FALSE(data.IsPlayerExclusiveEmoteUnlocked(""));
    ASSERT_TRUE(until([] { return PlayFabPlayerStatsManager::Instance()->GetLocalPlayerStats(); }));
    EXPECT_EQ(PlayFabPlayerStatsManager::Instance()->GetLocalLastBotStandingWins(), 7);

    const Node call = ParseJson(There.LastOf("LoginWithSteam"));
    const std::string ticket = MemberOf(call, "SteamTicket").Text();
    const std::optional<LoginTicket> shown = LoginTicket::Read(ticket);
    ASSERT_TRUE(shown && shown->IsSigned());
    EXPECT_EQ(ticket.find(Files::ReadText(App.Settings.Saves + "/account.secret")), std::string::npos);
    EXPECT_EQ(ticket.find(SteamAuthTicketVerifier::TicketFor(Backend::Address())), std::string::npos);
    logIn();
    EXPECT_EQ(MemberOf(ParseJson(There.LastOf("LoginWithSteam")), "SteamTicket").Text(), ticket);
}

TEST_F(AccountTest, OneDamagedValueCostsOnlyItself)
{
    There.Answers["GetUserReadOnlyData"] =
        R"({"Data":{"banOrWarningMessage":{"Value":"{oh"},"exclusiveEmotes":{"Value":"Bow"}}})";
    There.Answers["GetPlayerStatistics"] = R"({"Statistics":7})";
    logIn();
    ASSERT_TRUE(until([&] { return has(GlobalEvents::PlayfabPlayerDataLoaded); }));
    EXPECT_EQ(PlayFabPlayerDataManager::Instance()->GetBanOrWarningMessage(), nullptr);
    EXPECT_TRUE(PlayFabPlayerDataManager::Instance()->IsPlayerExclusiveEmoteUnlocked("Bow"));
}

TEST_F(AccountTest, BansSayWhyAndUntilWhen)
{
    const char* reason = R"({\"IsWarning\":true,\"PlayerAction\":\"Insults\",\"GameMode\":5,\"NumDays\":3})";
    const struct
    {
        std::string Details, Text;
    } cases[] = {
        {R"("ErrorDetails":{"talked back":["Indefinite"]})", ""},
        {R"("ErrorDetails":{"{oh":["Indefinite"]})", ""},
        {std::string(R"("ErrorDetails":{")") + reason + R"(":["some day"]})", ""},
        {R"("ErrorDetails":{})", ""},
        {std::string(R"("ErrorDetails":{")") + reason + R"(":["Indefinite"]})", "You are banned for good for "},
        {std::string(R"("ErrorDetails":{")") + reason + R"(":["2031-05-09T12:00:00Z"]})",
         "You are banned until 9 May 2031 (days in all: 3) for what you did in "},
        {R"("ErrorDetails":{"{\"PlayerAction\":\"threatening others\"}":["Indefinite"]})",
         "You are banned for good for what you did in online games: threatening others."},
        {R"("ErrorDetails":{"{\"NumDays\":3}":["2031-05-09T12:00:00Z"]})",
         "You are banned until 9 May 2031 (days in all: 3)."},
        {R"("ErrorDetails":{"{}":["Indefinite"]})", "Your account cannot play with others."}};
    PlayFabPlayerDataManager& data = *PlayFabPlayerDataManager::Instance();
    for (const auto& one : cases)
    {
        data.SetBanOrWarningMessage(nullptr);
        There.Refusals["LoginWithSteam"] = {"403 Forbidden", R"({"Error":"AccountBanned",)" + one.Details + "}"};
        logIn("Error");
        EXPECT_TRUE(login().IsBanned());
        EXPECT_EQ(Events.front(), GlobalEvents::PlayfabLoginFail);
        EXPECT_EQ(has(GlobalEvents::PlayfabPlayerBanOrWarningFound), !one.Text.empty()) << one.Details;
        const BanOrWarningMessage* ban = data.GetBanOrWarningMessage();
        ASSERT_EQ(ban != nullptr, !one.Text.empty()) << one.Details;
        EXPECT_EQ(ban ? ban->GetTranslatedBanMessage().substr(0, one.Text.size()) : "", one.Text);
    }
    There.Refusals.clear();
    logIn();
    EXPECT_FALSE(login().IsBanned()) << "the ban has ended";
    There.Refusals["LoginWithSteam"] = {"503 Oh", ""};
    logIn("Error");
    EXPECT_EQ(login().GetLoginFailureCode(), BackendError::ServiceUnavailable);
}

TEST_F(AccountTest, WithoutABackendNobodyWaits)
{
    App.Preferences.Set("online.backend", "none");
    login().AuthorizeWithPlayfab(false);
    EXPECT_EQ(Events, (std::vector<std::string>{"PlayfabLoginFail", "Error"}));
    EXPECT_TRUE(PlayfabLevelDownloadManager::Instance()->HasDownloadedRequiredLevels());
    EXPECT_TRUE(PlayfabLevelDownloadManager::Instance()->ShouldIncludeStandardLBSLevels());
    There.ServeFrames(App, 20);
    EXPECT_TRUE(There.Server.Requests.empty());
}

TEST_F(AccountTest, TheBlockListIsSavedOnceAndTriedThrice)
{
    logIn();
    block("a");
    There.ServeFrames(App, 120);
    block("b");
    There.ServeFrames(App, 290);
    EXPECT_EQ(There.CountOf("UpdateUserData"), 0);
    ASSERT_TRUE(until([&] { return There.CountOf("UpdateUserData") == 1; }));
    EXPECT_EQ(written(), "a b ");
    EXPECT_EQ(MemberOf(ParseJson(There.LastOf("UpdateUserData")), "Permission").Text(), "Public");

    There.Refusals["UpdateUserData"] = {"503 Oh", ""};
    unblock("a");
    ASSERT_TRUE(until([&] { return There.CountOf("UpdateUserData") == 4; }));
    There.ServeFrames(App, 60 * 10);
    EXPECT_EQ(There.CountOf("UpdateUserData"), 4);
    There.Refusals.clear();
    block("c");
    login().DestroyNow();
    ASSERT_TRUE(until([&] { return There.CountOf("UpdateUserData") == 5; })) << "at once";
    EXPECT_EQ(written(), "b c ");
}

TEST_F(AccountTest, AListThatWasNotLoadedIsNotOverwritten)
{
    There.Refusals["GetUserData"] = {"503 Oh", ""};
    logIn();
    EXPECT_TRUE(login().GetLocalPlayerBlockList()->BlockList.empty());
    block("new");
    block("friend");
    unblock("friend");
    There.Refusals.clear();
    There.Answers["GetUserData"] = storedList(R"({\"PlayfabId\":\"old\"},{\"PlayfabId\":\"friend\"})");
    ASSERT_TRUE(until([&] { return There.CountOf("UpdateUserData") == 1; }));
    EXPECT_EQ(written(), "old new ");
    EXPECT_TRUE(login().GetLocalPlayerBlockList()->Has("old"));
}

TEST_F(AccountTest, ALoginDuringASaveLosesNoChange)
{
    const std::string before = storedList(R"({\"PlayfabId\":\"old\"},{\"PlayfabId\":\"friend\"})");
    There.Answers["GetUserData"] = before;
    logIn();
    There.Answers.erase("UpdateUserData"); // leaves the request in progress
    block("new");
    unblock("friend");
    login().UpdateLocalPlayerBlockList(true, 1);
    ASSERT_TRUE(until([&] { return There.CountOf("UpdateUserData") == 1; }));
    logIn();
    EXPECT_TRUE(login().GetLocalPlayerBlockList()->Has("new"));
    EXPECT_FALSE(login().GetLocalPlayerBlockList()->Has("friend"));
    There.Answers["UpdateUserData"] = "{}";
    ASSERT_TRUE(until([&] { return There.CountOf("UpdateUserData") == 2; })) << "the first may have failed";
    EXPECT_EQ(written(), "old new ");

    There.ServeFrames(App, 10);
    logIn();
    EXPECT_FALSE(login().GetLocalPlayerBlockList()->Has("new")) << "what the account holds counts again";
}

TEST_F(AccountTest, TitleDataIsReadKeyByKey)
{
    PlayfabLevelDownloadManager& title = *PlayfabLevelDownloadManager::Instance();
    There.Answers["GetTitleData"] = R"({"Data":{"LBSIncludeStandardLevels":"True","TwitchGameStreams":"{oh",
        "TwitchDevVideos":"[{\"title\":\"One\"}]","TitleScreenMessageData":"{\"Title\":\"Hi\",\"Unknown\":1}",
        "TikTokVideos":"[{\"$type\":\"Object, Tarnwick\",\"LinkURL\":\"x\"},{\"LinkURL\":7},{\"LinkURL\":\"y\"}]","LBSNextPlaytestTime":"soon",
        "ServerVersionOverrideGlobal":"1.2","ServerVersionOverride_SteamWIN":"  "}})";
    logIn(GlobalEvents::PlayfabTitleDataDownloaded);
    EXPECT_TRUE(title.HasDownloadedTitleData());
    EXPECT_FALSE(title.ShouldIncludeStandardLBSLevels());
    EXPECT_EQ(title.GetTwitchGameStreams(), nullptr);
    EXPECT_EQ(title.GetTwitchDevVideos()->data.at(0).title, "One");
    EXPECT_EQ(title.GetTitleScreenMessageData()->Title, "Hi");
    ASSERT_EQ(title.GetTikTokVideoData()->size(), 1u) << "only what cannot be read is left out";
    EXPECT_EQ(title.GetTikTokVideoData()->front().LinkURL, "y");
    EXPECT_EQ(title.GetNextPlaytestTimeTicks(), 0);
    EXPECT_EQ(title.GetServerVersionOverride(), "1.2");

    There.Answers["GetTitleData"] = R"({"Data":{"TwitchDevVideos":" ","ServerVersionOverride_SteamWIN":"1.3"}})";
    logIn(GlobalEvents::PlayfabTitleDataDownloaded);
    EXPECT_EQ(title.GetTwitchDevVideos(), nullptr);
    EXPECT_EQ(title.GetTitleScreenMessageData()->Title, "Hi") << "what is missing stays";
    EXPECT_EQ(title.GetServerVersionOverride(), "1.3");
}

TEST_F(AccountTest, HostedLevelsAreFetchedIntoTheirFolder)
{
    PlayfabLevelDownloadManager& title = *PlayfabLevelDownloadManager::Instance();
    There.Answers["GetTitleData"] =
        R"({"Data":{"LBSStandardRotationLevels":"lbs/Pit 1,,../../SettingsData,lbs/Gone","LBSOverrideLevel":"Top"}})";
    There.Files = {{"/Levels/lbs/Pit%201", "{}"}, {"/Levels/Top", "{}"}};
    EXPECT_TRUE(title.HasDownloadedRequiredLevels()) << "nobody has told of any";
    logIn();
    App.SetMode(GameMode::BattleRoyale);
    EXPECT_FALSE(title.HasDownloadedRequiredLevels());
    ASSERT_TRUE(until([&] { return title.HasDownloadedRequiredLevels(); }));
    EXPECT_TRUE(LevelManager::Instance()->HasBattleRoyaleLevelWithID("lbs/Pit 1"));
    EXPECT_FALSE(LevelManager::Instance()->HasBattleRoyaleLevelWithID("lbs/Gone"));
    EXPECT_EQ(title.GetLastBotStandingOverrideLevelDescription()->LevelID, "Top");
    EXPECT_TRUE(Files::FileExists(App.Settings.Saves + "/HostedLevels/lbs/Pit 1.json"));
    for (const auto& request : There.Server.Requests)
        EXPECT_EQ(request.Path.find("SettingsData"), std::string::npos);
}

} // namespace tarnwick
