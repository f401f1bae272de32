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

    /// Replaces the limits, and the certificate if its files have changed. Throws std::runtime_error and keeps the old
    /// ones if the certificate is invalid, or if TLS would be switched on or off.
    void Use(const BackendSettings& settings);
    /// Its own URL, without a web server in front of it: "http://play.example.org:8085".
    const std::string& Url() const { return _url; }
    /// Where programs on this machine connect to it: "127.0.0.1:8085".
    const std::string& Address() const { return _address; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::string _url, _address;
};

} // namespace tarnwick
