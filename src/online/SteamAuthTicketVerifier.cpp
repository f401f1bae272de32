#include "online/SteamAuthTicketVerifier.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include "engine/web/Web.h"
#include "net/schema/LoginTicket.h"
#include "online/Backend.h"

namespace tarnwick
{

namespace
{
/// If the save folder is not writable, the player gets a new account at every start.
struct InstallationSecret
{
    std::string Value;
};

const std::string& installationSecret()
{
    App& app = App::Current();
    std::string& secret = app.Kept<InstallationSecret>().Value;
    if (!secret.empty())
        return secret;
    try
    {
        secret = Secret::OfFile(app.Settings.Saves + "/account.secret");
    }
    catch (const std::runtime_error& error)
    {
        app.Log.Warning(
            std::string("The account will be lost when the game ends, because its secret cannot be stored: ") +
            error.what());
        secret = Secret::New();
    }
    return secret;
}
} // namespace

void SteamAuthTicketVerifier::GetAuthSessionTicket(const std::function<void(const std::string&)>& callback,
                                                   const std::function<void(const BackendAnswer&)>& whenRefused)
{
    const std::string address = Backend::Address();
    if (address.empty())
        throw NoTicket("no backend is set");
    const auto onAnswer = [callback, whenRefused, secret = TicketFor(address, "key "),
                           oldSecret = TicketFor(address)](const BackendAnswer& answer)
    {
        if (answer.HasFailed())
            return whenRefused(answer);
        callback(LoginTicket::For(answer.Text({"Challenge"}).value_or(""), secret, oldSecret).Text());
    };
    Backend::Call("GetLoginChallenge", Node::MakeRecord(), Backend::WhenDone(onAnswer));
}

void SteamAuthTicketVerifier::LogIn(const std::function<void(const BackendAnswer&)>& whenDone)
{
    const auto logIn = [whenDone](const std::string& ticket)
    {
        Backend::Call("LoginWithSteam",
                      Backend::Fields({{"SteamTicket", Node::Of(ticket)},
                                       {"CreateAccount", Node::Of(true)},
                                       {"DisplayName", Node::Of(Backend::PlayerName())}}),
                      Backend::WhenDone(whenDone));
    };
    GetAuthSessionTicket(logIn, whenDone);
}

std::string SteamAuthTicketVerifier::TicketFor(const std::string& address, std::string_view service)
{
    // Each host gets its own secret. Otherwise, one backend could impersonate its players on another. The web library
    // determines the host, because a URL can be written so that it seems to belong to another one.
    return Secret::Derived(installationSecret(), std::string(service) + LowerCase(Web::HostOf(address)));
}

} // namespace tarnwick
