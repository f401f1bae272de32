#include "engine/base/Files.h"
#include "tests/backend/BackendRig.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
std::string valueOf(const RigAnswer& answer, const char* key)
{
    const Node* data = answer.Body.Find("Data");
    const Node* datum = data ? data->Find(key) : nullptr;
    return datum ? datum->Find("Value")->Text() : "none";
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
    for (const std::string& secret : {SecretOf("ada"), ada.Ticket, backend.ServersSecret()})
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
        {"LoginWithSteam", R"({"SteamTicket":"00112233445566778899aabbccddeeff"})", "", "AccountNotFound"},
        {"RedeemMatchmakerTicket", "{}", ada, "NotAuthorized"},
        {"DropTables", "{}", ada, "NotFound"},
    };
    for (const auto& wrong : cases)
        EXPECT_EQ(backend.Ask(wrong.Operation, wrong.Ticket, wrong.Fields).Error(), wrong.Error)
            << wrong.Operation << wrong.Fields;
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
    for (const RigAnswer& refusal :
         {backend.Ask("GetTitleData", ada.Ticket, "{}"),
          backend.Ask("LoginWithSteam", "", R"({"SteamTicket":")" + SecretOf("ada") + "\"}")})
    {
        EXPECT_EQ(refusal.Error(), "AccountBanned");
        EXPECT_EQ(WriteJson(*refusal.Body.Find("ErrorDetails")),
                  R"({"{\"PlayerAction\":\"cheating\",\"NumDays\":3}":["2027-01-15T08:00:01Z"]})");
    }
    backend.Time += 1;
    EXPECT_EQ(backend.Ask("GetTitleData", ada.Ticket, "{}").Error(), "");
    ban("Indefinite");
    EXPECT_EQ(backend.Ask("GetTitleData", ada.Ticket, "{}").Error(), "AccountBanned");
    EXPECT_THROW(ban("next Monday"), DataError);
    backend.Service->Use(
        BackendSettings::Read("{\"Bans\":{\"" + ada.Id + R"(":{"Until":"2027-01-17T00:00:00Z"}}})", "test"));
    EXPECT_EQ(WriteJson(*backend.Ask("GetTitleData", ada.Ticket, "{}").Body.Find("ErrorDetails")),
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
