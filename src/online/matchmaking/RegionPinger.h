#pragma once
#include "online/matchmaking/RegionPing.h"

namespace tarnwick
{

class HostLookup;

/// Measures the duration of one request to a web server. It can be destroyed at any time, because the request belongs
/// to the App.
class CustomPing
{
public:
    explicit CustomPing(const std::string& url);

    /// True once the request has ended, even if it failed.
    bool isDone() const { return _state->IsDone; }
    /// In milliseconds, for one direction.
    int time() const { return static_cast<int>(_state->Seconds * 1000 * 0.5); }

private:
    struct State
    {
        double Seconds = 0;
        bool IsDone = false;
    };
    std::shared_ptr<State> _state = std::make_shared<State>();
};

/// Measures the pings of the backend's regions once. Its creator destroys it after the callback.
class RegionPinger : public Component
{
public:
    /// In seconds. Regions that have not responded by then are left out.
    static constexpr double WaitForPingsTimeout = 10;

    RegionPinger();
    ~RegionPinger() override;

    /// Fills `regionPings` as the responses arrive, sorted by ping. After that, it calls `onError`, with
    /// the id of a text, if there are no pings and a host could not be found. Otherwise, it calls `onComplete`.
    void GetRegionPings(const std::vector<GameServerRegion>& regions, std::vector<RegionPing>& regionPings,
                        Callback<> onComplete, Callback<const std::string&> onError);
    bool hasNotCompleted() const { return _regionPings; }

    void OnFrame() override;

private:
    struct ActiveRegionPing;
    /// Returns true when the region is finished, successfully or not.
    bool follow(ActiveRegionPing& region);

    std::vector<std::unique_ptr<ActiveRegionPing>> _activePings;
    std::vector<RegionPing>* _regionPings = nullptr;
    Callback<> _onComplete;
    Callback<const std::string&> _onError;
    double _pingStartTime = 0;
    bool _hasErrorOccured = false;
};

} // namespace tarnwick
