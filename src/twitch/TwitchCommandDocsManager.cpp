#include "twitch/TwitchCommandDocsManager.h"
#include "engine/base/Text.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"

namespace tarnwick
{

namespace
{
void sendHelp(const std::string& message) { TwitchManager::Instance()->EnqueueChatMessage(message); }
} // namespace

void TwitchCommandDocsManager::Describe(TypeOf<TwitchCommandDocsManager>& type)
{
    type.Field("SiteAddress", &TwitchCommandDocsManager::SiteAddress);
}

void TwitchCommandDocsManager::Initialize()
{
    if (TwitchChatClient* chat = TwitchChatClient::Instance(); chat && !std::exchange(_hasAddedChatListener, true))
        chat->AddChatMessageListener(
            Callback<const ChatMessage&>(this, &TwitchCommandDocsManager::onTwitchChatMessage));
}

std::string TwitchCommandDocsManager::GetCommandsString() const
{
    return "Commands: !coins - !enemies - !clone - !spawn [enemy] Kappa  - !betkiller [enemy] [amount] - "
           "!betgameover [difficulty] [amount] - !bet [difficulty or enemy] [amount] - !admincommands";
}

std::string TwitchCommandDocsManager::GetAdminCommandsString() const
{
    return "TheIlluminati Admin Commands: !givecoins [amount] - !givecoins [user] [amount] - !setcoins [amount] - "
           "!setcoins [user] [amount]";
}

bool TwitchCommandDocsManager::isDue(Help help)
{
    if (TwitchExtensionManager::Instance()
            ->IsProcessingExtensionMessage()) // in the extension, only the viewer who asks sees the answer
        return true;
    double& next = _nextHelp[static_cast<size_t>(help)];
    if (Time().UnscaledNow < next)
        return false;
    next = Time().UnscaledNow + SecondsBetweenSameHelp;
    return true;
}

void TwitchCommandDocsManager::SendEnemyCostList()
{
    if (!isDue(Help::Enemies))
        return;
    if (!SiteAddress.empty())
        return sendHelp("For the full list of enemies you can spawn, go to: " + SiteAddress + "/twitch/");
    for (const std::string& message :
         TwitchEnemySpawnManager::Instance()->GetPriceList(TwitchChatThrottlingManager::LongestMessage))
        sendHelp(message);
}

void TwitchCommandDocsManager::onTwitchChatMessage(const ChatMessage& message)
{
    if (!message.PlainText.starts_with('!')) // true for most messages
        return;
    const std::string text = LowerCase(message.PlainText);
    if (text.starts_with("!commands") && isDue(Help::Commands))
        sendHelp(GetCommandsString());
    if (text.starts_with("!admincommands") && isDue(Help::AdminCommands))
        sendHelp(GetAdminCommandsString());
    if (text.starts_with("!enemies"))
        SendEnemyCostList();
    if ((text.starts_with("!spawn") && !TwitchEnemySpawnManager::Instance()->IsListening()) ||
        (text.starts_with("!bet") && !TwitchBettingManager::Instance()->IsListening()) ||
        (text.starts_with("!coins") && !TwitchCurrencyManager::Instance()->IsListening()))
        TwitchManager::Instance()->EnqueueAnswer(message.UserName, " You have to wait for the game to start. FunRun");
}

} // namespace tarnwick
