// The commands with which viewers send robots, and the prices.
#include "ai/EnemyFactory.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/describe/EnumNames.h"
#include "flow/CloneManager.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "twitch/TwitchBettingManager.h"
#include "twitch/TwitchCommandDocsManager.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchEnemySpawnManager.h"
#include "twitch/TwitchExtensionManager.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/twitch/TwitchCloneCreatedUI.h"
#include "upgrades/UpgradeCollection.h"

namespace tarnwick
{

namespace
{
void reply(const ChatMessage& message, const std::string& text)
{
    TwitchManager::Instance()->EnqueueAnswer(message.UserName, text);
}

/// For viewers who have paid.
void confirm(const ChatMessage& message, const std::string& text)
{
    TwitchManager::Instance()->EnqueueReceipt(message.UserName + text);
}

bool wearsArmourAnyway(const Character& enemy)
{
    const PreconfiguredUpgradeCollection* upgrades = enemy.Find<PreconfiguredUpgradeCollection>();
    return upgrades && upgrades->CheckHasUpgradeBeforeInitialized(UpgradeType::Armor);
}

/// Either coins or bits; the other one is 0.
struct Price
{
    int Coins = 0, Bits = 0;
};

Price priceOf(const Character& mount, const Character* rider, bool isArmored)
{
    const int factor = isArmored && !wearsArmourAnyway(mount) ? 2 : 1;
    if (mount.EliteBitsCost > 0 && TwitchManager::Instance()->GetEliteBotsCostBits())
        return {.Bits = factor * (mount.EliteBitsCost + (rider ? rider->EliteBitsCost : 0))};
    return {.Coins = factor * (mount.SpawnCost + (rider ? rider->SpawnCost : 0))};
}

/// "sword1/2/3 (10/20/40)": in a series, only the first robot has its full name.
std::vector<std::string> priceListOf(const std::vector<const Character*>& enemies, size_t mostBytes)
{
    struct Series
    {
        std::string Stem, Names, Prices;
    };
    std::vector<Series> all;
    for (const Character* enemy : enemies)
    {
        const std::string id = LowerCase(enemy->SpawnID), price = ToText(enemy->SpawnCost),
                          stem = id.substr(0, id.find_last_not_of("0123456789") + 1);
        const auto series = std::ranges::find(all, stem, &Series::Stem);
        if (series == all.end())
            all.push_back({stem, id, price});
        else
        {
            series->Names += "/" + id.substr(stem.size());
            series->Prices += "/" + price;
        }
    }
    std::vector<std::string> messages{"Enemies:"};
    const char* before = " ";
    for (const Series& series : all)
    {
        const std::string text = series.Names + " (" + series.Prices + ")";
        if (messages.back().size() + 2 + text.size() > mostBytes)
        {
            messages.emplace_back("Enemies (continued):");
            before = " ";
        }
        messages.back() += std::exchange(before, ", ") + text;
    }
    return messages;
}
} // namespace

void TwitchEnemySpawnManager::onTwitchChatMessage(const ChatMessage& message)
{
    const std::string text = LowerCase(message.PlainText);
    if (!text.starts_with("!clone") && !text.starts_with("!spawn"))
        return;
    const std::vector<std::string> words = Split(text);
    if (words[0] == "!clone")
        onCloneCommand(message);
    else if (text.starts_with("!spawn"))
        onSpawnCommand(message, words);
}

void TwitchEnemySpawnManager::onCloneCommand(const ChatMessage& message)
{
    GameDataManager& run = *GameDataManager::Instance();
    TwitchCurrencyManager& purse = *TwitchCurrencyManager::Instance();
    const int coins = purse.GetNumCoins(message.UserName), clones = run.GetNumberOfClonesSpawnedByTwitchAudience();
    if (GameFlowManager::Instance()->HasLostRound())
        reply(message, " BibleThump");
    else if (coins < CloneCost)
        reply(message, Format(" Clone Cost: {0}, You have: {1}", CloneCost, coins));
    else if (clones >= MaxClones)
        reply(message, Format(" Max audience clones spawned! ({0}/{1})", clones, MaxClones));
    else
    {
        purse.DeductCoins(message.UserName, CloneCost);
        run.IncreaseNumTwitchClones(1);
        CloneManager::Instance()->CreateClone(false);
        purse.SaveIfChanged(); // the run with the clone is saved at once, too
        confirm(message, Format(" <3 CLONE CREATED! ({0}/{1})", clones + 1, MaxClones));
        GameUIRoot::Instance()->TwitchCloneCreatedUI->Show(message.UserName, clones + 1, MaxClones);
    }
}

void TwitchEnemySpawnManager::onSpawnCommand(const ChatMessage& message, const std::vector<std::string>& words)
{
    if (words.size() < 2 || (words[0] != "!spawn" && words[0] != "!spawnally"))
        return reply(message, " Command usage: !spawn [enemyType] SSSsss");
    EnemyFactory& enemies = *EnemyFactory::Instance();
    Character* mount = enemies.GetEnemyTemplateFromCorrectedSpawnID(words[1]);
    if (!mount)
    {
        reply(message, " No such enemy: " + TwitchManager::Repeatable(words[1]) + ".");
        return TwitchCommandDocsManager::Instance()->SendEnemyCostList();
    }
    if (GameFlowManager::Instance()->HasLostRound())
        return reply(message, " BibleThump");

    Character* rider = words.size() > 2 ? enemies.GetEnemyTemplateFromCorrectedSpawnID(words[2]) : nullptr;
    if (rider)
    {
        if (!mount->Find<RidableCharacter>())
            return reply(message, " You can't ride " + TwitchManager::Repeatable(words[1]) + "! SabaPing");
        const FirstPersonMover* humanoid = rider->Find<FirstPersonMover>();
        if (!humanoid || !humanoid->CanRideOthers())
            return reply(message, " " + TwitchManager::Repeatable(words[2]) + " can't ride things! KomodoHype");
        if (const std::string why = whyNotNow(*rider); !why.empty())
            return reply(message, why);
    }

    const bool isArmored =
        std::ranges::any_of(words, [](const std::string& word)
                            { return word == "armor" || word == "armored" || word == "armour" || word == "armoured"; });
    const Price price = priceOf(*mount, rider, isArmored);
    TwitchCurrencyManager& purse = *TwitchCurrencyManager::Instance();
    const int coins = purse.GetNumCoins(message.UserName);
    if (coins < price.Coins)
        return reply(message, Format(" Cost: {0}, You have: {1}", price.Coins, coins));
    if (_viewersInQueue.contains(LowerCase(message.UserName)))
        return reply(message, " You can only have one enemy waiting in line!");
    if (const std::string why = whyNotNow(*mount); !why.empty())
        return reply(message, why);
    TwitchExtensionManager& extension = *TwitchExtensionManager::Instance();
    const int bits = extension.GetPlayerBits(message.UserName);
    if (bits < price.Bits)
        return reply(message, " " + mount->SpawnID +
                                  " must be spawned using Bits in the Extension (not enough Bits applied) cmonBruh");

    auto request = std::make_shared<TwitchSpawnRequestData>();
    request->UserName = message.UserName;
    request->EnemyTemplate = mount;
    request->RiderTemplate = rider;
    request->IsAlliedWithPlayer = words[0] == "!spawnally";
    request->IsArmored = isArmored;
    if (!message.Emotes.empty())
        request->EmoteData = message.Emotes.front();
    purse.DeductCoins(message.UserName, price.Coins);
    for (const Character* robot : {mount, rider})
        if (robot)
            TwitchBettingManager::Instance()->IncreaseBetOnCharacterID(message.UserName, robot->SpawnID,
                                                                       robot->SpawnCost / 2);
    EnqueueEnemy(request);
    if (price.Bits > 0 || bits > 0)
        UpdateBitsAndQueuePositions();

    std::string answer = (comesInThisFight(*request) ? " Spawning " : " Will spawn ") + mount->SpawnID + "!";
    if (!extension.IsProcessingExtensionMessage())
        answer += Format(" Coins remaining: {0}", purse.GetNumCoins(message.UserName));
    confirm(message, answer);
}

bool TwitchEnemySpawnManager::comesInThisFight(const TwitchSpawnRequestData& request) const
{
    return !spawningCurrentlyDisabled() && std::ranges::count(lineUp(), &request, &TwitchSpawnRequest::get) > 0;
}

// --- Limits ---

bool TwitchEnemySpawnManager::hasReachedMaximum(const Character& enemy) const
{
    return _currentRound && _currentRound->GetNumSpawnedOfEnemyType(enemy.SpawnID) >=
                                SettingsManager::Instance()->GetMaxNumTwitchEnemiesPerRound(enemy.SpawnID);
}

bool TwitchEnemySpawnManager::hasReachedTierOf(const Character& enemy)
{
    return EndlessModeManager::Instance()->HasReached(
        SettingsManager::Instance()->GetMinTierForTwitchEnemy(enemy.SpawnID));
}

std::string TwitchEnemySpawnManager::whyNotNow(const Character& enemy) const
{
    const SettingsManager& settings = *SettingsManager::Instance();
    if (hasReachedMaximum(enemy))
        return Format(" Only {0} {1} can be spawned per round! cmonBruh",
                      settings.GetMaxNumTwitchEnemiesPerRound(enemy.SpawnID), enemy.SpawnID);
    if (!hasReachedTierOf(enemy))
        return Format(" You can't spawn a {0} until the {1} tier. BabyRage", enemy.SpawnID,
                      EnumName(settings.GetMinTierForTwitchEnemy(enemy.SpawnID)));
    return {};
}

// --- The price list ---

std::vector<std::string> TwitchEnemySpawnManager::GetPriceList(size_t mostBytes) const
{
    std::vector<const Character*> enemies;
    for (const Character* enemy : EnemyFactory::Instance()->GetTwitchSpawnableEnemies())
        if (hasReachedTierOf(*enemy) && SettingsManager::Instance()->GetMaxNumTwitchEnemiesPerRound(enemy->SpawnID) > 0)
            enemies.push_back(enemy);
    std::ranges::stable_sort(enemies, {}, &Character::SpawnCost);
    return priceListOf(enemies, mostBytes);
}

std::string TwitchEnemySpawnManager::GetSpawnableEnemies() const
{
    std::string ids;
    for (const Character* enemy : EnemyFactory::Instance()->GetTwitchSpawnableEnemies())
        if (!hasReachedMaximum(*enemy) && hasReachedTierOf(*enemy))
            ids += (ids.empty() ? "" : ",") + enemy->SpawnID;
    return ids;
}

std::map<std::string, int> TwitchEnemySpawnManager::GetEnemyCoinCosts() const
{
    std::map<std::string, int> costs;
    for (const Character* enemy : EnemyFactory::Instance()->GetTwitchSpawnableEnemies())
        costs[enemy->SpawnID] = enemy->SpawnCost;
    return costs;
}

std::map<std::string, int> TwitchEnemySpawnManager::GetEnemyBitCosts() const
{
    std::map<std::string, int> costs;
    if (TwitchManager::Instance()->GetEliteBotsCostBits())
        for (const Character* enemy : EnemyFactory::Instance()->GetTwitchSpawnableEnemies())
            if (enemy->EliteBitsCost > 0)
                costs[enemy->SpawnID] = enemy->EliteBitsCost;
    return costs;
}

} // namespace tarnwick
