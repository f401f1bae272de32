#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// Keeps the challenges that the player has put together.
class ChallengeEditorDataManager : public Singleton<ChallengeEditorDataManager>
{
public:
    /// They have to be beaten again.
    void BumpVersionInAllChallengesReferencing(const std::string& /*levelPath*/) { NotYet(); }
};

} // namespace tarnwick
