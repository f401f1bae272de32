#pragma once
#include "core/foundation/Singleton.h"
#include "net/schema/EntityEventListener.h"
#include "net/schema/MatchStates.h"

namespace tarnwick
{

/// How far a duel has come. The numbers travel.
enum class MatchProgress1v1
{
    NotStarted = 0,
    SelectingUpgrades = 1,
    WaitingForOpponent = 2,
    CountingDownToStart = 3,
    Fighting = 4,
    MatchSettled = 5
};

/// Leads through a duel. There is one only while a duel lasts.
class GameFlow1v1Manager : public Singleton<GameFlow1v1Manager, EntityEventListener<GameFlow1v1ManagerState>>
{
public:
    bool IsProgress(MatchProgress1v1 progress) const
    {
        return !IsDetached() && State()->MatchProgress.As<MatchProgress1v1>() == progress;
    }
    bool IsProgressAtLeast(MatchProgress1v1 progress) const
    {
        return !IsDetached() && State()->MatchProgress.As<MatchProgress1v1>() >= progress;
    }
    /// Somebody has won.
    bool IsMatchSettled() const { return IsProgress(MatchProgress1v1::MatchSettled); }
};

} // namespace tarnwick
