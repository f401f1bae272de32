#include "backend/BackendServer.h"
#include "backend/BackendService.h"
#include "engine/base/Files.h"
#include <csignal>
#include <cstdio>
#include <functional>
#include <sys/resource.h>
#include <sys/stat.h>

using namespace tarnwick;

namespace
{
constexpr const char* usage = R"(Usage: tarnwick-backend [OPTION VALUE …]
Manages accounts and matchmaking for online games; see docs/hosting.md.
  --settings FILE     reads the settings from this file. SIGHUP reloads it
  --host NAME         the name or address by which players reach this machine. Without it, only players on this machine
                      can connect
  --listen HOST:PORT  listens at this address instead of port 8085
  --data FOLDER       stores files in this folder instead of ~/.local/share/tarnwick-backend
  --games PROGRAM     the game server to start for each new match
  --build VERSION     the version of the game that those servers run
If an option is also set in the file, the option takes precedence, except for --games and --build.
)";

struct Options
{
    std::string SettingsFile;
    BackendSettings Given;
};

/// Returns false if there is an unknown option or a missing value.
bool readOptions(int count, char** values, Options& options)
{
    BackendSettings& given = options.Given;
    given.Host.clear();
    for (int i = 1; i + 1 < count; i += 2)
    {
        const std::string name = values[i], value = values[i + 1];
        if (name == "--settings")
            options.SettingsFile = value;
        else if (name == "--listen")
            given.Listen = value;
        else if (name == "--data")
            given.Folder = value;
        else if (name == "--games")
            given.GameServer = value;
        else if (name == "--build")
            given.BuildVersion = value;
        else if (name == "--host")
            given.Host = value;
        else
            return false;
    }
    return count % 2 == 1;
}

BackendSettings settingsBy(const Options& options)
{
    BackendSettings settings;
    if (!options.SettingsFile.empty())
        settings = BackendSettings::Read(Files::ReadText(options.SettingsFile), options.SettingsFile);
    for (const auto field : {&BackendSettings::Listen, &BackendSettings::Folder, &BackendSettings::Host})
        if (!(options.Given.*field).empty())
            settings.*field = options.Given.*field;
    settings.GameServer = options.Given.GameServer;
    // ./serve always passes these two. The host's own command replaces them.
    if (settings.StartGame.empty() && !settings.GameServer.empty())
        settings.StartGame = {settings.GameServer};
    const std::string& built = options.Given.BuildVersion;
    if (settings.BuildVersion.empty())
        settings.BuildVersion = built;
    else if (!built.empty() && settings.BuildVersion != built)
        std::fprintf(stderr,
                     "Only players with version %s can start games, as the settings contain this \"BuildVersion\". The "
                     "servers that were built here have version %s.\n",
                     settings.BuildVersion.c_str(), built.c_str());
    return settings;
}

sigset_t setOf(std::initializer_list<int> signals)
{
    sigset_t set;
    sigemptyset(&set);
    for (const int signal : signals)
        sigaddset(&set, signal);
    return set;
}

void reload(const Options& options, BackendService& service, BackendServer& server)
{
    try
    {
        const BackendSettings settings = settingsBy(options);
        server.Use(settings);
        service.Use(settings);
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "The settings cannot be reloaded, so the old ones stay in effect: %s\n", error.what());
    }
}

/// Something that is renewed by the clock.
class Renewal
{
public:
    explicit Renewal(const char* otherwise) : _otherwise(otherwise) {}
    /// Problems that last are printed once. Others are normal: a file is just being written, or a line is down.
    void Try(const std::function<void()>& renew)
    {
        try
        {
            renew();
            _failures = 0;
        }
        catch (const std::exception& error)
        {
            if (++_failures == 3)
                std::fprintf(stderr, "%s. %s\n", error.what(), _otherwise);
        }
    }

private:
    const char* const _otherwise;
    int _failures = 0;
};
} // namespace

int main(int count, char** values)
{
    Options options;
    if (!readOptions(count, values, options))
    {
        const bool asksForHelp = count == 2 && std::string(values[1]) == "--help";
        std::fputs(usage, asksForHelp ? stdout : stderr);
        return asksForHelp ? 0 : 2;
    }
    umask(077);     // other users must not read the backend's files
    rlimit files{}; // each connection counts as a file
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    const sigset_t endings = setOf({SIGINT, SIGTERM}), signals = setOf({SIGINT, SIGTERM, SIGHUP});
    pthread_sigmask(SIG_BLOCK, &signals, nullptr); // also for all threads created later
    try
    {
        const BackendSettings settings = settingsBy(options);
        BackendService service(settings);
        BackendServer server(service, settings);
        std::printf("Players connect with:  ./play --backend %s\n"
                    "To choose the name that other players see, they add:  --name TEXT\n"
                    "Another player on the same machine adds:  --saves FOLDER\n",
                    service.Url().c_str());
        std::fflush(stdout);
        Renewal certificate("The old certificate stays in use"), address("Players are sent to the old address");
        while (true)
        {
            const timespec halfAMinute{.tv_sec = 30, .tv_nsec = 0};
            const int signal = sigtimedwait(&signals, nullptr, &halfAMinute);
            if (signal == SIGINT || signal == SIGTERM)
                return 0;
            if (signal == SIGHUP)
                reload(options, service, server);
            // Nobody tells the backend when the address or the certificate changes. The settings are not read again by
            // the clock, because the host may be editing them. A name server can take long to respond. Meanwhile, a
            // signal ends the program at once, which loses nothing.
            pthread_sigmask(SIG_UNBLOCK, &endings, nullptr);
            address.Try([&] { service.RenewAddress(); });
            pthread_sigmask(SIG_BLOCK, &endings, nullptr);
            certificate.Try([&] { server.RenewCertificate(); });
        }
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
