#pragma once

#include <memory>
#include <string>

namespace tarnwick
{

enum class AdResult
{
    Failed,
    Skipped,
    Finished
};

/// Receives notifications about ads, on the game's main thread.
class AdListener
{
public:
    virtual ~AdListener() = default;
    virtual void OnAdStarted(const std::string& placement) = 0;
    virtual void OnAdFinished(const std::string& placement, AdResult result) = 0;
    virtual void OnAdError(const std::string& message) = 0;
};

/// The service that delivers ads to this device. The default has none and sends no requests: no placement is ever
/// ready. A platform that has such a service, or a test, installs its own before the loader starts.
class AdNetwork
{
public:
    virtual ~AdNetwork() = default;

    /// The one that belongs to the current App.
    static AdNetwork& Current();
    static void Use(std::unique_ptr<AdNetwork> network);

    /// Optional.
    AdListener* Listener = nullptr;

    virtual void Initialize(const std::string& /*gameId*/, bool /*testMode*/) {}
    virtual bool IsReady(const std::string& /*placement*/) const { return false; }
    virtual void Show(const std::string& /*placement*/) {}
    virtual void HideBanner() {}
    /// True if the device has an internet connection.
    virtual bool IsReachable() const { return true; }
};

} // namespace tarnwick
