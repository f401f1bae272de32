#include "engine/base/Files.h"
#include "tests/backend/BackendRig.h"
#include "tests/support/Await.h"
#include <gtest/gtest.h>
#include <netdb.h>
#include <unistd.h>

namespace tarnwick
{

// Mistakes that hosts make, and settings of their own.

TEST(BackendHost, StartsGamesWithTheCommandInTheSettings)
{
    std::string url, folder;
    {
        const BackendRig free; // finds a free port, which it releases at once
        url = free.Server->Url();
        folder = free.Folder + "-host";
    }
    const std::string settings = folder + "/settings.json", started = folder + "/started";
    Files::WriteText(settings,
                     R"({"StartGame":["/bin/sh","-c","touch $0",")" + started + R"("],"BuildVersion":"mine"})");
    // These are the options that ./serve passes.
    const BackendProcess backend({"--games", "/bin/false", "--build", "0.0", "--settings", settings, "--listen",
                                  url.substr(7), "--data", folder});
    ASSERT_TRUE(Await([&] { return AskBackend(url, "GetTitleData", "", "{}").Status != 0; }, [] {}));
    const RigAnswer match = AskBackend(url, "Matchmake", LogInAt(url, "ada").Text("SessionTicket"),
                                       R"({"BuildVersion":"mine","GameMode":"Normal","StartNewIfNoneFound":true})");
    EXPECT_EQ(match.Text("Status"), "Complete") << match.Text("ErrorMessage");
    EXPECT_TRUE(Await([&] { return Files::FileExists(started); }, [] {}));
    Files::Delete(folder);
}

TEST(BackendHost, RefusesANameThatOnlyThisMachineUnderstands)
{
    BackendSettings settings;
    for (const char* fine : {"127.0.0.1", "localhost", "203.0.113.5"})
    {
        settings.Host = fine;
        EXPECT_NO_THROW(BackendRig{settings}) << fine;
    }
    char name[256] = "";
    gethostname(name, sizeof name - 1);
    const hostent* found = gethostbyname(name);
    if (!found || found->h_addr_list[0][0] != 127)
        GTEST_SKIP() << "other machines can reach this one by its name";
    settings.Host = name;
    EXPECT_THROW(BackendRig{settings}, std::runtime_error);
}

TEST(BackendHost, ReadsWhyItCannotStart)
{
    const auto problemOf = [](const std::function<void()>& start)
    {
        try
        {
            start();
        }
        catch (const std::runtime_error& error)
        {
            return std::string(error.what());
        }
        return std::string("none");
    };
    BackendSettings settings;
    for (const std::string wrong : {"2001:db8::5", "203.0.113.5:8085", "http://203.0.113.5"})
    {
        settings.Host = wrong;
        EXPECT_EQ(problemOf([&] { BackendRig{settings}; }),
                  "Cannot find the address of '" + wrong + "'. It must be an IPv4 address, or a name that has one");
    }
    const BackendRig other;
    settings.Listen = other.Server->Url().substr(7);
    EXPECT_EQ(problemOf([&] { BackendServer(*other.Service, settings); }),
              "Cannot listen at " + settings.Listen + ". Is another ./serve running?");
}

TEST(BackendHost, HasAPortForEachGame)
{
    EXPECT_NO_THROW(BackendSettings::Read(R"({"MostGames":10000})", "test"));
    EXPECT_THROW(BackendSettings::Read(R"({"MostGames":10000,"FirstGamePort":50000})", "test"), DataError);
}

} // namespace tarnwick
