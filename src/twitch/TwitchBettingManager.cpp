#include "twitch/TwitchBettingManager.h"
#include "ai/EnemyFactory.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/persistence/DataRepository.h"
#include "core/util/NumberUtils.h"
#include "core/util/StringUtils.h"
#include "engine/base/Text.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "robot/character/Character.h"
#include "twitch/TwitchChatClient.h"
#include "twitch/TwitchCurrencyManager.h"
#include "twitch/TwitchManager.h"
#include "ui/GameUIRoot.h"
#include "ui/twitch/TwitchBetWinUI.h"

namespace tarnwick
{

namespace
{
/// A busy chat may place bets in every frame, and each save writes all of them. So the more bets there are, the longer
/// the time between saves.
constexpr double secondsBetweenSaves = 1, secondsForEachBet = 0.001;

void reply(const std::string& userName, const std::string& text)
{
    TwitchManager::Instance()->EnqueueAnswer(userName, text);
}

void replyUsage(const std::string& userName, std::string_view command, const char* what)
{
    reply(userName, " Command usage: !" + std::string(command) + " [" + what + "] [coinAmount]");
}

/// Splits at every single whitespace character, so two in a row have an empty word between them.
std::vector<std::string> wordsOf(std::string_view text)
{
    std::vector<std::string> words(1);
    for (char32_t c : ToCodePoints(text))
        if (const std::string letter = FromCodePoints({&c, 1}); Trim(letter).empty())
            words.emplace_back();
        else
            words.back() += letter;
    return words;
}

bool hasTwoOrThree(const std::vector<std::string>& words) { return words.size() == 2 || words.size() == 3; }
} // namespace

void TwitchBettingManager::Describe(TypeOf<TwitchBettingManager>& type)
{
    using T = TwitchBettingManager;
    type.Field("GameOverPoolRoundWinMultiplier", &T::GameOverPoolRoundWinMultiplier);
    type.Field("EnvironmentKillerID", &T::EnvironmentKillerID);
    type.Field("MinBet", &T::MinBet).AtLeast(1);
    type.Field("DefaultBet", &T::DefaultBet).AtLeast(1);
    type.Field("MaxDifficultyTiersToBetOn", &T::MaxDifficultyTiersToBetOn);
    type.Field("SpawnIDsToCountAsOther", &T::SpawnIDsToCountAsOther);
}

void TwitchBettingManager::Initialize()
{
    TwitchChatClient* chat = TwitchChatClient::Instance();
    if (_hasAddedChatListener || !chat)
        return;
    _hasAddedChatListener = true;
    chat->AddChatMessageListener({this, &TwitchBettingManager::onChatMessage});
    load(_killerBets);
    load(_gameOverBets);
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::LevelDefeated, this, &TwitchBettingManager::onLevelDefeated);
    events.AddEventListener(GlobalEvents::PlayerKilledWithNoClones, Callback<>(*this, [this] { _isRunOver = true; }));
    events.AddEventListener(GlobalEvents::GameRestarted, Callback<>(*this, [this] { _isRunOver = false; }));
}

// --- Commands ---

void TwitchBettingManager::onChatMessage(const ChatMessage& message)
{
    if (!message.PlainText.starts_with('!'))
        return;
    const std::string text = LowerCase(message.PlainText);
    auto begins = [&](std::string_view command) { return std::string_view(text).substr(1).starts_with(command); };
    if (begins(BetKillerCommand))
        tryToBetOnKiller(message.UserName, wordsOf(text));
    else if (begins(BetGameOverCommand))
        tryBetOnGameOver(message.UserName, wordsOf(text));
    else if (begins(std::string(BetGenericCommand) + ' '))
        TryGenericBet(message.UserName, wordsOf(text));
}

void TwitchBettingManager::TryGenericBet(const std::string& userName, const Words& words)
{
    if (!hasTwoOrThree(words))
        replyUsage(userName, BetGenericCommand, "enemy or difficulty");
    else if (StringIsDifficultyTier(words[1]))
        tryBetOnGameOver(userName, words);
    else if (StringIsEnemy(words[1]))
        tryToBetOnKiller(userName, words);
    else
        reply(userName, " No such enemy or difficulty tier: " + TwitchManager::Repeatable(words[1]));
}

void TwitchBettingManager::tryToBetOnKiller(const std::string& userName, const Words& words)
{
    if (!hasTwoOrThree(words))
        return replyUsage(userName, BetKillerCommand, "enemyType");
    std::string betID = words[1];
    if (betID != EnvironmentKillerID)
    {
        const Character* enemy = GetEnemyFromIdentifier(betID);
        if (!enemy)
            return reply(userName, " No such enemy: " + TwitchManager::Repeatable(betID));
        betID = enemy->SpawnID;
    }
    int betAmount = 0;
    if (!TryGetBetAmountOrDefault(words, betAmount))
        return replyUsage(userName, BetKillerCommand, "enemyType");
    if (!tryToPay(userName, betAmount))
        return;
    IncreaseBetOnCharacterID(userName, betID, betAmount);
    TwitchManager::Instance()->EnqueueChatMessageIfLowTraffic(
        userName + (words.size() == 2 ? " DxCat Default Bet (" + ToText(betAmount) + ") Placed! DxCat"
                                      : " DxCat Bet Placed! DxCat"));
}

void TwitchBettingManager::tryBetOnGameOver(const std::string& userName, const Words& words)
{
    if (!hasTwoOrThree(words))
        return replyUsage(userName, BetGameOverCommand, "difficulty");
    const DifficultyTier tier =
        StringIsDifficultyTier(words[1]) ? DifficultyTierFromString(words[1]) : DifficultyTier::None;
    if (tier == DifficultyTier::None || tier == DifficultyTier::DebugTest)
        return reply(userName, " Valid difficulty tiers are: Bronze, Silver, Gold, Diamond, Titanium");
    if (_isRunOver) // everybody knows the tier
        return reply(userName, " BibleThump");
    const DifficultyTier current = EndlessModeManager::Instance()->GetCurrentDifficultyTier();
    if (tier < current)
        return reply(userName, " Can't bet on a diffculty that's already beaten!");
    if (current == DifficultyTier::Insanium)
        return reply(userName, " Betting on tiers is OVER! We're in Insanium! Kappa Kappa");
    int betAmount = 0;
    if (!TryGetBetAmountOrDefault(words, betAmount))
        return replyUsage(userName, BetGameOverCommand, "difficulty");
    if (!UserHasBetOnThisTierAlready(userName, tier) && UserBetOnMaxTiersAlready(userName))
        return reply(userName, " You've bet on " +
                                   StringUtils::IntegerToStringVerbalExpression(MaxDifficultyTiersToBetOn) +
                                   " other tiers already. YouWHY");
    if (!tryToPay(userName, betAmount))
        return;
    IncreaseBetOnGameOverTier(userName, tier, betAmount);
    TwitchManager::Instance()->EnqueueChatMessageIfLowTraffic(
        userName + (words.size() == 2 ? " DxCat Default Bet of " + ToText(betAmount) + " Placed! DxCat"
                                      : " DxCat Bet Placed! DxCat"));
}

bool TwitchBettingManager::tryToPay(const std::string& userName, int betAmount)
{
    TwitchCurrencyManager& coins = *TwitchCurrencyManager::Instance();
    const int balance = coins.GetNumCoins(userName);
    if (betAmount < MinBet)
        reply(userName, " Minimum bet: " + ToText(MinBet) + " Zindle Coins.");
    else if (balance < betAmount)
        reply(userName, " Bet too big: " + ToText(betAmount) + ", You have: " + ToText(balance));
    else
    {
        coins.DeductCoins(userName, betAmount);
        return true;
    }
    return false;
}

bool TwitchBettingManager::TryGetBetAmountOrDefault(const std::vector<std::string>& splitMessage, int& betAmount) const
{
    const std::optional<int> amount = splitMessage.size() == 3   ? ToInt(splitMessage[2])
                                      : splitMessage.size() == 2 ? std::optional(DefaultBet)
                                                                 : std::nullopt;
    betAmount = amount.value_or(0);
    return amount.has_value();
}

DifficultyTier TwitchBettingManager::DifficultyTierFromString(const std::string& difficultyTierString)
{
    if (ToInt(difficultyTierString) || difficultyTierString.find(',') != std::string::npos)
        throw std::invalid_argument("Non-standard string difficulty tiers are invalid.");
    for (const EnumEntry& tier : EnumEntries<DifficultyTier>())
        if (EqualIgnoringCase(tier.Name, difficultyTierString))
            return static_cast<DifficultyTier>(tier.Value);
    throw std::invalid_argument("Undefined difficulty tier.");
}

bool TwitchBettingManager::StringIsDifficultyTier(const std::string& stringToCheck)
{
    try
    {
        DifficultyTierFromString(stringToCheck);
        return true;
    }
    catch (const std::invalid_argument&)
    {
        return false;
    }
}

const Character* TwitchBettingManager::GetEnemyFromIdentifier(const std::string& killerCharacterID)
{
    return EnemyFactory::Instance()->GetEnemyTemplateFromCorrectedSpawnID(killerCharacterID);
}

bool TwitchBettingManager::StringIsEnemy(const std::string& stringToCheck) const
{
    return stringToCheck == EnvironmentKillerID || GetEnemyFromIdentifier(stringToCheck);
}

bool TwitchBettingManager::UserHasBetOnThisTierAlready(const std::string& userName,
                                                       DifficultyTier difficultyTierToBetOn) const
{
    return _gameOverBets.Pool.Has(EnumName(difficultyTierToBetOn), userName);
}

bool TwitchBettingManager::UserBetOnMaxTiersAlready(const std::string& userName) const
{
    return _gameOverBets.Pool.CountOf(userName) >= MaxDifficultyTiersToBetOn;
}

// --- Bets ---

std::string TwitchBettingManager::betIDOf(const std::string& spawnID) const
{
    return std::ranges::find(SpawnIDsToCountAsOther, spawnID) == SpawnIDsToCountAsOther.end() ? spawnID
                                                                                              : EnvironmentKillerID;
}

void TwitchBettingManager::increaseBetInDictionary(SavedPool& bets, const std::string& betID,
                                                   const std::string& userName, int betAmount, Event<> changeEvent)
{
    bets.Pool.Add(betID, userName, betAmount);
    bets.IsChanged = true;
    DispatchEvent(changeEvent);
}

void TwitchBettingManager::IncreaseBetOnCharacterID(const std::string& userName, const std::string& killerCharacterID,
                                                    int betAmount)
{
    increaseBetInDictionary(_killerBets, betIDOf(killerCharacterID), userName, betAmount,
                            GlobalEvents::TwitchKillerBetAmountChanged);
}

void TwitchBettingManager::IncreaseBetOnGameOverTier(const std::string& userName, DifficultyTier difficultyTier,
                                                     int betAmount)
{
    increaseBetInDictionary(_gameOverBets, EnumName(difficultyTier), userName, betAmount,
                            GlobalEvents::TwitchGameOverBetAmountChanged);
}

void TwitchBettingManager::onLevelDefeated()
{
    const EndlessModeManager& tiers = *EndlessModeManager::Instance();
    if (!GameModeManager::IsTwitchMode() || tiers.GetCurrentDifficultyTier() == DifficultyTier::Titanium)
        return;
    _gameOverBets.Pool.Multiply(
        GameOverPoolRoundWinMultiplier, [&](const std::string& tier)
        { return StringIsDifficultyTier(tier) && !tiers.HasCompleted(DifficultyTierFromString(tier)); });
    _gameOverBets.IsChanged = true;
    DispatchEvent(GlobalEvents::TwitchGameOverBetAmountChanged);
    GlobalEventManager::Instance()->Dispatch(GlobalEvents::TwitchGameOverBetPoolInerestAdded,
                                             GameOverPoolRoundWinMultiplier);
}

// --- Payment ---

float TwitchBettingManager::settleBet(SavedPool& bets, const std::string& winningBetID, TwitchBetWinUI& screen,
                                      Event<> settledEvent)
{
    const std::vector<TwitchBet> winners = bets.Pool.Settle(winningBetID);
    if (winners.empty())
        return 0;
    int prize = 0;
    for (const TwitchBet& winner : winners)
    {
        TwitchCurrencyManager::Instance()->IncreaseCoinsForWatcher(winner.UserName, winner.BetAmount);
        prize = NumberUtils::AddWithoutOverflowing(prize, winner.BetAmount);
    }
    bets.IsChanged = true;
    const float seconds = screen.GetTotalTimeEstimate(static_cast<int>(winners.size()));
    screen.Show(winners, winningBetID, prize);
    DispatchEvent(settledEvent);
    return seconds;
}

float TwitchBettingManager::SettleKillerBetAndGetUIWaitTime(const Character* playerKiller)
{
    return settleBet(_killerBets, playerKiller ? betIDOf(playerKiller->SpawnID) : EnvironmentKillerID,
                     *GameUIRoot::Instance()->TwitchKillerBetWinUI, GlobalEvents::TwitchKillerBetSettled);
}

float TwitchBettingManager::SettleGameOverBetAndGetUIWaitTime(DifficultyTier winningTier)
{
    return settleBet(_gameOverBets, EnumName(winningTier), *GameUIRoot::Instance()->TwitchGameOverBetWinUI,
                     GlobalEvents::TwitchGameOverBetSettled);
}

// --- Saving ---

void TwitchBettingManager::load(SavedPool& bets)
{
    TwitchBetPool::Bets saved;
    bets.IsChanged = !DataRepository::Instance()->TryLoad(bets.File, saved);
    bets.Pool.Set(std::move(saved));
}

void TwitchBettingManager::OnLateFrame()
{
    if ((_killerBets.IsChanged || _gameOverBets.IsChanged) && Time().RealNow() >= _nextSave)
        TwitchCurrencyManager::Instance()->SaveIfChanged();
}

void TwitchBettingManager::AddChanges(std::vector<SaveFolder::LargeRecord>& records)
{
    for (SavedPool* bets : {&_killerBets, &_gameOverBets})
        if (std::exchange(bets->IsChanged, false))
            records.push_back({DataRepository::Instance()->GetFullPath(bets->File),
                               [all = bets->Pool.All()](Types& types) { return WriteRecord(types, all); }});
    const size_t count = _killerBets.Pool.Count() + _gameOverBets.Pool.Count();
    _nextSave = Time().RealNow() + secondsBetweenSaves + secondsForEachBet * static_cast<double>(count);
}

} // namespace tarnwick
