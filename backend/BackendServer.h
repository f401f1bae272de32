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

    /// By which players reach it: "http://127.0.0.1:8085".
    const std::string& Url() const { return _url; }

private:
    struct Inside;
    std::unique_ptr<Inside> _inside;
    std::string _url;
};

} // namespace tarnwick
