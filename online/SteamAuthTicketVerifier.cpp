#include "online/SteamAuthTicketVerifier.h"
#include "engine/base/Secret.h"
#include "engine/base/Text.h"
#include "online/Backend.h"

namespace tarnwick
{

namespace
{
/// Of an address: "https://games.example:8085" is "games.example".
std::string hostIn(const std::string& address)
{
    const size_t scheme = address.find("://"), from = scheme == std::string::npos ? 0 : scheme + 3;
    const std::string host = address.substr(from, address.find('/', from) - from);
    const size_t port = host.rfind(':');
    return LowerCase(port == std::string::npos || host.ends_with(']') ? host : host.substr(0, port));
}

/// Where the save folder takes nothing, the player is a stranger at every start.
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
        app.Log.Warning(std::string("The account is not kept: ") + error.what());
        secret = Secret::New();
    }
    return secret;
}
} // namespace

void SteamAuthTicketVerifier::GetAuthSessionTicket(const std::function<void(const std::string&)>& callback)
{
    const std::string address = Backend::Address();
    if (address.empty())
        throw NoTicket("no backend is set");
    // Each backend gets a secret of its own, or one could play in the name of its players at another.
    _authTicketHexValue = Secret::Derived(installationSecret(), hostIn(address));
    callback(_authTicketHexValue);
}

} // namespace tarnwick
