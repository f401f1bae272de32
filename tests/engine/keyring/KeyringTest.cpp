#include "engine/keyring/Keyring.h"
#include "engine/app/TestApp.h"
#include "tests/support/Await.h"
#include <gtest/gtest.h>

namespace tarnwick
{

namespace
{
std::optional<std::string> keptIn(TestApp& app, const std::string& name)
{
    std::optional<std::string> answer;
    app.Get<Keyring>().Read(name, Callback<const std::string&>([&](const std::string& secret) { answer = secret; }));
    EXPECT_FALSE(answer) << "never inside the call";
    Await([&] { return answer.has_value(); }, [&] { app.Frames(); });
    return answer;
}
} // namespace

TEST(Keyring, ThatIsClosedKeepsNothing)
{
    TestApp app;
    app.Get<Keyring>().Keep("token", "secret");
    EXPECT_EQ(keptIn(app, "token"), "");
}

/// The next test runs this one on a desktop of its own.
TEST(DISABLED_KeyringOnDesktop, KeepsReplacesAndForgets)
{
    for (const char* secret : {"first", "sécond \"two\"", ""})
    {
        TestApp app;
        app.Get<Keyring>().Open("Tarnwick's tests");
        app.Get<Keyring>().Keep("token", secret);
        app.Get<Keyring>().Keep("other", "one");
        EXPECT_EQ(keptIn(app, "token"), secret);
        TestApp later;
        later.Get<Keyring>().Open("Tarnwick's tests");
        EXPECT_EQ(keptIn(later, "token"), secret);
        EXPECT_EQ(keptIn(later, "other"), "one");
        TestApp foreign;
        foreign.Get<Keyring>().Open("Another program");
        EXPECT_EQ(keptIn(foreign, "other"), "");
    }
}

TEST(Keyring, OfTheDesktopKeepsReplacesAndForgets)
{
    const std::string program = std::filesystem::read_symlink("/proc/self/exe");
    std::string home = testing::TempDir() + "keyring-XXXXXX";
    ASSERT_TRUE(mkdtemp(home.data()));
    const std::string command =
        "HOME=" + home + " XDG_DATA_HOME=" + home + " XDG_RUNTIME_DIR=" + home +
        " timeout 60 dbus-run-session -- sh -c 'printf password | gnome-keyring-daemon --unlock --components=secrets "
        "> /dev/null 2>&1; exec \"$0\" --gtest_also_run_disabled_tests --gtest_filter=\"DISABLED_KeyringOnDesktop.*\" "
        "> \"$HOME/log\" 2>&1' '" +
        program + "'";
    EXPECT_EQ(std::system(command.c_str()), 0) << "see " << home << "/log";
}

} // namespace tarnwick
