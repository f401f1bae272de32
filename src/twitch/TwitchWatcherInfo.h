#pragma once
#include "engine/describe/TypeOf.h"
#include <map>

namespace tarnwick
{

/// What is saved about a viewer.
struct TwitchWatcherInfo
{
    int Coins = 0;

    static void Describe(TypeOf<TwitchWatcherInfo>& type);
    /// The result is limited to the range from 0 to the largest int.
    void AddCoinsWithoutOverflowing(int amount);
};

/// The list of who is in a chat, with the field names of the service.
struct ChattersResponse
{
    /// Keyed by role: moderators, viewers and so on.
    std::map<std::string, std::vector<std::string>> chatters;
    int chatter_count = 0;

    static void Describe(TypeOf<ChattersResponse>& type);
    /// Without duplicates.
    std::vector<std::string> GetAllChatters() const;
};

} // namespace tarnwick
