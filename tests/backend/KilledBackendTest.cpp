#include "engine/base/Files.h"
#include "tests/backend/BackendRig.h"
#include "tests/support/Await.h"
#include <gtest/gtest.h>

namespace tarnwick
{

TEST(KilledBackend, LosesNothingThatItHadConfirmed)
{
    std::string url, address, folder;
    {
        const BackendRig free; // finds a free port, which it releases at once
        url = free.Server->Url();
        address = url.substr(7);
        folder = free.Folder + "-killed";
    }
    const auto ask = [&](const char* operation, const std::string& ticket, const std::string& fields)
    {
        RigAnswer answer;
        Await([&] { return answer.Status != 0; }, [&] { answer = AskBackend(url, operation, ticket, fields); });
        return answer;
    };
    RigAnswer ada, match;
    std::string servers;
    {
        const BackendProcess backend({"--listen", address, "--data", folder});
        ask("GetLoginChallenge", "", "{}"); // until the backend responds
        ada = LogInAt(url, "ada");
        servers = Files::ReadText(folder + "/servers.secret");
        ask("RegisterGame", servers,
            R"({"LobbyID":"L","BuildVersion":"1","GameMode":"Normal","MaxPlayers":2,"Address":"h:1"})");
        match = ask("Matchmake", ada.Text("SessionTicket"), R"({"BuildVersion":"1","GameMode":"Normal"})");
        EXPECT_EQ(ask("UpdateUserData", ada.Text("SessionTicket"), R"({"Data":{"BlockList":"kept"}})").Status, 200);
    }
    {
        const BackendProcess backend({"--listen", address, "--data", folder});
        const RigAnswer data = ask("GetUserData", ada.Text("SessionTicket"), "{}");
        EXPECT_EQ(WriteJson(data.Body), R"({"Data":{"BlockList":{"Value":"kept","Permission":"Private"}}})");
        EXPECT_EQ(LogInAt(url, "ada").Text("PlayFabId"), ada.Text("PlayFabId"));
        EXPECT_EQ(ask("RedeemMatchmakerTicket", servers, R"({"LobbyID":"L","Ticket":")" + match.Text("Ticket") + "\"}")
                      .Text("PlayFabId"),
                  ada.Text("PlayFabId"));
    }
    Files::Delete(folder);
}

} // namespace tarnwick
