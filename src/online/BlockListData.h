#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

struct BackendAnswer;

/// The players that a player has blocked, in the order in which they were blocked. The backend stores the list with the
/// player's account, where others can read it.
struct BlockListData
{
    /// The key under which the backend stores it.
    static constexpr const char* BLOCK_LIST_KEY = "BlockList";

    struct Entry
    {
        std::string PlayfabId, DisplayName;
        /// A LoginIdentityProvider.
        int PlatformId = 0;

        static void Describe(TypeOf<Entry>& type);
    };
    std::vector<Entry> BlockList;

    static void Describe(TypeOf<BlockListData>& type);

    Entry* Find(const std::string& playfabId);
    const Entry* Find(const std::string& playfabId) const { return const_cast<BlockListData*>(this)->Find(playfabId); }
    bool Has(const std::string& playfabId) const { return Find(playfabId); }

    /// Reads the list of any player. It is empty if they have none, and null if the request failed or the stored list
    /// is invalid.
    static void Request(const std::string& playfabId,
                        const std::function<void(const BackendAnswer&, std::optional<BlockListData>)>& whenDone);
};

} // namespace tarnwick
