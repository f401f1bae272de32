#include "twitch/TwitchWatcherInfo.h"
#include "core/util/NumberUtils.h"
#include <unordered_set>

namespace tarnwick
{

void TwitchWatcherInfo::Describe(TypeOf<TwitchWatcherInfo>& type) { type.Field("Coins", &TwitchWatcherInfo::Coins); }

void TwitchWatcherInfo::AddCoinsWithoutOverflowing(int amount)
{
    Coins = NumberUtils::AddWithoutOverflowing(Coins, amount);
}

void ChattersResponse::Describe(TypeOf<ChattersResponse>& type)
{
    type.Field("chatters", &ChattersResponse::chatters);
    type.Field("chatter_count", &ChattersResponse::chatter_count);
}

std::vector<std::string> ChattersResponse::GetAllChatters() const
{
    std::vector<std::string> all;
    std::unordered_set<std::string_view> known;
    if (chatter_count != 0)
        for (const auto& [category, names] : chatters)
            for (const std::string& name : names)
                if (known.insert(name).second)
                    all.push_back(name);
    return all;
}

} // namespace tarnwick
