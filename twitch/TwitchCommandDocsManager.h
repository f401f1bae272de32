#pragma once
#include "core/foundation/Singleton.h"

namespace tarnwick
{

struct ChatMessage;

/// Tells viewers what they can type, and asks them to wait before the game has begun.
class TwitchCommandDocsManager : public Singleton<TwitchCommandDocsManager>
{
public:
    /// "https://host" of a site that lists all enemies below "/twitch/"; without one they are listed in the chat.
    std::string SiteAddress;

    static void Describe(TypeOf<TwitchCommandDocsManager>& type);
    void Initialize();

    std::string GetCommandsString() const;
    std::string GetAdminCommandsString() const;
    void SendEnemyCostList();

private:
    void onTwitchChatMessage(const ChatMessage& message);

    bool _hasAddedChatListener = false;
};

} // namespace tarnwick
