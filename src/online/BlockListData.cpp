/*
 * Looks up players in a block list and reads such a list from the backend. Request asks for one
 * key of a player's data, and its callback turns the stored text into a BlockListData through the
 * fields named in the Describe methods.
 */
#include "online/BlockListData.h"
#include "online/Backend.h"
#include <algorithm>

namespace tarnwick
{

void BlockListData::Entry::Describe(TypeOf<Entry>& type)
{
    type.Field("PlayfabId", &Entry::PlayfabId);
    type.Field("DisplayName", &Entry::DisplayName);
    type.Field("PlatformId", &Entry::PlatformId);
}

void BlockListData::Describe(TypeOf<BlockListData>& type) { type.Field("BlockList", &BlockListData::BlockList); }

// The pointer leads into the vector, so adding or removing entries can invalidate it.
BlockListData::Entry* BlockListData::Find(const std::string& playfabId)
{
    const auto found = std::ranges::find(BlockList, playfabId, &Entry::PlayfabId);
    return found == BlockList.end() ? nullptr : &*found;
}

void BlockListData::Request(const std::string& playfabId,
                            const std::function<void(const BackendAnswer&, std::optional<BlockListData>)>& whenDone)
{
    const auto onAnswer = [whenDone](const BackendAnswer& answer)
    {
        if (answer.HasFailed())
            return whenDone(answer, {});
        // Starts as an empty list, which is the result if the field is missing. Text that cannot
        // be read gives null instead, although the answer itself did not fail.
        std::optional<BlockListData> list(std::in_place);
        if (const auto stored = answer.Text({"Data", BLOCK_LIST_KEY, "Value"}))
            try
            {
                ReadRecord(App::Current().Types, *stored, *list);
            }
            catch (const std::exception& error)
            {
                TheLog().Warning(std::string("A block list cannot be read: ") + error.what());
                list.reset();
            }
        whenDone(answer, std::move(list));
    };
    Backend::Call("GetUserData",
                  Backend::Fields({{"PlayFabId", Node::Of(playfabId)}, {"Keys", Backend::Texts({BLOCK_LIST_KEY})}}),
                  Callback<const BackendAnswer&>(onAnswer));
}

} // namespace tarnwick
