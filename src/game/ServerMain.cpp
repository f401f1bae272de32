/*
 * Runs one match as a program of its own: it reads the options, builds the App, fills in the
 * MatchServerSettings, loads the scene and loops until the match ends. The settings decide where
 * clients connect, how the backend knows this match and how players are identified. Later blocks
 * overwrite what earlier ones set, so their order matters. The exit code is 2 for wrong options, 1
 * if the scene does not load, and otherwise the match's own.
 */
#include "core/foundation/GameVersionManager.h"
#include "engine/base/Files.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "engine/session/EnetTransport.h"
#include "engine/web/Web.h"
#include "game/Game.h"
#include "game/Options.h"
#include "match/hub/MatchRegistration.h"
#include "online/Backend.h"
#include <csignal>
#include <cstdio>

using namespace tarnwick;

// The same game without a window and sound. It hosts one match of the mode given by -game_mode=NAME.
int main(int count, char** values)
{
    std::signal(SIGPIPE, SIG_IGN); // the match goes on when the program that reads its log has ended
    AppSettings settings;
    settings.CommandLine.assign(values + 1, values + count);
    try
    {
        settings.Arguments = ReadOptions(settings.CommandLine, ServerOptions());
    }
    catch (const std::invalid_argument& error)
    {
        std::fprintf(stderr, "%s\n\n%s", error.what(), Usage("tarnwick-server", ServerOptions()).c_str());
        return 2;
    }
    // Keeps its own copy of the arguments, because `settings` is moved into the App below while
    // this is still in use.
    const auto given = [arguments = settings.Arguments](const char* name, std::string otherwise)
    {
        const auto found = arguments.find(name);
        return found == arguments.end() ? otherwise : found->second;
    };
    if (settings.Arguments.contains("help"))
    {
        std::fputs(Usage("tarnwick-server", ServerOptions()).c_str(), stdout);
        return 0;
    }
    // Has no effect if --backend was given. It must happen before the settings are moved.
    settings.Arguments.try_emplace("backend", "none"); // ignore the address kept from an earlier start
    settings.Data = DataFolders();
    settings.Saves = given("saves", Folders::Of("tarnwick-server", {}).PlayerData);
    App app(std::move(settings));
    GameVersionManager::SetMultiplayerServerBuild(app);
    AddEngine(app);
    AddGame(app);

    App::Entered here(app);
    MatchServerSettings& match = MatchServer::Settings();
    // Both values are worked out now and captured by copy; the transport is created when Listen is
    // called. If ToInt yields no number, MostNewcomers applies.
    match.Listen = [address = given("listen", "127.0.0.1:7777"),
                    newcomers = ToInt(given("newcomers", "")).value_or(EnetTransport::MostNewcomers)]
    { return EnetTransport::Server(address, newcomers); };
    match.HostName = given("name", "");
    match.AtBackend.Address = given("address", given("listen", "127.0.0.1:7777"));
    if (app.Settings.Arguments.contains("secret"))
    {
        // Trimmed, so a line break at the end of the file does not become part of the secret.
        const std::string secret = Trim(Files::ReadText(given("secret", "")));
        // Replaces the whole struct, so the address set above is carried over. Without --lobby,
        // each start gets a new id.
        match.AtBackend = {.LobbyID = given("lobby", NewGuid()),
                           .Region = given("region", "EUWest"),
                           .Address = match.AtBackend.Address,
                           .ChallengeID = given("challenge", "")};
        // From here on the lobby's id takes the place of --name.
        match.HostName = match.AtBackend.LobbyID;
        match.Identify = MatchRegistration::Identify;
        Backend::SetTicket(secret);
    }
    if (app.Settings.Arguments.contains("backend-at"))
    {
        app.Get<Web>().Redirect(Backend::Address(), given("backend-at", ""));
        // The backend knows how players reach this machine at present.
        if (std::string& address = match.AtBackend.Address; given("listen", "").starts_with("0.0.0.0:"))
            address.erase(0, address.rfind(':'));
    }
    match.Administrators = Split(given("administrators", ""), ',');
    // Comes after the block for --secret, so its Identify wins if both options are given. The
    // client's ticket serves as both values of the identity.
    if (app.Settings.Arguments.contains("guests"))
        match.Identify = [](const ConnectProtocolToken& token, const MatchServerSettings::Introduction& whenKnown) {
            whenKnown(PlayerIdentity{token.MatchMakingTicket, token.MatchMakingTicket});
        };
    app.World.LoadScene("Gameplay");
    app.Frame(0);
    if (app.World.SceneName().empty())
        return 1; // the log contains the reason
    RunLoop(app);
    // `match` is a reference, so this reads the code as it stands after the loop.
    return match.ExitCode;
}
