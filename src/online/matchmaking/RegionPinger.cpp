#include "online/matchmaking/RegionPinger.h"
#include "core/localization/LocalizedStrings.h"
#include "engine/web/HostLookup.h"
#include "engine/web/Web.h"

namespace tarnwick
{

namespace
{
constexpr std::pair<PreferredRegion, std::optional<BackendRegion>> preferredRegions[] = {
    {PreferredRegion::Auto, std::nullopt},
    {PreferredRegion::Australia, BackendRegion::Australia},
    {PreferredRegion::Brazil, BackendRegion::Brazil},
    {PreferredRegion::EUWest, BackendRegion::EUWest},
    {PreferredRegion::Japan, BackendRegion::Japan},
    {PreferredRegion::Singapore, BackendRegion::Singapore},
    {PreferredRegion::USEast, BackendRegion::USEast}};

/// Returns the position and the length of the host in "http://host:port/path".
std::pair<size_t, size_t> hostIn(const std::string& url)
{
    const size_t scheme = url.find("://"), from = scheme == std::string::npos ? 0 : scheme + 3;
    return {from, std::min(url.find_first_of(":/", from), url.size()) - from};
}
} // namespace

BackendRegion PreferredRegionUtils::RegionForPreferredRegion(PreferredRegion region)
{
    for (const auto& [preferred, backend] : preferredRegions)
        if (preferred == region && backend)
            return *backend;
    throw std::invalid_argument("Need valid preferred region.");
}

std::vector<PreferredRegion> PreferredRegionUtils::GetAvailableRegions()
{
    std::vector<PreferredRegion> all;
    for (const auto& each : preferredRegions)
        all.push_back(each.first);
    return all;
}

CustomPing::CustomPing(const std::string& url)
{
    App::Current().Get<Web>().Get(url, Callback<const WebAnswer&>(
                                           [state = _state](const WebAnswer& answer)
                                           {
                                               state->Seconds = answer.Seconds;
                                               state->IsDone = true;
                                           }));
}

struct RegionPinger::ActiveRegionPing
{
    GameServerRegion Region;
    HostLookup Lookup;
    std::optional<CustomPing> Ping;
};

RegionPinger::RegionPinger() = default;
RegionPinger::~RegionPinger() = default;

void RegionPinger::GetRegionPings(const std::vector<GameServerRegion>& regions, std::vector<RegionPing>& regionPings,
                                  Callback<> onComplete, Callback<const std::string&> onError)
{
    _regionPings = &regionPings;
    _onComplete = std::move(onComplete);
    _onError = std::move(onError);
    _pingStartTime = Time().RealNow();
    _hasErrorOccured = false;
    _activePings.clear();
    for (const GameServerRegion& region : regions)
        if (const auto [from, length] = hostIn(region.PingAddress); region.Region && length > 0)
            _activePings.emplace_back(
                new ActiveRegionPing{region, HostLookup(region.PingAddress.substr(from, length)), {}});
}

void RegionPinger::OnFrame()
{
    if (!hasNotCompleted())
        return;
    if (Time().RealNow() - _pingStartTime > WaitForPingsTimeout)
        _activePings.clear();
    std::erase_if(_activePings, [this](const auto& region) { return follow(*region); });
    if (!_activePings.empty())
        return;
    const bool hasNone = std::exchange(_regionPings, nullptr)->empty();
    if (hasNone && _hasErrorOccured)
        _onError(LocalizedStrings::ID_CONNECTION_ERROR_NO_CONNECTION);
    else
        _onComplete();
}

bool RegionPinger::follow(ActiveRegionPing& region)
{
    if (!region.Lookup.IsDone())
        return false;
    if (region.Lookup.Address().empty())
        return _hasErrorOccured = true;
    if (!region.Ping)
    {
        std::string url = region.Region.PingAddress;
        const auto [from, length] = hostIn(url);
        region.Ping.emplace(url.replace(from, length, region.Lookup.Address()));
    }
    if (!region.Ping->isDone())
        return false;
    _regionPings->push_back({.PingTime = region.Ping->time(),
                             .Region = *region.Region.Region,
                             .IsConfiguredToBeAvailable = true,
                             .HasNewGameSlotCurrentlyAvailable = region.Region.Available});
    std::ranges::stable_sort(*_regionPings, {}, &RegionPing::PingTime);
    return true;
}

} // namespace tarnwick
