#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class CloneArea;

/// Counts the player's spare bodies (clones). The number is part of the run's saved data; the bodies themselves stand
/// in the CloneArea.
class CloneManager : public Singleton<CloneManager>
{
public:
    /// Null in a scene without an upgrade room.
    Ref<tarnwick::CloneArea> CloneArea;

    static void Describe(TypeOf<CloneManager>& type);

    /// In a co-op game, the clones that all players share.
    int GetNumClones() const;
    /// For a new run.
    int GetNumStartingClones() const;
    /// Call it when a run starts again.
    void ResetData();

    /// The clone counts immediately. Its body appears a little later.
    void CreateClone(bool cloneInitiateByPlayer);
    /// Creates the body that replaces a damaged one.
    void CreateRepairClone();
    /// Call it when one of the bodies has died.
    void OnPlayerKilledClone(bool killedByPlayer);
    /// Call it when the player has died and will continue in the last clone. If no clone is left after the delay, the
    /// player has lost.
    void ActivateNextCloneAfterWait(float delay);
    /// The number of clones, plus the one that a dead player is waiting for.
    int GetNumBodiesWanted() const { return GetNumClones() + _numPromised; }

private:
    /// Reduces the count by one. Returns false if there was no clone.
    bool takeOne();
    void onCloneArrives();
    void activateNextClone();

    bool _lastCloneInitiatedByPlayer = false;
    /// Clones that count but are not saved with the run. Otherwise a player could gain a clone by leaving the game
    /// during a repair.
    int _numRepairClones = 0;
    int _numPromised = 0;
};

} // namespace tarnwick
