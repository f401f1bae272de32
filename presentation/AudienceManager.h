#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

class LevelEditorArenaSettings;

enum class AudienceReactionType
{
    None,
    Idle,
    VictoryCheer,
    PlayerDeath,
    GameOver,
    IntroAmazed
};

/// Fills the stands, and moves the crowd.
class AudienceManager : public Singleton<AudienceManager>
{
public:
    void InitializeAudienceDataForLevel(const LevelEditorArenaSettings&) { NotYet(); }
    void PlayAudienceReaction(AudienceReactionType) { NotYet(); }
};

} // namespace tarnwick
