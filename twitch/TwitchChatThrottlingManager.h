#pragma once
#include "core/foundation/Singleton.h"
#include "twitch/ThrottledQueue.h"
#include <deque>

namespace tarnwick
{

/// Keeps the streamer's account within the rate that the chat allows: whoever says more is banned from it. Viewers who
/// have paid for something hear of it before others get their answers.
class TwitchChatThrottlingManager : public Singleton<TwitchChatThrottlingManager>
{
public:
    /// So many messages in any so many seconds.
    int ItemsPer = 0;
    float Seconds = 0;
    /// When more are waiting, all are dropped; what is about payments counts apart.
    int MaxNumItemsBeforeClear = 0;
    int ThresholdForHighTrafficMode = 0;
    /// Of those that are no receipts, within the same time.
    int MostAnswersToOneViewer = 0;
    /// After the last crowd.
    static constexpr double SecondsOfHighTraffic = 60;

    static void Describe(TypeOf<TwitchChatThrottlingManager>& type);
    void Initialize();

    void EnqueueChatMessage(const std::string& message) { enqueue(_messages, message); }
    /// Before all that is no receipt.
    void EnqueueReceipt(const std::string& message) { enqueue(_receipts, message); }
    /// Counts one more answer to that viewer, unless he has had enough of them for now.
    bool MayBeAnswered(const std::string& userName);
    void TrySendDequeuedMessage();
    bool IsHighTrafficMode() const { return Time().UnscaledNow < _endOfHighTraffic; }
    /// Says a thousand things at once.
    void TestThrottle();

    void OnFrame() override;

private:
    /// For one message, whichever is the first by then.
    struct Turn
    {
    };
    using Messages = std::deque<std::string>;

    void enqueue(Messages& messages, const std::string& message);
    void drop(Messages& messages);

    std::optional<ThrottledQueue<Turn>> _turns;
    Messages _receipts, _messages;
    /// Who was answered when, in unscaled time; the oldest first.
    std::deque<std::pair<double, std::string>> _answered;
    /// In unscaled time.
    double _endOfHighTraffic = 0;
};

} // namespace tarnwick
