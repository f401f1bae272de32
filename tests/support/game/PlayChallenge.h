#pragma once
#include "editor/challenges/ChallengeManager.h"

namespace tarnwick
{

/// These rules are in force as if their challenge were being played. No run is started.
inline void PlayChallenge(ChallengeDefinition rules)
{
    if (rules.ChallengeID.empty())
        rules.ChallengeID = "Rules";
    ChallengeManager& challenges = *ChallengeManager::Instance();
    challenges.CoopChallenges = {rules};
    challenges.SetActiveCoopChallenge(rules.ChallengeID);
}

} // namespace tarnwick
