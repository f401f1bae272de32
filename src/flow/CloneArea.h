#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Animator;
class FirstPersonMover;

/// The row of spare bodies (clones) in the upgrade room, and the door through which new ones arrive. CloneManager
/// counts them.
class CloneArea : public Component
{
public:
    /// The animator has the states "Open" and "Close".
    Ref<Animator> DoorAnimator;
    Ref<Object> DoorCollider;
    /// Where a new body appears, and where the first body of the row stands.
    Ref<Object> PlayerSpawnPoint, PlayerEndPoint;
    Vector3 CloneRotation;
    Vector3 DistanceBetweenClones;

    static void Describe(TypeOf<CloneArea>& type);

    Vector3 GetClonePosition(int cloneIndex) const;
    int GetNumBodies() const;
    /// Sends a new body through the door to the end of the row, unless there are already as many bodies as CloneManager
    /// wants.
    void CreateNewClone(bool initiatedByPlayer);
    /// Sends a new body through the door and throws it towards the upgrade station.
    void CreateNewRepairClone();
    /// Turns the last body of the row into the player. If there is none, creates one.
    void ActivateNextClone();
    void ForgetDeadClones();
    void RemoveAllClones();
    void PutAllClonesBackToStartingPositions();

    void OnCreated() override;

private:
    FirstPersonMover& spawnClone();
    void setDoorOpen(bool isOpen);
    void onGameRestarted();
    Routine cloneSequence(bool initiatedByPlayer);
    Routine repairSequence();

    std::vector<Ref<FirstPersonMover>> _clones;
};

/// On a spare body. Makes it get up again after it has been knocked over.
class CloneUpgradeRoomController : public Component
{
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    Ref<FirstPersonMover> _firstPersonMover;
};

} // namespace tarnwick
