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
}

void TwitchChatThrottlingManager::Initialize() { _outboundMessageQueue.emplace(ItemsPer, Seconds); }

void TwitchChatThrottlingManager::EnqueueChatMessage(const std::string& message)
{
    _outboundMessageQueue->Enqueue(message);
    TrySendDequeuedMessage();
}

void TwitchChatThrottlingManager::TrySendDequeuedMessage()
{
    TwitchManager& manager = *TwitchManager::Instance();
    if (!manager.IsConnected())
        _outboundMessageQueue->ClearFutureItems();
    else if (const std::optional<std::string> message = _outboundMessageQueue->TryDequeue())
        manager.SendChatMessage(*message);
}

bool TwitchChatThrottlingManager::IsHighTrafficMode() const
{
    return _outboundMessageQueue && _outboundMessageQueue->MaxItemsWithinWindow() > ThresholdForHighTrafficMode;
}

void TwitchChatThrottlingManager::TestThrottle()
{
    for (int i = 0; i < 1000; ++i)
        EnqueueChatMessage("Hi please throttle me Kappa " + ToText(i));
}

void TwitchChatThrottlingManager::OnFrame()
{
    if (!_outboundMessageQueue)
        return;
    if (const int count = _outboundMessageQueue->GetCount(); count > MaxNumItemsBeforeClear)
    {
        _outboundMessageQueue->ClearFutureItems();
        EnqueueChatMessage("Kappa Too many messages queued, skipping " + ToText(count) +
                           " responses to avoid getting banned. Kappa");
    }
    TrySendDequeuedMessage();
}

} // namespace tarnwick
