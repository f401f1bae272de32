#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "core/settings/DifficultyTier.h"

namespace tarnwick
{

class Character;

/// Takes the bets of the viewers, and pays them out.
class TwitchBettingManager : public Singleton<TwitchBettingManager>
{
public:
    void Initialize() { NotYet(); }
    /// Whoever sends a robot bets on it.
    void IncreaseBetOnCharacterID(const std::string& /*userName*/, const std::string& /*spawnID*/, int /*amount*/)
    {
        NotYet();
    }
    /// Seconds for which the winners are shown; 0 when there are none.
    float SettleKillerBetAndGetUIWaitTime(const Character* /*playerKiller*/)
    {
        NotYet();
        return 0;
    }
    float SettleGameOverBetAndGetUIWaitTime(DifficultyTier /*tierReached*/)
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
