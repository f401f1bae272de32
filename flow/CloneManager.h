#pragma once
#include "core/foundation/Singleton.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class CloneArea;

/// Counts the player's spare bodies. The number is a part of his run; the bodies stand in the CloneArea.
class CloneManager : public Singleton<CloneManager>
{
public:
    /// None in a scene without an upgrade room.
    Ref<tarnwick::CloneArea> CloneArea;

    static void Describe(TypeOf<CloneManager>& type);

    /// In a co-op game those that all players share.
    int GetNumClones() const;
    /// Of a new run.
    int GetNumStartingClones() const;
    /// The run begins anew.
    void ResetData();

    /// It counts at once; its body comes a little later.
    void CreateClone(bool cloneInitiateByPlayer);
    /// The body that takes the place of a damaged one.
    void CreateRepairClone();
    /// One of the bodies has died.
    void OnPlayerKilledClone(bool killedByPlayer);
    /// The player has died, and goes on in the last of them. When none is left for him by then, he has lost.
    void ActivateNextCloneAfterWait(float delay);
    /// Those that are counted, and the one that a dead player waits for.
    int GetNumBodiesWanted() const { return GetNumClones() + _numPromised; }

private:
    /// Counts one less; false when there was none.
    bool takeOne();
    void onCloneArrives();
    void activateNextClone();

    bool _lastCloneInitiatedByPlayer = false;
    /// Counted, but no part of the run: who leaves the game during a repair gains no clone by it.
    int _numRepairClones = 0;
    int _numPromised = 0;
};

} // namespace tarnwick
