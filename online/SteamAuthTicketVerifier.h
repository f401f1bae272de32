#pragma once
#include <functional>
#include <stdexcept>
#include <string>

namespace tarnwick
{

/// Proves to the backend who plays here. No shop vouches for a player, so his installation does: by a secret that it
/// made when it first needed one, and that only its user can read.
class SteamAuthTicketVerifier
{
public:
    struct NoTicket : std::runtime_error
    {
        using runtime_error::runtime_error;
        /// What to tell the player.
        const char* TextID = "noBackend";
    };

    /// Calls back with the ticket, in hexadecimal digits. Throws NoTicket where nobody wants one.
    void GetAuthSessionTicket(const std::function<void(const std::string&)>& callback);
    /// By which the service at an address knows this installation: another one for each host, and each of its services.
    static std::string TicketFor(const std::string& address, std::string_view service = {});
    /// Forgets the ticket.
    void LogOut() { _authTicketHexValue.clear(); }

private:
    std::string _authTicketHexValue;
};

} // namespace tarnwick
