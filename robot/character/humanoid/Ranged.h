#pragma once
#include "core/foundation/Unfinished.h"
#include "robot/character/humanoid/Faculty.h"

namespace tarnwick
{

/// Bow and grenade.
class Ranged : public Faculty
{
public:
    using Faculty::Faculty;

    void ExecuteBow(const CommandStep&) { NotYet(); }
    void ExecuteGrenade(const CommandStep&) { NotYet(); }
    /// Aiming in slowed time costs energy.
    void DrainAimEnergy() { NotYet(); }
    bool IsAimingBow() const
    {
        NotYet();
        return false;
    }
    bool IsAimingGrenade() const
    {
        NotYet();
        return false;
    }
    float GetNockedArrowRotation() const
    {
        NotYet();
        return 0;
    }
    /// In which it last let an arrow go; 0 for never.
    int GetLatestArrowServerFrame() const
    {
        NotYet();
        return 0;
    }
    void CancelArrowDrawn() { NotYet(); }
    void StopSlowMoAiming() { NotYet(); }
    void UnEquipNockedArrow() { NotYet(); }
    /// While its player draws the bow the model slides there sideways, out of his line of sight.
    float GetModelTargetX() const
    {
        NotYet();
        return 0;
    }

    void Listen() override { listen("NockedArrowRotation", &Ranged::onNockedArrowRotationChanged); }

private:
    void onNockedArrowRotationChanged() { NotYet(); }
};

} // namespace tarnwick
