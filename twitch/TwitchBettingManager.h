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

/// Takes the bets of the viewers, and pays them out. They bet on who beats the player next, by the robots' spawn ids,
/// and on the tier in which the run ends, by its name. What nobody has won stays for the next time; both pools outlast
/// runs and the program.
class TwitchBettingManager : public Singleton<TwitchBettingManager>
{
public:
    static constexpr std::string_view BetKillerCommand = "betkiller";
    static constexpr std::string_view BetGameOverCommand = "betgameover";
    static constexpr std::string_view BetGenericCommand = "bet";

    /// What stakes on tiers to come grow by with each level that is won.
    float GameOverPoolRoundWinMultiplier = 1;
    /// In small letters: what one bets on for whatever kills without being a robot.
    std::string EnvironmentKillerID;
    int MinBet = 0;
    /// For those who name no amount.
    int DefaultBet = 0;
    int MaxDifficultyTiersToBetOn = 0;
    /// Robots that count as the above: they hardly ever kill anybody by their own hand.
    std::vector<std::string> SpawnIDsToCountAsOther;

    static void Describe(TypeOf<TwitchBettingManager>& type);

    void Initialize();
    /// Bets are not heard before.
    bool IsListening() const { return _hasAddedChatListener; }

    // Neither takes coins from anybody. Whoever sends a robot bets on it.
    void IncreaseBetOnCharacterID(const std::string& userName, const std::string& killerCharacterID, int betAmount);
    void IncreaseBetOnGameOverTier(const std::string& userName, DifficultyTier difficultyTier, int betAmount);

    // The largest first.
    std::vector<TwitchBetAlternative> GetKillerBetAmounts() const { return _killerBets.Pool.Totals(); }
    std::vector<TwitchBetAlternative> GetGameOverBetAmounts() const { return _gameOverBets.Pool.Totals(); }

    // Seconds for which the winners are shown; 0 when there are none.
    float SettleKillerBetAndGetUIWaitTime(const Character* playerKiller);
    float SettleGameOverBetAndGetUIWaitTime(DifficultyTier winningTier);

    /// Throws std::invalid_argument for what is none. Letter case does not count.
    static DifficultyTier DifficultyTierFromString(const std::string& difficultyTierString);
    static bool StringIsDifficultyTier(const std::string& stringToCheck);
    bool StringIsEnemy(const std::string& stringToCheck) const;
    /// Null when there is none that viewers may send.
    static const Character* GetEnemyFromIdentifier(const std::string& killerCharacterID);
    /// False unless the command names an amount or leaves it out.
    bool TryGetBetAmountOrDefault(const std::vector<std::string>& splitMessage, int& betAmount) const;
    bool UserHasBetOnThisTierAlready(const std::string& userName, DifficultyTier difficultyTierToBetOn) const;
    bool UserBetOnMaxTiersAlready(const std::string& userName) const;

    /// What TwitchCurrencyManager::SaveIfChanged has to save of the bets.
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
    /// Takes the coins for it; false, and a reply, when he may not or cannot.
    bool tryToPay(const std::string& userName, int betAmount);

    void load(SavedPool& bets);
    void increaseBetInDictionary(SavedPool& bets, const std::string& betID, const std::string& userName, int betAmount,
                                 Event<> changeEvent);
    /// Pays the winners, and shows them.
    float settleBet(SavedPool& bets, const std::string& winningBetID, TwitchBetWinUI& screen, Event<> settledEvent);
    std::string betIDOf(const std::string& spawnID) const;
    void onLevelDefeated();

    SavedPool _killerBets{"KillerBets"}, _gameOverBets{"TierBets"};
    bool _hasAddedChatListener = false;
    /// In real time.
    double _nextSave = 0;
};

} // namespace tarnwick
