#pragma once
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

struct BackendAnswer;

/// Whom a player wants nothing to do with, in the order in which he blocked them. The backend keeps it with his
/// account, where others can read it.
struct BlockListData
{
    /// By which it is kept there.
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

    /// Reads anybody's, an empty one where he has none. The list is missing where that failed, or where it is no list.
    static void Request(const std::string& playfabId,
                        const std::function<void(const BackendAnswer&, std::optional<BlockListData>)>& whenDone);
};

} // namespace tarnwick
