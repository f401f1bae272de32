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

/// Hears what becomes of ads, on the game's own thread.
class AdListener
{
public:
    virtual ~AdListener() = default;
    virtual void OnAdStarted(const std::string& placement) = 0;
    virtual void OnAdFinished(const std::string& placement, AdResult result) = 0;
    virtual void OnAdError(const std::string& message) = 0;
};

/// Whoever delivers ads to this device. This one has none and asks nobody: no placement is ever ready. A platform that
/// has a service, or a test, puts its own in its place before the loader starts.
class AdNetwork
{
public:
    virtual ~AdNetwork() = default;

    /// That of this App.
    static AdNetwork& Current();
    static void Use(std::unique_ptr<AdNetwork> network);

    /// May be none.
    AdListener* Listener = nullptr;

    virtual void Initialize(const std::string& /*gameId*/, bool /*testMode*/) {}
    virtual bool IsReady(const std::string& /*placement*/) const { return false; }
    virtual void Show(const std::string& /*placement*/) {}
    virtual void HideBanner() {}
    /// The device has a connection to the internet.
    virtual bool IsReachable() const { return true; }
};

} // namespace tarnwick
