#pragma once
#include "engine/world/Callback.h"
#include <cstdint>
#include <string>

namespace tarnwick
{

class SteamWorkshopItem;

/// The data needed to publish an item.
struct WorkshopUpdateData
{
    /// 0 for a new item.
    uint64_t WorkshopUploadID = 0;
    std::string Title, Description;
    /// Contains an exported level or challenge.
    std::string ContentFolderPath;
    std::string PreviewImagePath, Metadata;
    std::vector<std::string> Tags;
};

/// The service that stores the levels and challenges that players publish. The default is a service that is not
/// available: it has no items and ignores all requests. A platform that has such a service, or a test, installs its
/// own.
class WorkshopService
{
public:
    using Item = std::shared_ptr<SteamWorkshopItem>;
    struct Vote
    {
        bool IsUp = false, IsDown = false;
    };

    virtual ~WorkshopService() = default;

    /// The one that belongs to the current App.
    static WorkshopService& Current();
    static void Use(std::unique_ptr<WorkshopService> service);

    /// If false, everything that needs the service is hidden.
    virtual bool IsThere() const { return false; }

    /// Lists the levels to which the player is subscribed: now, and again whenever one is added, removed or downloaded.
    virtual void WatchLevels(Callback<const std::vector<Item>&> /*whenListed*/) {}
    /// Lists the challenges to which the player is subscribed.
    virtual void ListChallenges(Callback<const std::vector<Item>&> /*whenListed*/) {}
    virtual bool IsSubscribedTo(const SteamWorkshopItem&) const { return false; }
    virtual void SetSubscribedTo(const SteamWorkshopItem&, bool /*isSubscribed*/) {}
    /// The player's own vote.
    virtual Vote VoteOn(const SteamWorkshopItem&) const { return {}; }
    virtual void SetVoteOn(const SteamWorkshopItem&, bool /*isUp*/) {}
    /// Writes the author's name into the item, and then sends "SteamPlayerNameChanged".
    virtual void AskForAuthor(const Item&) {}
    /// Calls back with the item's id, or with 0 if the upload was refused. If the player has not agreed to the
    /// service's terms, it first sends "WorkshopUploadFailForSubscriberAgreement".
    virtual void Publish(const WorkshopUpdateData&, Callback<uint64_t> /*whenDone*/) {}
    virtual void Remove(uint64_t /*workshopItemID*/) {}
};

} // namespace tarnwick
