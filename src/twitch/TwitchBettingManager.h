#pragma once
#include "core/foundation/GlobalEvents.h"
#include "core/foundation/Singleton.h"
#include "core/persistence/SaveFolder.h"
#include "core/settings/DifficultyTier.h"
#include "twitch/ChatMessage.h"
#include "twitch/TwitchBet.h"

namespace tarnwick
{

class Character;
class TwitchBetWinUI;

/// Accepts viewers' bets, and pays the winners. Viewers can bet on which robot beats the player next, using its spawn
/// id, and on the tier in which the run ends, using its name. If nobody wins, the pool stays for the next time. Both
/// pools are saved and outlast a run.
class TwitchBettingManager : public Singleton<TwitchBettingManager>
{
public:
    static constexpr std::string_view BetKillerCommand = "betkiller";
    static constexpr std::string_view BetGameOverCommand = "betgameover";
    static constexpr std::string_view BetGenericCommand = "bet";

    /// Factor for bets on tiers that have not been completed, applied after each level that is won.
    float GameOverPoolRoundWinMultiplier = 1;
    /// In lower case. The id for bets on any cause of death that is not a robot.
    std::string EnvironmentKillerID;
    int MinBet = 0;
    /// Used if a viewer names no amount.
    int DefaultBet = 0;
    int MaxDifficultyTiersToBetOn = 0;
    /// Robots that count as EnvironmentKillerID, because they rarely kill anyone themselves.
    std::vector<std::string> SpawnIDsToCountAsOther;

    static void Describe(TypeOf<TwitchBettingManager>& type);

    void Initialize();
    /// False until bets are accepted.
    bool IsListening() const { return _hasAddedChatListener; }

    // These take no coins. Viewers who send a robot automatically bet on it.
    void IncreaseBetOnCharacterID(const std::string& userName, const std::string& killerCharacterID, int betAmount);
    void IncreaseBetOnGameOverTier(const std::string& userName, DifficultyTier difficultyTier, int betAmount);

    // Highest amount first.
    std::vector<TwitchBetAlternative> GetKillerBetAmounts() const { return _killerBets.Pool.Totals(); }
    std::vector<TwitchBetAlternative> GetGameOverBetAmounts() const { return _gameOverBets.Pool.Totals(); }

    // Return for how many seconds the winners are shown. 0 if there are none.
    float SettleKillerBetAndGetUIWaitTime(const Character* playerKiller);
    float SettleGameOverBetAndGetUIWaitTime(DifficultyTier winningTier);

    /// Throws std::invalid_argument if the text is not a tier. Letter case does not matter.
    static DifficultyTier DifficultyTierFromString(const std::string& difficultyTierString);
    static bool StringIsDifficultyTier(const std::string& stringToCheck);
    bool StringIsEnemy(const std::string& stringToCheck) const;
    /// Null if viewers cannot send such a robot.
    static const Character* GetEnemyFromIdentifier(const std::string& killerCharacterID);
    /// False if the command's amount is invalid. Without an amount, the default is used.
    bool TryGetBetAmountOrDefault(const std::vector<std::string>& splitMessage, int& betAmount) const;
    bool UserHasBetOnThisTierAlready(const std::string& userName, DifficultyTier difficultyTierToBetOn) const;
    bool UserBetOnMaxTiersAlready(const std::string& userName) const;

    /// Adds the unsaved bets for TwitchCurrencyManager::SaveIfChanged.
    void AddChanges(std::vector<SaveFolder::LargeRecord>& records);

    void OnLateFrame() override;

private:
    struct SavedPool
    {
        const char* File;
        TwitchBetPool Pool;
        bool IsChanged = false;
    };
    using Words = std::vector<std::string>;

    void onChatMessage(const ChatMessage& message);
    void TryGenericBet(const std::string& userName, const Words& words);
    void tryToBetOnKiller(const std::string& userName, const Words& words);
    void tryBetOnGameOver(const std::string& userName, const Words& words);
    /// Deducts the coins for a bet. If the amount is too low or the viewer has too few coins, sends a reply and returns
    /// false.
    bool tryToPay(const std::string& userName, int betAmount);

    void load(SavedPool& bets);
    void increaseBetInDictionary(SavedPool& bets, const std::string& betID, const std::string& userName, int betAmount,
                                 Event<> changeEvent);
    /// Pays the winners and shows them. Returns for how many seconds.
    float settleBet(SavedPool& bets, const std::string& winningBetID, TwitchBetWinUI& screen, Event<> settledEvent);
    std::string betIDOf(const std::string& spawnID) const;
    void onLevelDefeated();

    SavedPool _killerBets{"KillerBets"}, _gameOverBets{"TierBets"};
    bool _hasAddedChatListener = false;
    /// From a defeat to the start of the next run.
    bool _isRunOver = false;
    /// In real time.
    double _nextSave = 0;
};

} // namespace tarnwick
