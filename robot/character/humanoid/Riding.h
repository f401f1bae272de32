#pragma once
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class RidableCharacter;

/// Sitting on another robot, and hanging from a garbage robot's grip. The mount carries its rider as a child and is
/// steered by his keys; the server decides who rides whom, and the rider's state tells the other peers.
class Riding : public Faculty
{
public:
    using Faculty::Faculty;

    // Each may be none.
    FirstPersonMover* GetMount() const { return _characterWeAreRiding; }
    FirstPersonMover* GetRider() const { return _characterRidingUs; }
    bool IsRiding() const { return _characterWeAreRiding; }
    bool IsLastMountAlive() const;

    /// Whether it may is for the caller; see RidableCharacter::CanBeMountedBy.
    void StartRiding(RidableCharacter& ridableCharacter);
    /// He goes on half as fast as his mount.
    void StopRiding();
    void DisengageFromPartners();
    void DestroyRider();
    void LetGoOfMountsKeys();
    void TryUseThingsOrDismount(const CommandStep& step);
    /// In each frame: the mount that the state names may have come only now.
    void StartRidingReplicatedMount();

    // The grip.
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
    bool _isGrabbedByGarbageBot = false;
    /// Degrees, and degrees a second.
    float _danglingRotationX = 0, _danglingRotationZ = 0;
    float _danglingSpeedX = 0, _danglingSpeedZ = 0;
};

} // namespace tarnwick
