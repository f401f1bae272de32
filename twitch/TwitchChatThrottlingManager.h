#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/ThrottledQueue.h"

namespace tarnwick
{

/// Keeps the streamer's account within the rate that the chat allows: whoever says more is banned from it.
class TwitchChatThrottlingManager : public Singleton<TwitchChatThrottlingManager>
{
public:
    /// So many messages in any so many seconds.
    int ItemsPer = 0;
    float Seconds = 0;
    /// When more are waiting, all are dropped.
    int MaxNumItemsBeforeClear = 0;
    int ThresholdForHighTrafficMode = 0;

    static void Describe(TypeOf<TwitchChatThrottlingManager>& type);
    void Initialize();

    void EnqueueChatMessage(const std::string& message);
    void TrySendDequeuedMessage();
    /// From the first crowd on, until the scene ends.
    bool IsHighTrafficMode() const;
    /// Says a thousand things at once.
    void TestThrottle();

    void OnFrame() override;

private:
    std::optional<ThrottledQueue<std::string>> _outboundMessageQueue;
};

} // namespace tarnwick
