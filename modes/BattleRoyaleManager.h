#pragma once

#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

/// In the order in which a match passes them.
enum class BattleRoyaleMatchProgress
{
    NotStarted,
    InWaitingArea,
    GarbageBotsGrabbingPlayers,
    GatheringGarbageBotsInRing,
    FightingStarted,
    CombatAreaShrinking,
    MatchSettled
};

/// Leads through a match of last bot standing; there is one only then.
class BattleRoyaleManager : public Singleton<BattleRoyaleManager>
{
public:
    static constexpr int MaxPlayers = 15;

    bool IsProgress(BattleRoyaleMatchProgress) const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
