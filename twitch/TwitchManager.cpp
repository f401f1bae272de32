#include "twitch/TwitchManager.h"
#include "twitch/TwitchChatClient.h"

namespace tarnwick
{

std::string TwitchManager::GetStreamerName() const
{
    const TwitchChatClient* chat = TwitchChatClient::Instance();
    return chat ? chat->GetUserName() : "";
}

} // namespace tarnwick
