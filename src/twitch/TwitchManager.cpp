#include "twitch/TwitchManager.h"
#include "ai/CharacterTracker.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "engine/base/Text.h"
#include "presentation/arena/ArenaCameraManager.h"
#include "robot/character/FirstPersonMover.h"
#include "twitch/TwitchAddresses.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCommandDocsManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchLoginFailureReason.h"

namespace tarnwick
{

namespace
{
constexpr const char* dataFile = "TwitchData";
/// The length of "oauth:", the prefix of tokens.
constexpr size_t lengthOfTokenPrefix = 6;
constexpr size_t longestRepeatableWord = 20;
} // namespace

void TwitchData::Describe(TypeOf<TwitchData>& type)
{
    using T = TwitchData;
    type.Field("AudienceVotesOnUpgrades", &T::AudienceVotesOnUpgrades);
    type.Field("SubscribersGuaranteedSelection", &T::SubscribersGuaranteedSelection);
    type.Field("HasMigratedTwitchSettings", &T::HasMigratedTwitchSettings);
    type.Field("CoinsEarnedPerMinute", &T::CoinsEarnedPerMinute);
    type.Field("NewViewerStartingCoins", &T::NewViewerStartingCoins);
    type.Field("HasMigratedTwitchSettings02", &T::HasMigratedTwitchSettings02);
    type.Field("ModsCanAdmin", &T::ModsCanAdmin);
    type.Field("HasMigratedTwitchSettings03", &T::HasMigratedTwitchSettings03);
    type.Field("EliteBotsCostBits", &T::EliteBotsCostBits);
}

void TwitchManager::Describe(TypeOf<TwitchManager>& type)
{
    using T = TwitchManager;
    type.Field("OverrideChannelName", &T::OverrideChannelName);
    type.Field("ChatClient", &T::ChatClient);
    type.Field("DefaultAudienceVotesOnUpgrades", &T::DefaultAudienceVotesOnUpgrades);
    type.Field("DefaultSubscribersGuaranteedSelection", &T::DefaultSubscribersGuaranteedSelection);
    type.Field("DefaultCoinsEarnedPerMinute", &T::DefaultCoinsEarnedPerMinute);
    type.Field("DefaultNewViewerStartingCoins", &T::DefaultNewViewerStartingCoins);
    type.Field("DefaultModsCanAdmin", &T::DefaultModsCanAdmin);
    type.Field("DefaultEliteBotsCostBits", &T::DefaultEliteBotsCostBits);
}

void TwitchManager::Initialize()
{
    if (GameVersionManager::IsConsoleBuild())
        return;
    TwitchAddresses::KeepOptions();
    ChatClient->AddServerMessageListener(
        Callback<const ChatServerMessage&>(this, &TwitchManager::onTwitchServerMessage));
    loadData();
    TwitchCommandDocsManager::Instance()->Initialize();
    TwitchChatThrottlingManager::Instance()->Initialize();
}

void TwitchManager::loadData()
{
    if (!DataRepository::Instance()->TryLoad(dataFile, _data))
    {
        _data = {.AudienceVotesOnUpgrades = DefaultAudienceVotesOnUpgrades,
                 .SubscribersGuaranteedSelection = DefaultSubscribersGuaranteedSelection,
                 .HasMigratedTwitchSettings = true,
                 .CoinsEarnedPerMinute = DefaultCoinsEarnedPerMinute,
                 .NewViewerStartingCoins = DefaultNewViewerStartingCoins,
                 .HasMigratedTwitchSettings02 = true,
                 .ModsCanAdmin = DefaultModsCanAdmin,
                 .HasMigratedTwitchSettings03 = true,
                 .EliteBotsCostBits = DefaultEliteBotsCostBits};
        return save();
    }
    // Add what older save files do not contain.
    if (!std::exchange(_data.HasMigratedTwitchSettings, true))
    {
        _data.CoinsEarnedPerMinute = DefaultCoinsEarnedPerMinute;
        SetNewViewerStartingCoins(DefaultNewViewerStartingCoins);
    }
    if (!std::exchange(_data.HasMigratedTwitchSettings02, true))
        SetModsCanAdmin(DefaultModsCanAdmin);
    if (!std::exchange(_data.HasMigratedTwitchSettings03, true))
        SetEliteBotsCostBits(DefaultEliteBotsCostBits);
}

void TwitchManager::save() { DataRepository::Instance()->Save(_data, dataFile); }

std::string TwitchManager::GetUserName() const { return ChatClient ? ChatClient->GetUserName() : ""; }

std::string TwitchManager::GetOauthToken(bool includeOauth) const
{
    const std::string& token = ChatClient->GetAccessToken();
    return includeOauth ? token : token.substr(std::min(lengthOfTokenPrefix, token.size()));
}

void TwitchManager::LogIn(const std::string& username, const std::string& authToken)
{
    _isConnected = _isInterrupted = _isTurnedOut = false;
    _currentChannelName = LowerCase(username); // streamers play in their own channel
    ChatClient->SetLogin(_currentChannelName, authToken);
    _lastConnectionAttemptStart = Time().Now;
    _currentlyAttemptingConnection = true;
    ChatClient->JoinChannel(_currentChannelName);
}

void TwitchManager::LogOut()
{
    _isConnected = _isInterrupted = _isTurnedOut = _currentlyAttemptingConnection = false;
    if (TwitchExtensionManager* extension = TwitchExtensionManager::Instance())
        extension->Disconnect();
}

void TwitchManager::onTwitchServerMessage(const ChatServerMessage& message)
{
    using Kind = ChatServerMessage::Kind;
    if (message.MessageKind == Kind::InvalidToken && (_currentlyAttemptingConnection || _isInterrupted))
        failConnectionWithReason({"INVALID AUTH TOKEN", "twitchTokenRefused"});
    else if (message.MessageKind == Kind::ConnectionError && _currentlyAttemptingConnection)
    {
        TheLog().Message("The chat cannot be reached: " + message.RawText);
        failConnectionWithReason({"twitchNoConnection", "twitchNoConnectionTip"});
    }
    else if (message.MessageKind == Kind::ConnectionError)
        _isInterrupted = std::exchange(_isConnected, false) || _isInterrupted;
    else if ((_currentlyAttemptingConnection || _isInterrupted) && ChatClient->HasJoined(_currentChannelName))
    {
        _isConnected = true;
        _isInterrupted = false;
        if (std::exchange(_currentlyAttemptingConnection, false))
            DispatchEvent(GlobalEvents::TwitchLoginSuccess);
    }
}

void TwitchManager::OnFrame()
{
    if (_currentlyAttemptingConnection &&
        Time().Now >= _lastConnectionAttemptStart + SecondsBeforeConnectionAttemptTimeout)
        failConnectionWithReason({"twitchTimeout", "twitchNoConnectionTip"});
}

std::string TwitchManager::ChatTrouble() const
{
    return _isTurnedOut ? "twitchTurnedOut" : _isInterrupted ? "twitchInterrupted" : "";
}

void TwitchManager::failConnectionWithReason(const TwitchLoginFailureReason& reason)
{
    const bool wasIn = _isInterrupted;
    LogOut();
    _isTurnedOut = wasIn;
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::TwitchLoginFailed, reason);
}

void TwitchManager::EnqueueChatMessage(const std::string& message)
{
    if (TwitchExtensionManager::Instance()->IsProcessingExtensionMessage())
        TwitchExtensionManager::Instance()->SendTwitchActionResponse(message);
    else
        TwitchChatThrottlingManager::Instance()->EnqueueChatMessage(message);
}

void TwitchManager::EnqueueAnswer(const std::string& userName, const std::string& text)
{
    if (TwitchExtensionManager::Instance()->IsProcessingExtensionMessage() ||
        TwitchChatThrottlingManager::Instance()->MayBeAnswered(userName))
        EnqueueChatMessage(userName + text);
}

void TwitchManager::EnqueueReceipt(const std::string& message)
{
    if (TwitchExtensionManager::Instance()->IsProcessingExtensionMessage())
        TwitchExtensionManager::Instance()->SendTwitchActionResponse(message);
    else
        TwitchChatThrottlingManager::Instance()->EnqueueReceipt(message);
}

std::string TwitchManager::Repeatable(const std::string& word)
{
    constexpr std::string_view plain = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789-_";
    const bool isPlain = word.size() <= longestRepeatableWord && word.find_first_not_of(plain) == std::string::npos;
    return isPlain ? word : std::string();
}

void TwitchManager::EnqueueChatMessageIfLowTraffic(const std::string& message)
{
    if (TwitchExtensionManager::Instance()->IsProcessingExtensionMessage() ||
        !TwitchChatThrottlingManager::Instance()->IsHighTrafficMode())
        EnqueueChatMessage(message);
}

void TwitchManager::SendChatMessage(const std::string& message) { ChatClient->Send(GetUserName(), message); }

void TwitchManager::OnTwitchEnemyVotingFinished()
{
    ArenaCameraManager& cameras = *ArenaCameraManager::Instance();
    cameras.SnapToView(*cameras.CommentatorTarget);
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
        player->MovePlayerCameraBack(0);
}

} // namespace tarnwick
