#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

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
class BattleRoyaleManager : public Singleton<BattleRoyaleManager, EntityEventListener<BattleRoyaleManagerState>>
{
public:
    static constexpr int MaxPlayers = 15;

    bool IsProgress(BattleRoyaleMatchProgress progress) const
    {
        return !IsDetached() && State()->MatchProgress.As<BattleRoyaleMatchProgress>() == progress;
    }
    bool IsProgressAtLeast(BattleRoyaleMatchProgress progress) const
    {
        return !IsDetached() && State()->MatchProgress.As<BattleRoyaleMatchProgress>() >= progress;
    }
    /// The host will not wait for more players.
    void SetCountdownToDebugStartLevel() { NotYet(); }
    void SetFinalZoneActivated() { NotYet(); }
};

} // namespace tarnwick
