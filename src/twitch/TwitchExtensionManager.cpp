#include "twitch/TwitchExtensionManager.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/SteamWorkshopItem.h"
#include "engine/base/Guid.h"
#include "engine/base/Text.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelDescription.h"
#include "flow/LevelManager.h"
#include "flow/records/GameDataManager.h"
#include "twitch/TwitchAddresses.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchManager.h"

namespace tarnwick
{

namespace
{
template <class T>
Node asNode(const T& record)
{
    Writer writer(App::Current().Types, false);
    return ValueOps<T>::Write(writer, record);
}

template <class T>
T asRecord(const Node& node)
{
    T record{};
    Reader reader(App::Current().Types, "a request of the extension");
    ValueOps<T>::Read(reader, node, record);
    return record;
}

/// Returns the rest of a path: "alice" for "bits/alice". Empty if the path does not begin with `start`.
std::string nameAfter(std::string_view start, const std::string& path)
{
    return path.starts_with(start) ? path.substr(start.size()) : "";
}
} // namespace

// --- The connection ---

void TwitchExtensionManager::OnCreated()
{
    Singleton::OnCreated();
    _link.emplace(*this, Callback<>(this, &TwitchExtensionManager::onConnectedToFirebase),
                  Callback<const EventResponse&>(this, &TwitchExtensionManager::onChange));
}

void TwitchExtensionManager::Initialize()
{
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::TwitchLoginSuccess, this,
                                                     &TwitchExtensionManager::onTwitchLoginSuccess);
}

void TwitchExtensionManager::ConnectToFirebase(const Callback<>& onSuccess, const Callback<>& onFailure)
{
    Disconnect();
    const std::string address = TwitchAddresses::Extension();
    if (address.empty())
        return onFailure();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::GameRestarted, this,
                                                     &TwitchExtensionManager::RefreshRoundInfo);
    _listenersRegistered = true;
    const std::string streamer = TwitchManager::Instance()->GetStreamerName();
    if (_link->Streamer() != streamer) // bits belong to the channel in which they were given
        _connectedUsers.clear(), _queuedBits.clear();
    const auto whenTried = [onSuccess, onFailure](bool isOpen)
    {
        if (!isOpen)
            TheLog().Warning("The extension does not respond. The chat continues without it.");
        (isOpen ? onSuccess : onFailure)();
    };
    _link->Open(address, streamer, Callback<bool>(whenTried));
}

void TwitchExtensionManager::Disconnect()
{
    if (GlobalEventManager* events = GlobalEventManager::Instance(); events && _listenersRegistered)
        events->RemoveEventListener(GlobalEvents::GameRestarted, this, &TwitchExtensionManager::RefreshRoundInfo);
    _listenersRegistered = false;
    if (!_link || !_link->IsOpen())
        return;
    SendGameIsConnected(false);
    _link->Close();
}

void TwitchExtensionManager::onConnectedToFirebase()
{
    if (GameModeManager::IsTwitchMode())
        DispatchInitialData();
    else
        SendGameIsConnected(false);
}

// --- Viewers' actions ---

void TwitchExtensionManager::onChange(const EventResponse& change)
{
    const auto take = [&]
    {
        if (const std::string viewer = nameAfter("viewers/", change.path); !viewer.empty())
            onViewerAdded(viewer);
        else if (const std::string giver = nameAfter("bits/", change.path); !giver.empty())
            onCreditsUpdated(giver, asRecord<int>(change.data));
        else if (change.path == "requests") // several requests, each with its own key
            for (const auto& [key, request] : change.data.Members())
                onRequest(request);
        else if (change.path.starts_with("requests/"))
            onRequest(change.data);
    };
    App::Current().Guard("TwitchExtensionManager", "OnChange",
                         [&]
                         {
                             try
                             {
                                 take();
                             }
                             catch (const DataError& error) // invalid data is not an error in the game
                             {
                                 TheLog().Warning(error.what());
                             }
                         });
}

void TwitchExtensionManager::onViewerAdded(const std::string& username)
{
    _connectedUsers.insert(username);
    TwitchCurrencyManager& coins = *TwitchCurrencyManager::Instance();
    if (!coins.IsListening())
        return;
    coins.EnsureWatcherForUserName(LowerCase(username));
    DispatchCoinUpdate(username, coins.GetNumCoins(username));
}

void TwitchExtensionManager::onCreditsUpdated(const std::string& username, int amount)
{
    if (username.empty())
        return;
    _queuedBits[LowerCase(username)] = amount;
    TwitchEnemySpawnManager::Instance()->UpdateBitsAndQueuePositions();
}

int TwitchExtensionManager::GetPlayerBits(const std::string& username) const
{
    const auto bits = _queuedBits.find(LowerCase(username));
    return bits == _queuedBits.end() ? 0 : bits->second;
}

void TwitchExtensionManager::onRequest(const Node& request)
{
    const auto plain = asRecord<ExtensionTwitchRequest>(request);
    if (plain.messageType == ExtensionTwitchRequest::SpawnEnemy)
        OnSpawnEnemy(asRecord<SpawnEnemyExtensionTwitchRequest>(request));
    else if (plain.messageType == ExtensionTwitchRequest::GameOverBet)
        OnGameOverBet(asRecord<GameOverBetExtensionTwitchRequest>(request));
    else if (plain.messageType == ExtensionTwitchRequest::KillerBet)
        OnKillerBet(asRecord<KillerBetExtensionTwitchRequest>(request));
    else if (plain.messageType == ExtensionTwitchRequest::Clone)
        OnClone(plain);
}

void TwitchExtensionManager::OnSpawnEnemy(const SpawnEnemyExtensionTwitchRequest& spawnData)
{
    const std::string rider = spawnData.rider.value_or("");
    SendFirebaseChatCommand(spawnData, (spawnData.isAlly ? "!spawnally " : "!spawn ") + spawnData.enemyType +
                                           (rider.empty() ? "" : " " + rider) + (spawnData.hasArmor ? " armor" : ""));
    TwitchEnemySpawnManager::Instance()->UpdateBitsAndQueuePositions();
}

void TwitchExtensionManager::OnGameOverBet(const GameOverBetExtensionTwitchRequest& betData)
{
    SendFirebaseChatCommand(betData, "!betgameover " + betData.tier + " " + std::to_string(betData.betAmount));
}

void TwitchExtensionManager::OnKillerBet(const KillerBetExtensionTwitchRequest& betData)
{
    SendFirebaseChatCommand(betData, "!betkiller " + betData.enemyType + " " + std::to_string(betData.betAmount));
}

void TwitchExtensionManager::OnClone(const ExtensionTwitchRequest& obj) { SendFirebaseChatCommand(obj, "!clone"); }

void TwitchExtensionManager::SendFirebaseChatCommand(const ExtensionTwitchRequest& obj, const std::string& fullCommand)
{
    if (obj.username.empty())
        return;      // there would be nobody to answer
    struct Executing // also resets if a listener throws; otherwise all later replies would go to the extension
    {
        TwitchExtensionManager& Of;
        ~Executing() { Of._lastMessageUser.clear(), Of._lastMessageType.clear(); }
    } const executing{*this};
    _lastMessageUser = obj.username;
    _lastMessageType = obj.messageType;
    TwitchChatClient::Instance()->Deliver({.UserName = obj.username, .PlainText = fullCommand});
}

void TwitchExtensionManager::SendTwitchActionResponse(const std::string& message)
{
    Node response = Node::MakeRecord();
    response.Add("username", Node::Of(_lastMessageUser));
    response.Add("messageType", Node::Of(_lastMessageType));
    response.Add("message", Node::Of(message));
    _link->Tell("responses", std::move(response));
}

// --- The panel ---

void TwitchExtensionManager::EnsureGameInfo()
{
    if (!_gameInfo)
        _gameInfo.emplace();
}

void TwitchExtensionManager::sendGameInfo()
{
    if (_link->IsOpen())
        _link->Set("gameInfo", asNode(*_gameInfo));
}

void TwitchExtensionManager::DispatchInitialData()
{
    SendGameIsConnected(true);
    RefreshRoundInfo();
    TwitchCurrencyManager& coins = *TwitchCurrencyManager::Instance();
    for (const std::string& username : _connectedUsers)
    {
        coins.EnsureWatcherForUserName(LowerCase(username)); // the viewer may have connected before the game started
        DispatchCoinUpdate(username, coins.GetNumCoins(username));
    }
}

void TwitchExtensionManager::SendGameIsConnected(bool isConnected)
{
    EnsureGameInfo();
    _gameInfo->gameIsConnectedAndStarted = isConnected;
    sendGameInfo();
}

void TwitchExtensionManager::DispatchCoinUpdate(const std::string& userName, int numCoins)
{
    if (_link->IsOpen())
        _link->Set("coins/" + LowerCase(userName), Node::Of(int64_t(numCoins)));
}

void TwitchExtensionManager::SetAnonymousPlayerCoins(int newAmount)
{
    EnsureGameInfo();
    _gameInfo->currentAnonymousCoins = newAmount;
    sendGameInfo();
}

void TwitchExtensionManager::ResetAnonymousPlayerCoins(int newAmount)
{
    EnsureGameInfo();
    _gameInfo->resetAnonymousCoins = newAmount;
    _gameInfo->resetAnonymousCoinsGuid = NewGuid();
    SetAnonymousPlayerCoins(newAmount);
}

void TwitchExtensionManager::RefreshRoundInfo()
{
    if (!_link->IsOpen())
        return;
    EnsureGameInfo();
    ExtensionGameInfo& info = *_gameInfo;
    const TwitchEnemySpawnManager& enemies = *TwitchEnemySpawnManager::Instance();
    const GameDataManager& run = *GameDataManager::Instance();
    const LevelDescription* level = LevelManager::Instance()->GetCurrentLevelDescription();
    const bool isOfWorkshop =
        level && level->WorkshopItem && GameModeManager::IsPlayingWorkshopLevelInEndlessOrTwitch();
    info.currentAnonymousCoins = TwitchCurrencyManager::Instance()->GetCurrentAnonymousCoins();
    info.startingCoins = TwitchManager::Instance()->GetNewViewerStartingCoins();
    info.currentLevelNum = run.GetNumberOfLevelsWon() + 1;
    info.currentTierName = EnumName(EndlessModeManager::Instance()->GetCurrentDifficultyTier());
    info.currentWorkshopLevelName = isOfWorkshop ? level->WorkshopItem->Title : "";
    info.numEnemiesSpawned = enemies.GetNumEnemiesSpawned();
    info.maxEnemiesPerRound = enemies.GetNumEnemiesToSpawn();
    info.clonesCreated = run.GetNumberOfClonesSpawnedByTwitchAudience();
    sendGameInfo();
    if (!_sendingPriceList.IsRunning())
        _sendingPriceList = Start(sendPriceList());
}

Routine TwitchExtensionManager::sendPriceList()
{
    // This needs the templates of all robots, and loading them takes too long for one frame.
    EnemyFactory& robots = *EnemyFactory::Instance();
    robots.ReadAllInBackground();
    while (robots.IsReadingInBackground())
        co_await NextFrame();
    const TwitchEnemySpawnManager& enemies = *TwitchEnemySpawnManager::Instance();
    _gameInfo->spawnableEnemies = enemies.GetSpawnableEnemies();
    _gameInfo->eliteBitCosts = enemies.GetEnemyBitCosts();
    _gameInfo->spawnCoinCosts = enemies.GetEnemyCoinCosts();
    sendGameInfo();
}

void TwitchExtensionManager::ClearRound()
{
    EnsureGameInfo();
    _sendingSpawnQueue.Stop(); // it would send a queue that no longer exists
    _spawnQueue.clear();
    _gameInfo->spawnQueuePreview = {};
    for (const std::string& username : _connectedUsers)
        _link->Set("spawns/" + LowerCase(username), {});
    RefreshRoundInfo();
}

void TwitchExtensionManager::MarkEnemySpawned(const std::string& username)
{
    const TwitchEnemySpawnManager& enemies = *TwitchEnemySpawnManager::Instance();
    const auto isHis = [&](const TwitchSpawnRequest& one) { return EqualIgnoringCase(one->UserName, username); };
    if (std::ranges::none_of(enemies.GetSpawnQueue(), isHis)) // the viewer's next robot may be waiting already
        _link->Set("spawns/" + LowerCase(username), {});
    EnsureGameInfo();
    _gameInfo->numEnemiesSpawned = enemies.GetNumEnemiesSpawned();
    sendGameInfo();
}

ExtensionSpawnQueuePreview
TwitchExtensionManager::makeExtensionSpawnQueue(const std::vector<TwitchSpawnRequest>& spawnQueue)
{
    ExtensionSpawnQueuePreview preview{.numEnemiesInQueue = static_cast<int>(spawnQueue.size())};
    for (size_t i = 0; i < std::min(spawnQueue.size(), MostQueuedEnemiesShown); ++i)
        preview.queuedEnemies.push_back(spawnQueue[i]->ExtensionEnemyFromSpawnData());
    return preview;
}

void TwitchExtensionManager::UpdateSpawnQueue(const std::vector<TwitchSpawnRequest>& gameSpawnQueue)
{
    if (!_link->IsOpen())
        return;
    _spawnQueue = gameSpawnQueue;
    if (!_sendingSpawnQueue.IsRunning()) // combine changes, because a busy chat causes one with every line
        _sendingSpawnQueue = Start(sendSpawnQueue());
}

Routine TwitchExtensionManager::sendSpawnQueue()
{
    co_await RealSeconds(ExtensionLink::SecondsBetweenWrites);
    EnsureGameInfo();
    _gameInfo->spawnQueuePreview = makeExtensionSpawnQueue(_spawnQueue);
    sendGameInfo();
    std::set<std::string> watching;
    for (const std::string& username : _connectedUsers)
        watching.insert(LowerCase(username));
    for (size_t i = 0; i < _spawnQueue.size(); ++i)
        if (const std::string viewer = LowerCase(_spawnQueue[i]->UserName); watching.contains(viewer))
            _link->Set("spawns/" + viewer, asNode(PlayerSpawnMetaData{static_cast<int>(i) + 1,
                                                                      _spawnQueue[i]->ExtensionEnemyFromSpawnData()}));
    _spawnQueue.clear();
}

} // namespace tarnwick
