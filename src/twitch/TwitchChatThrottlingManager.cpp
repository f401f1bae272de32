#include "twitch/TwitchChatThrottlingManager.h"
#include "engine/base/Text.h"
#include "twitch/TwitchManager.h"

namespace tarnwick
{

void TwitchChatThrottlingManager::Describe(TypeOf<TwitchChatThrottlingManager>& type)
{
    using T = TwitchChatThrottlingManager;
    type.Field("ItemsPer", &T::ItemsPer).AtLeast(1);
    type.Field("Seconds", &T::Seconds).AtLeast(0);
    type.Field("MaxNumItemsBeforeClear", &T::MaxNumItemsBeforeClear);
    type.Field("ThresholdForHighTrafficMode", &T::ThresholdForHighTrafficMode);
    type.Field("MostAnswersToOneViewer", &T::MostAnswersToOneViewer);
}

void TwitchChatThrottlingManager::Initialize() { _turns.emplace(ItemsPer, Seconds); }

void TwitchChatThrottlingManager::enqueue(Messages& messages, const std::string& message)
{
    messages.push_back(message);
    _turns->Enqueue({});
    if (_turns->ItemsWithinWindow() > ThresholdForHighTrafficMode)
        _endOfHighTraffic = Time().UnscaledNow + SecondsOfHighTraffic;
    TrySendDequeuedMessage();
}

void TwitchChatThrottlingManager::EnqueueChatMessage(const std::string& message)
{
    if (!TwitchManager::Instance()->IsInterrupted())
        enqueue(_messages, message);
}

void TwitchChatThrottlingManager::EnqueueReceipt(const std::string& message)
{
    constexpr std::string_view separator = " | ";
    if (_receipts.empty() || _receipts.back().size() + separator.size() + message.size() > LongestMessage)
        return enqueue(_receipts, message);
    _receipts.back().append(separator).append(message);
}

bool TwitchChatThrottlingManager::MayBeAnswered(const std::string& userName)
{
    const double now = Time().UnscaledNow;
    while (!_answered.empty() && _answered.front().first < now - Seconds)
        _answered.pop_front();
    if (std::ranges::count(_answered, userName, &std::pair<double, std::string>::second) >= MostAnswersToOneViewer)
        return false;
    _answered.emplace_back(now, userName);
    return true;
}

void TwitchChatThrottlingManager::TrySendDequeuedMessage()
{
    TwitchManager& manager = *TwitchManager::Instance();
    if (!manager.IsConnected())
    {
        _turns->ClearFutureItems(); // otherwise, too many would be due once the chat is back
        if (!manager.IsInterrupted())
            _receipts.clear(), _messages.clear();
        return;
    }
    while (_turns->GetCount() < std::ssize(_receipts) + std::ssize(_messages))
        _turns->Enqueue({});
    if (_turns->TryDequeue())
    {
        Messages& next = _receipts.empty() ? _messages : _receipts;
        const std::string message = std::move(next.front());
        next.pop_front();
        manager.SendChatMessage(message);
    }
}

void TwitchChatThrottlingManager::TestThrottle()
{
    for (int i = 0; i < 1000; ++i)
        EnqueueChatMessage("Hi please throttle me Kappa " + ToText(i));
}

void TwitchChatThrottlingManager::OnFrame()
{
    if (!_turns)
        return;
    if (std::ssize(_messages) > MaxNumItemsBeforeClear)
        dropMessages();
    TrySendDequeuedMessage();
}

void TwitchChatThrottlingManager::dropMessages()
{
    const int count = static_cast<int>(_messages.size());
    _messages.clear();
    _turns->ClearFutureItems(); // the receipts take over the turns of the dropped messages
    EnqueueChatMessage("Kappa Too many messages queued, skipping " + ToText(count) +
                       " responses to avoid getting banned. Kappa");
}

} // namespace tarnwick
