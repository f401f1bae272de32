#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Animator;
class FirstPersonMover;

/// The row of spare bodies in the upgrade room, and the door through which new ones come. CloneManager counts them.
class CloneArea : public Component
{
public:
    /// States "Open" and "Close".
    Ref<Animator> DoorAnimator;
    Ref<Object> DoorCollider;
    /// Where a new body appears, and where the first of the row stands.
    Ref<Object> PlayerSpawnPoint, PlayerEndPoint;
    Vector3 CloneRotation;
    Vector3 DistanceBetweenClones;

    static void Describe(TypeOf<CloneArea>& type);

    Vector3 GetClonePosition(int cloneIndex) const;
    int GetNumBodies() const;
    /// Through the door and to the end of the row, unless all that are counted stand there already.
    void CreateNewClone(bool initiatedByPlayer);
    /// Through the door, and thrown to the station.
    void CreateNewRepairClone();
    /// The last of the row becomes the player; when there is none, one that is made for him.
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

/// On a spare body: it gets up again when it is knocked over.
class CloneUpgradeRoomController : public Component
{
public:
    void OnCreated() override;
    void OnFrame() override;

private:
    Ref<FirstPersonMover> _firstPersonMover;
};

} // namespace tarnwick
