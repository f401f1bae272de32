#pragma once
#include "online/Backend.h"
#include <functional>
#include <stdexcept>
#include <string>

namespace tarnwick
{

/// Proves the player's identity to the backend. There is no store that could confirm it, so the installation does. It
/// has a secret, created when it is first needed, that only its user can read. The secret never leaves the machine. It
/// is used to sign the backend's challenge.
class SteamAuthTicketVerifier
{
public:
    struct NoTicket : std::runtime_error
    {
        using runtime_error::runtime_error;
        /// The id of the message for the player.
        const char* TextID = "noBackend";
    };

    /// Calls `callback` with the ticket, in hexadecimal digits, or `whenRefused` if the backend sends no challenge to
    /// sign. Throws NoTicket if there is no backend.
    void GetAuthSessionTicket(const std::function<void(const std::string&)>& callback,
                              const std::function<void(const BackendAnswer&)>& whenRefused);
    /// The same, and logs in with the ticket. Calls back with the backend's last answer.
    void LogIn(const std::function<void(const BackendAnswer&)>& whenDone);
    /// Returns the secret that identifies this installation to a service at that address. It is different for each host
    /// and each `service`.
    static std::string TicketFor(const std::string& address, std::string_view service = {});
    /// Does nothing: a ticket is used up by the login, so there is nothing to cancel.
    void LogOut() {}
};

} // namespace tarnwick
