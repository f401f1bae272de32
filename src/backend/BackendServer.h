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

    /// Replaces the limits, and the certificate if the settings name other files. Throws std::runtime_error and keeps
    /// the old ones if the certificate is invalid, or if a change needs a restart.
    void Use(const BackendSettings& settings);
    /// Reads the certificate again if its files have changed. Throws std::runtime_error and keeps the old one if it is
    /// invalid.
    void RenewCertificate();
    /// The URL for programs on this machine: "http://127.0.0.1:8085".
    const std::string& Url() const { return _url; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::string _url;
};

} // namespace tarnwick
