#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "editor/ChallengeDefinition.h"
#include "editor/GameplayModifierType.h"
#include "net/schema/UpgradeTypeAndLevel.h"

namespace tarnwick
{

class UpgradeDescription;

/// Knows all challenges, and which one is being played.
class ChallengeManager : public Singleton<ChallengeManager>
{
public:
    std::vector<ChallengeDefinition> Challenges;
    /// At which the camera circles the winner.
    float ChallengeVictoryCameraRotationSpeed = 0;

    /// It draws levels from the endless mode's, until the player loses.
    virtual bool IsChallengeEndless(const std::string& /*challengeID*/) const
    {
        NotYet();
        return false;
    }
    virtual bool IsCurrentChallengeEndless() const
    {
        NotYet();
        return false;
    }
    /// Of the current challenge.
    virtual bool HasGameplayModifier(GameplayModifierType) const
    {
        NotYet();
        return false;
    }
    virtual int GetNumStartMindTransfersForCurrentChallenge() const
    {
        NotYet();
        return 0;
    }

    void Initialize() { NotYet(); }
    void EnsureAllChallengesHaveSaveFiles() { NotYet(); }
    std::string GetCurrentChallengeID() const
    {
        NotYet();
        return {};
    }
    int GetChallengeStartClones() const
    {
        NotYet();
        return 0;
    }
    bool IsOnLastLevelOfChallenge() const
    {
        NotYet();
        return false;
    }
    /// It was won in this very moment, for the first time in this run.
    bool HasJustCompletedChallenge() const
    {
        NotYet();
        return false;
    }
    bool HasCompletedCurrentChallenge() const
    {
        NotYet();
        return false;
    }
    void MarkAllChallengesComplete() { NotYet(); }
    void MarkChallengeComplete() { NotYet(); }
    void ResetChallengeAttemptData() { NotYet(); }

    // Upgrades. Without a challenge nothing is disabled or removed, and there are none to start with.
    bool IsUpgradeDisabledForChallenge(const UpgradeDescription&) const
    {
        NotYet();
        return false;
    }
    bool IsUpgradeDisabledForChallenge(const UpgradeTypeAndLevel&) const
    {
        NotYet();
        return false;
    }
    bool IsUpgradeRemovedFromStartUpgrades(const UpgradeTypeAndLevel&) const
    {
        NotYet();
        return false;
    }
    std::vector<UpgradeTypeAndLevel> GetStartUpgrades() const
    {
        NotYet();
        return {};
    }
    bool HasCompletedChallenge(const std::string& /*challengeID*/) const
    {
        NotYet();
        return false;
    }
    /// In the order of the challenges.
    std::vector<Object*> GetTrophyTemplatesForCompletedChallenges() const
    {
        NotYet();
        return {};
    }
    /// Translated.
    std::string GetChallengeName(const std::string& challengeID) const
    {
        NotYet();
        return challengeID;
    }
    int GetCurrentChallengeNumLevelsToBeat() const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
