#include "twitch/RoundSpawnInfo.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "robot/character/Character.h"

namespace tarnwick
{

void RoundSpawnInfo::TrackSpawnRequestData(const TwitchSpawnRequest& request)
{
    _userEnemySpawnsThisRound[LowerCase(request->UserName)].push_back(request);
    for (const Character* robot : {request->EnemyTemplate.Get(), request->RiderTemplate.Get()})
        if (robot)
            ++_enemyTypeSpawnCountDictionary[robot->SpawnID];
}

bool RoundSpawnInfo::IsTracking(const TwitchSpawnRequestData& request) const
{
    const std::vector<TwitchSpawnRequest>* his = TryGetSpawnRequestForUser(request.UserName);
    return his && std::ranges::find(*his, &request, &TwitchSpawnRequest::get) != his->end();
}

std::vector<TwitchSpawnRequest> RoundSpawnInfo::viewersRobots(bool (*isWanted)(const TwitchSpawnRequest&)) const
{
    std::vector<TwitchSpawnRequest> all;
    for (const auto& [viewer, requests] : _userEnemySpawnsThisRound)
        if (!viewer.empty())
            std::ranges::copy_if(requests, std::back_inserter(all), isWanted);
    return all;
}

std::vector<TwitchSpawnRequest> RoundSpawnInfo::GetViewersRobotsOnTheirWay() const
{
    return viewersRobots([](const TwitchSpawnRequest& request) { return !request->HasArrived; });
}

std::vector<TwitchSpawnRequest> RoundSpawnInfo::GetViewersRobotsToSave() const
{
    const auto isAtStake = [](const TwitchSpawnRequest& request) { return !request->HasFallen(); };
    std::vector<TwitchSpawnRequest> all = viewersRobots(isAtStake);
    std::ranges::copy_if(_awards, std::back_inserter(all), isAtStake);
    return all;
}

void RoundSpawnInfo::TrackDoneSpawningEnemyFromAudience()
{
    --_numEnemiesInSpawnAnimation;
    DispatchEvent(GlobalEvents::TwitchEnemySpawnedFromAudience);
}

int RoundSpawnInfo::NumEnemiesSpawned() const
{
    return _numEnemiesSpawnedFromLevelSpawnPoints + GetNumEnemiesSpawnedFromViewers() + GetNumEnemiesSpawned("");
}

bool RoundSpawnInfo::HasOpponents() const
{
    const auto fights = [](const TwitchSpawnRequest& request) { return !request->IsAlliedWithPlayer; };
    return _numEnemiesSpawnedFromLevelSpawnPoints > 0 ||
           std::ranges::any_of(_userEnemySpawnsThisRound,
                               [&](const auto& sent) { return std::ranges::any_of(sent.second, fights); });
}

int RoundSpawnInfo::GetNumEnemiesSpawnedFromViewers() const
{
    size_t count = 0;
    for (const auto& [viewer, requests] : _userEnemySpawnsThisRound)
        if (!viewer.empty())
            count += requests.size();
    return static_cast<int>(count);
}

int RoundSpawnInfo::GetNumSpawnedOfEnemyType(const std::string& spawnID) const
{
    const auto found = _enemyTypeSpawnCountDictionary.find(spawnID);
    return found == _enemyTypeSpawnCountDictionary.end() ? 0 : found->second;
}

int RoundSpawnInfo::GetNumEnemiesSpawned(const std::string& userName) const
{
    const std::vector<TwitchSpawnRequest>* his = TryGetSpawnRequestForUser(userName);
    return his ? static_cast<int>(his->size()) : 0;
}

const std::vector<TwitchSpawnRequest>* RoundSpawnInfo::TryGetSpawnRequestForUser(const std::string& userName) const
{
    const auto found = _userEnemySpawnsThisRound.find(LowerCase(userName));
    return found == _userEnemySpawnsThisRound.end() ? nullptr : &found->second;
}

} // namespace tarnwick
