#pragma once
#include "core/foundation/Unfinished.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

class RidableCharacter;

/// Sitting on another robot, and hanging from a garbage robot's grip.
class Riding : public Faculty
{
public:
    using Faculty::Faculty;

    /// May be none.
    FirstPersonMover* GetMount() const
    {
        NotYet();
        return nullptr;
    }
    bool IsRiding() const { return GetMount(); }
    /// May be none.
    FirstPersonMover* GetRider() const
    {
        NotYet();
        return nullptr;
    }
    bool IsLastMountAlive() const
    {
        NotYet();
        return false;
    }
    void StartRiding(RidableCharacter&) { NotYet(); }
    void StopRiding() { NotYet(); }
    void DisengageFromPartners() { NotYet(); }
    void TryUseThingsOrDismount(const CommandStep& step);
    /// In each frame: the mount that the state names may have come only now.
    void StartRidingReplicatedMount() { NotYet(); }

    bool IsGrabbed() const
    {
        NotYet();
        return false;
    }
    void ExecuteGrabbed(const CommandStep&) { NotYet(); }
    void RenderDanglingRotation(float danglingRotationX, float danglingRotationZ);
    float GetDanglingRotationX() const { return _danglingRotationX; }
    float GetDanglingRotationZ() const { return _danglingRotationZ; }

    void Listen() override;

private:
    void onMountChanged() { NotYet(); }
    void onDanglingChanged();

    float _danglingRotationX = 0, _danglingRotationZ = 0;
};

} // namespace tarnwick
