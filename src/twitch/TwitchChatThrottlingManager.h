#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/ThrottledQueue.h"
#include <deque>

namespace tarnwick
{

/// Keeps the streamer's account within the chat's rate limit, because exceeding it leads to a ban. Receipts for viewers
/// who have paid for something are sent before all other messages, and are never dropped. If the chat is interrupted,
/// everything that was waiting is sent afterwards.
class TwitchChatThrottlingManager : public Singleton<TwitchChatThrottlingManager>
{
public:
    /// At most this many messages are sent within any period of `Seconds`. The service allows 20 in 30 seconds, but
    /// slow frames and the line delay some messages more than others. So the period here is a little longer.
    int ItemsPer = 0;
    float Seconds = 0;
    /// If more messages are waiting, all of them are dropped. Receipts do not count.
    int MaxNumItemsBeforeClear = 0;
    int ThresholdForHighTrafficMode = 0;
    /// Maximum number of answers within the same period. Receipts do not count.
    int MostAnswersToOneViewer = 0;
    /// The maximum length of a chat message in bytes, leaving room for the channel's name.
    static constexpr size_t LongestMessage = 450;
    /// Duration after the last time when there was too much traffic.
    static constexpr double SecondsOfHighTraffic = 30;

    static void Describe(TypeOf<TwitchChatThrottlingManager>& type);
    void Initialize();

    /// Does nothing while the chat is interrupted.
    void EnqueueChatMessage(const std::string& message);
    /// While the chat is busy, several receipts share a message.
    void EnqueueReceipt(const std::string& message);
    /// Counts another answer to that viewer. Returns false if they have already had too many.
    bool MayBeAnswered(const std::string& userName);
    void TrySendDequeuedMessage();
    bool IsHighTrafficMode() const { return Time().UnscaledNow < _endOfHighTraffic; }
    /// Enqueues a thousand messages at once.
    void TestThrottle();

    void OnFrame() override;

private:
    /// Permission to send one message, whichever is first in the queue at that time.
    struct Turn
    {
    };
    using Messages = std::deque<std::string>;

    void enqueue(Messages& messages, const std::string& message);
    void dropMessages();

    std::optional<ThrottledQueue<Turn>> _turns;
    Messages _receipts, _messages;
    /// Unscaled times and names of the viewers answered, oldest first.
    std::deque<std::pair<double, std::string>> _answered;
    /// In unscaled time.
    double _endOfHighTraffic = 0;
};

} // namespace tarnwick
