#include "engine/app/TestApp.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/web/Web.h"
#include "tests/backend/BackendRig.h"
#include "tests/runner/Apart.h"
#include "tests/support/Await.h"
#include <fstream>
#include <gtest/gtest.h>

EACH_TEST_RUNS_APART;

namespace tarnwick
{

// What changes while a backend runs, without anybody telling it.

namespace
{
std::string outputOf(const std::string& command)
{
    const std::unique_ptr<FILE, int (*)(FILE*)> pipe(popen(("{ " + command + "; } 2>/dev/null").c_str(), "r"), pclose);
    std::string text;
    for (int letter; (letter = std::fgetc(pipe.get())) != EOF;)
        text += static_cast<char>(letter);
    return Trim(text);
}

/// A folder with a certificate and its key.
struct Certificates
{
    std::string Folder = testing::TempDir() + "tarnwick-certificates-" + std::to_string(getpid());
    std::string Certificate = Folder + "/fullchain.pem", Key = Folder + "/privkey.pem";

    Certificates() { Files::CreateFolder(Folder); }
    ~Certificates() { Files::Delete(Folder); }
    void Make(const std::string& name, const char* kind = "ec -pkeyopt ec_paramgen_curve:prime256v1") const
    {
        outputOf("openssl req -x509 -nodes -days 2 -subj /CN=" + name + " -newkey " + kind + " -keyout " + Key +
                 " -out " + Certificate);
    }
    /// Returns the name in the certificate that a server shows.
    static std::string ShownAt(const std::string& url)
    {
        return outputOf("openssl s_client -connect " + url.substr(url.find("//") + 2) +
                        " < /dev/null | openssl x509 -noout -subject -nameopt multiline | sed -n 's/.*= //p'");
    }
};
} // namespace

TEST(BackendRenewal, GamesSayWhatIsWrongWithACertificate)
{
    const Certificates files;
    files.Make("127.0.0.1");
    BackendSettings settings;
    settings.CertificateFile = files.Certificate;
    settings.KeyFile = files.Key;
    const BackendRig backend(settings);
    TestApp player;
    std::string error;
    player.Get<Web>().Get(backend.Server->Url(),
                          Callback<const WebAnswer&>([&](const WebAnswer& answer) { error = answer.Error; }));
    ASSERT_TRUE(Await([&] { return !error.empty(); }, [&] { player.Frames(); }));
    EXPECT_NE(error.find("self-signed"), std::string::npos) << error;
}

TEST(BackendRenewal, ACertificateThatCannotBeUsedLeavesTheOldOneAndSaysWhy)
{
    const Certificates files;
    files.Make("first");
    BackendSettings settings;
    settings.CertificateFile = files.Certificate;
    settings.KeyFile = files.Key;
    const BackendRig backend(settings);
    EXPECT_EQ(Certificates::ShownAt(backend.Server->Url()), "first");
    const auto problem = [&]
    {
        try
        {
            backend.Server->RenewCertificate();
            return std::string("none");
        }
        catch (const std::runtime_error& error)
        {
            return std::string(error.what());
        }
    };
    const std::string begin = "The certificate or its key cannot be used. ", firstKey = Files::ReadText(files.Key);
    for (const char* kind : {"rsa:2048", "ec -pkeyopt ec_paramgen_curve:prime256v1"})
    {
        files.Make("second", kind);
        const std::string key = Files::ReadText(files.Key);
        Files::WriteText(files.Key, firstKey);
        EXPECT_EQ(problem(), begin + files.Key + " does not fit " + files.Certificate) << kind;
        Files::WriteText(files.Key, key);
    }
    const std::string certificate = Files::ReadText(files.Certificate);
    Files::WriteText(files.Certificate, certificate.substr(0, 100));
    EXPECT_EQ(problem(), begin + "There is no valid certificate in " + files.Certificate);
    Files::Delete(files.Certificate);
    EXPECT_EQ(problem(), begin + "Cannot open " + files.Certificate + ": No such file or directory");
    EXPECT_EQ(Certificates::ShownAt(backend.Server->Url()), "first");
    Files::WriteText(files.Certificate, certificate);
    EXPECT_EQ(problem(), "none");
    EXPECT_EQ(Certificates::ShownAt(backend.Server->Url()), "second");
}

TEST(BackendRenewal, ANewCertificateAndANewAddressCountWithoutARestart)
{
    const std::vector<std::string> withOwnHosts{"unshare", "--map-root-user", "--mount"};
    if (outputOf(Join(withOwnHosts, " ") + " echo allowed") != "allowed")
        GTEST_SKIP() << "only a process with its own mounts can have its own names";
    std::string address;
    {
        const BackendRig free; // finds a free port, which it releases at once
        address = free.Server->Url().substr(7);
    }
    const Certificates files;
    const std::string &folder = files.Folder, hosts = folder + "/hosts", started = folder + "/started",
                      settings = folder + "/settings.json", printed = folder + "/printed", url = "https://" + address;
    const auto nameIs = [&](const std::vector<std::string>& addresses)
    {
        std::ofstream file(hosts);
        for (const std::string& each : addresses)
            file << each << " play.example.org\n";
    };
    nameIs({"203.0.113.5"});
    files.Make("first");
    Files::WriteText(settings, R"({"CertificateFile":")" + files.Certificate + R"(","KeyFile":")" + files.Key +
                                   R"(","Url":"https://games.example.org",)" +
                                   R"("StartGame":["/bin/sh","-c","echo $* > )" + started + R"(","game"]})");
    std::vector<std::string> command = withOwnHosts;
    command.insert(command.end(),
                   {"/bin/sh", "-c", "mount --bind " + hosts + " /etc/hosts && exec \"$0\" \"$@\" > " + printed});
    const BackendProcess backend(
        {"--settings", settings, "--host", "play.example.org", "--listen", address, "--data", folder + "/data"},
        command);
    ASSERT_TRUE(Await([&] { return Certificates::ShownAt(url) == "first"; }, [] {}));
    EXPECT_NE(Files::ReadText(printed).find("./play --backend https://games.example.org\n"), std::string::npos);
    Files::WriteText(settings, "{ the host is just editing it");
    files.Make("second");
    nameIs({"203.0.113.88"});
    EXPECT_TRUE(Await([&] { return Certificates::ShownAt(url) == "second"; }, [] {}));
    const RigAnswer ada = LogInAt(url, "ada");
    const auto expectGameAt = [&](const std::string& numbers, const std::string& mode)
    {
        Files::Delete(started);
        const RigAnswer match =
            AskBackend(url, "Matchmake", ada.Text("SessionTicket"),
                       R"({"BuildVersion":"1","StartNewIfNoneFound":true,"GameMode":")" + mode + "\"}");
        ASSERT_EQ(match.Text("Status"), "Complete") << match.Text("ErrorMessage");
        ASSERT_TRUE(Await([&] { return Files::FileExists(started) && !Files::ReadText(started).empty(); }, [] {}));
        EXPECT_NE(Files::ReadText(started).find("--address=" + numbers + ":"), std::string::npos)
            << Files::ReadText(started);
    };
    expectGameAt("203.0.113.88", "Normal");

    // Name servers list several addresses in a different order each time.
    nameIs({"203.0.113.99", "203.0.113.88"});
    files.Make("third");
    backend.Reload();
    EXPECT_TRUE(Await([&] { return Certificates::ShownAt(url) == "third"; }, [] {}));
    expectGameAt("203.0.113.88", "DuelInvite");

    nameIs({"127.0.0.1"}); // which is useless to others
    Files::Delete(files.Certificate);
    Files::WriteText(settings, R"({"CertificateFile":")" + files.Certificate + R"(","KeyFile":")" + files.Key +
                                   R"(","Bans":{")" + ada.Text("PlayFabId") + R"(":{}}})");
    backend.Reload();
    const auto isBanned = [&]
    { return AskBackend(url, "GetTitleData", ada.Text("SessionTicket"), "{}").Error() == "AccountBanned"; };
    EXPECT_TRUE(Await(isBanned, [] {})) << "a ban must not wait for a name server or a certificate";
}

} // namespace tarnwick
