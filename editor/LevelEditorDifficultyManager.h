#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class LevelEnemySpawner;

/// Knows which of a level's sets of enemies is being edited, and what it costs.
class LevelEditorDifficultyManager : public Singleton<LevelEditorDifficultyManager>
{
public:
    void TrackEnemySpawner(LevelEnemySpawner&) { NotYet(); }
    void StopTrackingEnemySpawner(LevelEnemySpawner&) { NotYet(); }
    int GetCurrentDifficultyIndex() const
    {
        NotYet();
        return 0;
    }
    bool IsAtEnemyLimit() const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
