#pragma once
#include "core/foundation/Singleton.h"
#include "editor/challenges/ChallengeDefinition.h"
#include <map>

namespace tarnwick
{

enum class GameRequestType : int;

/// What is saved about a challenge that has been won.
struct ChallengeData
{
    std::string ChallengeID;
    bool HasBeatenChallenge = false;

    static void Describe(TypeOf<ChallengeData>& type);
};

/// Knows all challenges, which of them have been won, and which one is being played. The game flow manages the run like
/// any other. It and the upgrade code ask this class for the differences; without a challenge, there are none.
class ChallengeManager : public Singleton<ChallengeManager>
{
public:
    /// In menu order.
    std::vector<ChallengeDefinition> Challenges, CoopChallenges;
    /// Speed at which the camera circles the winner.
    float ChallengeVictoryCameraRotationSpeed = 0;
    /// Used by GameplayModifierType::OneWeaponPerPlayer.
    std::vector<UpgradeType> UpgradesThatCountAsWeapons;

    static void Describe(TypeOf<ChallengeManager>& type);

    /// Must be called before level lists and runs are loaded, because they use the challenges.
    void Initialize();
    void EnsureAllChallengesHaveSaveFiles();

    // Starting a challenge.
    /// For one player. Continues an unfinished run, unless `resetGameData` is set.
    void StartChallenge(const ChallengeDefinition& challengeDefinition, bool resetGameData);
    void CreatePrivateCoopChallenge(const std::string& challengeID);
    void JoinPublicCoopChallenge(const std::string& challengeID);
    void JoinRandomPublicCoopChallenge(bool onlyUndefeated);
    /// A random one of the challenges that this player has asked for. Empty if there is none.
    std::string GetCoopChallengeIDRequestedByClient() const;
    /// Called with the server's choice. With an unknown id, no challenge is active.
    void SetActiveCoopChallenge(const std::string& challengeID);

    // All challenges. Unknown ids have no definition, and count as neither endless nor completed.
    const std::vector<ChallengeDefinition>& GetChallenges(bool isCoop) const
    {
        return isCoop ? CoopChallenges : Challenges;
    }
    const ChallengeDefinition* GetChallengeDefinition(const std::string& challengeID) const;
    /// In the player's language.
    std::string GetChallengeName(const std::string& challengeID) const;
    /// True if the challenge uses the levels of the endless mode until the player loses.
    bool IsChallengeEndless(const std::string& challengeID) const;
    bool HasCompletedChallenge(const std::string& challengeID) const;
    bool HasCompletedAllCoopChallenges() const;
    /// In the order of the challenges.
    std::vector<Object*> GetTrophyTemplatesForCompletedChallenges() const;
    bool IsUpgradeAWeapon(UpgradeType upgradeType) const;

    // The current challenge. The first and the last of these functions throw if there is none.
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

    // Upgrades of the current challenge.
    /// Picks a new random upgrade on each call.
    std::vector<UpgradeTypeAndLevel> GetStartUpgrades() const;
    template <class Upgrade>
    bool IsUpgradeDisabledForChallenge(const Upgrade& upgrade, const std::string& playFabID = {}) const
    {
        return _currentChallenge && _currentChallenge->IsUpgradeDisabled(upgrade, playFabID);
    }
    bool IsUpgradeRemovedFromStartUpgrades(const UpgradeTypeAndLevel& upgrade) const
    {
        return _currentChallenge && _currentChallenge->IsUpgradeRemovedFromStartUpgrades(upgrade);
    }

    // Winning the current challenge.
    /// True only at the moment at which the challenge is won for the first time in this run.
    bool HasJustCompletedChallenge() const;
    /// True if it has been won in any run.
    bool HasCompletedCurrentChallenge() const { return HasCompletedChallenge(GetCurrentChallengeIDOrEmpty()); }
    /// Sends "ChallengeCompleted".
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

    /// A copy, because challenges by players are not in any list.
    std::optional<ChallengeDefinition> _currentChallenge;
    bool _hasBeatenChallengeThisPlayThrough = false;
    /// Contains only challenges that have been won at least once.
    std::map<std::string, ChallengeData> _challengeDataDictionary;
};

} // namespace tarnwick
