#pragma once
#include "robot/model/CharacterModel.h"

namespace tarnwick
{

/// Receives the events of upper-body clips and forwards them. It sits on the same object as their animator.
class UpperBodyAnimator : public Component
{
public:
    Ref<CharacterModel> OwnerModel;

    static void Describe(TypeOf<UpperBodyAnimator>& type);

    void OnSwordSwingStarted() { OwnerModel->OnSwordSwingStarted(); }
    void OnDualWieldingSwingStarted() { OwnerModel->OnDualWieldingSwingStarted(); }
    void OnSecondaryWeaponSwingStarted() { OwnerModel->OnSecondaryWeaponSwingStarted(); }
    void OnSwordCutFinished() { OwnerModel->OnSwordCutFinished(); }
    void OnAirCleaveIntroFinished() { OwnerModel->OnAirCleaveIntroFinished(); }
    void EnableShieldBashKickProbe() { OwnerModel->SetShieldKickProbeEnabled(true); }
    void DisableShieldBashKickProbe() { OwnerModel->SetShieldKickProbeEnabled(false); }
    void DropSword() { OwnerModel->DropSword(); }
    void PlayWeldingSound();
    /// Makes the props that build the robot breathe fire for a moment.
    void EngageBussinessFlamethrowers();
    /// Knocks down everyone nearby, including the robot that slams.
    void SpawnDualWieldingSlamShockwave();
    void CreateSpikeWave();
};

} // namespace tarnwick
