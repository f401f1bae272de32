#pragma once
#include "core/foundation/Singleton.h"
#include "editor/challenges/ChallengeDefinition.h"
#include <map>

namespace tarnwick
{

enum class GameRequestType : int;

/// What is kept of a challenge that was won.
struct ChallengeData
{
    std::string ChallengeID;
    bool HasBeatenChallenge = false;

    static void Describe(TypeOf<ChallengeData>& type);
};

/// Knows all challenges, which of them have been won, and which one is being played. The run itself is the game flow's,
/// like any other: it and the upgrades ask here what is different. Without a challenge nothing is.
class ChallengeManager : public Singleton<ChallengeManager>
{
public:
    /// In the order of the menu.
    std::vector<ChallengeDefinition> Challenges, CoopChallenges;
    /// At which the camera circles the winner.
    float ChallengeVictoryCameraRotationSpeed = 0;
    /// For GameplayModifierType::OneWeaponPerPlayer.
    std::vector<UpgradeType> UpgradesThatCountAsWeapons;

    static void Describe(TypeOf<ChallengeManager>& type);

    /// Before level lists and runs, which ask for the challenges.
    void Initialize();
    void EnsureAllChallengesHaveSaveFiles();

    // Starting.
    /// Alone. A run that was left goes on, unless it is to be reset.
    void StartChallenge(const ChallengeDefinition& challengeDefinition, bool resetGameData);
    void CreatePrivateCoopChallenge(const std::string& challengeID);
    void JoinPublicCoopChallenge(const std::string& challengeID);
    void JoinRandomPublicCoopChallenge(bool onlyUndefeated);
    /// One of those that this player has asked for, by chance; empty for none.
    std::string GetCoopChallengeIDRequestedByClient() const;
    /// The server has chosen. With an id that nobody knows there is no challenge.
    void SetActiveCoopChallenge(const std::string& challengeID);

    // All challenges. Ids that nobody knows have no definition, and are neither endless nor completed.
    const std::vector<ChallengeDefinition>& GetChallenges(bool isCoop) const
    {
        return isCoop ? CoopChallenges : Challenges;
    }
    const ChallengeDefinition* GetChallengeDefinition(const std::string& challengeID) const;
    /// Translated.
    std::string GetChallengeName(const std::string& challengeID) const;
    /// It draws levels from the endless mode's, until the player loses.
    bool IsChallengeEndless(const std::string& challengeID) const;
    bool HasCompletedChallenge(const std::string& challengeID) const;
    bool HasCompletedAllCoopChallenges() const;
    /// In the order of the challenges.
    std::vector<Object*> GetTrophyTemplatesForCompletedChallenges() const;
    bool IsUpgradeAWeapon(UpgradeType upgradeType) const;

    // The one that is being played. The first and the last of these throw when there is none.
    const std::string& GetCurrentChallengeID() const { return current().ChallengeID; }
    std::string GetCurrentChallengeIDOrEmpty() const { return _currentChallenge ? _currentChallenge->ChallengeID : ""; }
    bool HasActiveChallenge() const { return _currentChallenge.has_value(); }
    bool IsCurrentChallengeEndless() const { return _currentChallenge && _currentChallenge->UseEndlessLevels; }
    bool HasGameplayModifier(GameplayModifierType gameplayModifier) const
    {
        return _currentChallenge && _currentChallenge->HasGameplayModifier(gameplayModifier);
    }
    int GetNumStartMindTransfersForCurrentChallenge() const
    {
        return _currentChallenge ? _currentChallenge->NumMindTransfers : 0;
    }
    int GetChallengeStartClones() const;
    bool IsOnLastLevelOfChallenge() const;
    int GetCurrentChallengeNumLevelsToBeat() const;

    // Its upgrades.
    /// Draws the one that is left to chance anew each time.
    std::vector<UpgradeTypeAndLevel> GetStartUpgrades() const;
    template <class Upgrade>
    bool IsUpgradeDisabledForChallenge(const Upgrade& upgrade) const
    {
        return _currentChallenge && _currentChallenge->IsUpgradeDisabled(upgrade);
    }
    bool IsUpgradeRemovedFromStartUpgrades(const UpgradeTypeAndLevel& upgrade) const
    {
        return _currentChallenge && _currentChallenge->IsUpgradeRemovedFromStartUpgrades(upgrade);
    }

    // Winning it.
    /// In this very moment, for the first time in this run.
    bool HasJustCompletedChallenge() const;
    /// Ever.
    bool HasCompletedCurrentChallenge() const { return HasCompletedChallenge(GetCurrentChallengeIDOrEmpty()); }
    /// "ChallengeCompleted" follows.
    void MarkChallengeComplete();
    /// For developers.
    void MarkAllChallengesComplete();
    void ResetChallengeAttemptData() { _hasBeatenChallengeThisPlayThrough = false; }
    void SetCoopChallengeDefeatedThisPlaythrough() { _hasBeatenChallengeThisPlayThrough = true; }

private:
    const ChallengeDefinition& current() const;
    bool hasReachedGoal() const;
    void markBeaten(const std::string& challengeID);
    void saveData() const;
    void findCoopMatch(GameRequestType kind, const std::vector<std::string>& challengeIDs) const;
    void createClock();

    /// A copy, because it may be a player's, which is in no list.
    std::optional<ChallengeDefinition> _currentChallenge;
    bool _hasBeatenChallengeThisPlayThrough = false;
    /// Only those that were ever won.
    std::map<std::string, ChallengeData> _challengeDataDictionary;
};

} // namespace tarnwick
