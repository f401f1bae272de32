#pragma once
#include "engine/describe/TypeOf.h"
#include <map>

namespace tarnwick
{

/// What is kept of a viewer.
struct TwitchWatcherInfo
{
    int Coins = 0;

    static void Describe(TypeOf<TwitchWatcherInfo>& type);
    /// Never below 0, and the greatest int in place of more.
    void AddCoinsWithoutOverflowing(int amount);
};

/// Who is in a chat, in the words of the service.
struct ChattersResponse
{
    /// By what they are there: moderators, viewers…
    std::map<std::string, std::vector<std::string>> chatters;
    int chatter_count = 0;

    static void Describe(TypeOf<ChattersResponse>& type);
    /// Each once.
    std::vector<std::string> GetAllChatters() const;
};

} // namespace tarnwick
