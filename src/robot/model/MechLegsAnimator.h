#pragma once
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

/// Receives the events of leg clips and forwards them. It sits on the same object as their animator.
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
    /// Only for raptors.
    void EnableTailKickProbe() { setTailKickProbe(true); }
    void DisableTailKickProbe() { setTailKickProbe(false); }
    /// Only for analysis bots.
    void EnableBodyKickProbe();

private:
    void footAboutToBeDown(bool isRightFoot);
    void footDown(bool isRightFoot);
    void setTailKickProbe(bool value);

    double _timeOfLastStep = -1;
};

} // namespace tarnwick
