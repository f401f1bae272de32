#pragma once
#include "engine/world/Callback.h"
#include <cstdint>
#include <string>

namespace tarnwick
{

class SteamWorkshopItem;

/// What publishing hands over.
struct WorkshopUpdateData
{
    /// 0 for a new item.
    uint64_t WorkshopUploadID = 0;
    std::string Title, Description;
    /// An exported level or challenge.
    std::string ContentFolderPath;
    std::string PreviewImagePath, Metadata;
    std::vector<std::string> Tags;
};

/// Whoever keeps the levels and challenges that players publish. This one is not there: it has no items, and what it is
/// asked to do, it does not. A platform that has such a service, or a test, puts its own in its place.
class WorkshopService
{
public:
    using Item = std::shared_ptr<SteamWorkshopItem>;
    struct Vote
    {
        bool IsUp = false, IsDown = false;
    };

    virtual ~WorkshopService() = default;

    /// That of this App.
    static WorkshopService& Current();
    static void Use(std::unique_ptr<WorkshopService> service);

    /// Without one, nothing that needs it is shown.
    virtual bool IsThere() const { return false; }

    /// The levels to which the player has subscribed: now, and again whenever one comes, goes or has been downloaded.
    virtual void WatchLevels(Callback<const std::vector<Item>&> /*whenListed*/) {}
    /// The challenges to which he has.
    virtual void ListChallenges(Callback<const std::vector<Item>&> /*whenListed*/) {}
    virtual bool IsSubscribedTo(const SteamWorkshopItem&) const { return false; }
    virtual void SetSubscribedTo(const SteamWorkshopItem&, bool /*isSubscribed*/) {}
    /// The player's own.
    virtual Vote VoteOn(const SteamWorkshopItem&) const { return {}; }
    virtual void SetVoteOn(const SteamWorkshopItem&, bool /*isUp*/) {}
    /// Writes the author's name into the item, and then says "SteamPlayerNameChanged".
    virtual void AskForAuthor(const Item&) {}
    /// Calls back with the item's id, or 0 if it was refused. For a player who has not agreed to the service's terms it
    /// says "WorkshopUploadFailForSubscriberAgreement" before that.
    virtual void Publish(const WorkshopUpdateData&, Callback<uint64_t> /*whenDone*/) {}
    virtual void Remove(uint64_t /*workshopItemID*/) {}
};

} // namespace tarnwick
