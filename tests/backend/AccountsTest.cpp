#include "engine/base/Files.h"
#include "net/schema/LoginTicket.h"
#include "tests/backend/BackendRig.h"
#include "tests/support/MemberOf.h"
#include <gtest/gtest.h>
#include <sqlite3.h>

namespace tarnwick
{

namespace
{
std::string valueOf(const RigAnswer& answer, const char* key)
{
    const Node* data = answer.Body.Find("Data");
    const Node* datum = data ? data->Find(key) : nullptr;
    return datum ? MemberOf(*datum, "Value").Text() : "none";
}
} // namespace

TEST(BackendAccounts, APlayerIsWhoeverHasTheSecretAndReadsAndWritesOnlyWhatIsHis)
{
    const BackendRig backend;
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob"), again = backend.Login("ada");
    EXPECT_EQ(again.Id, ada.Id);
    EXPECT_NE(bob.Id, ada.Id);

    backend.Ask("UpdateUserData", ada.Ticket,
                R"({"Data":{"BlockList":"'); DROP TABLE players;--"},"Permission":"Public"})");
    backend.Ask("UpdateUserData", ada.Ticket, R"({"Data":{"Diary":"mine"}})");
    const std::string hers = R"({"PlayFabId":")" + ada.Id + "\"}";
    EXPECT_EQ(valueOf(backend.Ask("GetUserData", again.Ticket, "{}"), "Diary"), "mine");
    EXPECT_EQ(valueOf(backend.Ask("GetUserData", bob.Ticket, hers), "Diary"), "none");
    EXPECT_EQ(valueOf(backend.Ask("GetUserData", bob.Ticket, hers), "BlockList"), "'); DROP TABLE players;--");
    EXPECT_EQ(backend.Ask("GetUserReadOnlyData", bob.Ticket, hers).Error(), "NotAuthorized");
    backend.Ask("UpdateUserData", ada.Ticket, R"({"Data":{"Diary":null}})");
    EXPECT_EQ(valueOf(backend.Ask("GetUserData", ada.Ticket, "{}"), "Diary"), "none");

    const std::string kept =
        Files::ReadText(backend.Folder + "/backend.db") + Files::ReadText(backend.Folder + "/backend.db-wal");
    EXPECT_NE(kept.find(ada.Id), std::string::npos);
    for (const std::string& secret : {SecretOf("ada"), ada.Ticket, backend.ServersSecret(), std::string("127.0.0.1")})
        EXPECT_EQ(kept.find(secret), std::string::npos);
}

TEST(BackendAccounts, RefusesWhatMakesNoSense)
{
    BackendRig backend;
    const std::string ada = backend.Login("ada").Ticket;
    const struct
    {
        const char *Operation, *Fields;
        std::string Ticket, Error;
    } cases[] = {
        {"GetTitleData", "{}", "", "NotAuthenticated"},
        {"GetTitleData", "{}", ada + "0", "NotAuthenticated"},
        {"GetTitleData", R"({"Keys":"LBSIncludeStandardLevels"})", ada, "InvalidParams"},
        {"GetTitleData", "[]", ada, "InvalidParams"},
        {"GetTitleData", "{\"Keys\":", ada, "InvalidParams"},
        {"UpdateUserData", R"({"Data":{"":"x"}})", ada, "InvalidParams"},
        {"LoginWithSteam", R"({"SteamTicket":"0123","CreateAccount":true})", "", "InvalidParams"},
        {"RedeemMatchmakerTicket", "{}", ada, "NotAuthorized"},
        {"DropTables", "{}", ada, "NotFound"},
    };
    for (const auto& wrong : cases)
        EXPECT_EQ(backend.Ask(wrong.Operation, wrong.Ticket, wrong.Fields).Error(), wrong.Error)
            << wrong.Operation << wrong.Fields;
    EXPECT_EQ(LogInAt(backend.Server->Url(), "stranger", false).Error(), "AccountNotFound");
    EXPECT_EQ(backend.Ask("GetTitleData", ada, std::string(2 << 20, ' ')).Status, 413);
    for (const char* path : {"", "Get/Title", "GetTitleData%0A"})
        EXPECT_EQ(backend.Ask(path, ada, "{}").Status, 400) << path << " would take a body of any length";
    for (int i = 0; i < 60; ++i)
        backend.Ask("GetTitleData", ada, "{}");
    EXPECT_EQ(backend.Ask("GetTitleData", ada, "{}").Error(), "TooManyRequests");
    backend.Time += 86'400;
    EXPECT_EQ(backend.Ask("GetTitleData", ada, "{}").Error(), "NotAuthenticated");
}

TEST(BackendAccounts, ABanHoldsUntilItsEndAndSaysWhy)
{
    BackendRig backend;
    const BackendRig::Player ada = backend.Login("ada");
    const auto ban = [&](const std::string& until)
    {
        backend.Service->Use(BackendSettings::Read("{\"Bans\":{\"" + ada.Id + R"(":{"Until":")" + until +
                                                       R"(","PlayerAction":"cheating","NumDays":3}}})",
                                                   "test"));
    };
    ban("2027-01-15T08:00:01Z");
    for (const RigAnswer& refusal : {backend.Ask("GetTitleData", ada.Ticket, "{}"), backend.TryToLogIn("ada")})
    {
        EXPECT_EQ(refusal.Error(), "AccountBanned");
        EXPECT_EQ(WriteJson(MemberOf(refusal.Body, "ErrorDetails")),
                  R"({"{\"PlayerAction\":\"cheating\",\"NumDays\":3}":["2027-01-15T08:00:01Z"]})");
    }
    backend.Time += 1;
    EXPECT_EQ(backend.Ask("GetTitleData", ada.Ticket, "{}").Error(), "");
    ban("Indefinite");
    EXPECT_EQ(backend.Ask("GetTitleData", ada.Ticket, "{}").Error(), "AccountBanned");
    EXPECT_THROW(ban("next Monday"), DataError);
    backend.Service->Use(
        BackendSettings::Read("{\"Bans\":{\"" + ada.Id + R"(":{"Until":"2027-01-17T00:00:00Z"}}})", "test"));
    EXPECT_EQ(WriteJson(MemberOf(backend.Ask("GetTitleData", ada.Ticket, "{}").Body, "ErrorDetails")),
              R"({"{\"NumDays\":2}":["2027-01-17T00:00:00Z"]})");
}

TEST(BackendAccounts, TitleDataWithWhatTheGameCannotReadIsRefused)
{
    const auto read = [](const std::string& data) { BackendSettings::Read("{\"TitleData\":{" + data + "}}", "test"); };
    for (const char* wrong :
         {R"("TwitchGameStreams":[{"user_id":5},{"user_id":"5"}])", R"("TwitchDevVideos":[{"title":7}])",
          R"("TwitchDevStreams":{})", R"("TikTokVideos":["https://a"])"})
        EXPECT_THROW(read(wrong), DataError) << wrong;
    EXPECT_NO_THROW(read(R"("TwitchGameStreams":[{"user_id":5,"title":"One","viewer_count":2}],"TikTokVideos":"")"));
}

TEST(BackendAccounts, TheLatestNewsComeFirst)
{
    const auto titles = [](const std::string& lastTime)
    {
        const std::string news = R"([{"Title":"a","Timestamp":"2027-01-31T12:00:00Z"},)"
                                 R"({"Title":"b","Timestamp":"2027-02-28"},{"Title":"c","Timestamp":")" +
                                 lastTime + "\"}]";
        const BackendSettings settings = BackendSettings::Read("{\"News\":" + news + "}", "test");
        std::string all;
        for (const BackendSettings::NewsItem& item : settings.News)
            all += item.Title;
        return all;
    };
    EXPECT_EQ(titles("2027-03-01"), "cba");
    EXPECT_EQ(titles("soon"), "abc");
}

TEST(BackendAccounts, ATicketIsGoodOnceAndForItsOwnKeyAlone)
{
    BackendRig backend;
    const std::string adasKey = SecretOf("ada");
    const auto challenge = [&] { return backend.Ask("GetLoginChallenge", "", "{}").Text("Challenge"); };
    const auto show = [&](const LoginTicket& ticket)
    { return backend.Ask("LoginWithSteam", "", R"({"CreateAccount":true,"SteamTicket":")" + ticket.Text() + "\"}"); };

    // An account from before keys were introduced: the backend knows only a hash, which finds the account one last
    // time.
    const std::string oldSecret = Secret::New(), oldHash = Secret::Hash(oldSecret);
    {
        BackendStore old(backend.Folder + "/backend.db");
        sqlite3* database = nullptr;
        ASSERT_EQ(sqlite3_open((backend.Folder + "/backend.db").c_str(), &database), SQLITE_OK);
        sqlite3_exec(database,
                     ("INSERT INTO players (id, secret, since) VALUES ('veteran', '" + oldHash + "', 0)").c_str(),
                     nullptr, nullptr, nullptr);
        sqlite3_close(database);
    }
    LoginTicket thief = LoginTicket::For(challenge(), Secret::New(), Secret::New());
    thief.OldName = oldHash.substr(0, 16);
    EXPECT_EQ(show(thief).Error(), "NotAuthenticated");
    EXPECT_NE(show(LoginTicket::For(challenge(), Secret::New(), Secret::New())).Text("PlayFabId"), "veteran");
    EXPECT_EQ(show(LoginTicket::For(challenge(), adasKey, oldSecret)).Text("PlayFabId"), "veteran");
    EXPECT_NE(show(LoginTicket::For(challenge(), Secret::New(), oldSecret)).Text("PlayFabId"), "veteran")
        << "the old secret, which others may have heard, opens nothing any more";

    const LoginTicket ticket = LoginTicket::For(challenge(), adasKey, Secret::New());
    EXPECT_EQ(show(ticket).Text("PlayFabId"), "veteran");
    EXPECT_EQ(show(ticket).Error(), "NotAuthenticated") << "somebody has listened";
    EXPECT_EQ(show(LoginTicket::For(std::string(64, '7'), adasKey, Secret::New())).Error(), "NotAuthenticated");
    const LoginTicket late = LoginTicket::For(challenge(), adasKey, Secret::New());
    backend.Time += 60;
    EXPECT_EQ(show(late).Error(), "NotAuthenticated");
}

TEST(BackendAccounts, KeepSixtyFourKilobytesAndWhatTheyHadBefore)
{
    BackendRig backend;
    const BackendRig::Player ada = backend.Login("ada");
    const auto write = [&](const char* key, size_t size)
    {
        return backend
            .Ask("UpdateUserData", ada.Ticket,
                 std::string(R"({"Data":{")") + key + "\":\"" + std::string(size, 'x') + "\"}}")
            .Status;
    };
    EXPECT_EQ(write("A", 60'000), 200);
    EXPECT_EQ(write("B", 6'000), 413);
    BackendStore(backend.Folder + "/backend.db").WriteUserData(ada.Id, {{"Old", std::string(200'000, 'o')}}, false);
    EXPECT_EQ(valueOf(backend.Ask("GetUserData", ada.Ticket, "{}"), "Old").size(), 200'000u);
    EXPECT_EQ(write("B", 1), 413);
    EXPECT_EQ(write("Old", 100'000), 200) << "less than before";
}

TEST(BackendAccounts, NobodyMakesThemWithoutEndAndThoseThatNobodyUsedGo)
{
    BackendRig backend;
    BackendSettings settings;
    settings.AccountsPerHour = 8;
    backend.Service->Use(settings);
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob"), cleo = backend.Login("cleo"),
                             dora = backend.Login("dora");
    EXPECT_EQ(backend.TryToLogIn("eve").Error(), "TooManyRequests");
    EXPECT_EQ(backend.Login("bob").Id, bob.Id) << "who has one can always come";
    backend.Ask("UpdateUserData", cleo.Ticket, R"({"Data":{"BlockList":"mine"}})");
    backend.Ask("IncreasePlayerStatistic", backend.ServersSecret(),
                R"({"PlayFabId":")" + dora.Id + R"(","StatisticName":"Wins","Value":1})");
    backend.Time += 31 * 86'400;
    EXPECT_NE(backend.Login("ada").Id, ada.Id);
    EXPECT_EQ(backend.Login("bob").Id, bob.Id);
    EXPECT_EQ(backend.Login("cleo").Id, cleo.Id);
    EXPECT_EQ(backend.Login("dora").Id, dora.Id);
}

TEST(BackendAccounts, EventsAreKeptForAWeekAndAnswersToASurveyForThreeMonths)
{
    BackendRig backend;
    const auto eventsAfter = [&](int days)
    {
        backend.Time += days * 86'400;
        backend.Login("ada"); // any request tidies up from time to time
        sqlite3* database = nullptr;
        EXPECT_EQ(sqlite3_open((backend.Folder + "/backend.db").c_str(), &database), SQLITE_OK);
        std::string names;
        const auto add = [](void* all, int, char** columns, char**)
        {
            *static_cast<std::string*>(all) += std::string(columns[0]) + " ";
            return 0;
        };
        sqlite3_exec(database, "SELECT name FROM events ORDER BY name", add, &names, nullptr);
        sqlite3_close(database);
        return names;
    };
    for (const char* name : {"Survey_HowFound", "connecting_to_server"})
        backend.Ask("WritePlayerEvent", backend.Login("ada").Ticket, std::string(R"({"EventName":")") + name + "\"}");
    EXPECT_EQ(eventsAfter(6), "Survey_HowFound connecting_to_server ");
    EXPECT_EQ(eventsAfter(1), "Survey_HowFound ");
    EXPECT_EQ(eventsAfter(82), "Survey_HowFound ");
    EXPECT_EQ(eventsAfter(1), "");
}

TEST(BackendAccounts, WhoWasThereLatelyCanComeBackAfterTheClockWasSetBack)
{
    BackendRig backend;
    const BackendRig::Player ada = backend.Login("ada");
    const std::string servers = backend.ServersSecret();
    backend.Ask("RegisterGame", servers, R"({"LobbyID":"L","GameMode":"Normal","MaxPlayers":2,"Address":"h:1"})");
    const auto find = [&](const BackendRig::Player& player)
    { return backend.Ask("Matchmake", player.Ticket, R"({"GameMode":"Normal"})").Text("Ticket"); };
    for (int i = 0; i < 12; ++i)
        find(backend.Login("ada"));
    backend.Service->Now = [&] { return backend.Time - 3600; };
    const BackendRig::Player again = backend.Login("ada");
    EXPECT_EQ(again.Id, ada.Id);
    EXPECT_EQ(backend.Ask("GetTitleData", again.Ticket, "{}").Error(), "");
    EXPECT_EQ(backend.Ask("RedeemMatchmakerTicket", servers, R"({"LobbyID":"L","Ticket":")" + find(again) + "\"}")
                  .Text("PlayFabId"),
              ada.Id);
}

TEST(BackendAccounts, ABanOutlivesTheSecretOfItsPlayer)
{
    BackendRig backend;
    const BackendRig::Player ada = backend.Login("ada"), bob = backend.Login("bob");
    BackendSettings settings;
    settings.Bans[ada.Id] = ParseJson(R"({"Until":"Indefinite"})");
    backend.Service->Use(settings);
    EXPECT_EQ(backend.TryToLogIn("ada, who has deleted hers").Error(), "NotAuthorized");
    EXPECT_EQ(backend.Login("bob").Id, bob.Id);
    const RigAnswer match = backend.Ask("RegisterGame", backend.ServersSecret(),
                                        R"({"LobbyID":"L","PlayerUserIds":[")" + ada.Id + "\",\"" + bob.Id + "\"]}");
    EXPECT_EQ(WriteJson(MemberOf(match.Body, "BannedUserIds")), "[\"" + ada.Id + "\"]");
    backend.Time += 86'400;
    EXPECT_EQ(backend.TryToLogIn("somebody else").Error(), "");
    backend.Service->Now = [&] { return backend.Time + 365 * 86'400; }; // a wrong clock
    EXPECT_EQ(backend.TryToLogIn("ada").Error(), "AccountBanned");
    backend.Service->Now = [&] { return backend.Time; };
    backend.Time += 3600;
    EXPECT_EQ(backend.TryToLogIn("a neighbour").Error(), "");

    for (const char* mode : {R"("Chess")", "77"})
        EXPECT_THROW(BackendSettings::Read(R"({"Bans":{"a":{"GameMode":)" + std::string(mode) + "}}}", "test"),
                     DataError);
    EXPECT_NO_THROW(BackendSettings::Read(R"({"Bans":{"a":{"GameMode":"BattleRoyale"},"b":{"GameMode":8}}})", "test"));
}

TEST(BackendAccounts, AVictoryThatIsReportedTwiceCountsOnce)
{
    const BackendRig backend;
    const BackendRig::Player ada = backend.Login("ada");
    for (const char* report : {"one", "one", "two"})
        backend.Ask("IncreasePlayerStatistic", backend.ServersSecret(),
                    R"({"PlayFabId":")" + ada.Id + R"(","StatisticName":"Wins","Value":1,"ReportId":")" + report +
                        "\"}");
    const RigAnswer answer = backend.Ask("GetPlayerStatistics", ada.Ticket, R"({"StatisticNames":["Wins"]})");
    EXPECT_EQ(MemberOf(MemberOf(answer.Body, "Statistics").Items().at(0), "Value").Whole(), 2);
}

TEST(BackendAccounts, HostedLevelsComeFromTheirFolderAlone)
{
    const BackendRig backend;
    Files::WriteText(backend.Folder + "/Levels/Space/One.json", "{\"is\":\"a level\"}");
    const auto get = [&](const std::string& path) { return backend.Service->FindLevelFile(path, "here").has_value(); };
    EXPECT_TRUE(get("Space/One.json"));
    for (const char* path : {"Space", "", "../backend.db", "Space/../../servers.secret", "/etc/passwd"})
        EXPECT_FALSE(get(path)) << path;
}

} // namespace tarnwick
