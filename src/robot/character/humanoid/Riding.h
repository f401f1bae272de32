#pragma once
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class RidableCharacter;

/// Riding another robot, and hanging from a garbage robot's grip. The rider is a child of its mount, and its keys steer
/// the mount. The server decides who rides whom, and the rider's state tells the other peers.
class Riding : public Faculty
{
public:
    using Faculty::Faculty;

    // These can return null.
    FirstPersonMover* GetMount() const { return _characterWeAreRiding; }
    FirstPersonMover* GetRider() const { return _characterRidingUs; }
    bool IsRiding() const { return _characterWeAreRiding; }
    bool IsLastMountAlive() const;

    void OnModelCreated();
    /// The caller must check first whether it may; see RidableCharacter::CanBeMountedBy.
    void StartRiding(RidableCharacter& ridableCharacter);
    /// Call this when the rider's size has changed.
    void TakeSeat();
    /// The rider continues at half the speed of its mount.
    void StopRiding();
    void DisengageFromPartners();
    void DestroyRider();
    void LetGoOfMountsKeys();
    void TryUseThingsOrDismount(const CommandStep& step);
    /// Call this in each frame, since the mount named by the state may only just have been created.
    void StartRidingReplicatedMount();
    /// Call this when a robot has been created. Its rider would otherwise stand beside it for a frame, looking
    /// elsewhere.
    static void SeatWaitingRiders();

    // The garbage robot's grip.
    void SetGrabbed();
    void UnSetGrabbed();
    bool IsGrabbed() const { return _isGrabbedByGarbageBot; }
    /// Its keys make it swing.
    void ExecuteGrabbed(const CommandStep& step);
    void RenderDanglingRotation(float danglingRotationX, float danglingRotationZ);
    float GetDanglingRotationX() const { return _danglingRotationX; }
    float GetDanglingRotationZ() const { return _danglingRotationZ; }

    void Listen(FirstPersonMoverState& state) override;

private:
    void takeReins(FirstPersonMover& mount);
    void fallOff(float power);
    void onMountChanged();
    void onDanglingChanged();

    Ref<FirstPersonMover> _characterWeAreRiding, _characterRidingUs, _lastCharacterWeRode;
    /// Where a rider sits on this robot while it stands still, relative to the robot.
    Vector3 _restingSeat;
    bool _isGrabbedByGarbageBot = false;
    /// In degrees, and in degrees per second.
    float _danglingRotationX = 0, _danglingRotationZ = 0;
    float _danglingSpeedX = 0, _danglingSpeedZ = 0;
};

} // namespace tarnwick
