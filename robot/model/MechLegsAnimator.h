#pragma once
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

/// Hears what the clips of the legs tell, and passes it on. It stands beside their animator.
class MechLegsAnimator : public Component
{
public:
    Ref<CharacterModel> OwnerModel;

    static void Describe(TypeOf<MechLegsAnimator>& type);

    void OnFootAboutToBeDownRight() { footAboutToBeDown(true); }
    void OnFootAboutToBeDownLeft() { footAboutToBeDown(false); }
    void OnFootDownRight() { footDown(true); }
    void OnFootDownLeft() { footDown(false); }
    void EnableRightLegKickProbe() { OwnerModel->SetRightLegKickProbeEnabled(true); }
    void DisableRightLegKickProbe() { OwnerModel->SetRightLegKickProbeEnabled(false); }
    void EnableLeftLegKickProbe() { OwnerModel->SetLeftLegKickProbeEnabled(true); }
    void DisableLeftLegKickProbe() { OwnerModel->SetLeftLegKickProbeEnabled(false); }
    /// Of a raptor only.
    void EnableTailKickProbe() { setTailKickProbe(true); }
    void DisableTailKickProbe() { setTailKickProbe(false); }
    /// Of an analysis bot only.
    void EnableBodyKickProbe();

private:
    void footAboutToBeDown(bool isRightFoot);
    void footDown(bool isRightFoot);
    void setTailKickProbe(bool value);
};

} // namespace tarnwick
