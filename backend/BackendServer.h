#pragma once
#include <memory>
#include <string>

namespace tarnwick
{

class BackendService;
struct BackendSettings;

/// Carries questions over HTTP, or HTTPS, to a BackendService, from its making to its end.
class BackendServer
{
public:
    /// Throws std::runtime_error when it cannot listen where the settings say.
    BackendServer(BackendService& service, const BackendSettings& settings);
    ~BackendServer();

    /// Limits and the certificate, which has been renewed, in place of the old ones. Throws std::runtime_error, and
    /// leaves the old, for a certificate that cannot be used.
    void Use(const BackendSettings& settings);
    /// By which players reach it: "http://127.0.0.1:8085".
    const std::string& Url() const { return _url; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::string _url;
};

} // namespace tarnwick
