#pragma once
#include "flow/GameMode.h"
#include <optional>
#include <string>

namespace tarnwick
{

/// What lower folders ask of the game flow. Ask through Neighbour<RunningGame>(); the answers here hold while there is
/// no game flow.
class RunningGame
{
public:
    virtual ~RunningGame() = default;
    virtual GameMode CurrentGameMode() const { return GameMode::None; }
    /// The game goes on in another scene soon: robots stand still.
    virtual bool IsAsyncLoadingInProgress() const { return false; }
    /// Robots wait until their level stands.
    virtual bool IsSpawningCurrentLevel() const { return false; }
    /// Somebody has won the duel.
    virtual bool IsMatchSettled() const { return false; }
    /// A challenge may want it so.
    virtual bool DoEnemiesHaveArmor() const { return false; }
    /// Nobody is left in whose body the player could go on.
    virtual bool HasLostRound() const { return false; }
    /// The present run begins anew.
    virtual void ResetGameDataToStart() {}

    // For the error window: none while there is no such thing.
    virtual std::optional<std::string> ModeName() const { return {}; }
    virtual std::optional<std::string> LastSpawnedLevelID() const { return {}; }
    /// StartArea, UpgradeRoom or Arena.
    virtual std::optional<std::string> LiftTargetName() const { return {}; }
};

} // namespace tarnwick
