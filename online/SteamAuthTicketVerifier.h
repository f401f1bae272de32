#pragma once
#include "online/Backend.h"
#include <functional>
#include <stdexcept>
#include <string>

namespace tarnwick
{

/// Proves to the backend who plays here. No shop vouches for a player, so his installation does: by a secret that it
/// made when it first needed one, and that only its user can read. The secret stays here: it signs what the backend
/// asks.
class SteamAuthTicketVerifier
{
public:
    struct NoTicket : std::runtime_error
    {
        using runtime_error::runtime_error;
        /// What to tell the player.
        const char* TextID = "noBackend";
    };

    /// Calls back with the ticket, in hexadecimal digits; the other one where the backend gives no challenge to sign.
    /// Throws NoTicket where nobody wants one.
    void GetAuthSessionTicket(const std::function<void(const std::string&)>& callback,
                              const std::function<void(const BackendAnswer&)>& whenRefused);
    /// By which the service at an address knows this installation: another one for each host, and each of its services.
    static std::string TicketFor(const std::string& address, std::string_view service = {});
    /// A ticket opens the account once, and at once: nothing is left to cancel.
    void LogOut() {}
};

} // namespace tarnwick
