#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "flow/LevelDescription.h"

namespace tarnwick
{

/// Plays the challenges that players have made.
class WorkshopChallengeManager : public Singleton<WorkshopChallengeManager>
{
public:
    bool IsWorkshopChallenge() const
    {
        NotYet();
        return false;
    }
    bool IsWorkshopChallengePlaytest() const
    {
        NotYet();
        return false;
    }
    const LevelList& GetLevelsForChallenge() const
    {
        NotYet();
        return _challengeLevels;
    }
    /// None in a playtest.
    std::shared_ptr<SteamWorkshopItem> GetWorkshopItem() const
    {
        NotYet();
        return nullptr;
    }
    void MarkChallengePlaytestAsCompleted() { NotYet(); }
    /// One was asked for before the scene was loaded anew.
    bool HasAfterSceneLoadPlaytest() const
    {
        NotYet();
        return false;
    }
    void StartAfterSceneLoadPlaytest() { NotYet(); }

private:
    LevelList _challengeLevels;
};

} // namespace tarnwick
