#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "editor/GameplayModifierType.h"

namespace tarnwick
{

/// Knows all challenges, and which one is being played.
class ChallengeManager : public Singleton<ChallengeManager>
{
public:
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
};

} // namespace tarnwick
