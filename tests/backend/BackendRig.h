#pragma once
#include "backend/BackendServer.h"
#include "backend/BackendService.h"

namespace tarnwick
{

/// Calls a backend over HTTP, as the game does.
struct RigAnswer
{
    int Status = 0;
    Node Body;
    std::string Text(const char* name) const;
    std::string Error() const { return Text("Error"); }
};
RigAnswer AskBackend(const std::string& url, const std::string& operation, const std::string& ticket,
                     const std::string& fields);
/// Returns the same secret for the same player every time.
std::string SecretOf(const std::string& name);
/// Logs in as the game does: with a new ticket, which can be used only once.
RigAnswer LogInAt(const std::string& url, const std::string& name, bool createsAccount = true);

/// A backend on a free port of this machine. Its clock stands still.
class BackendRig
{
public:
    explicit BackendRig(BackendSettings settings = {});
    ~BackendRig();

    const std::string Folder;
    int64_t Time = 1'800'000'000;
    std::unique_ptr<BackendService> Service;
    std::unique_ptr<BackendServer> Server;

    RigAnswer Ask(const std::string& operation, const std::string& ticket, const std::string& fields) const
    {
        return AskBackend(Server->Url(), operation, ticket, fields);
    }
    struct Player
    {
        std::string Id, Ticket;
    };
    Player Login(const std::string& name) const;
    RigAnswer TryToLogIn(const std::string& name) const { return LogInAt(Server->Url(), name); }
    /// The secret that a game server must present.
    std::string ServersSecret() const;
};

/// Returns the path of a program in the build folder, such as "game/tarnwick-server".
std::string BuiltProgram(const std::string& path);

/// Runs the real program.
class BackendProcess
{
public:
    /// `start` are the words of a command that runs the program, if it cannot be started directly.
    explicit BackendProcess(const std::vector<std::string>& options, const std::vector<std::string>& start = {});
    ~BackendProcess() { Kill(); }
    void Kill();
    /// Sends the signal that reloads the settings.
    void Reload() const;

private:
    int _process;
};

} // namespace tarnwick
