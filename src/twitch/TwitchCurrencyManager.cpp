#include "twitch/TwitchCurrencyManager.h"
#include "core/foundation/ErrorManager.h"
#include "core/foundation/GameVersionManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "core/util/NumberUtils.h"
#include "engine/base/Text.h"
#include "engine/input/Window.h"
#include "engine/web/Web.h"
#include "flow/GameModeManager.h"
#include "twitch/TwitchAddresses.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchChatThrottlingManager.h"
#include "twitch/TwitchCommandDocsManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include "ui/AnalyticsManager.h"

namespace tarnwick
{

namespace
{
constexpr const char* saveFile = "TwitchWatcherData";
constexpr size_t chattersPerFrame = 200;
/// Large enough for the viewers of the biggest streams.
constexpr ParseLimits chattersLimits{.Depth = 8, .Characters = 16 << 20, .Values = 1 << 20};

void say(const std::string& message) { TwitchManager::Instance()->EnqueueChatMessage(message); }

/// The command, perhaps a name, and an amount. In a chat, "@Bo" means Bo.
std::vector<std::string> partsOf(const std::string& command)
{
    std::vector<std::string> parts = Split(command);
    if (parts.size() == 3 && parts[1].starts_with('@'))
        parts[1].erase(0, 1);
    return parts;
}
} // namespace

void TwitchCurrencyManager::Describe(TypeOf<TwitchCurrencyManager>& type)
{
    using T = TwitchCurrencyManager;
    type.Field("SecondsBetweenTwitchUpdates", &T::SecondsBetweenTwitchUpdates);
    type.Field("SecondsBetweenSaving", &T::SecondsBetweenSaving);
    type.Field("SecondsBeforeActiveWatcherTimeout", &T::SecondsBeforeActiveWatcherTimeout);
    type.Field("SecondsBetweenTwitchAnalyticsUpdates", &T::SecondsBetweenTwitchAnalyticsUpdates);
    type.Field("CoinUpdateMessageSizeLimit", &T::CoinUpdateMessageSizeLimit);
    type.Field("SecondsBetweenHighTrafficCoinUpdates", &T::SecondsBetweenHighTrafficCoinUpdates);
}

void TwitchCurrencyManager::Initialize()
{
    TwitchChatClient* chat = TwitchChatClient::Instance();
    if (GameVersionManager::IsConsoleBuild() || _hasAddedChatListener || !chat)
        return;
    _hasAddedChatListener = true;
    chat->AddChatMessageListener({this, &TwitchCurrencyManager::onChatMessage});
    chat->AddUserJoinedListener({this, &TwitchCurrencyManager::onUserJoinedChannel});
    DataRepository::Instance()->TryLoad(saveFile, _knownWatchers.emplace());
    for (Event<> event : {GlobalEvents::ExitGame, GlobalEvents::ExitingToMainMenu})
        GlobalEventManager::Instance()->AddEventListener(event, this, &TwitchCurrencyManager::saveAndForget);
    if (Window* window = App::Current().Find<Window>()) // a phone may kill a suspended program without notice
        window->Suspended.Add(this, &TwitchCurrencyManager::saveNow);
}

// --- Balances ---

TwitchWatcherInfo* TwitchCurrencyManager::find(const std::string& userName)
{
    if (!_knownWatchers)
        return nullptr;
    const auto found = _knownWatchers->find(LowerCase(userName));
    return found == _knownWatchers->end() ? nullptr : &found->second;
}

const TwitchWatcherInfo* TwitchCurrencyManager::GetWatcherInfo(const std::string& userName) const
{
    return const_cast<TwitchCurrencyManager*>(this)->find(userName);
}

int TwitchCurrencyManager::GetNumCoins(const std::string& userName) const
{
    const TwitchWatcherInfo* watcher = GetWatcherInfo(userName);
    return watcher ? watcher->Coins : 0;
}

void TwitchCurrencyManager::reportCoins(const std::string& userName, int numCoins)
{
    TwitchExtensionManager::Instance()->DispatchCoinUpdate(userName, numCoins);
    markDirty();
}

void TwitchCurrencyManager::DeductCoins(const std::string& userName, int numCoins)
{
    if (TwitchWatcherInfo* watcher = find(userName))
    {
        watcher->Coins = SaturatingAdd(watcher->Coins, -std::max(0, numCoins));
        reportCoins(userName, watcher->Coins);
    }
}

void TwitchCurrencyManager::IncreaseCoinsForWatcher(const std::string& userName, int numCoins)
{
    if (TwitchWatcherInfo* watcher = find(userName))
    {
        watcher->AddCoinsWithoutOverflowing(numCoins);
        reportCoins(userName, watcher->Coins);
    }
}

void TwitchCurrencyManager::SetCoinsForWatcher(const std::string& userName, int numCoins)
{
    if (TwitchWatcherInfo* watcher = find(userName))
        reportCoins(userName, watcher->Coins = numCoins);
}

void TwitchCurrencyManager::SetCoinsForAllKnownWatchers(int numCoins)
{
    if (!_knownWatchers)
        return;
    for (auto& [name, watcher] : *_knownWatchers)
        watcher.Coins = numCoins;
    _currentAnonymousCoins = numCoins;
    TwitchExtensionManager::Instance()->ResetAnonymousPlayerCoins(numCoins);
    markDirty();
}

void TwitchCurrencyManager::IncreaseCoinsForActiveWatchers(int numCoins)
{
    if (!_knownWatchers)
        return;
    for (TwitchWatcherInfo* watcher : GetActiveWatchers())
        watcher->AddCoinsWithoutOverflowing(numCoins);
    _currentAnonymousCoins = NumberUtils::AddWithoutOverflowing(_currentAnonymousCoins, numCoins);
    TwitchExtensionManager::Instance()->SetAnonymousPlayerCoins(_currentAnonymousCoins);
    markDirty();
}

// --- Viewers who are present ---

void TwitchCurrencyManager::EnsureWatcherForUserName(const std::string& userName)
{
    // Members that begin with this character have a special meaning in save files.
    if (_knownWatchers && !userName.empty() && userName[0] != '$')
        _knownWatchers->try_emplace(userName,
                                    TwitchWatcherInfo{TwitchManager::Instance()->GetNewViewerStartingCoins()});
}

void TwitchCurrencyManager::OnUserSeen(const std::string& userName)
{
    EnsureWatcherForUserName(userName);
    if (TwitchWatcherInfo* watcher = find(userName))
        _activeUsersLastSeen[userName] = {Time().RealNow(), watcher};
}

void TwitchCurrencyManager::FilterActiveWatchers()
{
    const double oldest = Time().RealNow() - SecondsBeforeActiveWatcherTimeout;
    std::erase_if(_activeUsersLastSeen, [&](const auto& user) { return user.second.LastSeen < oldest; });
}

std::vector<TwitchWatcherInfo*> TwitchCurrencyManager::GetActiveWatchers()
{
    FilterActiveWatchers();
    std::vector<TwitchWatcherInfo*> active;
    active.reserve(_activeUsersLastSeen.size());
    for (const auto& [name, sighting] : _activeUsersLastSeen)
        active.push_back(sighting.Watcher);
    return active;
}

void TwitchCurrencyManager::onUserJoinedChannel(const std::string& userName, const std::string&)
{
    OnUserSeen(LowerCase(userName));
}

// --- Commands ---

bool TwitchCurrencyManager::UsernameIsStreamer(const std::string& messageUserName) const
{
    return messageUserName == LowerCase(TwitchManager::Instance()->GetStreamerName());
}

bool TwitchCurrencyManager::VerifyUserIsStreamerOrModOrComplain(const std::string& userName, bool msgIsMod)
{
    if (UsernameIsStreamer(userName) || (msgIsMod && TwitchManager::Instance()->GetModsCanAdmin()))
        return true;
    SendUserCannotUseCommandMessage(userName);
    return false;
}

void TwitchCurrencyManager::SendUserCannotUseCommandMessage(const std::string& userName)
{
    TwitchManager::Instance()->EnqueueAnswer(userName, " - You can't use that command. Kappa");
}

void TwitchCurrencyManager::onChatMessage(const ChatMessage& message)
{
    if (!_knownWatchers)
        return;
    const std::string userName = LowerCase(message.UserName);
    OnUserSeen(userName);
    const std::string& text = message.PlainText;
    if (text.starts_with("!coins"))
    {
        if (std::ranges::find(_playersRequestingCoinUpdate, message.UserName) == _playersRequestingCoinUpdate.end())
            _playersRequestingCoinUpdate.push_back(message.UserName);
        UpdateCoinReportMessage();
    }
    const bool gives = text.starts_with("!givecoins"), sets = text.starts_with("!setcoins");
    if (!(gives || sets) || !VerifyUserIsStreamerOrModOrComplain(userName, message.IsMod))
        return;
    // "!setcoins 0" as an answer to Bo is hardly meant for everybody.
    if (message.IsToViewer && std::ranges::count(text, ' ') < 2)
        say(TwitchCommandDocsManager::Instance()->GetAdminCommandsString());
    else if (gives)
        giveCoins(text);
    else
        setCoins(text);
}

void TwitchCurrencyManager::giveCoins(const std::string& command)
{
    const std::vector<std::string> parts = partsOf(command);
    const int amount = NumberUtils::StringToIntegerOrZero(parts.back());
    if (amount <= 0)
        return;
    if (parts.size() == 2)
    {
        IncreaseCoinsForActiveWatchers(amount);
        say("Everyone got " + ToText(amount) + " Zindle Coins!!! KappaWealth KappaWealth KappaWealth");
    }
    else if (parts.size() == 3 && HasWatcherWithName(parts[1]))
    {
        IncreaseCoinsForWatcher(parts[1], amount);
        say(parts[1] + " now has " + ToText(GetNumCoins(parts[1])) + " Coins!!! KappaWealth");
    }
    else if (parts.size() == 3)
        say("No such watcher: " + TwitchManager::Repeatable(parts[1]));
}

void TwitchCurrencyManager::setCoins(const std::string& command)
{
    const std::vector<std::string> parts = partsOf(command);
    const std::optional<int> amount = ToInt(parts.back());
    if (!amount || *amount < 0)
        return;
    if (parts.size() == 2)
    {
        SetCoinsForAllKnownWatchers(*amount);
        say("Everyone now has " + ToText(*amount) + " Zindle Coins. Kappa");
    }
    else if (parts.size() == 3 && HasWatcherWithName(parts[1]))
    {
        SetCoinsForWatcher(parts[1], *amount);
        say(parts[1] + " now has " + ToText(GetNumCoins(parts[1])) + " Coins. Kappa");
    }
    else if (parts.size() == 3)
        say("No such watcher: " + TwitchManager::Repeatable(parts[1]));
}

void TwitchCurrencyManager::UpdateCoinReportMessage()
{
    if (_playersRequestingCoinUpdate.empty())
        return;
    if (!TwitchChatThrottlingManager::Instance()->IsHighTrafficMode())
        for (const std::string& name : _playersRequestingCoinUpdate)
            TwitchManager::Instance()->EnqueueAnswer(name,
                                                     " - You have " + ToText(GetNumCoins(name)) + " Zindle Coins!");
    else if (Time().UnscaledNow >= _minNextCoinUpdateTime)
        reportCoinsInFewMessages();
    else
        return;
    _playersRequestingCoinUpdate.clear();
}

void TwitchCurrencyManager::reportCoinsInFewMessages()
{
    std::string message;
    auto send = [&]
    {
        if (!message.empty())
            say(message);
        _minNextCoinUpdateTime = Time().UnscaledNow + SecondsBetweenHighTrafficCoinUpdates;
        message.clear();
    };
    for (const std::string& name : _playersRequestingCoinUpdate)
    {
        const std::string piece = name + " has " + ToText(GetNumCoins(name));
        if (message.size() + piece.size() + 2 > static_cast<size_t>(std::max(0, CoinUpdateMessageSizeLimit)))
            send();
        message += (message.empty() ? "KappaWealth Zindle Coins Update (!coins): " : ", ") + piece;
    }
    send();
}

// --- Frame by frame ---

float TwitchCurrencyManager::SecondsBetweenCoinIncreases()
{
    return 60.0f / static_cast<float>(TwitchManager::Instance()->GetCoinsEarnedPerMinute());
}

void TwitchCurrencyManager::OnFrame()
{
    if (!_knownWatchers || !GameModeManager::IsTwitchMode())
        return;
    const double now = Time().Now;
    if (now > _nextCoinIncrease)
    {
        _nextCoinIncrease = now + SecondsBetweenCoinIncreases();
        IncreaseCoinsForActiveWatchers(1);
    }
    if (now > _nextTwitchUpdate)
    {
        _nextTwitchUpdate = now + SecondsBetweenTwitchUpdates;
        UpdateTwitchUserList();
    }
    if (_nextSaveTime >= 0 && Time().RealNow() > _nextSaveTime)
        SaveIfChanged();
    UpdateCoinReportMessage();
}

void TwitchCurrencyManager::markDirty()
{
    if (_nextSaveTime < 0)
        _nextSaveTime = Time().RealNow() + SecondsBetweenSaving;
}

void TwitchCurrencyManager::SaveIfChanged()
{
    DataRepository* store = DataRepository::Instance();
    if (!store)
        return;
    if (SaveFolder::Get().IsWriting())
    {
        _nextSaveTime = std::min(_nextSaveTime, 0.0); // tries again in the next frame
        return;
    }
    std::vector<SaveFolder::LargeRecord> records;
    if (_knownWatchers && std::exchange(_nextSaveTime, -1) >= 0)
    {
        std::vector<std::pair<std::string, TwitchWatcherInfo>> watchers; // much faster to copy than a map
        watchers.reserve(_knownWatchers->size());
        watchers.assign(_knownWatchers->begin(), _knownWatchers->end());
        records.push_back({store->GetFullPath(saveFile), [watchers = std::move(watchers)](Types& types)
                           { return WriteRecord(types, std::map(watchers.begin(), watchers.end())); }});
    }
    if (TwitchBettingManager* bets = TwitchBettingManager::Instance())
        bets->AddChanges(records);
    if (TwitchEnemySpawnManager* enemies = TwitchEnemySpawnManager::Instance())
        enemies->AddChanges(records);
    if (!records.empty())
        SaveFolder::Get().WriteSoon(std::move(records));
}

void TwitchCurrencyManager::saveNow()
{
    SaveFolder::Get().WaitForAll();
    SaveIfChanged();
    SaveFolder::Get().WaitForAll();
}

void TwitchCurrencyManager::saveAndForget()
{
    markDirty(); // so that viewers who have only been seen are saved, too
    saveNow();
    _activeUsersLastSeen.clear();
    _knownWatchers.reset();
}

// --- The list of chatters ---

void TwitchCurrencyManager::UpdateTwitchUserList()
{
    const std::string address = TwitchAddresses::Chatters();
    if (address.empty())
        return;
    const std::string url =
        address + "/group/user/" + Web::Escaped(TwitchManager::Instance()->CurrentChannelName()) + "/chatters";
    App::Current().Get<Web>().Get(url, Callback<const WebAnswer&>(*this, [this, url](const WebAnswer& answer)
                                                                  { onChattersLoaded(url, answer); }));
}

void TwitchCurrencyManager::onChattersLoaded(const std::string& url, const WebAnswer& answer)
{
    if (!answer.Error.empty())
        return AnalyticsManager::Instance()->LogWWWError(answer.Error, url);
    try
    {
        ChattersResponse response;
        ReadRecord(App::Current().Types, answer.Body, response, chattersLimits, url);
        reportNumberOfChatters(response);
        Start(markAsSeen(response.GetAllChatters()));
    }
    catch (const DataError& error)
    {
        ErrorManager::Instance()->LogExceptionWithoutPausingGame(error, "", true);
    }
}

void TwitchCurrencyManager::reportNumberOfChatters(const ChattersResponse& response)
{
    const auto digits = static_cast<float>(ToText(response.chatter_count).size());
    if (Time().RealNow() <= _nextTwitchAnalyticsUpdate || digits <= _maxNumChattersDigitsReported)
        return;
    if (TwitchManager::Instance()->OverrideChannelName.empty())
        AnalyticsManager::Instance()->LogTwitchChatInfo(TwitchManager::Instance()->CurrentChannelName(),
                                                        response.chatter_count, static_cast<int>(digits));
    _maxNumChattersDigitsReported = digits;
    _nextTwitchAnalyticsUpdate = Time().RealNow() + SecondsBetweenTwitchAnalyticsUpdates;
}

Routine TwitchCurrencyManager::markAsSeen(std::vector<std::string> userNames)
{
    for (size_t i = 0; i < userNames.size(); ++i)
    {
        OnUserSeen(LowerCase(userNames[i]));
        if (i % chattersPerFrame == chattersPerFrame - 1)
            co_await NextFrame();
    }
}

} // namespace tarnwick
