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
    bool DoAnyBeatenChallengesReference(const std::string& /*levelPath*/) const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
