#pragma once
#include "core/foundation/GlobalEventManager.h"
#include "editor/SteamWorkshopItem.h"
#include "editor/WorkshopService.h"
#include "flow/LevelDescription.h"
#include "flow/LevelManager.h"

namespace tarnwick
{

/// A workshop that is available, and remembers what the player requested.
class WorkshopOfTest : public WorkshopService
{
public:
    /// Creates it for the current App, which owns it.
    static WorkshopOfTest& Open()
    {
        auto* workshop = new WorkshopOfTest;
        Use(std::unique_ptr<WorkshopService>(workshop));
        return *workshop;
    }

    std::vector<Item> Levels, Challenges;
    Vote Voted;
    bool IsSubscribed = true;
    /// What was last published, and the callback that waits for the result.
    WorkshopUpdateData Published;
    Callback<uint64_t> WhenPublished;
    uint64_t Removed = 0;

    bool IsThere() const override { return true; }
    void WatchLevels(Callback<const std::vector<Item>&> whenListed) override { whenListed(Levels); }
    void ListChallenges(Callback<const std::vector<Item>&> whenListed) override { whenListed(Challenges); }
    bool IsSubscribedTo(const SteamWorkshopItem&) const override { return IsSubscribed; }
    void SetSubscribedTo(const SteamWorkshopItem&, bool isSubscribed) override { IsSubscribed = isSubscribed; }
    Vote VoteOn(const SteamWorkshopItem&) const override { return Voted; }
    void SetVoteOn(const SteamWorkshopItem&, bool isUp) override { Voted = {isUp, !isUp}; }
    void Publish(const WorkshopUpdateData& data, Callback<uint64_t> whenDone) override
    {
        Published = data, WhenPublished = std::move(whenDone);
    }
    void Remove(uint64_t workshopItemID) override { Removed = workshopItemID; }
};

inline WorkshopService::Item MakeWorkshopItem(const std::string& title)
{
    SteamWorkshopItem item;
    item.WorkshopItemID = 4711;
    item.Title = title;
    item.Description = "Three rounds on ice, with nothing but a hammer and the wind in your back.";
    item.CreatorName = "Maximiliane Feathers";
    item.CreatorID = 12;
    item.Rating = 0.87f;
    item.Votes = 120;
    return std::make_shared<SteamWorkshopItem>(item);
}

/// Makes the current endless level a player's workshop level, or a built-in one if `item` is null, and reports it as
/// just spawned.
inline void SpawnAsWorkshopLevel(const WorkshopService::Item& item)
{
    auto& level = const_cast<LevelDescription&>(*LevelManager::Instance()->GetCurrentLevelDescription());
    level.WorkshopItem = item;
    level.LevelJSONPath = item ? "downloaded" : "";
    DispatchEvent(GlobalEvents::LevelSpawned);
}

} // namespace tarnwick
