#pragma once
#include "editor/challenges/ChallengeManager.h"

namespace tarnwick
{

/// Applies these rules as if their challenge were being played, without starting a run.
inline void PlayChallenge(ChallengeDefinition rules)
{
    if (rules.ChallengeID.empty())
        rules.ChallengeID = "Rules";
    ChallengeManager& challenges = *ChallengeManager::Instance();
    challenges.CoopChallenges = {rules};
    challenges.SetActiveCoopChallenge(rules.ChallengeID);
}

} // namespace tarnwick
