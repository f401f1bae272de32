#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the connection to the streamer's chat.
class TwitchManager : public Singleton<TwitchManager>
{
public:
    void Initialize() { NotYet(); }
    void LogIn(const std::string& /*username*/, const std::string& /*authToken*/) { NotYet(); }
    void LogOut() { NotYet(); }
    bool IsConnected() const
    {
        NotYet();
        return false;
    }
    const std::string& CurrentChannelName() const { return _currentChannelName; }
    /// In small letters, as the chat client holds it.
    std::string GetStreamerName() const;

    /// A reply of this mode: into the chat when its turn comes, or to the extension that has asked.
    void EnqueueChatMessage(const std::string& /*message*/) { NotYet(); }
    /// One that a busy chat can do without.
    void EnqueueChatMessageIfLowTraffic(const std::string& /*message*/) { NotYet(); }

    // How the streamer has set up the mode.
    int GetCoinsEarnedPerMinute() const
    {
        NotYet();
        return 10;
    }
    int GetNewViewerStartingCoins() const
    {
        NotYet();
        return 100;
    }
    bool GetModsCanAdmin() const
    {
        NotYet();
        return false;
    }
    bool GetEliteBotsCostBits() const
    {
        NotYet();
        return false;
    }
    void OnTwitchEnemyVotingFinished() { NotYet(); }

private:
    std::string _currentChannelName;
};

} // namespace tarnwick
