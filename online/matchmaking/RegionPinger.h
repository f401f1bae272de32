#pragma once
#include "online/matchmaking/RegionPing.h"

namespace tarnwick
{

class HostLookup;

/// Times one request to a web server. Its Web belongs to the App, so a ping may be forgotten at any time.
class CustomPing
{
public:
    explicit CustomPing(const std::string& url);

    /// Whatever the server has said, if anything.
    bool isDone() const { return _state->IsDone; }
    /// Milliseconds, one way.
    int time() const { return static_cast<int>(_state->Seconds * 1000 * 0.5); }

private:
    struct State
    {
        double Seconds = 0;
        bool IsDone = false;
    };
    std::shared_ptr<State> _state = std::make_shared<State>();
};

/// Measures once how far the backend's regions are. Whoever made it destroys it when it has told.
class RegionPinger : public Component
{
public:
    /// Seconds. What has not answered by then is left out.
    static constexpr double WaitForPingsTimeout = 10;

    RegionPinger();
    ~RegionPinger() override;

    /// Fills `regionPings`, nearest first, as the answers come in. Then one of the two is called: `onError` with the id
    /// of a text when no host at all could be found.
    void GetRegionPings(const std::vector<GameServerRegion>& regions, std::vector<RegionPing>& regionPings,
                        Callback<> onComplete, Callback<const std::string&> onError);
    bool hasNotCompleted() const { return _regionPings; }

    void OnFrame() override;

private:
    struct ActiveRegionPing;
    /// True when there is nothing more to expect from it.
    bool follow(ActiveRegionPing& region);

    std::vector<std::unique_ptr<ActiveRegionPing>> _activePings;
    std::vector<RegionPing>* _regionPings = nullptr;
    Callback<> _onComplete;
    Callback<const std::string&> _onError;
    double _pingStartTime = 0;
    bool _hasErrorOccured = false;
};

} // namespace tarnwick
