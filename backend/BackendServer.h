#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

class BackendService;
struct BackendSettings;

/// Receives HTTP or HTTPS requests for a BackendService, from its construction to its destruction.
class BackendServer
{
public:
    /// Throws std::runtime_error if it cannot listen at the address in the settings.
    BackendServer(BackendService& service, const BackendSettings& settings);
    ~BackendServer();

    /// Replaces the limits and the certificate, for example after it has been renewed. Throws std::runtime_error and
    /// keeps the old ones if the certificate is invalid, or if TLS would be switched on or off.
    void Use(const BackendSettings& settings);
    /// The URL for players: "http://127.0.0.1:8085".
    const std::string& Url() const { return _url; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::string _url;
};

} // namespace tarnwick
